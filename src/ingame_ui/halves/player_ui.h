#pragma once

#include "common/records/asset_references.h"
#include "ingame_ui/cards/hand_transform.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "simbridge/model/available_actions.h"

class ConsumableUI;
class EmoteUI;
class PlayerDeckUI;
class QM_TextUI;
class Tooltip;
struct HeroData;
struct StartMatchPlayerValues;

// One player's half of the match screen: hand, play field, preview row, hero, name plate and deck. Event records change a
// side through it. As it stands it is the opponent's; ClientUI adds what only the local player has.
class PlayerUI : public Component {
public:
	// Ends when the hero, the name plate and the deck are there.
	Task<> Init(std::shared_ptr<ClientBridge> clientBridge, int playerNumber, bool flipEntities, GameType gameType);

	virtual Task<> SetStartingValues(std::string playerName, const HeroData* data, ObjectId id, VariableMap modifiedVariables,
		std::vector<CosmeticId> cosmetics);
	void SetSeasonData(int seasonNumber, int tier, int innerTier);

	// Below these the hero finds what shows its variables.
	virtual std::vector<SceneObject*> GetUITransforms() const;

	HeroUI* GetHeroUI() const;
	const std::vector<CosmeticId>& GetActiveCosmetics() const { return activeCosmetics; }

	// The course of the match.

	virtual void MatchStart(std::span<const StartMatchPlayerValues> /*playerStartingValues*/, int /*playerIndex*/,
		bool /*isFirstPlayer*/, int /*mapIndex*/)
	{}
	virtual void MatchLoaded() {}
	virtual void WaitingForHandConfirmation(int /*mulliganCount*/, int /*mulliganMax*/, bool /*hasConfirmed*/) {}
	virtual void UpdateMulligan(int /*mulliganCount*/, int /*mulliganMax*/) {}
	virtual void PlayersReady() {}
	virtual void StartTurn(int round, int playerTurn);
	virtual void OpponentStartTurn(int round, int playerTurn);
	virtual void EndTurn() {}
	virtual void PlayerTransitionReady() {}
	virtual void EndTurnCancelled() { hasEndedTurn = false; }
	virtual void OnGameOver() {}
	virtual void OnAvailableActionsChanged() {}
	virtual void SetPerformingAction(bool /*value*/) {}

	// The match has let the player use the ability, or has not.
	virtual void OnUseAnswered(int /*ability*/, bool /*isDenied*/) {}

	// Replaces the whole mask of InputController.
	void LockInputs(int inputLock);
	bool PlayEmote(int emoteId);

	// Shows a warning over the hand, and ends when it goes.
	Task<> ShowHandMessage(std::string locs);

	// Objectives and consumables, which only the local half shows.

	virtual Task<> AddVictoryCondition(ObjectId /*id*/, int /*dataId*/, VariableMap /*variables*/) { return {}; }
	virtual Task<> RemoveVictoryCondition(ObjectId /*id*/) { return {}; }
	virtual Task<> RemoveAllVictoryConditions() { return {}; }
	virtual InGameUI::VictoryCondition* GetVictoryCondition(ObjectId /*id*/) { return nullptr; }
	virtual Task<> UpdatedVictoryConditions() { return {}; }

	virtual Task<> AddConsumable(ObjectId /*id*/, int /*consumableDataId*/) { return {}; }
	virtual ConsumableUI* GetConsumable(ObjectId /*id*/) { return nullptr; }
	virtual Task<> RemoveConsumable(ObjectId /*id*/) { return {}; }

	// Cards.

	// The card lies on the deck. Null when the half went meanwhile; fails for a card that the catalogue lacks.
	Task<Ref<Cards::Card>> CreateCard(
		ObjectId id, CardId cardId, VariableMap changedVariables, std::vector<CosmeticId> cosmetics);

	// Draws the card into the hand.
	virtual Task<> AddCard(Ref<Cards::Card> card, int deckSize, bool instant);
	void MoveCardToHand(Cards::Card& card);

	// Shows the card, turns it over and flies it into the deck, where it ends. The first of one's own batch takes its time.
	Task<> AddCardToDeck(Ref<Cards::Card> card, int multiCardIndex, bool playerCard);

	// The cards glide to the deck, and are still there afterwards.
	Task<> SendCardToDeck(std::vector<Ref<Cards::Card>> cards);
	void DestroyCard(Cards::Card& card);

	// The board; see PlayFieldUI.

	Task<> AddPlimp(CardId cardId, ObjectId id, VariableMap variables, std::vector<CosmeticId> cosmetics, int placeholderId);
	Task<> AddMonkey(
		CardId cardId, ObjectId id, VariableMap variables, std::vector<CosmeticId> cosmetics, int playFieldPosition, bool silent);
	Task<> AddPlimpBlocker(int64_t blockedDataId, ObjectId id, int index);
	Task<> AddMonkeyBlocker(int64_t blockedDataId, ObjectId id, int index);
	Task<> ReplaceMonkey(ObjectId id);
	Task<> MoveMonkey(ObjectId id, int playfieldPosition);
	Task<> AddTrap(int64_t dataId, ObjectId id, VariableMap variables, int playFieldPosition);
	Task<> ReplaceTrap(ObjectId id);

	// What the player may do now: nothing, once the turn was given up.
	AvailableActions availableActions;
	int playerId = 0;

	// Also before the first turn and during the other player's.
	bool hasEndedTurn = true;

	bool hasProgressed = false;
	bool opponentTurn = true;
	int currentRound = 0;
	int currentTurn = 0;

	// Until all that the card set off has been shown.
	bool isPlayingCard = false;

	std::shared_ptr<ClientBridge> bridge;
	Ref<HeroUI> heroUI;
	Ref<NameUI> playerNameUI;
	Ref<PlayerDeckUI> playerDeckUI;
	Ref<DeckUI> deckUI;

	Ref<HandUI> handUI;
	Ref<PlayFieldUI> playFieldUI;
	Ref<CardPreviewUI> cardPreviewUI;
	Ref<EmoteUI> emoteUI;

	// Poses of cards: on the deck, and shown to the left, in the middle and to the right.
	Ref<SceneObject> cardSpawnLocation;
	Ref<SceneObject> playCardHolderLeft;
	Ref<SceneObject> playCardHolderCenter;
	Ref<SceneObject> playCardHolderRight;

	Ref<SceneObject> handMessage;
	Ref<QM_TextUI> handFullText;
	Ref<Tooltip> tooltip;

	TemplateReference playerHeroUITemplate, playerBossUITemplate;
	TemplateReference playerNameUITemplate, playerBossNameUITemplate;
	TemplateReference playerDeckUITemplate, playerBossDeckUITemplate;
	Ref<SceneObject> playerHeroContainer;
	Ref<SceneObject> playerHeroUIContainer;
	Ref<SceneObject> playerNameUIContainer;
	Ref<SceneObject> playerDeckUIContainer;

	FieldView Fields() const override;

private:
	Task<> LoadUIElements(GameType gameType, bool flipEntities);

	// Face down on the deck.
	HandTransform DeckPose() const;

	std::vector<CosmeticId> activeCosmetics;
	int handMessagesShown = 0;
};
