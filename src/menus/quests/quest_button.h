#pragma once

#include "engine/ui/widget.h"
#include "menus/common/quest_line.h"

// One notice on the board of quests. It can be claimed, swapped and, once its period is over, replaced.
class QuestButton : public QuestLine {
public:
	using Action = std::function<void(QuestButton&)>;

	void Init(Action OnClaim, Action OnReroll);

	// True when the quest waits for the player: to be claimed, or to be replaced.
	bool UpdateQuest(const Orvel::ActiveQuests& activeQuests, const Orvel::ActiveQuest& shown, Orvel::QuestPeriod period);

	// Stands for the rewards that are drawn at the claim.
	Ref<Button> randomReward;

	// While the quest is not claimed, and afterwards.
	Ref<SceneObject> existingQuestObject;
	Ref<SceneObject> noQuestObject;

	// The first until the quest is completed.
	Ref<SceneObject> progressObject;
	Ref<SceneObject> claimObject;
	Ref<Button> claimBtn;

	// Asks first, as the progress is lost.
	Ref<Button> binBtn;
	Ref<SceneObject> binConfirmPanel;
	Ref<Button> binConfirmedBtn;
	Ref<Button> binCancelledBtn;

	Ref<Button> newBtn;
	Ref<SceneObject> waitingObject;

	FIELDS_WITH_BASE(QuestLine, randomReward, existingQuestObject, noQuestObject, progressObject, claimObject, claimBtn, binBtn,
		binConfirmPanel, binConfirmedBtn, binCancelledBtn, newBtn, waitingObject)

protected:
	void OnCreate() override;

private:
	void OpenBinConfirm(bool open);
	void BinConfirmedClicked();

	Action onClaim;
	Action onReroll;
};
