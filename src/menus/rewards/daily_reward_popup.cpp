/*
 * Runs the calendar of daily rewards, from drawing its days to claiming one and showing what it
 * paid. Show fills the tiles from the settings, and ShowStates then marks them from the player's
 * save, which holds the last claimed day and the time of the next claim. A click on a tile asks
 * the services for the reward, and their reply is written to the save before the tiles are drawn
 * again. The popup may vanish during a request, so the claim checks Exists() after waiting and
 * before it touches its own widgets.
 */
#include "menus/rewards/daily_reward_popup.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/saturate.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "engine/animation/animator.h"
#include "menus/framework/menu_popups.h"
#include "menus/rewards/reward_item.h"
#include "orvel/endpoints.h"
#include "orvel/refusals.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "settings/game_time.h"
#include "user/game.h"
#include "user/wallets/reward_group.h"
#include "user/zuv_player.h"

REGISTER_KINDS(DailyRewardItem, DailyRewardPopup);

using TaskExtensions::RunAsync;

namespace {

LocalizationManager& Locs()
{
	return LocalizationManager::Instance();
}

// Gives 0 when the settings have no daily rewards, and Show then hides all tiles.
size_t DaysInCycle()
{
	const auto& settings = SkuSettings::Current().DailyRewards;
	return settings ? settings->Rewards.size() : 0;
}

// A wait of a day or more means that the clock or the save is wrong, and the services will put that right.
bool IsTooSoon(const DailyRewardSaveData& save)
{
	const auto& settings = SkuSettings::Current().DailyRewards;
	if (QMApplication::Current().IsDebug && settings && settings->CanStagingInfiniteClaim)
		return false;
	const TimeSpan wait = save.GetTimeUntilNextClaim();
	return wait > TimeSpan() && wait < 24h;
}

// A refusal for lack of a reward also says where the calendar really stands.
void TakeOver(ZuvPlayer& player, const Orvel::DailyRewardsClaimResponse& reply)
{
	if (!reply.Success() && reply.Error != Orvel::Refusals::kNothingToClaim)
		return;
	// A reply without a next claim time leaves the save as it is, since a default time would make
	// the next reward look ready at once.
	if (reply.NextClaimTime == DateTime())
		return;
	player.Data().dailyRewardSaveData = {reply.NextClaimTime, reply.CurrentRewardIndex};
	player.SaveAndSync();
}

// The try block spans the whole function, so a failure in the analytics is logged and the player
// still gets to see the rewards.
void ReportRewards(const Vessa::Wallets& rewards)
try {
	for (const auto& [wallet, items] : rewards) {
		for (const auto& [item, amount] : items)
			AnalyticsManager::GainReward("Daily Reward", wallet, item, Saturate<int>(amount));
	}
} catch (const std::exception& error) {
	QMDebug::LogErrorFormat("Failed sending analytics when claiming daily reward! {}", error.what());
}

} // namespace

// With 7 days, day 2 claimed last and a reward ready, days 0 to 2 are Claimed, day 3 is Claimable
// and the rest are ToCome. After day 6 the test 6 + 1 >= 7 sets the last day to -1, so day 0 is
// Claimable and no day is Claimed. Until that reward is ready, the full calendar stays Claimed.
DailyRewardState StateOfDay(int day, int daysInCycle, int lastClaimedDay, bool isReady)
{
	if (isReady && lastClaimedDay + 1 >= daysInCycle)
		lastClaimedDay = -1;
	if (day <= lastClaimedDay)
		return DailyRewardState::Claimed;
	return isReady && day == lastClaimedDay + 1 ? DailyRewardState::Claimable : DailyRewardState::ToCome;
}

void DailyRewardItem::ShowState(DailyRewardState state)
{
	claimable->SetActive(state == DailyRewardState::Claimable);
	claimed->SetActive(state == DailyRewardState::Claimed);
	if (auto* animator = Object().GetComponent<Animator>())
		animator->SetBool("Selected", state == DailyRewardState::Claimable);
}

void DailyRewardPopup::OnCreate()
{
	Listen(closeBG->onClick, &DailyRewardPopup::Hide);
	Listen(closeButton->onClick, &DailyRewardPopup::Hide);
	// When the countdown ends, the states are worked out again, which turns the next day claimable
	// without reopening the popup.
	Listen(nextRewardTime->onEnded, &DailyRewardPopup::ShowStates);
	// Every tile starts the same claim and passes no day, because the reply says which day was
	// reached.
	for (const Ref<DailyRewardItem>& tile : dailyRewardItems)
		Listen(tile->claimButton->onClick, [this] { RunAsync(ClaimDailyRewardsAsync()); });
}

void DailyRewardPopup::Show()
{
	Object().SetActive(true);
	tooltip->Hide();
	for (size_t day = 0; day < dailyRewardItems.size(); ++day) {
		// Tiles beyond the cycle are hidden: with 5 rewards and 7 tiles, the last two go. Rewards
		// beyond the last tile are not shown.
		dailyRewardItems[day]->Object().SetActive(day < DaysInCycle());
		if (day < DaysInCycle())
			ShowRewardsOfDay(day);
	}
	ShowStates();
}

void DailyRewardPopup::Hide()
{
	Audio::PlayClick();
	tooltip->Hide();
	Object().SetActive(false);
	if (OnRefresh)
		OnRefresh();
}

// Needs a day below DaysInCycle(), since it reads the settings without a check of its own. Day 0
// is labelled with the number 1.
void DailyRewardPopup::ShowRewardsOfDay(size_t day)
{
	const DailyRewardItem& tile = *dailyRewardItems[day];
	tile.currentDay->SetText(Locs().Format("DayX", int(day + 1)));
	const auto rewards = SkuExtensions::ParseRewards(SkuSettings::Current().DailyRewards->Rewards[day]);
	RewardUtils::ShowRewards(User::RewardGroup::BuildRewards(rewards), tile.rewardsContainer, RewardUtils::ShowIn(tooltip));
}

void DailyRewardPopup::ShowStates()
{
	const auto player = Game::Player();
	if (!player)
		return;
	const DailyRewardSaveData& save = player->Data().dailyRewardSaveData;
	// A wait of exactly zero counts as ready, which agrees with IsTooSoon, where only a wait above
	// zero blocks the claim.
	const bool isReady = save.GetTimeUntilNextClaim() <= TimeSpan();
	for (int day = 0; const Ref<DailyRewardItem>& tile : dailyRewardItems)
		tile->ShowState(StateOfDay(day++, int(DaysInCycle()), save.dailyRewardIndex, isReady));

	readyNote->SetActive(isReady);
	nextRewardTime->Object().SetActive(!isReady);
	nextRewardTime->Start(save.nextDailyRewardClaim,
		[](TimeSpan left) { return Locs().Format("NextDailyRewardTimer", ZuvTimeUtil::FormatTimeHHMMSS(left)); });
}

Task<> DailyRewardPopup::ClaimDailyRewardsAsync()
{
	const auto player = Game::Player();
	// The scope lasts until the coroutine ends, so a second click gets an empty scope and stops,
	// even while the outcome of the first is still on show.
	const BusyFlag::Scope scope = claiming.Begin();
	if (!scope || !player || IsTooSoon(player->Data().dailyRewardSaveData))
		co_return;

	Audio::PlayClick();
	tooltip->Hide();
	const auto reply = co_await RequestClaim(*player);
	if (!reply)
		co_return;

	// The reward is granted whether or not the player stayed to see it.
	TakeOver(*player, *reply);
	if (!Exists())
		co_return;
	ShowStates();
	co_await TaskExtensions::Await(ShowOutcome(*reply), TaskExceptionHandling::LogError);
	// If the popup was hidden during the claim, Hide ran the callback before the outcome was
	// known, so it runs again. If the popup is still open, Hide will run it later.
	if (Exists() && !IsShowing() && OnRefresh)
		OnRefresh();
}

// Gives nothing when the request fails. The cover's scope ends before the handler runs, so the
// error popup does not come up under a busy screen. C++ allows no co_await inside a handler, so
// that popup is started without waiting for it.
Task<std::optional<Orvel::DailyRewardsClaimResponse>> DailyRewardPopup::RequestClaim(ZuvPlayer& player)
try {
	const BusyFlag::Scope scope = loading->Begin();
	co_return co_await player.Collect(Orvel::DAILY_REWARDS_Claim(player));
} catch (const std::exception& error) {
	if (!Exists())
		co_return std::nullopt;
	QMDebug::LogErrorFormat("Failed claiming daily reward! {}", error.what());
	RunAsync(MenuPopups::ShowInternetErrorPopup(std::current_exception()));
	co_return std::nullopt;
}

Task<> DailyRewardPopup::ShowOutcome(Orvel::DailyRewardsClaimResponse reply)
{
	const std::string error = reply.Error.value_or("");
	if (reply.Success()) {
		ReportRewards(*reply.Rewards);
		co_await MenuPopups::ShowRewardsPanel(*reply.Rewards, reply.ShardedRewards.value_or(Vessa::Wallets()));
	} else if (error == Orvel::Refusals::kNothingToClaim) {
		// The player is told nothing here, because TakeOver and ShowStates have already dealt with
		// the reply.
		QM_VERBOSE(QMDebug::Log("No daily reward to claim! (" + error + ")"));
	} else {
		QMDebug::LogError("Failed claiming daily reward! " + error);
		co_await MenuPopups::ShowOkPopup(Locs().GetText("DEZ.Error"), Locs().GetText("Error: " + error));
	}
}
