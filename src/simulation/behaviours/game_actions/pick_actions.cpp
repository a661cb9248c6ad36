// Actions that stop for a choice of the player. Each opens its choice when its trigger attaches, and is performed with
// the answer or, when the turn ends first, with the notice of that.

#include "simbridge/model/available_actions.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

namespace GameActions {
namespace {

// Bits of the match screen's input lock.
constexpr int kLockNone = 1;
constexpr int kLockPlayCard = 2;
constexpr int kLockAttackWithMonkey = 8;
constexpr int kLockUseHeroPower = 16;
constexpr int kLockEndTurn = 32;
constexpr int kLockActing = kLockPlayCard | kLockAttackWithMonkey | kLockUseHeroPower;

void AddChildren(GameAction& action)
{
	for (GameAction* child : action.Children())
		child->OnAddAction();
}

void RemoveChildren(GameAction& action)
{
	for (GameAction* child : action.Children())
		child->OnRemoveAction();
}

std::vector<ObjectId> IdsOf(const auto& candidates)
{
	std::vector<ObjectId> ids;
	for (const auto& candidate : candidates)
		ids.push_back(candidate.id);
	return ids;
}

// Asks the owner's player for targets on the board, and runs its children on each of them.
struct PickTargetData : CompositeActionData {
	std::vector<TargetType> targetType;
	CalculatorList weightCalculators;
	ConditionList targetConditionals;

	// The owner's variable that says how many. It is lowered for good when there are fewer candidates.
	const VariableNameObject* maxTargetCount = nullptr;

	// The player may confirm fewer.
	bool upto = false;

	FIELDS_WITH_BASE(CompositeActionData, targetType, weightCalculators, targetConditionals, Required(maxTargetCount), upto)

	// A player answers one pick at a time; the trigger offers this one again after each answer.
	bool CanBeAdded(const GameAction& action) const override { return !action.owner.player.pickEvent.IsOpen(); }

	void OnAddAction(GameAction& action) const override
	{
		if (action.initialized)
			return;

		VariableObject& owner = action.owner;
		PickEvent& pickingData = action.State<PickEvent>();
		pickingData = {.uniqueId = action.sim.nextPickActionId++, .upto = upto, .targetCount = ValueOf(owner, maxTargetCount)};
		owner.player.pickEvent = pickingData;
		AddChildren(action);
		owner.player.LockInputs(kLockActing);

		// Nobody could confirm a pick that asks for more targets than there are.
		std::vector<WeightedTarget> candidates = GetWeightedTargets(owner);
		pickingData.targetCount = std::min(static_cast<int>(candidates.size()), ValueOf(owner, maxTargetCount));
		owner.SetValue(IdOf(maxTargetCount), pickingData.targetCount);

		const auto* child = owner.As<ChildObject>();
		owner.player.StartTargetPicking(pickingData, std::move(candidates), child ? IdOrNone(child->parent) : owner.id);
	}

	void OnRemoveAction(GameAction& action) const override { RemoveChildren(action); }

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		const auto* answer = parameters.Meta<TargetPickingMetaData>();
		const auto* turn = parameters.Meta<TurnOverParameterMetaData>();
		if (!answer && !(turn && turn->turnEnded))
			return false;

		const std::vector<ObjectId> chosen = answer ? std::vector<ObjectId>() : ChooseForPlayer(action);
		const int count = static_cast<int>(answer ? answer->targets.size() : chosen.size());
		for (GameAction* child : action.Children()) {
			for (int i = 0; i < count && i < ValueOf(action.owner, maxTargetCount); ++i)
				child->PerformAction({.target = answer ? answer->targets[i] : action.sim.FindObject(chosen[i])});
		}

		// An effect may have opened the next pick by now, and the answer to this one must not close it.
		if (!answer || !action.owner.player.pickEvent.IsOpen())
			PickedTarget(action.owner.player);
		return true;
	}

private:
	// Heaviest first.
	std::vector<WeightedTarget> GetWeightedTargets(VariableObject& owner) const
	{
		SmallList<WeightedTarget> weighted;
		for (VariableObject* candidate : owner.sim.GetValidTargets(targetType, targetConditionals, owner))
			weighted.push_back(
				{candidate->id, Weigh(weightCalculators, owner.player, owner.player.Opponent(), owner, candidate)});
		weighted.StableSortBy([](const WeightedTarget& target) { return -target.weight; });
		return {weighted.begin(), weighted.end()};
	}

	// What the player had highlighted, or the best candidates of a pick that is not the open one.
	std::vector<ObjectId> ChooseForPlayer(GameAction& action) const
	{
		const Player& player = action.owner.player;
		const bool isOpen = player.pickEvent.IsOpen() && player.pickEvent.uniqueId == action.State<PickEvent>().uniqueId;
		const std::vector<ObjectId> ids = isOpen ? player.pickEvent.currentTargets : IdsOf(GetWeightedTargets(action.owner));
		return ids.empty() ? IdsOf(player.availableActions->canSelectTarget) : ids;
	}

	static void PickedTarget(Player& player)
	{
		player.StopTargetPicking();
		player.LockInputs(kLockNone);
		player.CompileAndSendAvailableActions();
	}
};

// Offers a row of cards until its trigger is removed. Each pick gives that card, runs the children and costs a charge.
struct GivePreviewCardData : CompositeActionData {
	struct Row {
		std::vector<ObjectId> cards;

		// The card that was given at the end of a turn stays listed, and must not be given again.
		ObjectId givenUnasked;
	};

	CardSource cardSource = {};
	const VariableNameObject* cardDrawCount = nullptr;
	const VariableNameObject* drawCharges = nullptr;

	FIELDS_WITH_BASE(CompositeActionData, Required(cardSource), Required(cardDrawCount), Required(drawCharges))

	// One row lies before a player at a time; the trigger offers this one again after each pick.
	bool CanBeAdded(const GameAction& action) const override { return action.owner.player.previewCards.empty(); }

	void OnAddAction(GameAction& action) const override
	{
		if (action.initialized)
			return;

		// The graveyard offers copies, which bring their own rules along: one of them may be this.
		const OpenQuestion open(*this);
		Player& player = action.owner.player;
		const int count = ValueOf(action.owner, cardDrawCount);
		AddChildren(action);

		// An empty row could not be answered, and would lock the player out of their own turn.
		if (count > 0 && HasCardAt(0, player))
			player.LockInputs(kLockActing | kLockEndTurn);

		std::vector<ObjectId>& cards = action.State<Row>().cards;
		for (int i = 0; i < count && HasCardAt(i, player); ++i)
			cards.push_back(cardSource == CardSource::PlayerDeck ? player.DrawPreviewCardFromDeck(i)
																 : player.DrawPreviewCardFromGraveyard(i));
	}

	void OnRemoveAction(GameAction& action) const override
	{
		Player& player = action.owner.player;
		const std::vector<ObjectId>& cards = action.State<Row>().cards;
		RemoveChildren(action);
		player.LockInputs(kLockNone);
		player.RemovePreviewCard(cards);
		for (ObjectId id : cards)
			player.deck->CardToBottom(id);
		player.MakeWaitingDraws();
		player.CompileAndSendAvailableActions();
	}

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		const auto* turn = parameters.Meta<TurnOverParameterMetaData>();
		if (!turn)
			return false;

		// The end of a turn names no card, so it has to be settled whether or not there is a target.
		const Targets targets = action.GetTargets(parameters);
		Row& row = action.State<Row>();
		if (turn->turnEnded && !row.cards.empty())
			PickForPlayer(action, row);

		Card* picked = targets.empty() ? nullptr : targets.front()->As<Card>();
		if (!picked || std::ranges::find(row.cards, picked->id) == row.cards.end())
			return false;

		Give(*picked, row);
		action.PerformChildren(parameters);
		std::erase(row.cards, picked->id);
		action.owner.SubtractValue(IdOf(drawCharges), row.cards.empty() ? ValueOf(action.owner, drawCharges) : 1);
		return true;
	}

private:
	bool HasCardAt(int index, const Player& player) const
	{
		return cardSource == CardSource::PlayerDeck ? player.deck->CanPreview(index)
													: index < player.graveyard->GetGraveyardSize();
	}

	// All the charges go for the first card.
	void PickForPlayer(GameAction& action, Row& row) const
	{
		const ObjectId first = row.cards.front();
		const int charges = ValueOf(action.owner, drawCharges);
		for (int i = 0; i < charges; ++i)
			action.owner.player.PlayerPickPreviewCard(first, true);

		Card* card = action.sim.FindObject<Card>(first);
		if (card)
			Give(*card, row);
		row.givenUnasked = first;
		action.owner.SubtractValue(IdOf(drawCharges), charges);
		action.PerformChildren({.target = card, .from = card});
	}

	void Give(Card& card, const Row& row) const
	{
		if (card.id == row.givenUnasked)
			return;
		if (cardSource == CardSource::PlayerDeck)
			card.player.DrawCardFromPreview(card.id);
		else
			card.player.DrawCardFromGraveyard(*card.data);
	}
};

REGISTER_KINDS(PickTargetData, GivePreviewCardData);

} // namespace
} // namespace GameActions
