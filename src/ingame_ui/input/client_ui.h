#pragma once

#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/input/grab.h"
#include "ingame_ui/input/input_controller.h"
#include "ingame_ui/input/refusals.h"
#include "ingame_ui/input/sent_uses.h"
#include "ingame_ui/input/target_highlights.h"

class AbilityDescription;
class BoxCollider;
class Button;
class ConsumableBeltUI;
class QMTransform;
class HoverCards;
class PreMatch;
class RefusalNote;
class TargetPicker;
class Toggle;
class TurnControls;
class VictoryConditionPanel;

// The local player's half: all that a half shows, and the pointer that turns into commands. It decides who may act and
// when; the grabs, the picker and the panels do the rest. Its template is "match/client_half".
class ClientUI : public PlayerUI {
public:
	// The last closes the screen's side panels.
	Task<> Init(std::shared_ptr<ClientBridge> clientBridge, int playerNumber, bool flipEntities, GameType gameType,
		Ref<PlayerUI> opponent, bool isTutorial, std::function<void()> hideOptionsMenu);
	Task<> SetStartingValues(std::string playerName, const HeroData* data, ObjectId id, VariableMap modifiedVariables,
		std::vector<CosmeticId> cosmetics) override;
	std::vector<SceneObject*> GetUITransforms() const override;

	// The course of the match.

	void MatchStart(
		std::span<const StartMatchPlayerValues> playerStartingValues, int playerIndex, bool isFirstPlayer, int mapIndex) override;
	void MatchLoaded() override;
	void WaitingForHandConfirmation(int mulliganCount, int mulliganMax, bool hasConfirmed) override;
	void UpdateMulligan(int mulliganCount, int mulliganMax) override;
	void PlayersReady() override;
	void StartTurn(int round, int playerTurn) override;
	void OpponentStartTurn(int round, int playerTurn) override;
	void EndTurn() override;
	void PlayerTransitionReady() override;
	void EndTurnCancelled() override;
	void OnGameOver() override;
	void OnAvailableActionsChanged() override;

	// What only this half shows.

	Task<> AddCard(Ref<Cards::Card> card, int deckSize, bool instant) override;
	Task<> AddVictoryCondition(ObjectId id, int dataId, VariableMap variables) override;
	Task<> RemoveVictoryCondition(ObjectId id) override;
	Task<> RemoveAllVictoryConditions() override;
	InGameUI::VictoryCondition* GetVictoryCondition(ObjectId id) override;
	Task<> UpdatedVictoryConditions() override;
	Task<> AddConsumable(ObjectId id, int consumableDataId) override;
	ConsumableUI* GetConsumable(ObjectId id) override;
	Task<> RemoveConsumable(ObjectId id) override;

	// Acting.

	// From the wish to end the turn until it has come round again. The other screen may be slower to take it up, and legal
	// actions that still wait in the queue must not give it back.
	bool hasGivenUpTurn = false;

	// True during a drag, and from a command until the records that answer it say that it is over.
	bool IsPerformingAction() const { return awaitingAnswer || (grab && grab->IsDragging()); }
	void SetPerformingAction(bool value) override;

	// The ability is off the offer until the match has answered.
	void AwaitAnswerTo(int ability);
	void OnUseAnswered(int ability, bool isDenied) override;
	bool IsHoldingSomething() const { return grab != nullptr; }

	// Puts back what is held. Returns whether there was anything.
	bool CallOff();

	void StartTargetPicking(std::vector<ObjectId> availableTargets, ObjectId pickerSource, int maxTargetCount, bool upto);
	void StopTargetPicking();

	// The hand comes forward only when it holds a card.
	void ShowHand();
	void HideHand();

	// Whether the belt stands where the hand was.
	bool IsShowingConsumables() const { return showingConsumables; }

	// Hovering. The first shows nothing during an action or under the lock, and neither does once the match is over.

	void OnHoveredOverCard(ObjectId objectId, const CardData* card, const VariableMap& variables, Vector3 objectPosition,
		const std::vector<int64_t>& infos, const std::vector<CosmeticId>& cosmetics);
	void ShowHoverCard(ObjectId objectId, const CardData* card, const VariableMap& variables, Vector3 objectPosition,
		const std::vector<int64_t>& infos, const std::vector<CosmeticId>& cosmetics, int markerId);
	void OnHoveredOffCard(ObjectId objectId) { HideHoverCard(objectId); }
	void HideHoverCard(ObjectId objectId);
	Task<> ShowMarker(int markerId);
	void HideMarkers();
	Task<> ShowPlimpLimitReachedAsync();

	// A hand card was taken up, and was let go, played or not.
	Event<CardId> onGrabbedCard;
	Event<> onReleasedCard;

	Ref<PreMatch> preGame;

	// The controls that appear when the turns begin.
	Ref<SceneObject> inGame;
	Ref<TurnControls> turnControls;
	Ref<TargetPicker> targetPicker;
	Ref<RefusalNote> refusalNote;
	Ref<AbilityDescription> heroDescription;
	Ref<AbilityDescription> opponentHeroDescription;
	Ref<HoverCards> hoverCards;
	Ref<ConsumableBeltUI> consumableBeltUI;

	// The belt's button, which is there while the belt holds something. Its animator hears the bools "CardIcon", which says that
	// it leads back to the hand, and "Ready".
	Ref<Button> showConsumables;
	Ref<Animator> showConsumablesAnim;

	// The belt and the hand take turns at the lower edge of the screen.
	Ref<QMTransform> consumableQMTransform;
	Ref<QMTransform> handQMTransform;
	Ref<VictoryConditionPanel> victoryConditionPanel;

	// A unit's card is over the board while the pointer is over this.
	Ref<BoxCollider> playAreaCollider;

	// The graveyard's numbers, which the hero keeps up to date, and the panel among them that shows on request.
	Ref<SceneObject> playerGraveUIContainer;
	Ref<SceneObject> cardsInfoPanel;

	// These lie in the screen's options panel, so the scene names them: "ClientUI": {"concedeBtn": "concedeBtn", ...}.
	Ref<Button> concedeBtn;
	Ref<Toggle> toggleAutoAttackBtn;
	Ref<Toggle> toggleMobileScaleBtn;

	FieldView Fields() const override;

protected:
	void OnUpdate() override;

private:
	// client_ui.cpp
	void LetHeroesAnswer(bool answer);
	void ShowOwnTurn();
	void GiveUpTurn();
	void UpdatePlayfield();

	// client_ui_buttons.cpp
	void BindButtons();
	void SendAutoAttack();
	void EndTurnClicked();
	void ProgressTurnClicked();
	void OpenConcedeConfirm();
	void ConcedeClicked();
	void ToggleConsumables();
	void PutBeltAway();
	void UpdateBeltButton();

	// client_ui_pointer.cpp
	void BindGrabs();
	void OnGrabbedCard(Cards::Card& card);
	void OnGrabbedMonkey(InGameUI::Monkey& monkey);
	void OnGrabbedHeroAbility(int abilityIndex);
	void OnGrabbedConsumable(ConsumableUI& consumable);
	bool MayGrab(InputLockType action);
	bool TakePress();
	bool SlidesAlongHand() const;
	bool IsChoosing() const;
	void Refuse(Refusal refusal, Cards::Card* card = nullptr);
	void Tell(Refusal refusal) const;
	void TapBoard();
	void UpdatePress();
	void UpdateBell();
	void UpdateGrab();
	void CancelGrab();
	void EndGrab();
	void UpdateHighlights();

	// client_ui_hover.cpp
	void BindHovers();
	void HideHovers();
	void UpdateHovers();
	void OnHoveredCard(Cards::Card& card);
	void OffHoveredCard(Cards::Card& card);
	void DescribeAbility(AbilityDescription& panel, bool hovered, const std::string& title, const std::string& text, int cost);
	void PreviewCard(const Cards::Card* card);

	Ref<PlayerUI> opponentUI;
	std::function<void()> HideOptionsMenu;
	std::vector<std::shared_ptr<InGameUI::VictoryCondition>> victoryConditions;
	bool tutorialGame = false;
	bool gameOver = false;
	bool showingConsumables = false;

	// The match has ended the turn. The refusal of a wish that came too late must not give it back either.
	bool endIsConfirmed = false;

	std::unique_ptr<Grab> grab;
	TargetHighlights highlights;
	bool awaitingAnswer = false;
	SentUses sentUses;

	// What the match allowed last. It may not have heard yet of those uses, or that the turn was given up.
	AvailableActions allowedActions;

	// The ability that the last press on one has used without a target, or 0, and when that press was.
	std::pair<int, TimeSpan> lastTap;

	// When the bell last ended a turn.
	TimeSpan lastTurnEnd = {};

	Ref<Cards::Card> currHoveredCard;
	Ref<Cards::Card> currGrabbedCard;
	Ref<Cards::Card> sentCard;

	// Whether the press hit only the board, or a card that was just played, and the held pointer has come to nothing since.
	bool pressMissed = false;

	// Where the held pointer came to the last card, until it leaves the hand.
	std::optional<Vector2> slidesFrom;

	bool isHoveringGraveInfo = false;

	// Whether cards and descriptions could be shown in the last frame.
	bool mayHover = true;
};
