#include "ingame_ui/panels/tutorial_guide.h"

#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/scene/templates.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/panels/message_display.h"
#include "ingame_ui/units/hero_ui.h"
#include "simbridge/client/client_bridge.h"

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

} // namespace

void TutorialGuide::OnUpdate()
{
	if (tutorialMessage)
		tutorialInfo->SetBool("Hide", tutorialMessage->messageTitleKey.empty() || !PlayerHasTheMove());
}

Task<> TutorialGuide::UpdateTutorialText(int messageId)
{
	const MessageData* message = AllData::Get().allMessageData.GetMessageFromID(messageId);
	const std::string& key = message->messageTitleKey;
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
	if (!std::exchange(hearsGrabs, true))
		Listen(InGameUI::GetClientUI()->onGrabbedCard, &TutorialGuide::OnGrabbedCard);
}

void TutorialGuide::OnGrabbedCard(CardId cardId)
{
	if (const int* messageId = messageOfCard.Find(cardId))
		TaskExtensions::RunAsync(UpdateTutorialText(*messageId));
}

Task<> TutorialGuide::ShowDragAnimation(ObjectId fromId, ObjectId targetId)
{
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
	DragAnimObject& hint = Instantiate(*dragAnimTemplate, dragAnimContainer);
	hint.Object().SetActive(true);
	hint.Init();
	hint.Object().SetWorldPosition(PlaceToGrab(from));
	TaskExtensions::RunAsync(hint.TravelToTarget(target));
}

void TutorialGuide::HideDragAnimation()
{
	std::exchange(dragHints, CancellationSource()).Cancel();
	dragAnimContainer->DestroyChildren();
}

void PointingHand::OnUpdate()
{
	hand->SetActive(PlayerHasTheMove());
}

REGISTER_KINDS(TutorialGuide, PointingHand);
