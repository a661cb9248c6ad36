#pragma once

#include "menus/widgets/busy.h"
#include "menus/widgets/kit.h"
#include "menus/widgets/tooltip.h"
#include "orvel/models/quests.h"

// One daily or weekly quest in a line: what it asks, how far it is and what it pays. It never claims.
class TrackedQuest : public Component {
public:
	struct Options {
		// The score to count up from.
		std::optional<int> previousValue;

		// Whether a claimed quest whose period is over is replaced at once.
		bool canReroll = false;
	};

	// "2 days" and "01:02:03" on a line each, or only the latter on the last day.
	static std::string GetDisplayCountdown(TimeSpan left);

	void Init(
		const Orvel::ActiveQuests& activeQuests, const Orvel::ActiveQuest& shown, Orvel::QuestPeriod period, Options options);
	Task<> RerollQuest();

	std::optional<std::string> QuestId() const { return quest ? std::optional(quest->Id) : std::nullopt; }
	bool IsDaily() const { return questPeriod == Orvel::QuestPeriod::Daily; }

	Ref<QM_TextUI> description;
	Ref<Image> icon;
	Ref<ProgressBar> progressSlider;
	Ref<BusyCover> loadingThrobber;
	Ref<SceneObject> activePanel;
	Ref<SceneObject> refreshWaitPanel;
	Ref<Countdown> refreshTimer;
	Ref<Tooltip> tooltip;
	Ref<ItemList> rewardContainer;

	std::function<void()> onEnabled;

	FIELDS(description, icon, progressSlider, loadingThrobber, activePanel, refreshWaitPanel, refreshTimer, Optional(tooltip),
		rewardContainer)

protected:
	void OnEnable() override;

private:
	void ShowRewards(const Orvel::ItemCounts& rewards);
	void ShowProgress(float amount, int targetScore);
	Task<> LerpQuestProgress(int prevAmount, int currentAmount, int targetScore);

	std::optional<Orvel::ActiveQuest> quest;
	Orvel::QuestPeriod questPeriod = Orvel::QuestPeriod::Daily;

	// A count that finds another number here was overtaken by a later Init.
	int showings = 0;
};

// Gives a heading that several pages share the text of this one, whenever it is shown.
class HeaderSwapper : public Component {
public:
	Ref<QM_TextUI> headerTxt;
	std::string headerLocs;

	FIELDS(headerTxt, headerLocs)

protected:
	void OnEnable() override;
};
