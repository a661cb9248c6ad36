// Two game programs meet through the server program, by pointer and keys alone.

#include "data/game_data.h"
#include "engine/core/paths.h"
#include "local_services/bank/bank.h"
#include "programs/server/server_process.h"
#include "programs/two_players/game_process.h"
#include "settings/document/sections.h"
#include "simbridge/model/premade_setups.h"
#include "support/match/stranger.h"

#include <filesystem>
#include <future>
#include <regex>

namespace {

constexpr int kLevel = 10;

// What one of the two was shown.
struct Experience {
	// Read from the words on the result screen. If neither appeared, both stay false and Meet
	// reports it.
	bool hasWon = false;
	bool hasLost = false;
	int64_t xpShown = 0;
};

// A wait of no length only asks for the state, so a game can go on with its steps until the other
// thread has delivered.
template <class T>
bool IsReady(const std::shared_future<T>& future)
{
	return future.wait_for(0s) == std::future_status::ready;
}

// Gives the first group of the first match, or nothing if there is none. The screen text "+120 XP"
// gives "120" with the pattern in PlayToTheEnd.
std::string Captured(const std::string& text, const char* pattern)
{
	std::smatch found;
	return std::regex_search(text, found, std::regex(pattern)) ? found.str(1) : "";
}

// The shipped content under an operator's own calendar, whose storm ends a match in a few rounds instead of twenty, which
// counts however short it was.
void FillWithStormyContent(const TemporaryFolder& folder)
{
	constexpr const char* kCalendar = "services/economy/calendar.json";
	Json calendar = ParseJson(ReadWholeFile(ContentPath(kCalendar)));
	// The list of turns refers to storm sets by name, and the next line defines the set named
	// here.
	calendar["Calendar"]["storms"]["turns"] = Json::array({"Gale"});
	calendar["StormSettings"]["stormSets"]["Gale"] = {{"1", "CreateVorrak"}};
	folder.Write(kCalendar, calendar.dump());
	folder.Write("services/economy/strangers.json", R"({"Strangers": {"shortestMatch": "00:00:00"}})");

	using enum std::filesystem::copy_options;
	// The two changed files must be in place before this. skip_existing leaves them alone and
	// fills in everything else.
	std::filesystem::copy(ContentPath(), folder.path, recursive | skip_existing);
}

void SignIn(GameProcess& game, const TestAccount& account)
{
	// The wait ends as soon as the field is offered, and until then presses the button that leads
	// there. The same pattern carries the whole sign-in from screen to screen.
	game.UntilCanPress("ageInputField", {"playedBeforeBtn"});
	game.Do("type 27");
	game.Do("key Enter");
	game.UntilCanPress("newAccountToggle", {"agreeBtn", "Email"});
	game.Do("type " + account.email);
	game.Do("key Tab");
	game.Do("type \"" + account.password + '"');
	game.Do("key Enter");

	// By way of the first lesson, which a new player may leave.
	game.UntilCanPress("multiplayerToggle", {"closeButton", "backButton", "playBtn"});
}

// Both only ever end their turns, until the storm has blown one of them over.
Experience PlayToTheEnd(GameProcess& game, const std::string& opponent)
{
	game.UntilCanPress("confirmMap");
	EXPECT_TRUE(game.Shows(opponent)) << game.screen;
	// The exit button ends the wait without being pressed, so the result is still on the screen
	// for the next line.
	game.UntilCanPress("exitBtn", {"confirmMap", "confirmHandBtn", "endTurnBtn", "progressBtn"});

	Experience seen{.hasWon = game.Shows("Victory"), .hasLost = game.Shows("Defeat")};
	// Until calls this after every step, so an XP text that is shown only in passing is caught
	// too. The last amount seen stays, and 0 if there was none.
	const auto isBackInTheMenus = [&] {
		if (const std::string xp = Captured(game.screen, R"("\+(\d+) XP")"); !xp.empty())
			seen.xpShown = std::stoi(xp);
		return game.CanPress("backButton") || game.CanPress("playerProfileBtn");
	};
	// The first of these that is offered gets pressed, so the order decides when a screen offers
	// several.
	game.Until(isBackInTheMenus, {"exitBtn", "confirmButton", "nextBtn", "confirmBtn", "rankUpObject", "closeButton"});
	return seen;
}

// Gives a test two accounts, a server with its own content, and a way to let both play a match
// against each other. The tests differ in the way each player takes from the menus to the match,
// and in what they expect of the wallets afterwards.
class TwoPrograms : public LocalServicesTest {
protected:
	// From the game modes into the lobby.
	using Way = std::function<void(GameProcess&)>;

	TwoPrograms()
	{
		// Set before HandOver. From then on this fixture leaves the local services alone and asks
		// the server for balances.
		for (const TestAccount& account : {ann, ben})
			Services().Get<Local::Bank>().WalletsOf(account.id).Set("Levels", "CurrentLvl", kLevel);
		HandOver(Services());

		// Only the server gets it: the games play what they are told.
		FillWithStormyContent(serversContent);
		// A child process gets the environment of the moment it is started. The server starts
		// between the two calls and the games after the second, so they see different content. No
		// other game thread runs yet, which matters because setenv must not race with readers.
		setenv("ZUV_CONTENT", serversContent.path.c_str(), true);
		// Port 0 lets the system pick a free port, so the games have to take the address from the
		// server object.
		server.emplace(std::vector<std::string>{"--port", "0", "--data", servicesFolder.path, "--search-time", "240"});
		setenv("ZUV_CONTENT", ContentPath().c_str(), true);
	}

	// Gives the winner first.
	std::array<std::pair<TestAccount, Experience>, 2> Meet(Way annsWay, Way bensWay)
	{
		// The account, way and name are taken by value, as each thread needs its own. The game
		// lives inside the lambda, so it is also ended there if a step throws.
		const auto play = [this](TestAccount account, Way way, std::string opponent) {
			GameProcess game(server->address);
			SignIn(game, account);
			way(game);
			const Experience seen = PlayToTheEnd(game, opponent);
			EXPECT_EQ(game.Quit(), 0) << game.Log();
			return std::pair(account, seen);
		};
		// Both must be running before either result is asked for, since each game waits for the
		// other. Without std::launch::async the calls could be put off until get, and then the
		// second would start only after the first had finished.
		auto annPlays = std::async(std::launch::async, play, ann, annsWay, "Benjamin");
		auto benPlays = std::async(std::launch::async, play, ben, bensWay, "Annabel");
		std::array both = {annPlays.get(), benPlays.get()};
		// Ann comes first unless she did not win. The two checks then demand exactly one winner
		// and one loser: with two winners the second fails, and with none the first.
		if (!both[0].second.hasWon)
			std::swap(both[0], both[1]);
		EXPECT_TRUE(both[0].second.hasWon && !both[0].second.hasLost);
		EXPECT_TRUE(both[1].second.hasLost && !both[1].second.hasWon);
		return both;
	}

	// An item that the wallet does not list counts as 0, while a reply without the wallet itself
	// throws.
	int64_t Amount(const TestAccount& account, const char* wallet, const char* item) const
	{
		const Json reply = server->Ask(account, "bank/balances", {{"accountHolder", account.id}, {"wallets", {wallet}}}).data;
		return reply.at("wallets").at(wallet).at("currencies").value(item, int64_t{0});
	}

	// The accounts are signed up before the constructor's body runs, which needs their ids for the
	// levels.
	const TestAccount ann = SignUp("Annabel");
	const TestAccount ben = SignUp("Benjamin");
	const TemporaryFolder serversContent;
	// Declared after the folder, so it is destroyed before the content it was started with.
	std::optional<ServerProcess> server;
};

// In real time, a quarter of an hour for all: ZUV_STRANGERS=1 two_players_tests --gtest_filter='*Stranger*'
class Strangers : public TwoPrograms, public testing::WithParamInterface<std::tuple<Phase, Mischief>> {};

// Without the variable there are no phases, and so no cases at all.
std::vector<Phase> PhasesToTry()
{
	return std::getenv("ZUV_STRANGERS") ? EnumValues<Phase>() : std::vector<Phase>();
}

} // namespace

// Ann plays with the real program, while her opponent is a Stranger stepped by this thread, who
// misbehaves as the parameters say. Whatever he does, she must not be left too long without
// something to do.
TEST_P(Strangers, HoldNobodyUp)
{
	GameData::Shipped().Install();
	std::promise<void> searching;
	const std::shared_future isSearching = searching.get_future().share();
	const auto playOn = [&] {
		GameProcess game(server->address);
		SignIn(game, ann);
		// Named from the last screen back to the first, so that the furthest one wins if several
		// are offered at once.
		const std::vector<std::string> toTheSearch = {"confirmDeckButton", "playButton", "rankedGameMode", "multiplayerToggle"};
		game.Until([&] { return game.Shows("Looking for an opponent"); }, toTheSearch);
		// Only now may Ben ask for a match, so Ann is already searching when he does.
		searching.set_value();
		const std::vector<std::string> onward = {"confirmMap", "confirmHandBtn", "endTurnBtn", "progressBtn"};
		auto lastChoice = std::chrono::steady_clock::now();
		std::chrono::duration<double> longestWait = {};
		game.Until(
			[&] {
				const auto now = std::chrono::steady_clock::now();
				// Measured before lastChoice is renewed, so that the gap ending at this very step
				// counts too. If she could last act at second 10 and can again at second 50, this
				// gives 40.
				longestWait = std::max<std::chrono::duration<double>>(longestWait, now - lastChoice);
				if (game.CanPress("backButton") || game.Shows("Opponent's turn") ||
					std::ranges::any_of(onward, [&](const std::string& button) { return game.CanPress(button); }))
					lastChoice = now;
				return game.CanPress("exitBtn") || game.Shows("Your opponent drifted off.");
			},
			onward);
		EXPECT_EQ(game.Quit(), 0) << game.Log();
		return longestWait.count();
	};
	std::future<double> annPlays = std::async(std::launch::async, playOn);
	// The second condition ends the loop if Ann's game fails before it ever searches, as the
	// promise would then stay unfulfilled.
	while (!IsReady(isSearching) && annPlays.wait_for(100ms) != std::future_status::ready)
		;
	const ServiceReply found = server->Ask(ben, "matchmaking/play",
		{{"bucket", "RankedSeason"}, {"matchmakingVersionArray", MatchmakingSettings().GetMatchmakingVersions()}});
	ASSERT_EQ(found.error, "");
	const auto& [phase, mischief] = GetParam();
	const auto lobby = FromJsonText<Vessa::LobbyModel>(found.data.dump());
	Stranger stranger(lobby, {.vessaId = ben.id, .deck = StarterDecks().at(0)}, phase, mischief);
	// The waiting also sets the pace: the stranger is updated about every 16 milliseconds until
	// Ann's game has ended.
	while (annPlays.wait_for(16ms) != std::future_status::ready)
		stranger.Update();
	// get throws again whatever ended Ann's thread, so a stuck game fails the test with its
	// screen.
	EXPECT_LT(annPlays.get(), 65);
}

// An empty list of phases leaves the suite without cases, which googletest would otherwise report
// as a failure.
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(Strangers);
INSTANTIATE_TEST_SUITE_P(From, Strangers,
	testing::Combine(testing::ValuesIn(PhasesToTry()), testing::ValuesIn(MischiefToTry(false))),
	[](const auto& test) { return ToString(std::get<0>(test.param)) + std::get<1>(test.param).name; });

TEST_F(TwoPrograms, MeetByCodeAndEarnNothing)
{
	// Carries the match code from the host's thread to the other one.
	std::promise<std::string> told;
	const std::shared_future code = told.get_future().share();
	const auto host = [&](GameProcess& game) {
		game.UntilCanPress("copyCodeToClipboardBtn", {"confirmDeckButton", "createPrivateMatchButton", "multiplayerToggle"});
		// Six capitals in quotes on a text line, such as text "QWERTY", give QWERTY.
		told.set_value(Captured(game.screen, R"(text "([A-Z]{6})\")"));
	};
	const auto join = [&](GameProcess& game) {
		// Waiting in Until keeps this game's time moving, where a plain get would make it stand
		// still. Once this returns, get below answers at once.
		game.Until([&] { return IsReady(code); });
		game.UntilCanPress("matchCodeInput", {"joinPrivateMatchButton", "multiplayerToggle"});
		game.Do("click matchCodeInput");
		game.Do("type " + code.get());
		game.UntilCanPress("confirmMap", {"submitBtn", "confirmDeckButton"});
	};
	for (const auto& [account, seen] : Meet(host, join)) {
		EXPECT_EQ(seen.xpShown, 0);
		EXPECT_EQ(Amount(account, "Levels", "XP"), 0);
		EXPECT_EQ(Amount(account, "Stats", "PlayGame"), 0);
	}
}

TEST_F(TwoPrograms, MeetByRankedSearchAndTheWinnerIsPaid)
{
	// Neither searches before the other can, or it would get an AI on a slow machine.
	std::atomic<int> ready = 0;
	const auto search = [&ready](GameProcess& game) {
		// Stops with the button on offer but not pressed. The search starts only in the last line,
		// when both have been counted.
		game.UntilCanPress("confirmDeckButton", {"playButton", "rankedGameMode", "multiplayerToggle"});
		++ready;
		game.Until([&ready] { return ready == 2; });
		game.UntilCanPress("confirmMap", {"confirmDeckButton"});
	};
	const auto [winner, loser] = Meet(search, search);
	EXPECT_GT(winner.second.xpShown, 0);
	EXPECT_EQ(loser.second.xpShown, 0) << "for playing no card";
	for (const auto& [account, seen] : {winner, loser}) {
		// What the game showed has to agree with what the server booked. In the next two lines the
		// flags count as 1 or 0.
		EXPECT_EQ(Amount(account, "Levels", "XP"), seen.xpShown);
		EXPECT_EQ(Amount(account, "Stats", "WinGame"), seen.hasWon);
		EXPECT_EQ(Amount(account, "Stats", "LoseGame"), seen.hasLost);
		EXPECT_EQ(Amount(account, "RankSeason", "Points"), seen.hasWon ? 25 : 0);
	}
}
