// Actions that leave something lasting on a side or on an object: blockers, traps, children, goals, infos and triggers.

#include "data/match_records.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

namespace GameActions {
namespace {

// The starting values that a new object takes from the source.
VariableMap Overrides(const CopyVariables& copies, const VariableObject& source)
{
	VariableMap overrides;
	for (const CopyVariable& copy : copies)
		overrides[IdOf(copy.toOverride)] = ValueOf(source, copy.toCopy);
	return overrides;
}

// Closes a place on the target's side for the rest of the match.
struct BlockerActionData : EachTargetActionData {
	const BlockerData* blockerData = nullptr;

	// Negative draws one of the places that are not blocked yet.
	int index = 0;

	FIELDS_WITH_BASE(GameActionData, Required(blockerData), index)

protected:
	int64_t BlockerId() const { return Need(blockerData, "a blocker").uniqueId; }

	int ChoosePlace(int places, Random& random, auto isBlocked) const
	{
		if (index >= places)
			throw ContentError("a blocker's index is beyond the board");
		if (index >= 0)
			return index;

		SmallList<int> free;
		for (int place = 0; place < places; ++place) {
			if (!isBlocked(place))
				free.push_back(place);
		}
		return free.empty() ? 0 : free[random.Next(0, static_cast<int>(free.size()))];
	}
};

// A blocker on the track.
struct CreatePlimpBlockerData : BlockerActionData {
	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		PlayField& field = *target.player.playField;
		const auto isBlocked = [&](int position) { return field.IsPlimpBlockerAtIndex(position); };
		field.AddPlimpBlocker(ChoosePlace(PlayField::kPlimpPositions, action.sim.random, isBlocked), BlockerId());
	}
};

// A blocker in a monkey slot.
struct CreateMonkeyBlockerData : BlockerActionData {
	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		PlayField& field = *target.player.playField;
		const auto isBlocked = [&](int slot) { return field.HasMonkeyBlockerAt(slot); };
		field.AddMonkeyBlocker(ChoosePlace(PlayField::kMonkeySlots, action.sim.random, isBlocked), BlockerId());
	}
};

NAMED_ENUM(TrapTargets, int32_t, Default, OpponentPlimpSpaces);

// Lays a trap under each target that is a Plimp, or all along the opponent's track.
struct CreateTrapData : GameActionData {
	TrapTargets trapTargets = TrapTargets::Default;
	const TrapData* trapData = nullptr;
	CopyVariables overrideVariableLookup;

	FIELDS_WITH_BASE(GameActionData, trapTargets, Required(trapData), overrideVariableLookup)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		const VariableMap overrides = Overrides(overrideVariableLookup, action.owner);
		if (trapTargets == TrapTargets::OpponentPlimpSpaces) {
			CoverOpponentRow(action.owner.player, overrides);
			return true;
		}
		for (VariableObject* target : action.GetTargets(parameters)) {
			if (const Plimp* plimp = target->As<Plimp>())
				Lay(plimp->player, plimp->boardIndex, overrides);
		}
		return true;
	}

private:
	// It is the player's own track, with its limit and its blockers, that says which positions there are.
	void CoverOpponentRow(Player& player, const VariableMap& overrides) const
	{
		for (int i = 0; i < PlayField::kPlimpPositions && i < player.hero->GetInt(VariableId::PlimpLimit); ++i) {
			if (!player.playField->IsPlimpBlockerAtIndex(i))
				Lay(player.Opponent(), i, overrides);
		}
	}

	void Lay(Player& player, int position, const VariableMap& overrides) const
	{
		const TrapData& data = Need(trapData, "a trap");
		auto& trap = player.sim.Create<Simulation::Trap>(player);

		// Its auras look at once who stands there.
		trap.boardIndex = position;
		trap.SetData(data, overrides);
		player.playField->AddTrap(trap, position);
	}
};

// Attaches a child, with rules and variables of its own, to the target.
struct CreateChildData : EachTargetActionData {
	const ChildObjectData* childData = nullptr;
	CopyVariables overrideVariableLookup;

	FIELDS_WITH_BASE(GameActionData, Required(childData), overrideVariableLookup)

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		ChildObject& child = target.AttachChild(Need(childData, "a child"), Overrides(overrideVariableLookup, action.owner));
		action.sim.onChildCreatedActions.Fire(child);
	}
};

// Sets a goal for each target that is a hero.
struct CreateVictoryConditionData : GameActionData {
	const VictoryConditionData* victoryConditionData = nullptr;
	CopyVariables overrideVariableLookup;

	FIELDS_WITH_BASE(GameActionData, Required(victoryConditionData), overrideVariableLookup)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		const VictoryConditionData& data = Need(victoryConditionData, "a victory condition");
		const VariableMap overrides = Overrides(overrideVariableLookup, action.owner);
		for (VariableObject* target : action.GetTargets(parameters)) {
			if (Hero* hero = target->As<Hero>()) {
				auto& goal = action.sim.Create<Simulation::VictoryCondition>(hero->player);
				goal.SetData(data, overrides);
				hero->AddVictoryCondition(goal, overrides);
			}
		}
		return true;
	}
};

// The owner, a victory condition, makes progress. The count may pass the goal.
struct IncreaseVictoryConditionData : GameActionData {
	const VariableNameObject* variableToIncrease = nullptr;
	const VariableNameObject* variableIncreaseAmount = nullptr;
	const VariableNameObject* variableMaxAmount = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(variableToIncrease), Required(variableIncreaseAmount), Required(variableMaxAmount))

	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		VariableObject& goal = action.owner;
		goal.AddValue(IdOf(variableToIncrease), ValueOf(goal, variableIncreaseAmount));
		const int current = ValueOf(goal, variableToIncrease);
		const int max = ValueOf(goal, variableMaxAmount);
		action.sim.onVictoryConditionChangedActions.Fire(goal.player, current, max, current >= max);
		return true;
	}
};

// A hero loses all its goals.
struct RemoveAllVictoryConditionsData : EachTargetActionData {
	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		if (Hero* hero = target.As<Hero>())
			hero->ClearVictoryConditions();
	}
};

// Marks the target with a keyword or a hint, for good.
struct AddInfoToTargetData : EachTargetActionData {
	const InfoObjectData* infoObject = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(infoObject))

	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		target.AddInfo(Need(infoObject, "an info").uniqueId);
	}
};

// Gives a hero, monkey or Plimp one more rule.
struct AddTriggerToTargetData : EachTargetActionData {
	std::shared_ptr<const TriggerData> trigger;

	FIELDS_WITH_BASE(GameActionData, Required(trigger))

	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		if (target.Is<Hero>() || target.Is<Monkey>() || target.Is<Plimp>())
			target.As<PlayFieldObject>()->AddCustomTrigger(Need(trigger.get(), "a trigger"));
	}
};

REGISTER_KINDS(CreatePlimpBlockerData, CreateMonkeyBlockerData, CreateTrapData, CreateChildData, CreateVictoryConditionData,
	IncreaseVictoryConditionData, RemoveAllVictoryConditionsData, AddInfoToTargetData, AddTriggerToTargetData);

} // namespace
} // namespace GameActions
