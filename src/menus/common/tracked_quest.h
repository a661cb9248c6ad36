#pragma once

#include "menus/common/quest_line.h"
#include "menus/widgets/busy.h"

// One quest in a line, with its progress. It never claims.
class TrackedQuest : public QuestLine {
public:
	struct Options {
		// The score to count up from.
		std::optional<int> previousValue;

		// Whether a claimed quest whose period is over is replaced at once.
		bool canReroll = false;
	};

	void Init(
		const Orvel::ActiveQuests& activeQuests, const Orvel::ActiveQuest& shown, Orvel::QuestPeriod period, Options options);
	Task<> RerollQuest();

	Ref<BusyCover> loadingThrobber;
	Ref<SceneObject> activePanel;
	Ref<SceneObject> refreshWaitPanel;

	std::function<void()> onEnabled;

	FIELDS_WITH_BASE(QuestLine, loadingThrobber, activePanel, refreshWaitPanel)

protected:
	void OnEnable() override;

private:
	void ShowProgress(float amount, int targetScore);
	Task<> LerpQuestProgress(int prevAmount, int currentAmount, int targetScore);

	// A count that finds another number here was overtaken by a later Init.
	int showings = 0;
};
