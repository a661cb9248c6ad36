/*
 * Brings up the boss battle with its stages, panels, leaderboards and closing popup. Scores go
 * straight into the local leaderboard service and the claimed stage into the save, and only then
 * is the screen opened, so that it finds both. Stage and Panel return openers for the table, while
 * the board openers add scores of their own before they call Open. The ended event has its popup
 * raised directly, without the boss screen.
 */
#include "local_services/matches/leaderboards.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_names.h"
#include "settings/document/sku_settings.h"
#include "settings/leaderboard_metadata.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/leaderboards/leaderboard_downloader.h"
#include "user/zuv_player.h"

namespace {

using namespace BossBattleLeaderboardHandler;

Local::Leaderboards& Boards(EveryScreen& game)
{
	return game.Services().Get<Local::Leaderboards>();
}

void Score(EveryScreen& game, const std::string& account, int64_t score, std::vector<MedalCountData> medals = {})
{
	const auto event = SkuSettings::GetActiveEvent<BossBattleEvent>();
	const std::string metadata = WriteMetadata(CosmeticId::AvatarBaseScout, std::move(medals));
	// The same score goes to the board of the whole event and to that of the day, so both have
	// rows to show.
	for (const std::string& board : {GetLeaderboardId(event->id), GetDailyLeaderboardId(event->id, event->GetDailyId())})
		Boards(game).SetScore(board, {.userID = account, .score = score, .metadata = metadata}, Clock::UtcNow());
}

// What the harbour has scored, of which the first stages are claimed already.
void Open(EveryScreen& game, int64_t globalScore, int claimedStage)
{
	const auto event = SkuSettings::GetActiveEvent<BossBattleEvent>();
	// This adds to the sum instead of setting it, so the total is the given one only when nothing
	// was scored before.
	Boards(game).AddToSum(GetGlobalLeaderboardId(event->id), globalScore);
	// Stages count from 0, and -1 means that none is claimed. The score is weighed against this:
	// 35 with -1 shows the first boss, while 150 with -1 brings up bossDefeatPopup for a stage
	// that is beaten but not claimed.
	game.Save().bossBattleSaveData.SetLastCompletedStage(event->id, claimedStage);
	GoTo(MenuNames::BossBattle, std::make_shared<BossBattleMenuData>(event));
	game.WaitUntil([&] { return game.IsShown("battleButton"); });
	game.Wait(1s);
}

auto Stage(int64_t globalScore, int claimedStage)
{
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		Open(game, globalScore, claimedStage);
	};
}

auto Panel(const char* button)
{
	return [=](EveryScreen& game) {
		// At 345 with stage 1 claimed no defeat popup is in the way of the button.
		Stage(345, 1)(game);
		game.Press(button);
	};
}

void OpenInfoWithBannedCards(EveryScreen& game)
{
	game.BootToMainMenu();
	// A copy is changed and then installed as a whole, and this has to happen before Open looks up
	// the event. All bosses get the bans, so it doesn't matter which one is active.
	const auto sku = std::make_shared<Sku>(SkuSettings::Current());
	for (auto& [key, boss] : sku->GameEvents.Bosses.Settings)
		boss.BannedCards = {"Deckhand", "Thunderloaf", "PinPrick"};
	SkuSettings::SetInstance(sku);
	Open(game, 100, 0);
	game.Press("showBossInfo");
}

void OpenBoard(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give({{"Medals", {{"BossBattleDreadplimpRank02", 2}}}});
	const char* names[] = {"Mira", "Old Tom of the Long Pier", "Pip", "Wilhelmina", "Bo", "Juniper", "Ash", "Odd"};
	int64_t score = 1'234'567;
	// The division comes before the use, so Mira gets 411522, the next one 137174, and Odd, the
	// last, 188. All of them stay above the player's 99, which puts the player at the bottom.
	for (const char* name : names)
		Score(game, game.SignUp(name).id, score /= 3, {{1, 2}, {3, 14}, {5, 1}});
	Score(game, game.Player().ID(), 99);
	Open(game, 345, 1);
	game.Press("showLeaderboards");
}

void OpenLonelyBoard(EveryScreen& game)
{
	game.BootToMainMenu();
	Score(game, game.Player().ID(), 99);
	Open(game, 99, -1);
	game.Press("showLeaderboards");
}

void OpenEmptyBoard(EveryScreen& game)
{
	// Nobody scores here, so the board of the event and that of the day are both empty.
	Stage(0, -1)(game);
	game.Press("showLeaderboards");
	game.Press("dailyLeaderboardToggle");
}

void OpenBoardRewards(EveryScreen& game)
{
	OpenLonelyBoard(game);
	game.Press("showRewards");
}

void OpenEnd(EveryScreen& game)
{
	game.BootToMainMenu();
	const auto event = SkuSettings::GetLatestEndedEvent<BossBattleEvent>();
	Boards(game).AddToSum(GetGlobalLeaderboardId(event->id), 640);
	const std::string board = GetLeaderboardId(event->id);
	// Score can't be used here, because it writes to the boards of the active event and not to
	// those of the one that has ended.
	Boards(game).SetScore(board, {.userID = game.SignUp("Mira").id, .score = 390}, Clock::UtcNow());
	Boards(game).SetScore(board, {.userID = game.Player().ID(), .score = 250}, Clock::UtcNow());
	// The main menu has asked already.
	LeaderboardDownloader::ClearCache(board);
	MenuPopups::ShowBossBattleEndedPopup(event, {{"Currencies", {{"ClassicCardPack", 3}}}}, {});
	game.WaitUntil([&] { return game.IsShown("claimAllButton"); });
}

} // namespace

SCREEN_ROWS(Boss, {"BossFirst", "BossBattle", Stage(35, -1)}, {"BossSecond", "BossBattle", Stage(100, 0)},
	{"BossThird", "BossBattle", Stage(520, 1)}, {"BossInfo", "bossInfo", Panel("showBossInfo")},
	{"BossBanned", "bossInfo", OpenInfoWithBannedCards}, {"BossMilestones", "milestones", Panel("showMilestones")},
	{"BossBoard", "leaderboards", OpenBoard}, {"BossBoardAlone", "leaderboards", OpenLonelyBoard},
	{"BossBoardEmpty", "leaderboards", OpenEmptyBoard}, {"BossBoardRewards", "leaderBoardRewardPopup", OpenBoardRewards},
	{"BossStageBeaten", "bossDefeatPopup", Stage(150, -1)}, {"BossBeaten", "bossDefeatPopup", Stage(600, 1)},
	{"BossEnd", "bossBattleEnded", OpenEnd});
