/*
 * Forecasts what an attack would leave of a Plimp and shows that on its labels. DamagePreview::Of
 * reads the Plimp's variables and plays the hits through on a copy, so nothing is changed by
 * asking. SetIncomingDamage then sets the result against the current values, and Write colours the
 * numbers that would fall.
 */
#include "ingame_ui/units/plimp_ui.h"

#include "common/localisation/localization_manager.h"
#include "ingame_ui/animation/view_variables.h"

REGISTER_KINDS(PlimpUI);

// Hit by hit, as the rules do it: the shield takes what it can, and the armour its share of the rest.
DamagePreview DamagePreview::Of(const ViewVariables& plimp, std::span<const int> marks, const IncomingShot& shot)
{
	DamagePreview left = {.health = plimp.Get(VariableId::CurrentHealth), .shield = plimp.Get(VariableId::CurrentShield)};
	if (plimp.Get(VariableId::IsInvulnerable) > 0)
		return left;

	std::vector<int> hits;
	// With marks of 1 and 2, two attacks of 5 become the hits 5, 1, 2, 5, 1, 2.
	const auto addHit = [&](int damage) {
		hits.push_back(damage);
		hits.insert(hits.end(), marks.begin(), marks.end());
	};
	for (int attack = 0; attack < shot.attackCount; ++attack)
		addHit(shot.damage);
	if (shot.damageIfDelayed > 0 && plimp.Get(VariableId::CurrentDelay) > 0 && plimp.Get(VariableId::Immobile) <= 0)
		addHit(shot.damageIfDelayed);

	// Some gain a shield before each hit, and each time a larger one.
	int gainedShield = plimp.Get(VariableId::ShieldAmount);
	// A ShieldAmount of 2 with a TriggerAmount of 1 gives 2 before the first hit, 3 before the
	// second, 4 before the third.
	const int growth = gainedShield > 0 ? plimp.Get(VariableId::TriggerAmount) : 0;
	const int armor = plimp.Get(VariableId::CurrentArmor);
	for (const int damage : hits) {
		if (left.health <= 0)
			break;
		left.shield += gainedShield;
		gainedShield += growth;
		const int soaked = std::min(left.shield, damage);
		left.shield -= soaked;
		// The inner max keeps armour above the damage from healing. With 10 health, 3 shield and 2
		// armour, a hit of 6 loses 3 to the shield and 2 to the armour, which leaves 9.
		left.health = std::max(0, left.health - std::max(0, damage - soaked - (shot.piercesArmor ? 0 : armor)));
		// Set anew by each hit, so the last one played decides.
		left.piercesArmor = shot.piercesArmor && armor > 0 && left.shield == 0;
	}
	return left;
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
