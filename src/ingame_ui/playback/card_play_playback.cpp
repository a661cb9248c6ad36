// A card is played. Its player's screen confirms or refuses the drag that it already shows; the other screen reveals the
// card and walks it onto the board.

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "data/card_id.h"
#include "ingame_ui/animation/follow_parent.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/board/placeholder.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card_builder.h"
#include "ingame_ui/cards/card_cues.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/input/greeting.h"
#include "ingame_ui/input/input_controller.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/screen/history_text.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/play_events.h"

namespace {

constexpr std::string_view kActionName = "Play Card";
constexpr int kNoAudio = -1;

constexpr int kConfirmMilliseconds = 100;

// The opponent's card is held up to be read, and for the last part of that time its place on the board is marked.
constexpr int kReadMilliseconds = 1000;
constexpr int kMarkMilliseconds = 500;
constexpr int kLandMilliseconds = 500;
constexpr float kPlaceholderSeconds = 2;
constexpr float kMobileRevealScale = 1.8f;

// The opponent's cards lie the other way round.
constexpr float kHalfTurn = 180;

// Null for any other kind of card.
const PowerArtData* PowerArtOf(const Cards::Card& card)
{
	return dynamic_cast<const PowerArtData*>(card.cardData->cardArtData);
}

void ReturnForNextCharge(Cards::Card& card)
{
	card.handSpacer->ReleaseLockedPosition();
	card.HideInfos();
	card.handSpacer->SetPositionUnderTarget();
	card.HideCard(false);
}

// A rule that takes a card out of a hand shows it as if it were played, though it may do so for the other player.
bool IsTakenByOther(int playerNumber, InGameUI& screen)
{
	return screen.GetPlayerUI(1 - playerNumber)->isPlayingCard && !screen.GetPlayerUI(playerNumber)->isPlayingCard;
}

void AddToHistory(int playerNumber, const CardData& card, bool isTaken)
{
	InGameUI::AddHistoryEntry(isTaken ? "HistoryMessageCardTaken" : "HistoryMessagePlayedCard", HistoryText::Player(playerNumber),
		HistoryText::Card(card));
}

Task<> DoAction(const StartPlayCardEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	if (!half->handUI->GetCard(event.cardObjectId))
		QMDebug::LogError("No such card found in hand");

	half->isPlayingCard = true;
	AnalyticsManager::SetTurnAction(event.actionIndex);
	if (screen.Bridge().IsClientPlayer(event.playerNumber)) {
		AnalyticsManager::StartTurnAction(kActionName);
	} else {
		Playback::EndPause();
		Playback::BeginOpponentsAct();
	}
	return {};
}

Task<> DoAction(const EndPlayCardEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	half->SetPerformingAction(false);
	half->isPlayingCard = false;
	if (screen.Bridge().IsClientPlayer(event.playerNumber))
		AnalyticsManager::EndTurnAction(kActionName);
	return {};
}

// No end record follows a refusal, so this ends the action too.
Task<> RefusePlay(Ref<PlayerUI> half, Ref<Cards::Card> card, int placeholderId)
{
	if (const PowerArtData* power = card ? PowerArtOf(*card) : nullptr)
		co_await card->PlayCue(power->playCardAnimInvalid);
	if (!half)
		co_return;

	half->playFieldUI->SetPlaceholderValid(placeholderId, false);
	half->playFieldUI->HideCardPlaceholder(placeholderId, 0);
	half->SetPerformingAction(false);
	if (card) {
		card->handSpacer->ReleaseLockedPosition();
		card->HideCard(false);
	}
}

Task<> ConfirmPlay(const PlayerPlayCardEvent& event, Ref<PlayerUI> half, Ref<Cards::Card> card, bool isTaken)
{
	const CardData& data = *card->cardData;
	if (InGameUI::GetCampaignStepId() == CampaignStepId::StarterCampaign1_Step1 && data.DataId == CardId::PinkPlimp)
		AnalyticsManager::FirstTimeUserExperience("tutorial_1_pink_plimp");

	// Nobody dragged it, so it is held up to tell which one goes.
	if (isTaken) {
		card->handSpacer->HoldUp(HandTransform::Of(*half->playCardHolderLeft));
		co_await Playback::LingerInFull(kReadMilliseconds);
		if (!card)
			co_return;
	}

	if (const PowerArtData* power = PowerArtOf(*card)) {
		co_await card->PlayCue(power->playCardAnimValid);
		if (!card)
			co_return;

		// This cue also is what restores a card for its next charge.
		card->PlayCue(power->playCardAnimInvalid);
	}

	half->playFieldUI->SetPlaceholderValid(event.placeholderId, true);
	co_await TaskUtils::DelayBasedOnGameTime(kConfirmMilliseconds);
	if (!card)
		co_return;

	if (event.chargesRemaining > 0)
		ReturnForNextCharge(*card);
	AddToHistory(event.playerNumber, data, isTaken);
	half->playFieldUI->HideCardPlaceholder(event.placeholderId, kPlaceholderSeconds);
	AnalyticsManager::PlayCard(event.cardObjectId, data.DataId);
}

Task<> DoAction(const PlayerPlayCardEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	Cards::Card* card = half->handUI->GetCard(event.cardObjectId);

	// A refused card may have been taken out of the hand while it was dragged.
	if (!card && !event.actionDenied)
		QMDebug::LogErrorFormat("No such card found in hand {0}", event.cardObjectId.value);
	return card && !event.actionDenied ? ConfirmPlay(event, half, card, IsTakenByOther(event.playerNumber, screen))
									   : RefusePlay(half, card, event.placeholderId);
}

// The face of the opponent's card takes the place of its back, and turns over on its way to where it can be read.
void Reveal(Cards::Card& shown, Cards::Card& handCard, PlayerUI& half)
{
	HandTransform start = HandTransform::Of(*handCard.graphics);
	start.rotation = start.rotation * Quaternion::AroundAxis(Vector3::kRight, 180);
	start.ApplyTo(*shown.graphics);
	handCard.HideCard(true);

	const float scale = MatchScreenServices::Get().UseMobileSettings() ? kMobileRevealScale : 1;
	HandCardSpacer& spacer = shown.AddHandSpacer();
	spacer.Init(*half.handUI->cardHoverTransform);
	spacer.SetHandPositionFromOther(*handCard.handSpacer);
	spacer.HoldUp(HandTransform::Of(*half.playCardHolderRight).Scaled(scale));
	shown.ShowInfos(shown.GetActiveInfos(false), true);
}

Task<> Cast(Ref<Cards::Card> shown, const PowerArtData& power)
{
	CardCues::PlayCastSounds(*shown);
	co_await shown->PlayCue(power.playCardAnim);
	if (shown)
		co_await shown->PlayCue(power.playCardAnimValid);
}

// Null for a card that has no place to go to. The index is whatever the opponent sent.
Placeholder* MarkPlace(PlayFieldUI& field, const Cards::Card& shown, int playFieldIndex)
{
	const bool namesASlot = playFieldIndex >= 0 && playFieldIndex < std::ssize(field.monkeyAnchors);
	if (shown.cardData->Type() == CardType::Monkey && !namesASlot)
		return nullptr;

	Placeholder* placeholder = field.AddCardPlaceholder(shown.cardData, {}, shown.GetVariables(), shown.cosmetics);
	if (!placeholder)
		return nullptr;

	Flipper::FlipAll(placeholder->Object());
	if (dynamic_cast<MonkeyPlaceholder*>(placeholder))
		field.UpdateMonkeyPlaceholder(placeholder->uniqueId, field.monkeyAnchors[playFieldIndex]->WorldPosition());
	else
		field.UpdatePlimpPositions();
	placeholder->uniqueId = Placeholder::kOpponentsId;
	placeholder->Object().SetWorldPosition(placeholder->boardPosition);
	return placeholder;
}

Task<> Land(Ref<Cards::Card> shown, Ref<PlayFieldUI> field, Ref<Placeholder> placeholder)
{
	if (!placeholder)
		co_return;

	CardCues::LayDown(*shown, placeholder->boardPosition, kHalfTurn);
	co_await Playback::Linger(kLandMilliseconds);
	if (!placeholder)
		co_return;

	placeholder->Trigger("Valid");
	field->HideCardPlaceholder(Placeholder::kOpponentsId, kPlaceholderSeconds);
}

Task<> DoAction(const OpponentPlayCardEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	const Ref<Cards::Card> handCard = half->handUI->GetCard(event.cardObjectId);
	if (!handCard)
		QMDebug::LogError("No such card found in hand");
	if (!handCard || event.actionDenied)
		co_return;

	const bool isTaken = IsTakenByOther(event.playerNumber, screen);
	const CardData* data = AllData::Get().allCardsData.GetCardWithId(event.cardId);
	const Ref<Cards::Card> shown = co_await CardBuilder::Build(
		{.data = data, .variables = event.variables, .cosmetics = event.cosmetics, .takesPointer = false, .inMatch = true},
		half->playFieldUI->playedCardContainer);
	if (!shown)
		co_return;

	Reveal(*shown, *handCard, *half);
	co_await Playback::Linger(kReadMilliseconds);
	if (!shown)
		co_return;

	const PowerArtData* power = PowerArtOf(*shown);
	const Ref<Placeholder> place = power || isTaken ? nullptr : MarkPlace(*half->playFieldUI, *shown, event.playFieldIndex);

	// What explains the card may lie over that place.
	if (place)
		shown->HideInfos();
	co_await Playback::Linger(kMarkMilliseconds);
	if (!shown)
		co_return;

	shown->HideInfos();
	co_await (power ? Cast(shown, *power) : Land(shown, half->playFieldUI, place));
	if (!shown)
		co_return;

	if (event.chargesRemaining > 0 && handCard)
		ReturnForNextCharge(*handCard);
	AddToHistory(event.playerNumber, *data, isTaken);
	half->DestroyCard(*shown);
}

// Whoever greets is heard out first.
Task<> ShowEmote(Ref<PlayerUI> half, PlayEmoteEvent event)
{
	if (const Task<> greeting = HearGreetingOut(); !greeting.IsDone())
		co_await greeting;

	// A hostile opponent may send hundreds in a second.
	if (!half || !half->PlayEmote(event.emoteId))
		co_return;
	for (const int sound : {event.audioId, event.voiceId}) {
		if (sound != kNoAudio)
			Audio::Play(sound);
	}
}

Task<> DoAction(const PlayEmoteEvent& event, InGameUI& screen)
{
	if (!screen.Bridge().IsClientPlayer(event.playerNumber) && !Audio::EmotesMuted.Get())
		TaskExtensions::RunAsync(ShowEmote(screen.GetPlayerUI(event.playerNumber), event));
	return {};
}

} // namespace

REGISTER_PLAYBACK(StartPlayCardEvent, PlayerPlayCardEvent, OpponentPlayCardEvent, EndPlayCardEvent, PlayEmoteEvent);
