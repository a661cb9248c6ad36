/*
 * Runs the screen before the turns begin, from waiting for the opponent to swapping cards in the
 * opening hand. Init must come first, since it supplies the bridge and the hand that the rest
 * works with. Calls from outside switch the parts on and off, while OnUpdate redraws the countdown
 * and, as long as the hand lies in the row, places the cards and the swap button. A grabbed card
 * is only marked as chosen; the bridge hears of it when the swap button is pressed.
 */
#include "ingame_ui/panels/pre_match.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "engine/graphics/camera.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/match_flow_events.h"

namespace {

constexpr float kMobileScale = 1.2f;
// An opponent who is ready within this time is never announced as missing.
constexpr TimeSpan kUsualWait = 1s;

// The chosen card comes this much nearer, to lie over its neighbours.
constexpr float kSelectedStep = 0.1f;

// A longer row shrinks to the width of this many cards.
constexpr float kMostAtFullSize = 6;

} // namespace

void PreMatch::OnCreate()
{
	Listen(confirmHandBtn->onClick, &PreMatch::ConfirmHand);
	Listen(mulliganBtn->onClick, &PreMatch::ConfirmMulliganCardClicked);
	ShowMulligan(false);
}

void PreMatch::Init(std::shared_ptr<ClientBridge> clientBridge, HandUI& hand)
{
	bridge = std::move(clientBridge);
	handUI = hand;
	Object().SetActive(true);
	mulliganBackground->SetActive(bridge->myPlayerInfo.ChoosesHand());
	// The id is kept so that PlayersReady can take this listener off the hand again.
	grabListener = Listen(hand.onGrabbedCard, &PreMatch::MulliganCardClicked);
}

Task<> PreMatch::AwaitOpponent()
{
	co_await Delay(kUsualWait);
	// The object may be gone after the delay, so Exists is asked before any member is read.
	// LoadMatch sets hasBegun, which keeps a late notice from appearing over the match.
	if (Exists() && !hasBegun)
		waitingForOpponent->SetActive(true);
}

void PreMatch::LoadMatch()
{
	hasBegun = true;
	ShowMulligan(false);
}

void PreMatch::MatchStart(std::span<const StartMatchPlayerValues> playerStartingValues, int playerIndex, bool isFirstPlayer)
{
	LoadMatch();
	firstTurnText->SetText(LocalizationManager::Instance().GetText(isFirstPlayer ? "FirstPlayerText" : "SecondPlayerText"));
	playerHero->Show(playerStartingValues[playerIndex]);
	opponentHero->Show(playerStartingValues[InGameUI::GetOpponentNumber(playerIndex)]);
}

void PreMatch::WaitingForHandConfirmation(int mulliganCount, int mulliganMax, bool hasConfirmed)
{
	// The order matters: ShowMulligan clears the waiting notice, ShowConfirmed sets it from the
	// flag, and the count may then confirm by itself. With 3 of 3 swaps and hasConfirmed false,
	// the hand still ends up confirmed.
	ShowMulligan(true);
	ShowConfirmed(hasConfirmed);
	UpdateMulliganCards(mulliganCount, mulliganMax);
}

void PreMatch::UpdateMulliganCards(int mulliganCount, int mulliganMax)
{
	mulliganCountTxt->SetText(fmt::format("{}/{}", mulliganCount, mulliganMax));

	// The rules confirm the hand themselves after the last swap.
	if (mulliganCount >= mulliganMax)
		ShowConfirmed(true);
}

void PreMatch::PlayersReady()
{
	Object().SetActive(false);
	handUI->onGrabbedCard.Remove(grabListener);
	for (const Cards::Card* card : handUI->GetCards())
		AnalyticsManager::Mulligan(card->cardData->DataId, false);
}

// Cards come and go, and the window changes its shape, so the row is laid out anew in every frame.
void PreMatch::OnUpdate()
{
	// Frames may pass before Init has supplied the bridge.
	if (!bridge)
		return;
	ShowCountdown();
	if (IsLayingOutCards()) {
		LayOutCards();
		PlaceSwapButton();
	}
}

void PreMatch::ShowMulligan(bool shown)
{
	handConfirm->SetActive(shown);
	mulliganBackground->SetActive(shown);
	waitingForOpponent->SetActive(false);
}

void PreMatch::ShowConfirmed(bool hasConfirmed)
{
	advice->SetActive(!hasConfirmed);
	confirmHandBtn->Object().SetActive(!hasConfirmed);
	// This notice is also the mark of a confirmed hand: MulliganCardClicked refuses a new choice
	// while it is up.
	waitingForOpponent->SetActive(hasConfirmed);
	if (hasConfirmed)
		selectedMulliganCard = {};
}

void PreMatch::ShowCountdown()
{
	const float time = bridge->GetMulliganTime();
	const int seconds = static_cast<int>(time);
	// The sign is tested on the float, because -0.5 would be cut to 0 seconds and look like a
	// running clock. A time of 75.9 shows as 1:15.
	mulliganTimer->Object().SetActive(time >= 0);
	mulliganTimer->SetText(time >= 0 ? fmt::format("{}:{:02}", seconds / 60, seconds % 60) : "-");
}

void PreMatch::LayOutCards()
{
	const std::vector<Cards::Card*> cards = handUI->GetCards();
	const auto count = static_cast<float>(cards.size());
	// Eight cards give 6 / 8 = 0.75, and six or fewer stay at 1. The inner max keeps an empty hand
	// from dividing by zero.
	const float fit = std::min(1.0f, kMostAtFullSize / std::max(count, 1.0f));
	const float size = fit * (MatchScreenServices::Get().UseMobileSettings() ? kMobileScale : 1);
	const HandTransform middle = HandTransform::Of(*mulliganCardHolder).Scaled(size);

	// Places are centred on the holder: three cards get -1, 0 and 1, four get -1.5 to 1.5. The
	// gaps shrink with fit but do not grow with the mobile scale.
	float place = -(count - 1) / 2;
	for (Cards::Card* card : cards) {
		const bool isSelected = card->id == selectedMulliganCard;
		const Vector3 offset = {mulliganOffset * fit * place++, 0, isSelected ? -kSelectedStep : 0};
		card->handSpacer->SetLockedPosition(middle.Moved(middle.rotation * offset).Scaled(isSelected ? mulliganHoverScale : 1));
	}
}

void PreMatch::PlaceSwapButton()
{
	const Cards::Card* card = handUI->GetCard(selectedMulliganCard);
	const Camera* camera = InGameUI::GetActiveCamera();
	SceneObject& button = mulliganBtn->Object();
	button.SetActive(card && camera);
	if (!button.IsActive())
		return;

	// Below the card lies what explains it.
	const Vector3 upperEdge = card->graphics->ToWorld(Vector3::kUp * (Cards::Card::kSize.y / 2));
	const Vector3 point = camera->WorldToScreenPoint(upperEdge);
	// The depth in the screen point is dropped, as the button needs only x and y.
	button.SetWorldPosition({point.x, point.y, 0});
}

void PreMatch::MulliganCardClicked(Cards::Card& card)
{
	if (!IsLayingOutCards() || waitingForOpponent->IsActive() || card.id == selectedMulliganCard)
		return;
	Audio::PlaySelect();
	selectedMulliganCard = card.id;
}

void PreMatch::ConfirmMulliganCardClicked()
{
	Audio::PlayClick();
	// The exchange clears the choice as it sends it, so the same card is not still marked while
	// the rules answer.
	bridge->MulliganCard(std::exchange(selectedMulliganCard, ObjectId::Default));
}

void PreMatch::ConfirmHand()
{
	Audio::PlayClick();
	bridge->ConfirmHand();
	ShowConfirmed(true);
}

REGISTER_KINDS(PreMatch);
