// What the main menu has to tell when it opens, one thing after another and each only once.

#include "analytics/events/analytics_manager.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "common/text/format.h"
#include "engine/core/global_state.h"
#include "menus/common/ended_seasons.h"
#include "menus/hub/main_menu.h"
#include "menus/rewards/lesson_rewards.h"
#include "orvel/endpoints.h"
#include "orvel/refusals.h"
#include "settings/document/sku_settings.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

namespace {

// The end of a boss event that its player was paid for, and has not been told of yet.
struct BossEnd {
	std::weak_ptr<ZuvPlayer> player;
	std::shared_ptr<const BossBattleEvent> event;
	Orvel::RewardsClaimResponse reply;
};
std::optional<BossEnd> untold;
const GlobalState reset([] { untold.reset(); });

void ReportBossRewards(const BossBattleEvent& event, const Vessa::Wallets& rewards)
{
	const std::string fromWhere = "Boss Leaderboard" + event.id + FormatValue(DateTime(event.startDate));
	for (const auto& [wallet, items] : rewards) {
		for (const auto& [item, amount] : items)
			AnalyticsManager::GainCurrency(fromWhere, item, item, int(amount));
	}
}

} // namespace

Task<> MainMenu::ShowMainMenuPopups()
{
	const std::vector<CampaignId> ended = co_await ClaimMissedLessonRewards(player, this);
	if (Exists() && std::ranges::count(ended, CampaignId::Campaign2) > 0)
		co_await ShowFarewell();
	if (Exists())
		co_await ShowEndedSeasons(player, this);
	if (Exists())
		co_await TryShowBossBattleEndedPopup();
	if (Exists())
		co_await inbox->TryShowPatchNotes();
}

Task<> MainMenu::ShowFarewell()
{
	endOfCampaignPopup->SetActive(true);
	return TaskExtensions::WaitUntil([popup = endOfCampaignPopup] { return !popup || !popup->IsActive(); });
}

// A player who leaves the screen too soon hears of it the next time.
Task<> MainMenu::TryShowBossBattleEndedPopup()
{
	co_await ClaimBossEnd();
	if (!Exists() || !HasOpened || !untold || untold->player.lock() != player)
		co_return;
	const BossEnd told = *untold;
	co_await MenuPopups::ShowBossBattleEndedPopup(
		told.event, *told.reply.Rewards, told.reply.ShardedRewards.value_or(Vessa::Wallets()));
	if (Exists())
		untold.reset();
}

Task<> MainMenu::ClaimBossEnd()
{
	using namespace BossBattleLeaderboardHandler;
	const auto event = SkuSettings::GetLatestEndedEvent<BossBattleEvent>();
	if (!event || player->Data().bossBattleSaveData.HasClaimedBossEvent(event->id))
		co_return;
	const BossBattleLeaderboardRank rank = co_await LoadRank(player->ID(), GetLeaderboardId(event->id));
	if (!Exists() || rank.score <= 0)
		co_return;

	Orvel::RewardsClaimResponse reply;
	try {
		reply = co_await player->Collect(Orvel::ZUV_BOSS_ClaimFinalRewards(*player, event->id));
	} catch (const std::exception& error) {
		if (Exists()) {
			QMDebug::LogError(fmt::format("Failed claiming boss battle stage rewards! {}", error.what()));
			MenuPopups::ShowInternetErrorPopup(std::current_exception()).IgnoreFailure();
		}
		co_return;
	}

	// The service has paid, even when the player has left the screen meanwhile.
	if (reply.Success()) {
		ReportBossRewards(*event, *reply.Rewards);
		untold = {player, event, reply};
	} else {
		QMDebug::LogError("Unsuccessful boss battle claim " + reply.Error.value_or(""));
	}
	if (reply.Success() || reply.Error == Orvel::Refusals::kNothingToClaim || reply.Error == Orvel::Refusals::kAlreadyClaimed) {
		player->Data().bossBattleSaveData.SetCompletedBossEvent(event->id);
		player->SaveAndSync();
	}
}
