#include "ingame_ui/input/sent_uses.h"

void SentUses::Refuse(Usable used)
{
	std::erase_if(uses, [&](const Use& use) { return use.used == used; });
}

void SentUses::Accept(Usable used)
{
	if (const auto use = std::ranges::find(uses, used, &Use::used); use != uses.end())
		use->isAccepted = true;
}

void SentUses::DropAccepted()
{
	std::erase_if(uses, &Use::isAccepted);
}

AvailableActions SentUses::Without(AvailableActions actions) const
{
	std::erase_if(actions.canUseConsumable, [this](const UseConsumable& entry) { return Has({entry.id}); });
	std::erase_if(
		actions.canUseHeroAbility, [this](const UseHeroAbility& entry) { return Has({.ability = entry.abilityIndex}); });
	return actions;
}
