/*
 * Answers the match screen from the save, the wallets and the current events, and carries its
 * changes back. Reads of the save go through Save and most changes through ChangeSave, which also
 * stores and syncs them. The player is looked up anew on each call, since it can disappear between
 * two of them. Questions about events need a known or active event too, and give an empty or zero
 * answer without one. Leaving a match leads to a menu or to the rewards.
 */
#include "app/player/player_match_screen.h"

#include "menus/end_of_match/match_exit.h"
#include "menus/framework/menu_manager.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/leaderboards/leaderboard_downloader.h"
#include "user/wallets/ownership_managers.h"
#include "user/wallets/rank_season_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

namespace {

const PlayerSaveData& Save()
{
	// Static, because a reference to it is returned. It stays as it was made, since ChangeSave
	// does not touch it.
	static const PlayerSaveData kNewSave;
	const auto player = Game::Player();
	return player ? player->Data() : kNewSave;
}

// Runs the change at once, so it may capture the caller's locals by reference. Without a player it
// is not run at all, and nothing is stored.
void ChangeSave(const std::function<void(PlayerSaveData&)>& change)
{
	if (const auto player = Game::Player()) {
		change(player->Data());
		player->SaveAndSync();
	}
}

std::optional<std::string> DailyLeaderboardOf(const std::string& eventId)
{
	const auto event = SkuSettings::GetEvent<BossBattleEvent>(eventId);
	if (!event)
		return std::nullopt;
	return BossBattleLeaderboardHandler::GetDailyLeaderboardId(eventId, event->GetDailyId());
}

// Only a tier that cannot be completed has inner ones.
std::optional<int> InnerTierOf(const RankedSeasonEvent& season, int tier, int points)
{
	const Orvel::RankedSeasonTierSettings* settings = season.GetTierSettings(tier);
	if (!settings || settings->CompletionRewards)
		return std::nullopt;
	// Counts from 1, so an inner tier of 0 in the settings comes out as 1. That leaves 0 and -1
	// free for callers to mean that there is none.
	return settings->GetInnerTier(points).tier + 1;
}

void OpenRewards(const MatchResult& result)
{
	const auto data = std::make_shared<EndGameMenuData>(result);
	// The game is used without a test here, so callers must have made sure that it exists. A match
	// counts as hosted when this game has no server of its own.
	data->wasHosted = !Game::Instance()->Server;
	MenuManager::Instance()->OpenMenuAsync(MenuNames::EndGameRewards, data, {.transitional = true, .unloadCurrentScene = true});
}

} // namespace

// Settings.

bool PlayerMatchScreenServices::IsAutoAttackEnabled() const
{
	return Save().autoAttackEnabled;
}

void PlayerMatchScreenServices::SetAutoAttackEnabled(bool enabled)
{
	ChangeSave([enabled](PlayerSaveData& save) { save.autoAttackEnabled = enabled; });
}

bool PlayerMatchScreenServices::IsMobile() const
{
	return QMApplication::Current().IsMobile;
}

bool PlayerMatchScreenServices::UseMobileSettings() const
{
	return ZuvPlayer::UseMobileSettings();
}

// Changes the save, while the getter asks ZuvPlayer for the value in force.
void PlayerMatchScreenServices::SetUseMobileSettings(bool enabled)
{
	ChangeSave([enabled](PlayerSaveData& save) { save.useMobileSettings = enabled; });
}

// The save and the wallets.

int PlayerMatchScreenServices::CountStartedGame()
{
	ChangeSave([](PlayerSaveData& save) { ++save.gameIndex; });
	return Save().gameIndex;
}

void PlayerMatchScreenServices::CountDeckWin(const DeckSaveData& deck)
{
	// Decks without an id share one count.
	const std::string id = deck.deckUniqueId.empty() ? SavedDeck::kNoId : deck.deckUniqueId;
	ChangeSave([&id](PlayerSaveData& save) { ++save.savedDeckWins[id]; });
}

void PlayerMatchScreenServices::SetHasWonLastGame(bool won)
{
	ChangeSave([won](PlayerSaveData& save) { save.hasWonLastGame = won; });
}

void PlayerMatchScreenServices::CompleteCampaignStep(CampaignId campaign, CampaignStepId step)
{
	const auto player = Game::Player();
	if (!player)
		return;

	// The script of a lesson tells it before the match's result does.
	const bool isKnown = campaign == CampaignId::Campaign1 && player->HasCompletedCampaignStep(campaign, step);
	if (!isKnown)
		player->CompleteCampaignStep(campaign, step);
}

void PlayerMatchScreenServices::BeginCampaignStep(CampaignId campaign, CampaignStepId step)
{
	if (const auto player = Game::Player())
		player->BeginCampaignStep(campaign, step);
}

// Like the other numbers from the wallets below, this is 0 as long as there is no player with
// wallets.
int64_t PlayerMatchScreenServices::GetPlayerXp() const
{
	const auto player = Game::PlayerWithWallets();
	return player ? player->PlayerXPManager->GetPlayerXp() : 0;
}

int64_t PlayerMatchScreenServices::GetHeroXp(HeroId hero) const
{
	const auto player = Game::PlayerWithWallets();
	return player ? player->PlayerXPManager->GetHeroXp(hero) : 0;
}

int64_t PlayerMatchScreenServices::GetMatches() const
{
	const auto player = Game::PlayerWithWallets();
	return player ? player->PlayerStatsManager->GetFinishedMatches() : 0;
}

Task<> PlayerMatchScreenServices::RefreshStatsAndXp(GameType gameType)
{
	const auto player = Game::PlayerWithWallets();
	return player ? player->RefreshStatsAndXp(gameType) : Task<>();
}

// Runs of the campaigns.

std::vector<MatchEffectId> PlayerMatchScreenServices::GetAdventureActiveEffects() const
{
	return Save().lunetSaveData.GetAdventureActiveEffects();
}

std::vector<int> PlayerMatchScreenServices::GetBattlegroundItemIds() const
{
	const OrderedSet<int>& items = Save().lancersBattlegroundSaveData.itemIds;
	// The items keep the order of the set.
	return {items.begin(), items.end()};
}

bool PlayerMatchScreenServices::HasBattlegroundPotion(int consumableId) const
{
	return Save().lancersBattlegroundSaveData.potionIds.contains(consumableId);
}

void PlayerMatchScreenServices::WinBattleground(const std::vector<int>& usedConsumableIds)
{
	// Win gets a copy, so the caller's list stays as it is.
	std::vector<int> used = usedConsumableIds;
	ChangeSave([&used](PlayerSaveData& save) { save.lancersBattlegroundSaveData.Win(used); });
}

LifeLoss PlayerMatchScreenServices::LoseBattleground()
{
	// A reference into the save, so that it shows the run after the loss as well. The lives before
	// must therefore be copied out first: if Lose takes one of 3, before is 3 and after is 2.
	// Without a player both are equal.
	const LancersBattlegroundMayhemSaveData& run = Save().lancersBattlegroundSaveData;
	const int before = run.lives;
	ChangeSave([](PlayerSaveData& save) { save.lancersBattlegroundSaveData.Lose(); });
	return {.before = before, .after = run.lives, .currentStepIndex = run.currentStepIndex};
}

// Events.

int PlayerMatchScreenServices::GetDailyChallengeId() const
{
	return SkuSettings::Current().DailyChallenge.GetCurrentId();
}

std::optional<std::string> PlayerMatchScreenServices::GetActiveBossEventId() const
{
	const auto event = SkuSettings::GetActiveEvent<BossBattleEvent>();
	return event ? std::optional(event->id) : std::nullopt;
}

// Takes the id by value, as the task can outlive the caller's string. An unknown event gives 0
// without a request.
Task<int> PlayerMatchScreenServices::GetDailyBossScore(std::string eventId)
{
	const auto player = Game::Player();
	const auto leaderboard = DailyLeaderboardOf(eventId);
	if (!player || !leaderboard)
		co_return 0;
	const Vessa::RankModel place = co_await LeaderboardDownloader::GetRank(*player, *leaderboard);
	// A negative rank means no place on the board, whatever the score says. Scores too large for
	// an int are capped: 3000000000 becomes 2147483647.
	co_return place.rank < 0 ? 0 : static_cast<int>(std::min<int64_t>(place.score, INT32_MAX));
}

void PlayerMatchScreenServices::ClearBossScoreCaches(const std::string& eventId)
{
	LeaderboardDownloader::ClearCache(BossBattleLeaderboardHandler::GetLeaderboardId(eventId));
	LeaderboardDownloader::ClearCache(BossBattleLeaderboardHandler::GetGlobalLeaderboardId(eventId));
	// The daily board's id can be formed only while the settings know the event. The other two
	// need just the event's id.
	if (const auto daily = DailyLeaderboardOf(eventId))
		LeaderboardDownloader::ClearCache(*daily);
}

// Works from cached values, so it can answer without waiting. An inner tier of -1 means that the
// tier has none, unlike for opponents, where that is 0.
std::optional<SeasonStanding> PlayerMatchScreenServices::GetSeasonStanding() const
{
	const auto player = Game::PlayerWithWallets();
	const auto season = SkuSettings::GetActiveEvent<RankedSeasonEvent>();
	if (!player || !season)
		return std::nullopt;
	const int tier = player->PlayerRankSeasonManager->GetCachedActiveSeasonTier(*season);
	const int points = player->PlayerRankSeasonManager->GetCachedActiveSeasonPoints(*season);
	return SeasonStanding{.eventId = season->id,
		.seasonNumber = season->metadata.SeasonNumber(),
		.rank = {.tier = tier, .innerTier = InnerTierOf(*season, tier, points).value_or(-1)}};
}

Task<SeasonRank> PlayerMatchScreenServices::GetOpponentSeasonRank(std::string vessaId)
{
	const auto player = Game::PlayerWithWallets();
	const auto season = SkuSettings::GetActiveEvent<RankedSeasonEvent>();
	if (!player || !season)
		co_return {};
	const User::OpponentRankedStats stats = co_await player->PlayerRankSeasonManager->TryGetOpponentRankedStats(*season, vessaId);
	if (!stats.found)
		co_return {};
	// A negative tier is raised to 0 before its settings are looked up, so -1 is shown as tier 0.
	const int tier = std::max(stats.tier, 0);
	co_return {.tier = tier, .innerTier = InnerTierOf(*season, tier, stats.points).value_or(0)};
}

// Leaving.

void PlayerMatchScreenServices::LeaveMatch(MatchExit way, const std::optional<MatchResult>& result)
{
	if (!Game::Instance())
		return;
	// A missing result outweighs the chosen way: even SkipRewards then leads to the menu with no
	// result to hand over. With a result, any way other than these two opens the rewards.
	if (!result || way == MatchExit::MainMenu)
		ExitToAppropriateMenu(nullptr);
	else if (way == MatchExit::SkipRewards)
		ExitToAppropriateMenu(&*result);
	else
		OpenRewards(*result);
}

Task<> PlayerMatchScreenServices::CleanUpServerAndBridge()
{
	return Game::Instance() ? Game::Instance()->CleanUpServerAndBridge() : Task<>();
}
