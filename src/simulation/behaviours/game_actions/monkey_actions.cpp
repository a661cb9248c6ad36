// Actions that place monkeys, handle their ammunition and make them attack.

#include "simbridge/events/combat_events.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

namespace GameActions {
namespace {

const MonkeyCardData& MonkeyDataOf(VariableObject& card)
{
	return ExpectData<MonkeyCardData>(Expect<Card>(card, "a card").data, "a monkey card");
}

// Where the played card was dropped. Without one it is -1, which leaves the choice to the play field.
int ChosenSlot(const ActionParameterPackage& parameters)
{
	const auto* drop = parameters.Meta<PlayfieldIndexParameterMetaData>();
	return drop ? drop->playfieldIndex : -1;
}

std::optional<int> FirstOpenSlot(const PlayField& field)
{
	for (int slot = 0; slot < PlayField::kMonkeySlots; ++slot) {
		if (field.IsMonkeyPositionOpen(slot))
			return slot;
	}
	return std::nullopt;
}

// What playing a monkey card does: places the monkey of its owner, in place of another if there is no space.
struct CreateMonkeyData : GameActionData {
	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		VariableObject& card = action.owner;
		Monkey& monkey = CreateFrom<Monkey>(MonkeyDataOf(card), card.player, card.activeCosmetics);
		TakeOverVariables(monkey, card);
		card.player.playField->AddMonkeyAt(ChosenSlot(parameters), monkey);
		return true;
	}
};

// The place that the event's monkey has just left, or else the first one open.
std::optional<int> SlotForNewcomer(const PlayField& field, const ActionParameterPackage& parameters)
{
	const Monkey* leaver = parameters.target ? parameters.target->As<Monkey>() : nullptr;
	const bool left = leaver && leaver->removed && &leaver->player == &field.player;
	return left && field.IsMonkeyPositionOpen(leaver->boardIndex) ? leaver->boardIndex : FirstOpenSlot(field);
}

// Places the monkey of a card in a hand on the owner's side. The card spends a charge, but does not count as played.
struct CreateMonkeyFromCardData : EachTargetActionData {
	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		PlayField& field = *action.owner.player.playField;
		if (!field.HasSpaceForMonkeys())
			return;

		const MonkeyCardData& data = MonkeyDataOf(target);
		const int charges = target.GetInt(VariableId::CardPlayCharges);
		target.SubtractValue(VariableId::CardPlayCharges, 1);
		if (charges <= 1)
			target.player.hand->RemoveCard(*target.As<Card>());

		if (const auto slot = SlotForNewcomer(field, parameters)) {
			Monkey& monkey = CreateFrom<Monkey>(data, field.player, target.activeCosmetics);
			TakeOverVariables(monkey, target);
			monkey.boardIndex = *slot;
			field.AddMonkeyAt(*slot, monkey);
		}
	}
};

// Places a fresh monkey of a card's kind on the owner's side, and leaves the card alone.
struct CloneMonkeyFromCardData : EachTargetActionData {
	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		PlayField& field = *action.owner.player.playField;
		const auto slot = SlotForNewcomer(field, parameters);
		if (!slot || !field.HasSpaceForMonkeys())
			return;

		Monkey& monkey = CreateFrom<Monkey>(MonkeyDataOf(target), field.player, target.activeCosmetics);
		monkey.boardIndex = *slot;
		field.AddMonkeyAt(*slot, monkey);
	}
};

// Places monkeys of a fixed card on the target's side while there is space.
struct CreateMonkeyTokenData : EachTargetActionData {
	const MonkeyCardData* monkeyData = nullptr;
	const VariableNameObject* monkeyCount = nullptr;
	bool silent = false;

	FIELDS_WITH_BASE(GameActionData, Required(monkeyData), Required(monkeyCount), silent)

	const VariableNameObject* OwnAmount() const override { return monkeyCount; }

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		PlayField& field = *target.player.playField;
		for (int i = 0; i < ValueOf(action.owner, monkeyCount) && field.HasSpaceForMonkeys(); ++i) {
			Monkey& monkey = CreateFrom<Monkey>(Need(monkeyData, "a monkey card"), target.player, target.activeCosmetics);
			field.AddMonkeyAt(ChosenSlot(parameters), monkey, silent);
		}
	}
};

// A monkey spends ammunition, the temporary kind first.
struct SpendAmmoData : EachTargetActionData {
	VariableOwner ammoAmountOwner = {};
	const VariableNameObject* ammoAmount = nullptr;

	FIELDS_WITH_BASE(GameActionData, ammoAmountOwner, Required(ammoAmount))

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		Expect<Monkey>(target, "a monkey").SpendAmmo(ValueOfParty(ammoAmountOwner, ammoAmount, action, target, parameters));
	}
};

// A monkey that lacks ammunition reloads at once.
struct ReloadMonkeyData : EachTargetActionData {
	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		Monkey& monkey = Expect<Monkey>(target, "a monkey");
		if (monkey.CanReload())
			monkey.Reload();
	}
};

// A monkey that lacks ammunition comes nearer to its reload, and reloads when the delay has run out.
struct DecreaseAmmoDelayData : EachTargetActionData {
	const VariableNameObject* variableReduceAmount = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(variableReduceAmount))

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		Monkey& monkey = Expect<Monkey>(target, "a monkey");
		if (!monkey.CanReload())
			return;
		monkey.SubtractValue(VariableId::CurrentReloadDelay, ValueOf(action.owner, variableReduceAmount));
		if (monkey.GetInt(VariableId::CurrentReloadDelay) < 1)
			monkey.Reload();
	}
};

// The owner, a monkey, attacks the target as it would at the end of a turn.
struct PerformMonkeyAttackData : EachTargetActionData {
	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		action.sim.PerformMonkeyAttack(action.owner.player, Expect<Monkey>(action.owner, "a monkey as its owner"), target);
	}
};

// The target, a monkey, attacks every Plimp that a second gatherer finds. Nothing asks whether it may.
struct MakeOtherMonkeyAttackData : EachTargetActionData {
	// Each attack is paid with a round of temporary ammunition that is given for it.
	bool ammoFree = false;
	std::shared_ptr<const TargetGatherer> plimpTargets;

	FIELDS_WITH_BASE(GameActionData, ammoFree, Required(plimpTargets))

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		Monkey& monkey = Expect<Monkey>(target, "a monkey");
		for (VariableObject* victim : Need(plimpTargets.get(), "a gatherer of Plimps").GetTargets(action.owner, parameters))
			SkipIfWrong(
				action.owner, [&] { Attack(action.owner.player.playerIndex, monkey, Expect<Plimp>(*victim, "a Plimp")); });
	}

private:
	void Attack(int side, Monkey& monkey, Plimp& victim) const
	{
		MatchSimulator& sim = monkey.sim;
		sim.AddSimEvent(StartMonkeyAttackEvent{
			.playerNumber = side, .uniqueMonkeyId = monkey.id, .targetId = victim.id, .actionIndex = sim.GetNextActionIndex()});
		if (ammoFree)
			monkey.SetValue(VariableId::TempAmmo, Wrapped(int64_t{monkey.GetInt(VariableId::TempAmmo)} + 1), true);
		monkey.Attack(victim);
		sim.AddSimEvent(EndMonkeyAttackEvent{.playerNumber = side, .uniqueMonkeyId = monkey.id, .targetId = victim.id});
		sim.RunChecks();
	}
};

REGISTER_KINDS(CreateMonkeyData, CreateMonkeyFromCardData, CloneMonkeyFromCardData, CreateMonkeyTokenData, SpendAmmoData,
	ReloadMonkeyData, DecreaseAmmoDelayData, PerformMonkeyAttackData, MakeOtherMonkeyAttackData);

} // namespace
} // namespace GameActions
