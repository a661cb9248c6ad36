// The local half's answers to the records: its set-up, the course of the match, objectives and consumables.

#include "ingame_ui/input/client_ui.h"

#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/toggle.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/animation/screen_fit.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card_cues.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/cards/hover_cards.h"
#include "ingame_ui/halves/consumable_belt.h"
#include "ingame_ui/halves/deck_ui.h"
#include "ingame_ui/input/action_checks.h"
#include "ingame_ui/input/greeting.h"
#include "ingame_ui/input/refusal_note.h"
#include "ingame_ui/input/target_picker.h"
#include "ingame_ui/input/turn_controls.h"
#include "ingame_ui/panels/emotes.h"
#include "ingame_ui/panels/objectives.h"
#include "ingame_ui/panels/pre_match.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "simbridge/client/client_bridge.h"

namespace {

constexpr int kDrawnCardMilliseconds = 1000;

} // namespace

// Those marked Optional may be missing from the scene, so concedeBtn is tested before each use
// here.
FIELDS_OF(ClientUI, PlayerUI, preGame, inGame, turnControls, targetPicker, refusalNote, heroDescription, opponentHeroDescription,
	hoverCards, consumableBeltUI, showConsumables, showConsumablesAnim, consumableQMTransform, handQMTransform,
	victoryConditionPanel, playAreaCollider, playerGraveUIContainer, cardsInfoPanel, Optional(concedeBtn),
	Optional(toggleAutoAttackBtn), Optional(toggleMobileScaleBtn))

Task<> ClientUI::Init(std::shared_ptr<ClientBridge> clientBridge, int playerNumber, bool flipEntities, GameType gameType,
	Ref<PlayerUI> opponent, bool isTutorial, std::function<void()> hideOptionsMenu)
{
	opponentUI = opponent;
	tutorialGame = isTutorial;
	HideOptionsMenu = std::move(hideOptionsMenu);
	// The controls stay hidden until PlayersReady, which also takes their being active as the sign
	// that it has already run.
	inGame->SetActive(false);
	if (concedeBtn)
		concedeBtn->interactable = false;
	victoryConditionPanel->Init();

	co_await PlayerUI::Init(std::move(clientBridge), playerNumber, flipEntities, gameType);
	// The half may be destroyed during the wait, so no member may be touched before this test.
	if (!Exists())
		co_return;

	consumableBeltUI->Init(*this);
	targetPicker->Init(*this);
	// From here on the bridge is the member: the parameter was moved into the base's Init.
	preGame->Init(bridge, *handUI);
	playFieldUI->SetPlayArea(playAreaCollider);
	for (const char* name : {"GoldUIMarker", "EconomyUIMarker"})
		hoverCards->AddMarkerLocation(playerDeckUI->Object().FindDescendant(name));
	BindButtons();
}

Task<> ClientUI::SetStartingValues(
	std::string playerName, const HeroData* data, ObjectId id, VariableMap modifiedVariables, std::vector<CosmeticId> cosmetics)
{
	// The cosmetics are copied and not moved, because the emote picker needs them after the wait.
	co_await PlayerUI::SetStartingValues(std::move(playerName), data, id, std::move(modifiedVariables), cosmetics);
	if (auto* picker = dynamic_cast<PlayerEmoteUI*>(emoteUI.Get()))
		picker->SetStartingData(cosmetics);
}

std::vector<SceneObject*> ClientUI::GetUITransforms() const
{
	std::vector<SceneObject*> containers = PlayerUI::GetUITransforms();
	containers.push_back(playerGraveUIContainer);
	return containers;
}

void ClientUI::MatchStart(std::span<const StartMatchPlayerValues> playerStartingValues, int playerIndex, bool isFirstPlayer, int)
{
	preGame->MatchStart(playerStartingValues, playerIndex, isFirstPlayer);
	SendAutoAttack();
	HideHand();
}

void ClientUI::MatchLoaded()
{
	preGame->LoadMatch();
	SendAutoAttack();
	HideHand();
}

void ClientUI::WaitingForHandConfirmation(int mulliganCount, int mulliganMax, bool hasConfirmed)
{
	preGame->WaitingForHandConfirmation(mulliganCount, mulliganMax, hasConfirmed);
	LetHeroesAnswer(false);
}

// Under the veil of the opening hand they do not.
void ClientUI::LetHeroesAnswer(bool answer)
{
	// The opponent's half and either hero's button may be missing, and are passed over. The casts
	// give both pointers one type, which the list needs.
	for (const PlayerUI* half : {static_cast<const PlayerUI*>(this), static_cast<const PlayerUI*>(opponentUI.Get())}) {
		if (half && half->heroUI->heroButton)
			half->heroUI->heroButton->interactable = answer;
	}
}

void ClientUI::UpdateMulligan(int mulliganCount, int mulliganMax)
{
	preGame->UpdateMulliganCards(mulliganCount, mulliganMax);
}

void ClientUI::PlayersReady()
{
	// A second call must not bind the grabs and hovers again or repeat the greeting.
	if (inGame->IsActive())
		return;

	preGame->PlayersReady();
	// The cards may still be locked to their places in the row of the opening hand. This lets them
	// go to the hand.
	for (Cards::Card* card : handUI->GetCards())
		card->handSpacer->ReleaseLockedPosition();
	inGame->SetActive(true);
	victoryConditionPanel->Object().GetComponent<CanvasGroup>()->alpha = 1;
	LetHeroesAnswer(true);
	BindGrabs();
	BindHovers();
	if (!tutorialGame)
		PlayGreetingSound(this, opponentUI);
}

void ClientUI::StartTurn(int round, int playerTurn)
{
	PlayerUI::StartTurn(round, playerTurn);
	SetPerformingAction(false);
	// The uses are cleared before ShowOwnTurn, whose UpdatePlayfield would otherwise still take
	// those of the last turn off the offer.
	sentUses.Clear();
	PutBeltAway();
	ShowOwnTurn();
}

void ClientUI::ShowOwnTurn()
{
	// Both flags fall before UpdatePlayfield runs, since it offers nothing while hasGivenUpTurn is
	// set.
	hasGivenUpTurn = endIsConfirmed = false;
	turnControls->ShowTurn(TurnControls::Whose::Player);
	turnControls->ShowActions(allowedActions, hasEndedTurn);
	UpdatePlayfield();
}

void ClientUI::EndTurn()
{
	// This tells an end that the match has declared from a mere wish, which goes through
	// GiveUpTurn alone and can still be cancelled.
	endIsConfirmed = true;
	GiveUpTurn();
}

void ClientUI::GiveUpTurn()
{
	// hasEndedTurn is what the turn controls are shown, and hasGivenUpTurn makes UpdatePlayfield
	// empty the offer.
	hasEndedTurn = hasGivenUpTurn = true;
	PutBeltAway();
	turnControls->ShowTurn(TurnControls::Whose::Opponent);
	turnControls->ShowActions(allowedActions, hasEndedTurn);
	UpdatePlayfield();
}

void ClientUI::OpponentStartTurn(int round, int playerTurn)
{
	PlayerUI::OpponentStartTurn(round, playerTurn);
	SetPerformingAction(false);
	turnControls->ShowTurn(TurnControls::Whose::Opponent);
	turnControls->ShowActions(allowedActions, hasEndedTurn);
}

void ClientUI::PlayerTransitionReady()
{
	bridge->PlayerTransitionReady(currentRound, currentTurn);
}

void ClientUI::EndTurnCancelled()
{
	// A cancellation that arrives in the opponent's turn, or after EndTurn, is too late. To obey
	// it would show the player a turn that is over.
	if (opponentTurn || endIsConfirmed)
		return;
	PlayerUI::EndTurnCancelled();
	ShowOwnTurn();
}

void ClientUI::OnGameOver()
{
	gameOver = true;
	// What is held goes back while the controls are still active. They are switched off further
	// down.
	CancelGrab();
	StopTargetPicking();
	highlights.Show({});
	hoverCards->HideAllHoverCards();
	cardPreviewUI->Clear();
	opponentUI->cardPreviewUI->Clear();
	inGame->SetActive(false);
	preGame->Object().SetActive(false);
	if (auto* picker = dynamic_cast<PlayerEmoteUI*>(emoteUI.Get()))
		picker->emoteSelectPopup->SetActive(false);
	InputController::SetInputLock(InputLockType::None);
}

void ClientUI::OnAvailableActionsChanged()
{
	// The copy must be taken first: UpdatePlayfield overwrites availableActions with a filtered
	// version, and allowedActions keeps the full one.
	allowedActions = availableActions;
	// The new offer takes the place of the uses that OnUseAnswered has accepted, so they need not
	// be held back any longer.
	sentUses.DropAccepted();
	for (InGameUI::Monkey* monkey : playFieldUI->Monkeys())
		monkey->isNew = false;
	// The player's wish outweighs the match here. If the match still names this player as active
	// after the turn was given up, the turn counts as ended.
	hasEndedTurn = hasGivenUpTurn || !allowedActions.isActivePlayer;
	turnControls->ShowActions(allowedActions, hasEndedTurn);
	if (concedeBtn)
		concedeBtn->interactable = allowedActions.canConcede;
	UpdatePlayfield();
}

void ClientUI::AwaitAnswerTo(int ability)
{
	sentUses.Add(ability);
	lastTap.first = ability;
	// The display is renewed at once, so the ability cannot be used a second time before the
	// answer.
	UpdatePlayfield();
}

void ClientUI::OnUseAnswered(int ability, bool isDenied)
{
	// An accepted use needs no new display: OnAvailableActionsChanged drops it when the next offer
	// comes. A refused one is given back at once below.
	if (!isDenied)
		return sentUses.Accept(ability);
	sentUses.Refuse(ability);
	UpdatePlayfield();
}

void ClientUI::UpdatePlayfield()
{
	// The offer is worked out anew from allowedActions each time, so a change made straight to
	// availableActions is lost here. It must come before the calls below: isUsable reads it, and
	// so do the grabs.
	availableActions = hasGivenUpTurn ? AvailableActions() : sentUses.Without(allowedActions);
	const auto isUsable = [&](int ability) { return ActionChecks::CanUseHeroPower(availableActions, ability) != nullptr; };
	heroUI->UpdateAbilityTargets(isUsable(1), isUsable(2), isUsable(3));
	handUI->UpdateHand();
	playFieldUI->UpdateMonkeys();
	playFieldUI->UpdatePlimps();
	consumableBeltUI->UpdateConsumables();
	showConsumablesAnim->SetBool("Ready", availableActions.CanUseAnyConsumable());
	// Nobody waits for this task, so the display may still be changing when this method returns.
	TaskExtensions::RunAsync(heroUI->UpdateDisplay());
}

Task<> ClientUI::AddCard(Ref<Cards::Card> card, int deckSize, bool instant)
{
	co_await PlayerUI::AddCard(card, deckSize, instant);
	// Both the half and the card may have gone during the wait.
	if (!Exists() || !card)
		co_return;
	if (instant) {
		card->handSpacer->InstantTransmition();
		co_return;
	}

	// Before the turns begin, the row of the opening hand shows it.
	if (!InGameUI::IsInitialized() || preGame->IsLayingOutCards())
		co_return;
	card->handSpacer->HoldUp(HandTransform::Of(*playCardHolderLeft).Scaled(CardCues::RaisedScale()));
	// The card may be gone after this pause, so it is tested again before its lock is released.
	co_await Playback::LingerInFull(kDrawnCardMilliseconds);
	if (card)
		card->handSpacer->ReleaseLockedPosition();
}

Task<> ClientUI::AddVictoryCondition(ObjectId id, int dataId, VariableMap variables)
{
	const VictoryConditionData* data = AllData::Get().allVictoryConditionsData.GetVictoryConditionWithId(dataId);
	// An unknown id is logged, and neither the list nor the panel gets an entry.
	if (!data) {
		QMDebug::LogError(fmt::format("There is no victory condition with the id {}", dataId));
		return {};
	}
	// The list holds shared pointers, so this reference stays good when the list grows.
	InGameUI::VictoryCondition& objective = *victoryConditions.emplace_back(std::make_shared<InGameUI::VictoryCondition>());
	objective.Init(playerId, id, *data, variables);
	victoryConditionPanel->AddVictoryCondition(objective);
	return {};
}

Task<> ClientUI::RemoveVictoryCondition(ObjectId id)
{
	// An id that is not in the list erases nothing, and the panel is still told.
	std::erase_if(victoryConditions, [&](const auto& objective) { return objective->GetId() == id; });
	victoryConditionPanel->RemoveVictoryCondition(id);
	return {};
}

Task<> ClientUI::RemoveAllVictoryConditions()
{
	victoryConditions.clear();
	victoryConditionPanel->RemoveAllVictoyConditions();
	return {};
}

InGameUI::VictoryCondition* ClientUI::GetVictoryCondition(ObjectId id)
{
	const auto found = std::ranges::find(victoryConditions, id, &InGameUI::VictoryCondition::GetId);
	// The pointer is borrowed from the list and must not be kept past the objective's removal. An
	// unknown id gives null.
	return found == victoryConditions.end() ? nullptr : found->get();
}

Task<> ClientUI::UpdatedVictoryConditions()
{
	// The panel does not read the list itself. It is handed each objective's id and present
	// variables.
	for (const auto& objective : victoryConditions)
		victoryConditionPanel->UpdateVictoryCondition(objective->GetId(), objective->Variables());
	return {};
}

Task<> ClientUI::AddConsumable(ObjectId id, int consumableDataId)
{
	co_await consumableBeltUI->AddConsumable(id, consumableDataId);
	// The button is brought up to date after the wait, when the belt has its new content, and if
	// the half is still there.
	if (Exists())
		UpdateBeltButton();
}

ConsumableUI* ClientUI::GetConsumable(ObjectId id)
{
	return consumableBeltUI->GetConsumable(id);
}

Task<> ClientUI::RemoveConsumable(ObjectId id)
{
	consumableBeltUI->RemoveConsumable(id);
	// This comes after the removal, so that the button can go when the last consumable does.
	UpdateBeltButton();
	return {};
}

REGISTER_KINDS(ClientUI);
