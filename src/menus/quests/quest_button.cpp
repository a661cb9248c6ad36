/*
 * Shows one quest in a row and turns its buttons into calls of the two actions given to Init.
 * UpdateQuest switches the parts of the row by the quest's state and tells the caller whether the
 * row counts as waiting. Init has to come before the first click, as the handlers call the actions
 * unchecked.
 */
#include "menus/quests/quest_button.h"

#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "engine/animation/animator.h"

using namespace Orvel;

void QuestButton::OnCreate()
{
	Listen(claimBtn->onClick, [this] { onClaim(*this); });
	Listen(newBtn->onClick, [this] { onReroll(*this); });
	Listen(binBtn->onClick, [this] { OpenBinConfirm(true); });
	Listen(binCancelledBtn->onClick, [this] { OpenBinConfirm(false); });
	Listen(binConfirmedBtn->onClick, &QuestButton::BinConfirmedClicked);
	Listen(randomReward->onHoverChanged, [this](bool hovered) {
		const LocalizationManager& texts = LocalizationManager::Instance();
		if (tooltip)
			tooltip->OnHovered(hovered, &randomReward->Object(), texts.GetText("Quests.Surprise"),
				texts.GetText("Quests.Surprise.Description"), Sprite());
	});
}

void QuestButton::Init(Action OnClaim, Action OnReroll)
{
	onClaim = std::move(OnClaim);
	onReroll = std::move(OnReroll);
}

bool QuestButton::UpdateQuest(const ActiveQuests& activeQuests, const ActiveQuest& shown, QuestPeriod period)
{
	// Compared before ShowQuest is called. A row filled for the first time holds no quest yet, so
	// it plays no animation.
	const bool isNew = quest && quest->Id != shown.Id;
	const ActiveQuestStatus status = ShowQuest(activeQuests, shown, period);
	const bool claimed = shown.HasClaimedRewards;

	existingQuestObject->SetActive(!claimed);
	noQuestObject->SetActive(claimed);
	progressObject->SetActive(!status.IsCompleted);
	claimObject->SetActive(status.IsCompleted);
	binBtn->Object().SetActive(!claimed && !status.IsCompleted && status.CanReroll);
	binConfirmPanel->SetActive(false);
	newBtn->Object().SetActive(status.CanReroll);
	waitingObject->SetActive(!status.CanReroll);
	randomReward->Object().SetActive(!status.RandomRewardKeys.empty());
	// The upper bound is kept at 0 or more, as std::clamp needs it not to lie below the lower one.
	// A score of 14 for a target of 10 is shown as 10.
	progressSlider->Show(std::clamp(status.CurrentScore, 0, std::max(status.TargetScore, 0)), status.TargetScore);

	if (isNew)
		Ref<Animator>(Object().GetComponent<Animator>())->SetTrigger("NewQuest");
	// A completed quest waits until it is claimed, and after that again once it can be replaced.
	return status.IsCompleted && (!claimed || status.CanReroll);
}

void QuestButton::OpenBinConfirm(bool open)
{
	Audio::PlayClick();
	binConfirmPanel->SetActive(open);
	existingQuestObject->SetActive(!open);
}

void QuestButton::BinConfirmedClicked()
{
	OpenBinConfirm(false);
	onReroll(*this);
}

REGISTER_KINDS(QuestButton);
