/*
 * Splits a player's card and consumable lists by their valid flag through one shared filter, and
 * answers separately whether at least one consumable is usable.
 */
#include "simbridge/model/available_actions.h"

namespace {

template <class Entry>
std::vector<const Entry*> WhereValidIs(bool valid, const std::vector<Entry>& entries)
{
	// The pointers lead into the caller's own list, so they dangle once that list reallocates or
	// its AvailableActions is gone.
	std::vector<const Entry*> found;
	for (const Entry& entry : entries) {
		if (entry.valid == valid)
			found.push_back(&entry);
	}
	return found;
}

} // namespace

std::vector<const PlayCard*> AvailableActions::CanPlayCards() const
{
	return WhereValidIs(true, playCards);
}

std::vector<const PlayCard*> AvailableActions::CannotPlayCards() const
{
	return WhereValidIs(false, playCards);
}

std::vector<const UseConsumable*> AvailableActions::CanUseConsumable() const
{
	return WhereValidIs(true, canUseConsumable);
}

std::vector<const UseConsumable*> AvailableActions::CannotUseConsumable() const
{
	return WhereValidIs(false, canUseConsumable);
}

bool AvailableActions::CanUseAnyConsumable() const
{
	return std::ranges::any_of(canUseConsumable, &UseConsumable::valid);
}
