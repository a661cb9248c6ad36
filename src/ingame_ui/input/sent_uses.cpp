/*
 * Lists the abilities that were pressed and filters them out of the legal actions until they are
 * refused, or accepted and then dropped.
 */
#include "ingame_ui/input/sent_uses.h"

void SentUses::Refuse(int ability)
{
	std::erase_if(uses, [&](const Use& use) { return use.ability == ability; });
}

void SentUses::Accept(int ability)
{
	if (const auto use = std::ranges::find(uses, ability, &Use::ability); use != uses.end())
		use->isAccepted = true;
}

void SentUses::DropAccepted()
{
	// Uses without an answer stay, and so remain hidden.
	std::erase_if(uses, [](const Use& use) { return use.isAccepted; });
}

AvailableActions SentUses::Without(AvailableActions actions) const
{
	std::erase_if(actions.canUseHeroAbility, [this](const UseHeroAbility& entry) { return Has(entry.abilityIndex); });
	return actions;
}
