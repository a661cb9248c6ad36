#pragma once

#include "engine/core/task.h"
#include "simbridge/events/sim_event.h"
#include "simulation/ai/outlook.h"
#include "simulation/objects/variable_object.h"

#include <span>

struct AvailableActions;
struct CardData;
struct GameInfo;
struct PlayerState;
struct PlayfieldIndexParameterMetaData;

namespace SimBridge {
struct PlayerInfo;
}

// A choice of targets that a player was asked for.
struct PickEvent {
	static constexpr int kNone = -1;

	bool IsOpen() const { return uniqueId != kNone; }

	int uniqueId = kNone;

	// Whether fewer targets than the count may be picked.
	bool upto = false;
	int targetCount = 0;

	// Those highlighted so far.
	std::vector<ObjectId> currentTargets;
};

// A candidate of a pick, and how much the AI likes it.
struct WeightedTarget {
	ObjectId id;
	float weight = 0;
};

// How a card comes into the hand. The bus does not hear of a silent draw.
struct DrawOptions {
	bool instant = false;
	bool silent = false;
};

// Why a side gave up, unless by choice.
struct Concession {
	bool wasDeckOut = false;
	bool wasDisconnect = false;
};

namespace Simulation {

// One side of a match: its zones, its hero, and every command that it can give. A command that is
// refused changes nothing and returns false; it leaves a line in the log and, mostly, a record for the screen.
class Player final : public SimulationObject {
public:
	static constexpr KindRange kKinds = ObjectKind::Player;
	static constexpr int kWarningAtDeckCount = 3;

	Player(MatchSimulator& sim, int playerIndex, std::string vessaID);

	Player& Opponent() const;

	// It is this side's turn, and the turn is neither ended nor being handed over.
	bool IsPlayerTurn() const;

	// Both go by the last legal actions that were sent.
	bool IsPickingCards() const;
	bool IsPickingTargets() const;

	void WinGame() { hasWon = true; }
	bool HasWon() const;
	bool HasLost() const;

	void Log(std::string_view message) const;
	void LogTag(std::string_view tag, std::string_view message) const;

	// The value is the match screen's mask of locked inputs.
	void LockInputs(int inputLock);

	void SetPlayerHealth(int health);
	void SetPlayerGold(int gold);
	void SetPlayerPlimptonium(int value);
	void SetDrawDisabled(bool disabled);

	// Before the first turn (player_setup.cpp).

	// Checks the set-up, mends it in place, and builds the zones and the hero. The cards come later.
	Task<> ValidateAndInitializePlayer(SimBridge::PlayerInfo& playerInfo);
	void LoadSaveState(const PlayerState& saveState);
	void PlayerConfirmMap(bool vetoMap, int activeMapIndex);
	void PlayerReady();
	void PlayerMulliganCard(ObjectId cardObjectId);
	void PlayerConfirmHand();

	// Both are -1 once the hand is confirmed.
	int GetMulliganCount() const;
	int GetMulliganMax() const;

	// Ends the mulligan of a side that did not confirm by itself.
	void CloseMulligan();
	void StartMatch();

	// Commands of a turn (player_commands.cpp).

	bool PlayerPlayCard(ObjectId cardObjectId, int placeholderId, ObjectId targetId, int playFieldIndex);
	bool PlayerAttackWithMonkey(ObjectId monkeyUniqueId, ObjectId targetId);
	bool PlayerUseHeroAbility(ObjectId targetId, int abilityIndex);
	bool PlayerUseConsumable(ObjectId consumableId, ObjectId targetId);
	void PlayerProgressTurn();
	bool PlayerEndTurn(bool timeout = false);

	// Only on its turn, and only for a hero whose turns end that way.
	void PlayerFakeEndTurn();
	void PlayerTransitionReady(int currentRound, int currentPlayer);
	void PlayerConcede(Concession reason = {});
	void HoveredOverCard(ObjectId cardObjectId);
	void PlayEmote(int emoteId, int audioId, int voiceId);

	// Drawing and giving cards (player_cards.cpp).

	bool IsHandFull() const;
	bool CanDraw() const;

	// Without canDraw it only tells the player why not. While all that is left of the deck is on offer, the draw waits.
	void DrawCard(bool canDraw, DrawOptions options = {});
	void MakeWaitingDraws();
	void DrawCard(ObjectId cardObjectId);

	// A card with the hero's card back that is in no zone yet, and that the bus has not heard of.
	Card& CreateCard(const CardData& data);
	void AddCardToHand(CardId cardId);
	void AddCardToDeck(CardId cardId, int multiCardIndex, int multiCardTotal);
	void AddCardToDeck(CardId cardId, int position);

	// The first needs CanDraw, the second only room in the hand.
	void AddCardToHand(Card& card);
	void ReturnCardToHand(Card& card);
	void PlayerDiscardHand();

	// Choices in the middle of an action (player_picks.cpp).

	// Also stores the pick as the pending one.
	void StartTargetPicking(const PickEvent& pick, std::vector<WeightedTarget> targets, ObjectId source);
	void StopTargetPicking();

	// The answer, and what is highlighted meanwhile. Both need an open pick, and name each candidate at most once.
	bool PlayerPickTargets(std::span<const ObjectId> objectIds);
	bool SendNewTargetPicked(std::span<const ObjectId> objectIds);

	// These put a card on offer and return its id; the default id when the index names none.
	ObjectId DrawPreviewCardFromDeck(int index);
	ObjectId DrawPreviewCardFromGraveyard(int index);
	void RemovePreviewCard(std::span<const ObjectId> ids);

	// The answer; it must name a card that is still on offer. A silent one fires nothing and leaves the card on offer.
	bool PlayerPickPreviewCard(ObjectId cardObjectId, bool silent = false);

	// These give the chosen card, whatever the hand's limit.
	void DrawCardFromPreview(ObjectId cardObjectId);
	bool IsOnOffer(ObjectId cardObjectId) const { return std::ranges::count(offeredCards, cardObjectId) > 0; }
	void DrawCardFromGraveyard(const CardData& data);

	// What the player may do now (legal_actions.cpp). Rules that roll a chance are asked too, so compiling
	// once more or once less changes the match.
	void CompileAndSendAvailableActions();

	// Looks anew only when something has happened since the last time.
	const Outlook& GetOutlook();

	const int playerIndex;
	const std::string vessaID;

	// Null until the set-up was checked.
	Deck* deck = nullptr;
	Hand* hand = nullptr;
	PlayField* playField = nullptr;
	Graveyard* graveyard = nullptr;
	Hero* hero = nullptr;

	// The last record that was sent; never null. Copy the pointer to keep it across a command.
	std::shared_ptr<const AvailableActions> availableActions;

	PickEvent pickEvent;
	std::vector<WeightedTarget> selectableTargets;

	// The deck cards that must be chosen from before play goes on.
	std::vector<Card*> previewCards;

	// Every card that a pick may still name, also those from the graveyard and those left after a first pick.
	std::vector<ObjectId> offeredCards;

	// From the start of its turn until it ends the turn or concedes.
	bool isActive = false;
	bool hasWon = false;

private:
	// Why no acting command can be taken now; null when one can.
	const char* WhyNotReady() const;
	const char* WhyNotPlayable(Card* card, VariableObject* target, int playFieldIndex);
	const char* WhyNoAttack(Monkey* monkey, VariableObject* target);
	const char* WhyNoAbility(VariableObject* target, int abilityIndex);
	const char* WhyNotUsable(Consumable* consumable, VariableObject* target);
	bool MayAct() const;
	void PlayCard(Card& card, VariableObject* target, const PlayfieldIndexParameterMetaData& drop);
	void RunFakeEndTurn();

	// The death and end checks, then new legal actions.
	void FinishCommand();

	// Once the record of the start has left. Mostly nothing else has happened since the last command, and its actions still hold.
	void SendAvailableActionsAtStartOfPlay();

	void SendCannotDraw();
	ObjectId OfferCard(Card& card);
	std::optional<Targets> ResolvePickedTargets(std::span<const ObjectId> objectIds);
	void ReturnMulliganedCards();

	// Set aside by the mulligan; absent once the hand is confirmed.
	std::optional<std::vector<Card*>> mulliganedCards{std::in_place};
	int prevDrawValue = 0;

	std::vector<DrawOptions> waitingDraws;

	// The last legal actions as they were sent, and up to which of the match's happenings they hold.
	static constexpr int64_t kNever = -2;
	SimEventPtr sentActions;
	int64_t actionsHoldAt = kNever;

	Outlook outlook;
	int64_t outlookHoldsAt = kNever;
};

} // namespace Simulation
