// Conditions on how an object is doing: whose turn it is, whether it lives, is armed, can be played or be hit.

#include "simulation/behaviours/evaluation.h"
#include "simulation/match.h"

namespace Conditions {
namespace {

using Package = ActionParameterPackage;
using Simulation::Card;
using Simulation::Monkey;
using Simulation::Plimp;

struct IsActivePlayer : Condition {
	bool flip = false;

	FIELDS(flip)

	bool ConditionMet(VariableObject& owner, const Package&) const override
	{
		return (owner.sim.playerTurn == owner.player.playerIndex) != flip;
	}
};

// Asks about the side of the party that it names.
struct PlayerWentSecond : Condition {
	VariableOwner variableOwner = {};

	FIELDS(variableOwner)

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		const VariableObject& party = GetVariableObject(variableOwner, owner, parameters.target, parameters);
		return party.player.playerIndex != owner.sim.startingPlayer;
	}
};

// A child lives as long as its parent. What cannot die, and nothing at all, counts as alive.
struct IsAlive : Condition {
	bool checkTarget = false;

	FIELDS(checkTarget)

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		VariableObject* object = checkTarget ? parameters.target : &owner;
		while (const auto* child = As<ChildObject>(object))
			object = child->parent;

		if (const auto* monkey = As<Monkey>(object))
			return PlayField::IsMonkeyAlive(*monkey);
		if (const auto* plimp = As<Plimp>(object))
			return PlayField::IsPlimpAlive(*plimp);
		const auto* hero = As<Hero>(object);
		return !hero || !hero->IsDead();
	}
};

// Here checkFrom means the owner. Anything but a unit or a hero counts as attacking.
struct IsAttacking : Condition {
	bool checkFrom = false;

	FIELDS(checkFrom)

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		VariableObject* object = checkFrom ? &owner : parameters.target;
		if (const auto* monkey = As<Monkey>(object))
			return monkey->attacking;
		if (const auto* plimp = As<Plimp>(object))
			return plimp->attacking;
		return !As<Hero>(object);
	}
};

struct IsInHand : Condition {
	bool ConditionMet(VariableObject& owner, const Package&) const override
	{
		return owner.Is<Card>() && owner.player.hand->HasCard(owner.id);
	}
};

// A doubled power, the owner, takes effect for the second time.
struct IsPlayedAgain : Condition {
	bool flip = false;

	FIELDS(flip)

	bool ConditionMet(VariableObject& owner, const Package&) const override
	{
		const auto* card = owner.As<Card>();
		return (card && card->repeats) != flip;
	}
};

// Falls back on the source when the target is no card.
struct TargetCanBePlayed : Condition {
	bool checkFrom = false;

	FIELDS(checkFrom)

	bool ConditionMet(VariableObject&, const Package& parameters) const override
	{
		const OpenQuestion question(*this);
		Card* card = checkFrom ? nullptr : As<Card>(parameters.target);
		if (!card)
			card = As<Card>(parameters.from);
		return card && card->CanPlay() && (!card->GetPlayTargets().empty() || !card->DoesPlayCardRequiresTarget());
	}
};

// A question about the target, or about the owner with checkOwner. False for anything but a monkey.
struct MonkeyCondition : Condition {
	bool checkOwner = false;

	FIELDS(checkOwner)

	virtual bool Holds(const Monkey& monkey) const = 0;

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		const auto* monkey = As<Monkey>(checkOwner ? &owner : parameters.target);
		return monkey && Holds(*monkey);
	}
	Basis GoesBy() const override { return Basis::Event; }
};

struct TargetCanReload : MonkeyCondition {
	bool Holds(const Monkey& monkey) const override { return monkey.CanReload(); }
};

struct TargetHasAmmo : MonkeyCondition {
	bool checkEmpty = false;

	FIELDS_WITH_BASE(MonkeyCondition, checkEmpty)

	bool Holds(const Monkey& monkey) const override { return monkey.HasAmmo() != checkEmpty; }
};

bool IsPlimpOrHero(const VariableObject* object)
{
	return object && (object->Is<Plimp>() || object->Is<Hero>());
}

struct TargetIsNotCamo : Condition {
	bool ConditionMet(VariableObject&, const Package& parameters) const override
	{
		return IsPlimpOrHero(parameters.target) && !parameters.target->GetBool(VariableId::HasCamo);
	}
};

// Whether the owner may hit the target, given what hides and what must be popped first on the target's track.
struct TargetIsPoppable : Condition {
	// Stored, but without effect: it is always the owner's Detect that sees through camouflage.
	VariableOwner canDetectVariableOwner = {};
	const VariableNameObject* canDetectVariableName = nullptr;

	FIELDS(canDetectVariableOwner, canDetectVariableName)

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		const VariableObject* target = parameters.target;
		if (!IsPlimpOrHero(target))
			return false;

		const bool detects = owner.GetBool(VariableId::Detect);
		const auto isVisible = [&](const VariableObject* unit) { return detects || !unit->GetBool(VariableId::HasCamo); };
		const auto mustPop = [](const VariableObject* unit) { return unit->GetBool(VariableId::MustPop); };
		const auto& track = target->player.playField->plimps;

		if (!isVisible(target))
			return std::ranges::none_of(track, isVisible) && (mustPop(target) || std::ranges::none_of(track, mustPop));
		return mustPop(target) ||
			std::ranges::none_of(track, [&](const Plimp* plimp) { return mustPop(plimp) && isVisible(plimp); });
	}
};

REGISTER_KINDS(IsActivePlayer, PlayerWentSecond, IsAlive, IsAttacking, IsInHand, IsPlayedAgain, TargetCanBePlayed,
	TargetCanReload, TargetHasAmmo, TargetIsNotCamo, TargetIsPoppable);

} // namespace
} // namespace Conditions
