// Every poster by pointer: from the main menu through a real match to its rewards, and back.

#include "engine/ui/input_field.h"
#include "menus/modes/modes_test.h"
#include "simbridge/client/remote_client_bridge.h"
#include "simulation/match/match_simulator.h"
#include "support/match/scripted_client.h"
#include "user/game.h"
#include "user/wallets/daily_challenge_manager.h"
#include "user/wallets/rank_season_manager.h"
#include "user/wallets/stats_manager.h"
#include "vessa/api.h"

namespace {

using testing::ElementsAre;
using Rival = ScriptedClient<RemoteClientBridge>;

// Updates the rival once a frame until its owner lets go of it. The pointer is weak because a
// shared one held here would keep the rival alive, and the loop would never end.
Task<> PlayWhileAlive(std::weak_ptr<Rival> rival)
{
	for (; !rival.expired(); co_await NextFrame())
		rival.lock()->Update();
}

class RoundTrip : public ModesTest {
protected:
	void EnterHall(int level)
	{
		ReachLevel(level);
		PressFor("playBtn", MenuNames::GameModes);
		Press("multiplayerToggle");
	}

	void ChooseDeck()
	{
		WaitForScreen(MenuNames::DeckSelect);
		PressFor("confirmDeckButton", MenuNames::Lobby);
	}

	// Goes through whatever pages and rewards there are.
	void WinAndReturnTo(std::string_view sceneName)
	{
		PlayMatch(Ending::Win);
		Press("exitBtn");
		PressOnUntil([&] { return IsOnScreen(sceneName); });
	}

	// Clicks through pages whose number and order are not known beforehand. The condition is
	// tested before each click, so nothing is pressed once the goal is reached. After 100 rounds
	// of half a second it gives up, and the assertion then leaves only this helper, not the test
	// that called it.
	void PressOnUntil(const std::function<bool()>& isDone)
	{
		for (int presses = 0; presses < 100 && !isDone(); ++presses) {
			const std::array names = {"summary/confirmButton", "skipAll", "rankUpObject", "nextBtn", "confirmBtn"};
			// The first name in the list that is shown wins, so with both "skipAll" and "nextBtn"
			// on the screen it is "skipAll" that gets the click.
			if (const auto shown = std::ranges::find_if(names, IsShown); shown != names.end())
				Click(*shown);
			Wait(500ms);
		}
		ASSERT_TRUE(isDone());
	}

	void ExpectTheWayBack()
	{
		PressFor("backButton", MenuNames::GameModes);
		EXPECT_TRUE(IsShown("multiplayerTab"));
		PressFor("backButton", MenuNames::MainMenu);
		EXPECT_THAT(Stack(), ElementsAre("MainMenu"));
	}

	// A second account, which plays by itself once it has a seat.
	Vessa::Api& RivalApi()
	{
		// Signs up on first use, so tests without a rival make no second account. SeatRival reads
		// rivalAccount, so this has to run before it.
		if (!rivalApi)
			rivalApi = MakeApi(rivalAccount = SignUp("Rival"));
		return *rivalApi;
	}

	// Connects the rival to the lobby's relay, and only then sends its player info. The update
	// loop is started without waiting for it, as it ends only with the fixture.
	void SeatRival(const Vessa::LobbyModel& lobby, GameInfo gameInfo)
	{
		rival->plays = true;
		rival->bridge->myPlayerInfo = {.vessaId = rivalAccount.id, .mapId = -1, .deck = Player().Decks().at(0)};
		WaitFor(rival->bridge->ConnectToServer(lobby.RelayInfo->ip, lobby.id, lobby.RelayInfo->port, std::move(gameInfo)));
		rival->bridge->SendPlayerInfo(rival->bridge->myPlayerInfo);
		PlayWhileAlive(rival).IgnoreFailure();
	}

	static int64_t Stat(StatType stat) { return Player().PlayerStatsManager->GetCachedStat(stat); }

	TestAccount rivalAccount;
	std::shared_ptr<Vessa::Api> rivalApi;
	const std::shared_ptr<Rival> rival = std::make_shared<Rival>();
};

TEST_F(RoundTrip, ADuelAgainstTheAIAndAgainFromTheMainMenu)
{
	EnterHall(4);
	Press("duelGameMode");
	ChooseDeck();
	PlayToMulligan();
	// At level 4 the duel is played against the AI under its own game type. The next test enters
	// at level 5 and meets a player.
	EXPECT_EQ(RulesOfMatch().gameInfo.GameType, GameType::FakeRankedDuel);
	WinAndReturnTo(MenuNames::DeckSelect);
	ExpectTheWayBack();

	// The replay button skips the hall on the way in, yet the way back still passes through it.
	Press("replayBtn");
	ChooseDeck();
	WinAndReturnTo(MenuNames::DeckSelect);
	ExpectTheWayBack();
	EXPECT_EQ(Stat(StatType::WinGame), 2);
}

TEST_F(RoundTrip, ADuelAgainstAPlayer)
{
	RivalApi();
	EnterHall(5);
	Press("duelGameMode");
	ChooseDeck();
	// The rival asks with the versions from the current settings, so that both sides look for the
	// same kind of match.
	const Vessa::Texts versions = SkuSettings::Current().settings.matchmaking.GetMatchmakingVersions();
	SeatRival(WaitFor(RivalApi().matchmaking_Quick.Play.Call(
				  {.bucket = "ranked", .maxPlayers = 2, .matchmakingVersions = versions}, rivalAccount.id)),
		GameInfo::RankedDuel);
	WaitForText("Rival");
	WinAndReturnTo(MenuNames::DeckSelect);
	ExpectTheWayBack();
	EXPECT_EQ(Stat(StatType::RankedWin), 1);
}

TEST_F(RoundTrip, APrivateMatchAsItsHost)
{
	EnterHall(3);
	Press("createPrivateMatchButton");
	ChooseDeck();
	// The code comes from the services, so the label may be shown before it holds all six
	// characters.
	WaitUntil("a code", [] { return IsShown("privateMatchCodeTxt") && TextOf("privateMatchCodeTxt").size() == 6; });
	SeatRival(WaitFor(RivalApi().matchmaking.Join.Call(TextOf("privateMatchCodeTxt"), 2)), GameInfo::PrivateMatch);
	WinAndReturnTo(MenuNames::MainMenu);
	EXPECT_THAT(Stack(), ElementsAre("MainMenu"));
	EXPECT_EQ(TextOf("gameModeText"), "Private match");
}

TEST_F(RoundTrip, APrivateMatchAsItsGuest)
{
	// The rival opens the lobby and takes its seat first. The lobby's id is the code that the
	// guest types.
	const Vessa::LobbyModel lobby = WaitFor(RivalApi().matchmaking.Create.Call("PrivateMatch", 2, 10min));
	SeatRival(lobby, GameInfo::PrivateMatch);
	EnterHall(3);
	Press("joinPrivateMatchButton");
	Press("matchCodeInput");
	player.Type(lobby.id);
	Press("submitBtn");
	ChooseDeck();
	WinAndReturnTo(MenuNames::MainMenu);
	EXPECT_EQ(TextOf("gameModeText"), "Private match");
}

TEST_F(RoundTrip, AWrongCodeLeadsBackToWhereOneIsTyped)
{
	EnterHall(3);
	Press("joinPrivateMatchButton");
	Press("matchCodeInput");
	// A code of the right length is not refused when it is submitted. The failure shows only in
	// the lobby, after a deck has been chosen.
	player.Type("qwerty");
	Press("submitBtn");
	ChooseDeck();
	WaitForText("No match is waiting");
	PressFor("backButton", MenuNames::GameModes);
	EXPECT_TRUE(IsShown("joinPrivateMatchButton"));
}

TEST_F(RoundTrip, TheDailyChallengeWithItsRewardAndTheNextDays)
{
	EnterHall(3);
	Press("challengeToggle");
	PressFor("dailyChallengeMode", MenuNames::Lobby);
	PlayToMulligan();
	// Kept from before the clock moves, to compare with the next day's id.
	const int today = DailyChallengeButton::GetChallengeId();
	// A reference into the running game's bridge, read only before the match is left.
	const SimBridge::PlayerInfo& shown = Game::Instance()->Bridge->myPlayerInfo;
	EXPECT_EQ(shown.deck.Cards, RulesOfMatch().playerInfos[0].deck.Cards) << "the host draws for itself";
	EXPECT_EQ(shown.matchEffectIds, RulesOfMatch().playerInfos[0].matchEffectIds);
	WinAndReturnTo(MenuNames::GameModes);
	WaitForText("Classic Card Pack");
	// The claimed mark alone is not enough, since the reward panel may still lie over it.
	PressOnUntil([] { return IsShown("claimedObject") && !IsShown("rewardPanel"); });
	EXPECT_FALSE(Player().PlayerDailyChallengeManager->HasDailyChallengeToken());

	// One day on, the challenge has the next id. After the restart it is entered from the main
	// menu, but the match still returns to the hall.
	PassTime(24h);
	QuitAndStartAgain();
	PressFor("dailyChallengeBtn", MenuNames::Lobby);
	EXPECT_EQ(Save().seenDailyChallengeId, today + 1);
	WinAndReturnTo(MenuNames::GameModes);
	PressOnUntil([] { return IsShown("claimedObject") && !IsShown("rewardPanel"); });
	Wait(1s);
	PressFor("backButton", MenuNames::MainMenu);
	EXPECT_TRUE(IsShown("dailyChallengeTick"));
}

TEST_F(RoundTrip, ARankedMatch)
{
	EnterHall(5);
	PressFor("rankedGameMode", MenuNames::Ranked);
	Press("playButton");
	ChooseDeck();
	// A ranked match returns to the season's screen, not to the choice of a deck as a duel does.
	WinAndReturnTo(MenuNames::Ranked);
	EXPECT_GT(
		Player().PlayerRankSeasonManager->GetCachedActiveSeasonPoints(*SkuSettings::GetActiveEvent<RankedSeasonEvent>()), 0);
	ExpectTheWayBack();
}

} // namespace
