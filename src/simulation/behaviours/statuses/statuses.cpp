// Every kind of status. Amounts are variables of the object that applies the status, read once at that moment.

#include "simulation/behaviours/statuses/statuses.h"

#include "simulation/behaviours/expression.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

#include <cmath>

namespace {

using GameActions::CountSteps;
using GameActions::Wrapped;

// The variable is part of the type, so these records need no fields of their own.
template <VariableId kFlag>
struct FlagStatus : StatusData {
	VariableId Variable() const override { return kFlag; }
	// Ignores the value that comes in, so two freezes on one carrier still give 1 and not 2.
	int Modify(const Status&, int) const override { return 1; }
};

using FrozenStatusData = FlagStatus<VariableId::IsFrozen>;
using StunnedStatusData = FlagStatus<VariableId::IsStunned>;

// The difference is formed in 64 bits because overflow of a signed int is undefined. There is no
// floor: 3 reduced by 5 gives -2.
struct ReduceFlatValueStatusData : FlatStatus {
	int reduce = 0;

	FIELDS_WITH_BASE(FlatStatus, reduce)

	int Modify(const Status&, int value) const override { return Wrapped(int64_t{value} - reduce); }
};

// Drops whatever came in, so its place among the statuses of the same variable matters: setting 4
// after an increase of 2 gives 4, setting it before gives 6.
struct SetFlatValueStatusData : FlatStatus {
	int value = 0;

	FIELDS_WITH_BASE(FlatStatus, value)

	int Modify(const Status&, int) const override { return value; }
};

struct ReduceValueStatusData : StatusData {
	// The carrier's variable, which Modify rewrites. The one below is read from the applier.
	const VariableNameObject* valueToReduce = nullptr;
	const VariableNameObject* valueReduceAmount = nullptr;
	bool clampAtZero = false;

	FIELDS_WITH_BASE(StatusData, Required(valueToReduce), Required(valueReduceAmount), clampAtZero)

	VariableId Variable() const override { return IdOf(valueToReduce); }
	void SetFromValues(Status& status, const VariableObject& from) const override
	{
		// Kept in the status, so a later change of the applier's variable does not reach it. An
		// aura gets a fresh amount by taking the status off and putting it on again.
		status.amount = ValueOf(from, valueReduceAmount);
	}

	int Modify(const Status& status, int value) const override
	{
		const int reduced = Wrapped(int64_t{value} - status.amount);
		// With 2 and an amount of 5 this gives 0 when clamped and -3 when not. The clamp also
		// lifts a value that was already negative.
		return clampAtZero ? std::max(reduced, 0) : reduced;
	}
};

// Rounds up.
struct MultiplyValueStatusData : StatusData {
	// Multiplied rather than increased: a factor below 1 lowers it.
	const VariableNameObject* valueToIncrease = nullptr;
	const VariableNameObject* valueMultiplyAmount = nullptr;

	FIELDS_WITH_BASE(StatusData, Required(valueToIncrease), Required(valueMultiplyAmount))

	VariableId Variable() const override { return IdOf(valueToIncrease); }

	void SetFromValues(Status& status, const VariableObject& from) const override
	{
		// Read as a float into factor, not into amount, so that 1.5 keeps its fraction.
		status.factor = from.GetFloat(IdOf(valueMultiplyAmount));
	}

	int Modify(const Status& status, int value) const override
	{
		// 5 times 1.5 is 7.5 and becomes 8, while -5 becomes -7, since ceil goes towards positive
		// infinity. Converting a float that is out of range to int is undefined, hence the
		// saturation. Floats hold whole numbers exactly only up to 16777216, so larger values may
		// lose precision.
		return SaturateToInt(std::ceil(status.factor * static_cast<float>(value)));
	}
};

// Replaces the value by an amount for each step in it.
struct SetValueBasedOnStepsStatusData : StatusData {
	const VariableNameObject* valueToSet = nullptr;
	const VariableNameObject* valueStepAmount = nullptr;
	const VariableNameObject* valueStepIncreaseAmount = nullptr;
	bool ceil = false;

	FIELDS_WITH_BASE(StatusData, Required(valueToSet), Required(valueStepAmount), Required(valueStepIncreaseAmount), ceil)

	VariableId Variable() const override { return IdOf(valueToSet); }

	void SetFromValues(Status& status, const VariableObject& from) const override
	{
		// Step size and amount come from the applier, but the value that is divided into steps is
		// the carrier's, handed to Modify.
		status.threshold = ValueOf(from, valueStepAmount);
		status.amount = ValueOf(from, valueStepIncreaseAmount);
	}

	int Modify(const Status& status, int value) const override
	{
		// With an amount of 2, three steps give 6, whatever the value was. No steps give 0, not
		// the old value.
		return Wrapped(int64_t{status.amount} * CountSteps(value, status.threshold, ceil));
	}
};

// An increase whose variable is fixed, so the content names only the amount.
struct IncreaseMaxHealthStatusData : StatusData {
	const VariableNameObject* healthIncrease = nullptr;

	FIELDS_WITH_BASE(StatusData, Required(healthIncrease))

	VariableId Variable() const override { return VariableId::MaxHealth; }
	void SetFromValues(Status& status, const VariableObject& from) const override
	{
		status.amount = ValueOf(from, healthIncrease);
	}
	int Modify(const Status& status, int value) const override { return Wrapped(int64_t{value} + status.amount); }
};

struct IncreaseValueStatusData : StatusData {
	const VariableNameObject* valueToIncrease = nullptr;
	// Read from the applier. A negative amount lowers the carrier's variable.
	const VariableNameObject* valueIncreaseAmount = nullptr;

	FIELDS_WITH_BASE(StatusData, Required(valueToIncrease), Required(valueIncreaseAmount))

	VariableId Variable() const override { return IdOf(valueToIncrease); }
	void SetFromValues(Status& status, const VariableObject& from) const override
	{
		status.amount = ValueOf(from, valueIncreaseAmount);
	}
	int Modify(const Status& status, int value) const override { return Wrapped(int64_t{value} + status.amount); }
};

// Gives its amount once for every so many of something.
struct IncreasePerThreshold : IncreaseValueStatusData {
	// Lets each derived kind keep the threshold in a field of its own while the reading stays
	// here.
	virtual const VariableNameObject* Threshold() const = 0;

	void SetFromValues(Status& status, const VariableObject& from) const override
	{
		// Stores the amount; an override that left this out would lose it.
		IncreaseValueStatusData::SetFromValues(status, from);
		status.threshold = ValueOf(from, Threshold());
	}

	int Modify(const Status& status, int value) const override
	{
		// The derived kinds fill thresholdCount, at applying or in UpdateStatus. A value of 10
		// with an amount of 2 and a count of 3 becomes 16.
		return Wrapped(value + int64_t{status.amount} * status.thresholdCount);
	}
};

// Counts a variable of the applier's hero, once.
struct IncreaseValueBasedOnHeroVariableData : IncreasePerThreshold {
	// The hero's variable that is counted, not the threshold. The threshold is countThreshold,
	// read from the applier.
	const VariableNameObject* heroCountThreshold = nullptr;
	const VariableNameObject* countThreshold = nullptr;

	FIELDS_WITH_BASE(IncreasePerThreshold, Required(heroCountThreshold), Required(countThreshold))

	const VariableNameObject* Threshold() const override { return countThreshold; }

	void SetFromValues(Status& status, const VariableObject& from) const override
	{
		// Has to come first, because the next line divides by the threshold that this stores.
		IncreasePerThreshold::SetFromValues(status, from);
		// Worked out only here, so a later change of the hero's variable does not count until the
		// status is applied again.
		status.thresholdCount = CountSteps(ValueOf(Need(from.player.hero, "a hero"), heroCountThreshold), status.threshold);
	}
};

// Sums over the carrier's board, the enemy's instead, or both.
template <class Count>
int CountOnBoards(const VariableObject& carrier, bool enemy, bool both, Count count)
{
	// A side without a play field counts as 0.
	const auto on = [&](const Simulation::Player& side) { return side.playField ? static_cast<int>(count(*side.playField)) : 0; };
	// Sides are seen from the carrier, not the applier. With both set, enemy makes no difference
	// and each board is counted once.
	return (enemy || both ? on(carrier.player.Opponent()) : 0) + (!enemy || both ? on(carrier.player) : 0);
}

// Counts the living monkeys that have the class or the type.
struct IncreaseValueBasedOnMonkeyCountData : IncreasePerThreshold {
	const VariableNameObject* monkeyCountThreshold = nullptr;
	bool enemyMonkeys = false;
	bool allMonkeys = false;
	MonkeyClass monkeyClass = {};
	MonkeyType monkeyType = {};

	FIELDS_WITH_BASE(IncreasePerThreshold, Required(monkeyCountThreshold), enemyMonkeys, allMonkeys, monkeyClass, monkeyType)

	const VariableNameObject* Threshold() const override { return monkeyCountThreshold; }

	// The count moves only when this is called, as ApplyStatusAndUpdateData does on attaching and
	// at each firing.
	void UpdateStatus(Status& status, const VariableObject& carrier) const override
	{
		const auto matches = [&](const Simulation::Monkey* monkey) {
			// Either match is enough, and a monkey that has both still counts once. The carrier is
			// not left out.
			return monkey->data->monkeyClass == monkeyClass || monkey->data->monkeyType == monkeyType;
		};
		const int count = CountOnBoards(carrier, enemyMonkeys, allMonkeys,
			[&](const PlayField& field) { return std::ranges::count_if(field.GetAliveMonkeys(), matches); });
		status.thresholdCount = CountSteps(count, status.threshold);
	}
};

// Counts the Plimps on the track, alive or not.
struct IncreaseValueBasedOnPlimpCountData : IncreasePerThreshold {
	const VariableNameObject* plimpCountThreshold = nullptr;
	bool enemyPlimps = false;
	bool allPlimps = false;

	FIELDS_WITH_BASE(IncreasePerThreshold, Required(plimpCountThreshold), enemyPlimps, allPlimps)

	const VariableNameObject* Threshold() const override { return plimpCountThreshold; }

	void UpdateStatus(Status& status, const VariableObject& carrier) const override
	{
		const int count =
			CountOnBoards(carrier, enemyPlimps, allPlimps, [](const PlayField& field) { return field.plimps.size(); });
		// Keeps the steps rather than the raw count, so Modify has only to multiply.
		status.thresholdCount = CountSteps(count, status.threshold);
	}
};

// IncreaseFlatValueStatusData is registered here too, although its definition is in the header for
// rules that make it in code.
REGISTER_KINDS(FrozenStatusData, StunnedStatusData, IncreaseFlatValueStatusData, ReduceFlatValueStatusData,
	SetFlatValueStatusData, ReduceValueStatusData, MultiplyValueStatusData, SetValueBasedOnStepsStatusData,
	IncreaseMaxHealthStatusData, IncreaseValueStatusData, IncreaseValueBasedOnHeroVariableData,
	IncreaseValueBasedOnMonkeyCountData, IncreaseValueBasedOnPlimpCountData);

} // namespace
