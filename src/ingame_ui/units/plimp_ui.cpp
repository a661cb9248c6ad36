#include "ingame_ui/units/plimp_ui.h"

#include "common/localisation/localization_manager.h"
#include "ingame_ui/animation/view_variables.h"

REGISTER_KINDS(PlimpUI);

DamagePreview DamagePreview::Of(const ViewVariables& plimp, int damage, int attackCount, bool armorPiercing)
{
	const int shield = plimp.Get(VariableId::CurrentShield);
	const int armor = plimp.Get(VariableId::CurrentArmor);
	const int total = damage * attackCount;
	const int pastShield = std::max(0, total - shield);
	const int harm = std::max(0, pastShield - (armorPiercing ? 0 : armor * attackCount));
	return {.health = std::max(0, plimp.Get(VariableId::CurrentHealth) - harm),
		.shield = std::max(0, shield - total),
		.piercesArmor = armorPiercing && armor > 0 && total >= shield};
}

void PlimpUI::SetIncomingDamage(const DamagePreview& preview, const ViewVariables& plimp) const
{
	const int shield = plimp.Get(VariableId::CurrentShield);
	incomingDamageObject->SetActive(true);
	Write(*incomingDamage, preview.health, plimp.Get(VariableId::CurrentHealth));
	deathSymbol->SetActive(preview.health == 0);
	shieldLeftObject->SetActive(shield > 0);
	Write(*shieldLeft, preview.shield, shield);
	shieldDestroyed->SetActive(shield > 0 && preview.shield == 0);
	armorDestroyed->SetActive(preview.piercesArmor);
}

void PlimpUI::Write(Text& text, int left, int before) const
{
	text.SetText(LocalizationManager::Instance().FormatInt(left));
	text.color = left < before ? lossColour : Color::kWhite;
}
