/*
 * Finds a reason for a refusal by testing variables in a fixed order and returning the first that
 * fits. The functions expect something already known to be refused: when no test fits they still
 * return a general reason, never that the thing is allowed. Reordering the tests changes what the
 * player is told when several reasons hold at once.
 */
#include "ingame_ui/input/refusals.h"

#include "ingame_ui/input/action_checks.h"
#include "ingame_ui/units/hero_ability.h"

namespace Refusals {
namespace {

bool HasNoRoomFor(CardType type, const VariableMap& hero)
{
	// Reaching the limit already counts as full: 7 of 7 leaves no room, 6 of 7 does. Types other
	// than these two never lack room.
	if (type == CardType::Monkey)
		return ReadVariable(hero, VariableId::MonkeyCount) >= ReadVariable(hero, VariableId::MonkeyLimit);
	return type == CardType::Plimp && ReadVariable(hero, VariableId::PlimpCount) >= ReadVariable(hero, VariableId::PlimpLimit);
}

std::optional<Refusal> WhyHeldFast(const VariableMap& unit)
{
	// A unit that is both frozen and stunned is reported as frozen.
	if (ReadVariable(unit, VariableId::IsFrozen) > 0)
		return Refusal::Frozen;
	if (ReadVariable(unit, VariableId::IsStunned) > 0)
		return Refusal::Stunned;
	return std::nullopt;
}

} // namespace

Refusal OfCard(const AvailableActions& actions, ObjectId id, CardType type, const VariableMap& card, const VariableMap& hero)
{
	const bool costsPlimptonium = ReadVariable(card, VariableId::CostsPlimptonium) > 0;
	// Only the purse that the card draws on is looked at. A cost equal to it can be paid: 3 of 3
	// passes, 4 of 3 does not.
	const int purse = ReadVariable(hero, costsPlimptonium ? VariableId::CurrentPlimptonium : VariableId::CurrentGold);
	if (ReadVariable(card, VariableId::CostToPlayCard) > purse)
		return costsPlimptonium ? Refusal::NoPlimptonium : Refusal::NoGold;
	if (HasNoRoomFor(type, hero))
		return Refusal::NoRoom;
	return ActionChecks::LacksTarget(ActionChecks::InvalidPlayCard(actions, id)) ? Refusal::NoTarget : Refusal::NotNow;
}

Refusal OfMonkey(const VariableMap& monkey)
{
	// First what does not pass.
	if (ReadVariable(monkey, VariableId::IsAttacker) <= 0)
		return Refusal::CannotAttack;
	if (const std::optional<Refusal> held = WhyHeldFast(monkey))
		return *held;
	// Both kinds add up, so 0 current and 1 temporary is enough, and a missing target is then the
	// reason left.
	const int ammo = ReadVariable(monkey, VariableId::CurrentAmmo) + ReadVariable(monkey, VariableId::TempAmmo);
	return ammo > 0 ? Refusal::NoTarget : Refusal::NoAmmo;
}

Refusal OfAbility(const AvailableActions& actions, int abilityIndex, const HeroAbility& ability, const VariableMap& hero)
{
	if (ReadVariable(hero, ability.passive) > 0)
		return Refusal::Passive;
	if (const std::optional<Refusal> held = WhyHeldFast(hero))
		return *held;
	// The hero's variable that cap names holds the amount needed; having exactly that much is
	// enough.
	if (ReadVariable(hero, VariableId::CurrentPlimptonium) < ReadVariable(hero, ability.cap))
		return Refusal::NoPlimptonium;
	return ActionChecks::AbilityLacksOnlyTarget(actions, abilityIndex) ? Refusal::NoTarget : Refusal::NotNow;
}

Refusal OfConsumable(const AvailableActions& actions, ObjectId id)
{
	return ActionChecks::LacksTarget(ActionChecks::InvalidUseConsumable(actions, id)) ? Refusal::NoTarget : Refusal::NotNow;
}

} // namespace Refusals
