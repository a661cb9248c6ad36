/*
 * Checks where a finished match sends the player. After builds a result that holds nothing but a
 * game type and asks DestinationAfter for the scene and cover; RecordOf reads the record that goes
 * with it. The first test moves the game forward as it goes, raising the level and then passing
 * the time of the events, so its blocks can't change places. The second one leaves a match while
 * the game restarts.
 */
#include "menus/end_of_match/match_exit.h"

#include "common/time/timer.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_names.h"
#include "menus/modes/deck_select.h"
#include "settings/game_time.h"
#include "support/game/game_test.h"
#include "user/game.h"

namespace {

using MatchExitTest = GameTest;

Destination After(GameType gameType)
{
	const MatchResult result = {.gameInfo = {.GameType = gameType}};
	return DestinationAfter(&result);
}

template <class Record>
const Record& RecordOf(const Destination& destination)
{
	// A cast to a reference throws on a record of another type, so a wrong record fails the test
	// at once.
	return dynamic_cast<const Record&>(*destination.data);
}

TEST_F(MatchExitTest, LeadsToWhereTheNextMatchOfItsKindStarts)
{
	BootToMainMenu();
	const std::tuple<GameType, std::string, Cover> cases[] = {
		{GameType::RankedDuel, MenuNames::DeckSelect, Cover::No},
		{GameType::FakeRankedDuel, MenuNames::DeckSelect, Cover::No},
		{GameType::RankedSeason, MenuNames::Ranked, Cover::No},
		{GameType::DailyChallenge, MenuNames::GameModes, Cover::Yes},
		{GameType::BossBattle, MenuNames::BossBattle, Cover::Yes},
		{GameType::PrivateMatch, MenuNames::MainMenu, Cover::Yes},
		{GameType::Adventure, MenuNames::MainMenu, Cover::Yes},
	};
	for (const auto& [gameType, sceneName, cover] : cases) {
		EXPECT_EQ(After(gameType).sceneName, sceneName) << ToString(gameType);
		EXPECT_EQ(After(gameType).cover, cover) << ToString(gameType);
	}
	EXPECT_EQ(RecordOf<GameModesMenuData>(After(GameType::DailyChallenge)).gameType, GameType::DailyChallenge);
	EXPECT_EQ(DestinationAfter(nullptr).sceneName, MenuNames::MainMenu);

	// A match may have brought the level at which duels are against players.
	for (const GameType next : {GameType::FakeRankedDuel, GameType::RankedDuel}) {
		EXPECT_EQ(RecordOf<DeckSelect::DeckSelectMenuData>(After(GameType::FakeRankedDuel)).gameType, next);
		// Given after the check, so the first round sees the level of a new player and the second
		// sees level 5.
		Give({{"Levels", {{"CurrentLvl", 5}}}});
	}

	// Beyond all events that the game has heard of.
	PassTime(100 * 24h);
	// The server's time is asked for again after the jump, so that the events are judged by the
	// later date.
	WaitFor(QMTimer::RefreshServerDateTime(ZuvTimeUtil::GetServerTime({.forceRefresh = true})));
	for (const GameType gameType : {GameType::RankedSeason, GameType::BossBattle}) {
		EXPECT_EQ(After(gameType).sceneName, MenuNames::MainMenu);
		EXPECT_EQ(After(gameType).cover, Cover::No);
	}
}

// A button can still be pressed while the game is taken apart.
TEST_F(MatchExitTest, LeadsNowhereDuringARestart)
{
	BootToMainMenu();
	const MatchResult duel = {.gameInfo = GameInfo::RankedDuel};
	Game::Instance()->RestartGameAsync();
	// The restart isn't awaited, so this call falls in the middle of it. The second after it gives
	// a wrongly opened menu time to do harm before the way to the main menu is tried.
	ExitToAppropriateMenu(&duel);
	Wait(1s);
	PlayToMainMenu();
}

} // namespace
