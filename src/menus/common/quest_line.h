#pragma once

#include "menus/widgets/kit.h"
#include "menus/widgets/tooltip.h"
#include "orvel/models/quests.h"

// When the services hand out the next quests.
DateTime EndOfPeriod(const Orvel::ActiveQuests& quests, Orvel::QuestPeriod period);

// What every view of a daily or weekly quest shows: what it asks, what it pays, and how long until the next one.
class QuestLine : public Component {
public:
	// "2 days" and "01:02:03" on a line each, or only the latter on the last day.
	static std::string GetDisplayCountdown(TimeSpan left);

	std::optional<std::string> QuestId() const { return quest ? std::optional(quest->Id) : std::nullopt; }
	bool IsDaily() const { return questPeriod == Orvel::QuestPeriod::Daily; }

	Ref<QM_TextUI> description;
	Ref<Image> icon;
	Ref<ProgressBar> progressSlider;
	Ref<Countdown> refreshTimer;
	Ref<Tooltip> tooltip;
	Ref<ItemList> rewardContainer;

	FIELDS(description, icon, progressSlider, refreshTimer, Optional(tooltip), rewardContainer)

protected:
	Orvel::ActiveQuestStatus ShowQuest(
		const Orvel::ActiveQuests& activeQuests, const Orvel::ActiveQuest& shown, Orvel::QuestPeriod period);

	std::optional<Orvel::ActiveQuest> quest;
	Orvel::QuestPeriod questPeriod = Orvel::QuestPeriod::Daily;
};
