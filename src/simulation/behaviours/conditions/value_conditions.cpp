// Conditions that compare numbers: variables, counts on the board, the round and a roll.

#include "simulation/behaviours/evaluation.h"
#include "simulation/match.h"

#include <fmt/core.h>

namespace Conditions {
namespace {

using Package = ActionParameterPackage;

// True when empty.
struct AndConditionGroup : Condition {
	ConditionList andConditions;

	FIELDS(andConditions)

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		// Passes the same owner and event to the members, so a group can stand wherever a single
		// condition can.
		return AllConditionsMet(andConditions, owner, parameters);
	}
	// The group depends on nothing of its own, so its basis is that of its members.
	Basis GoesBy() const override { return BasisOf(andConditions); }
};

// False when empty.
struct OrConditionGroup : Condition {
	ConditionList orConditions;

	FIELDS(orConditions)

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		// Stops at the first member that holds. A RollRandomChance further down the list is then
		// not asked and draws no number, so the order of the members matters.
		return std::ranges::any_of(orConditions, [&](const auto& member) { return member->ConditionMet(owner, parameters); });
	}
	Basis GoesBy() const override { return BasisOf(orConditions); }
};

// The left side and the operator of a comparison.
struct VariableComparison : Condition {
	VariableOwner actualVariableOwner = {};
	const VariableNameObject* actualVariableName = nullptr;
	ValueCondition valueCondition = {};

	FIELDS(actualVariableOwner, Required(actualVariableName), valueCondition)

	VariableObject& Holder(VariableObject& owner, const Package& parameters) const
	{
		// Turns the named party into the object whose variable is read. The event's target is
		// handed over because the name may refer to it.
		return GetVariableObject(actualVariableOwner, owner, parameters.target, parameters);
	}
	// Covers the left side only. A comparison whose right side is a constant can leave it at that;
	// one that reads a second party has to add that party's basis, as CompareVariables does.
	Basis GoesBy() const override { return BasisOf(actualVariableOwner); }
};

struct CompareVariables : VariableComparison {
	VariableOwner targetVariableOwner = {};
	const VariableNameObject* targetVariableName = nullptr;

	FIELDS_WITH_BASE(VariableComparison, targetVariableOwner, Required(targetVariableName))

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		// Reading either side can fail. The error is replaced by one that tells which parties were
		// named and which were there; other kinds of exception pass through unchanged.
		try {
			// The right side comes first and the left side last: ValueConditionMet takes the
			// operator, the value to compare with, and then the actual value. The other conditions
			// here keep to this order too, and swapping the two would turn "greater" into "less".
			return ValueConditionMet(valueCondition, ValueOf(targetVariableOwner, targetVariableName, owner, parameters),
				ValueOf(Holder(owner, parameters), actualVariableName));
		} catch (const ContentError&) {
			throw ContentError(DescribeFailure(owner, parameters));
		}
	}
	// The larger basis of the two sides counts, so this relies on the order of the values of
	// Basis.
	Basis GoesBy() const override { return std::max(VariableComparison::GoesBy(), BasisOf(targetVariableOwner)); }

	// Either side may be the one that is missing, so the report says what there was.
	std::string DescribeFailure(const VariableObject& owner, const Package& parameters) const
	{
		// Answers the question "is it null?", hence "True" for a null pointer.
		const auto lacks = [](const void* object) { return object ? "False" : "True"; };
		const VariableObject* target = parameters.target;
		// The owner and its player are references and cannot be null, so their answers are fixed
		// text. For the same reason the target's player is missing just when the target is, and
		// the hero is looked up only behind a check of the target.
		return fmt::format("Caught ContentError evaluating condition! actualVariableOwner {} | targetVariableOwner {} | "
						   "owner?.DataName {} | owner == null False | owner?.player == null False | target == null {} | "
						   "from == null {} | target?.player == null {} | target?.player?.hero == null {} | ",
			ToString(actualVariableOwner), ToString(targetVariableOwner), owner.dataName, lacks(target), lacks(parameters.from),
			lacks(target), lacks(target ? target->player.hero : nullptr));
	}
};

struct CompareVariableToValue : VariableComparison {
	int targetValue = 0;

	FIELDS_WITH_BASE(VariableComparison, targetValue)

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		return ValueConditionMet(valueCondition, targetValue, ValueOf(Holder(owner, parameters), actualVariableName));
	}
};

// Goes by the value that the object was set up with.
struct CompareBaseVariableToValue : CompareVariableToValue {
	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		// Only the source of the left side differs from the base class; the fields, the operator
		// and the constant are inherited.
		return ValueConditionMet(valueCondition, targetValue, Holder(owner, parameters).GetBaseValue(IdOf(actualVariableName)));
	}
};

// Compares base minus reduction with a third variable.
struct SubtractThenCompareVariables : Condition {
	VariableOwner baseVariableOwner = {};
	const VariableNameObject* baseVariableName = nullptr;
	VariableOwner reductionVariableOwner = {};
	const VariableNameObject* reductionVariableName = nullptr;
	ValueCondition valueCondition = {};
	VariableOwner compareVariableOwner = {};
	const VariableNameObject* compareVariableName = nullptr;

	FIELDS(baseVariableOwner, Required(baseVariableName), reductionVariableOwner, Required(reductionVariableName), valueCondition,
		compareVariableOwner, Required(compareVariableName))

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		// Both are widened to 64 bits, so that the subtraction itself cannot overflow. With base
		// 10 and reduction 3, the left side is 7 and the third variable is what it is compared
		// with.
		const int64_t base = ValueOf(baseVariableOwner, baseVariableName, owner, parameters);
		const int64_t reduction = ValueOf(reductionVariableOwner, reductionVariableName, owner, parameters);
		return ValueConditionMet(valueCondition, ValueOf(compareVariableOwner, compareVariableName, owner, parameters),
			static_cast<int>(base - reduction));
	}
};

struct TargetHealthValue : Condition {
	ValueCondition valueCondition = {};
	int number = 0;

	FIELDS(valueCondition, number)

	bool ConditionMet(VariableObject&, const Package& parameters) const override
	{
		// Health alone, without the shield. The event has to have a target here; a missing one is
		// not simply answered with false.
		return ValueConditionMet(valueCondition, number, Need(parameters.target, "a target").GetInt(VariableId::CurrentHealth));
	}
};

struct CurrentRound : Condition {
	ValueCondition valueCondition = {};
	int value = 0;

	FIELDS(valueCondition, value)

	bool ConditionMet(VariableObject& owner, const Package&) const override
	{
		return ValueConditionMet(valueCondition, value, owner.sim.currentRound);
	}
};

// The chance is in percent. It draws even when the outcome is certain.
struct RollRandomChance : Condition {
	VariableOwner chanceVariableOwner = {};
	const VariableNameObject* chanceVariableName = nullptr;

	FIELDS(chanceVariableOwner, Required(chanceVariableName))

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		// Read before the draw, so a variable that cannot be read uses up no random number.
		const int chance = ValueOf(chanceVariableOwner, chanceVariableName, owner, parameters);
		// The draw is below 100, so a chance of 25 holds for 0 to 24. A chance of 0 never holds
		// and 100 always does, yet both move the shared random sequence on by one.
		return owner.sim.random.Next(100) < chance;
	}
};

// A question about the monkeys or the Plimps of one side.
struct PlaySpaceCondition : Condition {
	// Names the side and the kind of unit at once. Sides are meant relative to the owner.
	PlaySpaceCheckType checkType = {};

	FIELDS(checkType)

	virtual bool ForMonkeys(const PlayField& field) const = 0;
	virtual bool ForPlimps(const PlayField& field) const = 0;

	// Picks the board and the kind of unit, then leaves the question itself to ForMonkeys or
	// ForPlimps of the derived condition. The event plays no part.
	bool ConditionMet(VariableObject& owner, const Package&) const override
	{
		const auto fieldOf = [](const Simulation::Player& side) -> PlayField& { return Need(side.playField, "a board"); };
		switch (checkType) {
		case PlaySpaceCheckType::PlayerMonkeys:
			return ForMonkeys(fieldOf(owner.player));
		case PlaySpaceCheckType::PlayerPlimps:
			return ForPlimps(fieldOf(owner.player));
		case PlaySpaceCheckType::OpponentMonkeys:
			return ForMonkeys(fieldOf(owner.player.Opponent()));
		case PlaySpaceCheckType::OpponentPlimps:
			return ForPlimps(fieldOf(owner.player.Opponent()));
		}
		// Reached only with a value that is none of the four.
		return false;
	}
	Basis GoesBy() const override { return Basis::Match; }
};

struct PlaySpaceAvailable : PlaySpaceCondition {
	bool ForMonkeys(const PlayField& field) const override { return field.HasSpaceForMonkeys(); }
	bool ForPlimps(const PlayField& field) const override { return field.HasSpaceForPlimps(); }
};

// Counts the living.
struct PlaySpaceCount : PlaySpaceCondition {
	ValueCondition condition = {};
	int compareValue = 0;

	FIELDS_WITH_BASE(PlaySpaceCondition, condition, compareValue)

	bool ForMonkeys(const PlayField& field) const override { return Fits(field.GetAliveMonkeyCount()); }
	bool ForPlimps(const PlayField& field) const override { return Fits(field.GetAlivePlimpCount()); }
	// The count is the left side: with a compareValue of 3 and "greater", four living units are
	// needed.
	bool Fits(int count) const { return ValueConditionMet(condition, compareValue, count); }
};

// Gives no value for a section that it does not know, which is different from 0 for one that is
// empty.
std::optional<ptrdiff_t> SizeOfSection(GraveyardType section, const Simulation::Player& side)
{
	// Both graveyards are demanded up front, even though the section concerns just one of them.
	const Graveyard& own = Need(side.graveyard, "a graveyard");
	const Graveyard& other = Need(side.Opponent().graveyard, "a graveyard");
	switch (section) {
	case GraveyardType::OpponentMonkey:
		return std::ssize(other.monkeys);
	case GraveyardType::PlayerMonkey:
		return std::ssize(own.monkeys);
	case GraveyardType::OpponentPlimp:
		return std::ssize(other.plimps);
	case GraveyardType::PlayerPlimp:
		return std::ssize(own.plimps);
	case GraveyardType::OpponentPower:
		return std::ssize(other.powers);
	case GraveyardType::PlayerPower:
		return std::ssize(own.powers);
	}
	return std::nullopt;
}

// The first section that is named decides alone.
struct HasTargetInGraveyard : Condition {
	std::vector<GraveyardType> checkTypes;
	int count = 0;

	FIELDS(checkTypes, count)

	bool ConditionMet(VariableObject& owner, const Package&) const override
	{
		for (GraveyardType section : checkTypes) {
			// Tests whether there is a size, not whether it is above 0, so an empty section
			// decides as well. With a count of 2, one own monkey and five own powers, the list
			// PlayerMonkey, PlayerPower gives false, since the powers are not looked at.
			if (const auto size = SizeOfSection(section, owner.player))
				return *size >= count;
		}
		// No section was named, or none that is known. This is false even for a count of 0.
		return false;
	}
	Basis GoesBy() const override { return Basis::Match; }
};

// At least that many.
struct HasTargetsOfType : Condition {
	std::vector<TargetType> checkTypes;
	// Narrow down the objects of checkTypes before they are counted. If one of them draws, the
	// whole condition goes by the draw.
	ConditionList conditionals;
	int count = 0;

	FIELDS(checkTypes, conditionals, count)

	bool ConditionMet(VariableObject& owner, const Package&) const override
	{
		// The signed size keeps the comparison with count signed, so a count of 0 or less holds
		// even when nothing is found.
		return std::ssize(owner.sim.GetValidTargets(checkTypes, conditionals, owner)) >= count;
	}

	// To these conditions, the target is the object that they are asked about.
	Basis GoesBy() const override { return BasisOf(conditionals) == Basis::Draw ? Basis::Draw : Basis::Match; }
};

// Compares the number of objects that a gatherer finds.
struct HasViableTarget : Condition {
	std::shared_ptr<const TargetGatherer> targetGatherer;
	ValueCondition valueCondition = {};
	int count = 0;

	FIELDS(Required(targetGatherer), valueCondition, count)

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		// The gatherer also gets the event, so what it finds may depend on it.
		const Targets targets = Need(targetGatherer.get(), "a gatherer").GetTargets(owner, parameters);
		// Finding nothing is a normal result of 0, which lets "equal to 0" ask for the absence of
		// targets.
		return ValueConditionMet(valueCondition, count, static_cast<int>(targets.size()));
	}
};

// Whether a variable of the target is another than that of the first object that a gatherer finds. False when it finds none.
struct TargetDiffersFrom : Condition {
	const VariableNameObject* variable = nullptr;
	std::shared_ptr<const TargetGatherer> targetGatherer;

	FIELDS(Required(variable), Required(targetGatherer))

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		const Targets others = Need(targetGatherer.get(), "a gatherer").GetTargets(owner, parameters);
		// Emptiness is checked first, so the event needs a target only when something was found.
		// Further finds do not count: if they hold 3 and 5, a target with 5 differs, because only
		// the 3 is compared.
		return !others.empty() && ValueOf(*others.front(), variable) != ValueOf(Need(parameters.target, "a target"), variable);
	}
};

// No progress limiter of either side holds the turn back.
struct AllVictoryConditionsMet : Condition {
	bool ConditionMet(VariableObject& owner, const Package&) const override
	{
		// Has to be a named variable: it then lasts until Ask has answered, whereas a temporary
		// would be gone before.
		const OpenQuestion question(*this);
		return owner.sim.canProgress.Ask();
	}
};

// A new condition has to be added to this list. VariableComparison and PlaySpaceCondition are left
// out, as they serve only as bases.
REGISTER_KINDS(AndConditionGroup, OrConditionGroup, CompareVariables, CompareVariableToValue, CompareBaseVariableToValue,
	SubtractThenCompareVariables, TargetHealthValue, CurrentRound, RollRandomChance, PlaySpaceAvailable, PlaySpaceCount,
	HasTargetInGraveyard, HasTargetsOfType, HasViableTarget, TargetDiffersFrom, AllVictoryConditionsMet);

} // namespace
} // namespace Conditions
