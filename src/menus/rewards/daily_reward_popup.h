#pragma once

#include "engine/ui/widget.h"
#include "menus/widgets/busy.h"
#include "menus/widgets/kit.h"
#include "menus/widgets/tooltip.h"

class ZuvPlayer;

namespace Orvel {
struct DailyRewardsClaimResponse;
}

enum class DailyRewardState { Claimed, Claimable, ToCome };

// Days count from 0. Once the last day is claimed and another reward is ready, the cycle begins anew.
DailyRewardState StateOfDay(int day, int daysInCycle, int lastClaimedDay, bool isReady);

// One day of the calendar.
class DailyRewardItem : public Component {
public:
	void ShowState(DailyRewardState state);

	Ref<QM_TextUI> currentDay;
	Ref<ItemList> rewardsContainer;
	Ref<SceneObject> claimable;
	Ref<SceneObject> claimed;
	Ref<Button> claimButton;

	FIELDS(currentDay, rewardsContainer, claimable, claimed, claimButton)
};

// The main menu's calendar of daily rewards. The services decide what is granted, and which day comes next.
class DailyRewardPopup : public Component {
public:
	// The callback runs whenever the popup is hidden, and when a claim ends after that.
	void Init(std::function<void()> onRefresh) { OnRefresh = std::move(onRefresh); }

	void Show();
	void Hide();
	bool IsShowing() const { return Object().IsActive(); }

	Task<> ClaimDailyRewardsAsync();

	Ref<Button> closeBG;
	Ref<Button> closeButton;
	Ref<BusyCover> loading;
	std::vector<Ref<DailyRewardItem>> dailyRewardItems;
	Ref<Tooltip> tooltip;
	Ref<Countdown> nextRewardTime;

	// Stands in the countdown's place while a reward is ready.
	Ref<SceneObject> readyNote;

	FIELDS(closeBG, closeButton, loading, dailyRewardItems, tooltip, nextRewardTime, readyNote)

protected:
	void OnCreate() override;

private:
	void ShowRewardsOfDay(size_t day);
	void ShowStates();
	Task<std::optional<Orvel::DailyRewardsClaimResponse>> RequestClaim(ZuvPlayer& player);
	static Task<> ShowOutcome(Orvel::DailyRewardsClaimResponse reply);

	std::function<void()> OnRefresh;
	BusyFlag claiming;
};
