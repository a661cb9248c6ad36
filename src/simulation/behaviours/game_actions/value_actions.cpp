// Actions that work a number out for each target, and write it into a variable.

#include "engine/core/log.h"
#include "simulation/behaviours/expression.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

#include <fmt/core.h>

namespace GameActions {
namespace {

// Says where the number goes; a kind says what it is.
struct SetValueActionData : EachTargetActionData {
	VariableOwner resultVariableOwner = {};
	const VariableNameObject* resultVariable = nullptr;

	FIELDS_WITH_BASE(GameActionData, resultVariableOwner, Required(resultVariable))

	virtual int DoMaths(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const = 0;

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		const int value = DoMaths(action, target, parameters);
		GetVariableObject(resultVariableOwner, action.owner, &target, parameters).SetValue(IdOf(resultVariable), value);
	}
};

// The damage that got through in the event, or 0 when it is no hit.
struct SetValueBasedOnDamageData : SetValueActionData {
	int DoMaths(GameAction&, VariableObject&, const ActionParameterPackage& parameters) const override
	{
		const auto* hit = parameters.Meta<DestroyedParameterMetaData>();
		return hit ? hit->damage : 0;
	}
};

// The same, but no more than the health that was left.
struct SetValueBasedOnClampedDamageData : SetValueActionData {
	int DoMaths(GameAction&, VariableObject&, const ActionParameterPackage& parameters) const override
	{
		const auto* hit = parameters.Meta<DestroyedParameterMetaData>();
		return hit ? hit->clampedDamageDealt : 0;
	}
};

// An increase for each step that fits into a variable.
struct SetValueBasedOnStepsData : SetValueActionData {
	VariableOwner variableOwner = {};
	const VariableNameObject* variable = nullptr;
	VariableOwner stepAmountOwner = {};
	const VariableNameObject* stepAmount = nullptr;
	VariableOwner stepIncreaseOwner = {};
	const VariableNameObject* stepIncrease = nullptr;

	// A step that was begun counts.
	bool ceil = false;
	bool capAtZero = false;

	FIELDS_WITH_BASE(SetValueActionData, variableOwner, Required(variable), stepAmountOwner, Required(stepAmount),
		stepIncreaseOwner, Required(stepIncrease), ceil, capAtZero)

	int DoMaths(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		const int value = ValueOfParty(variableOwner, variable, action, target, parameters);
		const int step = ValueOfParty(stepAmountOwner, stepAmount, action, target, parameters);
		const int64_t increase = ValueOfParty(stepIncreaseOwner, stepIncrease, action, target, parameters);
		const int steps = CountSteps(value, step, ceil);
		return capAtZero && steps < 0 ? 0 : static_cast<int>(std::clamp<int64_t>(steps * increase, INT32_MIN, INT32_MAX));
	}
};

constexpr BoardKeyword kCurrentRound = {"CurrentRound", [](const Player& player) { return player.sim.currentRound; }};

// The rounded value of an expression over the board keywords and the placeholders of a kind; 0 when one of those cannot
// be read.
struct ExpressionActionData : SetValueActionData {
	using Values = SmallList<double>;

	std::string expressionString;

	FIELDS_WITH_BASE(SetValueActionData, Required(expressionString))

	// The kind's own placeholders, and their values in the same order.
	virtual std::vector<std::string> Placeholders() const = 0;
	virtual void AddValues(
		Values& values, GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const = 0;

	void AfterRead(JsonReader& reader) override
	{
		usedKeywords = BoardKeywordsIn(expressionString);
		if (expressionString.find(kCurrentRound.name) != std::string::npos)
			usedKeywords.push_back(kCurrentRound);

		std::vector<std::string> names;
		for (const BoardKeyword& keyword : usedKeywords)
			names.push_back(keyword.name);
		std::ranges::move(Placeholders(), std::back_inserter(names));
		expression = Expression(expressionString, std::move(names));
		expression.ReportIfUnreadable(reader);
	}

	int DoMaths(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		Values values;
		for (const BoardKeyword& keyword : usedKeywords)
			values.push_back(keyword.valueFor(action.owner.player));
		try {
			AddValues(values, action, target, parameters);
		} catch (const ContentError& error) {
			EngineLog::ErrorOnce(
				fmt::format("{0}: Error in expression: {1} - {2}", action.owner.dataName, expressionString, error.what()));
			return 0;
		}
		return RoundToInt(expression.Evaluate({values.begin(), values.end()}));
	}

private:
	std::vector<BoardKeyword> usedKeywords;
	Expression expression;
};

// X1, X2 and so on are the listed variables.
struct SetValueBasedOnMathData : ExpressionActionData {
	std::vector<VariablePair> variables;

	FIELDS_WITH_BASE(ExpressionActionData, variables)

	std::vector<std::string> Placeholders() const override { return Expression::Numbered(variables.size()); }

	void AddValues(
		Values& values, GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		for (const VariablePair& pair : variables)
			values.push_back(ValueOfParty(pair.variableOwner, pair.variableKey, action, target, parameters));
	}
};

// Also knows "Delay": how far a party is from its attack.
struct SetValueBasedOnDelayMathData : SetValueBasedOnMathData {
	static constexpr int kDelayOfImmobile = 5;

	VariableOwner delayOwner = {};

	FIELDS_WITH_BASE(SetValueBasedOnMathData, delayOwner)

	std::vector<std::string> Placeholders() const override
	{
		std::vector<std::string> names = SetValueBasedOnMathData::Placeholders();
		names.push_back("Delay");
		return names;
	}

	void AddValues(
		Values& values, GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		SetValueBasedOnMathData::AddValues(values, action, target, parameters);
		const VariableObject& plimp = GetVariableObject(delayOwner, action.owner, &target, parameters);
		values.push_back(plimp.GetBool(VariableId::Immobile) ? kDelayOfImmobile : plimp.GetInt(VariableId::CurrentDelay));
	}
};

// X is the sum of a variable over what a second gatherer finds, each of which stands as the target in turn.
struct SetValueBasedOnTargetsData : ExpressionActionData {
	std::shared_ptr<const TargetGatherer> targets;
	VariablePair variable;

	FIELDS_WITH_BASE(ExpressionActionData, targets, Required(variable))

	std::vector<std::string> Placeholders() const override { return {"X"}; }

	void AddValues(Values& values, GameAction& action, VariableObject&, const ActionParameterPackage& parameters) const override
	{
		double sum = 0;
		for (VariableObject* summed : action.Gather(targets.get(), parameters))
			sum += ValueOfParty(variable.variableOwner, variable.variableKey, action, *summed, parameters);
		values.push_back(sum);
	}
};

REGISTER_KINDS(SetValueBasedOnDamageData, SetValueBasedOnClampedDamageData, SetValueBasedOnStepsData, SetValueBasedOnMathData,
	SetValueBasedOnDelayMathData, SetValueBasedOnTargetsData);

} // namespace
} // namespace GameActions
