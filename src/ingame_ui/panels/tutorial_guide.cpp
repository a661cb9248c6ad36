/*
 * Leads the player by a text box, by hints that travel between two views, and by a hand that mimes
 * playing a card. All three ask PlayerHasTheMove, again and again rather than once, because the
 * move comes and goes without a call to this code. Grabbing a marked card swaps the text through
 * UpdateTutorialText, and messageBeforeGrab remembers what to put back on release. The hints run
 * in a loop of their own that ends through the token from dragHints.
 */
#include "ingame_ui/panels/tutorial_guide.h"

#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/graphics/camera.h"
#include "engine/math/curve.h"
#include "engine/scene/templates.h"
#include "engine/ui/canvas_group.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/panels/message_display.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "simbridge/client/client_bridge.h"

#include <ranges>

namespace {

bool PlayerHasTheMove()
{
	// There is none any more while the screen closes.
	const InGameUI* screen = InGameUI::Instance();
	return screen && !screen->HasEnded() && !screen->messageObject->HasMessages() &&
		screen->Bridge().IsClientPlayer(screen->ActivePlayer());
}

// A hero is dragged by its first ability.
Vector3 PlaceToGrab(const Target& view)
{
	const auto* hero = dynamic_cast<const HeroUI*>(&view);
	const HeroAbilityButton* ability = hero ? hero->GetAbility(1) : nullptr;
	return ability ? ability->Object().WorldPosition() : view.GetPosition();
}

// The one nearest to the middle, and free if any is.
Vector3 PawPrintToFill(const PlayFieldUI& field)
{
	const std::vector<InGameUI::Monkey*> monkeys = field.Monkeys();
	const int count = static_cast<int>(field.monkeyAnchors.size());
	// Pairs compare by their first half, so the number of monkeys on a slot outweighs its distance
	// from the middle. With seven anchors and slots 3 and 1 taken, 2 and 4 tie at (0, 1) and the
	// lower index, 2, wins. There must be at least one anchor.
	const int slot = std::ranges::min(std::views::iota(0, count), {}, [&](int index) {
		return std::pair(std::ranges::count(monkeys, index, &InGameUI::Monkey::boardIndex), std::abs(index - count / 2));
	});
	return field.monkeyAnchors.at(slot)->WorldPosition();
}

// Where the player is to let go of the card.
Vector3 PlaceToDrop(const PlayCard& play, const Cards::Card& card)
{
	const PlayFieldUI& field = *InGameUI::GetClientUI()->playFieldUI;
	// A card that needs a target must come with at least one valid target here. If that one has no
	// view, the kind of card decides instead.
	if (const Target* target = play.requiresATarget ? InGameUI::TryGetTarget(play.validTargets.front()) : nullptr)
		return target->GetPosition();
	switch (card.cardData->Type()) {
	case CardType::Monkey:
		return PawPrintToFill(field);
	case CardType::Plimp:
		return field.plimpAnchors.back();
	default:
		return {};
	}
}

} // namespace

void TutorialGuide::OnUpdate()
{
	// Before the first message there is nothing to show or hide, so the animator is left alone.
	if (tutorialMessage)
		tutorialInfo->SetBool("Hide", tutorialMessage->messageTitleKey.empty() || !PlayerHasTheMove());
}

Task<> TutorialGuide::UpdateTutorialText(int messageId)
{
	const MessageData* message = AllData::Get().allMessageData.GetMessageFromID(messageId);
	const std::string& key = message->messageTitleKey;
	// Forgets the earlier text, so that a message set while a card is in hand is not undone when
	// the card is let go.
	messageBeforeGrab = nullptr;
	// The message already on show is not animated again. For a new one, the old text has to be
	// copied to the fading label before it is overwritten.
	if (std::exchange(tutorialMessage, message) != message) {
		tutorialAnimationText->SetText(tutorialInfoText->GetText());
		tutorialInfoText->SetText(key.empty() ? "" : LocalizationManager::Instance().GetText(key));
		tutorialInfo->Object().SetActive(true);
		tutorialInfo->SetTrigger("NewText");
	}
	co_await NextFrame();
}

void TutorialGuide::AddTutorialMessageMarkers(int messageId, CardId cardId)
{
	messageOfCard[cardId] = messageId;
	// Listens once, however many cards are marked. Clearing the markers keeps the listeners, and a
	// grab then finds no message and changes nothing.
	if (std::exchange(hearsGrabs, true))
		return;
	Listen(InGameUI::GetClientUI()->onGrabbedCard, &TutorialGuide::OnGrabbedCard);
	Listen(InGameUI::GetClientUI()->onReleasedCard, &TutorialGuide::OnReleasedCard);
}

void TutorialGuide::OnGrabbedCard(CardId cardId)
{
	const int* messageId = messageOfCard.Find(cardId);
	if (!messageId)
		return;
	const MessageData* before = tutorialMessage;
	TaskExtensions::RunAsync(UpdateTutorialText(*messageId));
	// Has to follow the update, which clears this field before its first wait. It stays null if no
	// message was shown before, and the release then restores nothing.
	messageBeforeGrab = before;
}

// What was asked with the card in hand makes no sense once it is back among the others.
void TutorialGuide::OnReleasedCard()
{
	if (messageBeforeGrab && !InGameUI::GetClientUI()->IsPerformingAction())
		TaskExtensions::RunAsync(UpdateTutorialText(messageBeforeGrab->uniqueId));
}

Task<> TutorialGuide::ShowDragAnimation(ObjectId fromId, ObjectId targetId)
{
	// The token is taken once at the start, so the loop stays tied to the source that was current
	// then, even after HideDragAnimation has put in another.
	const CancellationToken hidden = dragHints.Token();
	const Ref<Target> from = InGameUI::TryGetTarget(fromId);
	const Ref<Target> target = InGameUI::TryGetTarget(targetId);
	while (Exists() && from && target && !hidden.IsCancellationRequested()) {
		if (PlayerHasTheMove())
			SendDragHint(*from, *target);

		// At least a frame, whatever the template says.
		const int milliseconds = static_cast<int>(std::ceil(dragAnimTemplate->delayBetween * 1000));
		co_await TaskUtils::DelayBasedOnGameTime(std::max(milliseconds, 1), true);
	}
}

void TutorialGuide::SendDragHint(const Target& from, Target& target)
{
	// Made inside the container, which is how HideDragAnimation can remove hints that are still on
	// their way.
	DragAnimObject& hint = Instantiate(*dragAnimTemplate, dragAnimContainer);
	hint.Object().SetActive(true);
	hint.Init();
	hint.Object().SetWorldPosition(PlaceToGrab(from));
	TaskExtensions::RunAsync(hint.TravelToTarget(target));
}

void TutorialGuide::HideDragAnimation()
{
	// Cancels the running loops and leaves a fresh source behind; with the old one, the next
	// ShowDragAnimation would start out cancelled.
	std::exchange(dragHints, CancellationSource()).Cancel();
	dragAnimContainer->DestroyChildren();
}

void PointingHand::OnUpdate()
{
	const Cards::Card* card = Object().FindAbove<Cards::Card>();
	const PlayCard* play = card && PlayerHasTheMove() ? InGameUI::GetClientUI()->handUI->CanPlayCard(card->id) : nullptr;
	hand->SetActive(play != nullptr);
	// Wraps round at 1: with seconds at 1.6, a frame of 0.16 adds 0.1 and takes 0.95 to 0.05.
	// Without a play it returns to 0, so the next one starts at the card.
	way = play ? std::fmod(way + Clock::UnscaledDeltaTime() / seconds, 1.f) : 0;
	if (!play)
		return;

	// It stays at the card's distance from the camera, and so does not shrink on its way.
	const Vector3 start = Object().WorldPosition();
	const Camera& camera = *InGameUI::GetActiveCamera();
	const Vector3 end = camera.WorldToScreenPoint(PlaceToDrop(*play, *card));
	hand->SetWorldPosition(
		Lerp(start, camera.ScreenToWorldPoint({end.x, end.y, camera.WorldToScreenPoint(start).z}), Eased(Ease::InOut, way)));
	// Faded out by the end of the way, so that the jump back to the card is not seen.
	hand->GetComponent<CanvasGroup>()->alpha = 1 - Eased(Ease::In, way);
}

REGISTER_KINDS(TutorialGuide, PointingHand);
