/*
 * Tests boss leaderboards from the order of scores to the avatars, medals and ranks that are
 * shown. Scores are posted straight into the local services, and the client reads them back over
 * the wire. The wire counts requests, which is how the tests tell a cached answer from a fresh
 * one, and it can also fail or hold them.
 */
#include "common/time/timer.h"
#include "local_services/matches/leaderboards.h"
#include "settings/document/sku.h"
#include "support/player/player_test.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/leaderboards/leaderboard_downloader.h"

#include <gmock/gmock.h>

using namespace BossBattleLeaderboardHandler;
using namespace LeaderboardDownloader;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* kTop = "leaderboard/top";
constexpr const char* kRank = "leaderboard/rank";
constexpr const char* kBoard = "boss_E1";
constexpr TimeSpan kCacheLife = 5min;

Vessa::Texts UsersOf(const Scores& scores)
{
	Vessa::Texts users;
	for (const Vessa::ScoreModel& entry : scores)
		users.push_back(entry.userID);
	return users;
}

TEST(SortedScores, AreBestFirstThenEarliestAndWithinBounds)
{
	// With a bound of 10, the score of 10 is dropped like the negative one, while 0 stays. Among
	// the fives, time stamp 50 comes before 100. The repeated ts cannot be read, so "garbled"
	// counts as undated, and undated entries come last in the order they were given.
	const Scores scores = {
		{.userID = "zero", .score = 0},
		{.userID = "undated", .score = 5},
		{.userID = "garbled", .score = 5, .metadata = "ts,1;ts,2"},
		{.userID = "late", .score = 5, .metadata = "ts,100"},
		{.userID = "negative", .score = -1},
		{.userID = "early", .score = 5, .metadata = "ts,50"},
		{.userID = "bound", .score = 10},
		{.userID = "best", .score = 9},
	};

	EXPECT_THAT(UsersOf(GetSortedScores(scores, 10)), ElementsAre("best", "early", "late", "undated", "garbled", "zero"));
}

class LeaderboardsTest : public PlayerTest {
protected:
	void SetUp() override
	{
		PlayerTest::SetUp();
		ChangeSettings([](Sku& sku) { sku.GameEvents.Leaderboards.CacheLife = kCacheLife; });
	}

	// The services rank equal scores in the order of these calls.
	void Post(const TestAccount& who, int64_t score, const std::string& metadata = "")
	{
		// Gives each score a time of its own, since the services rank equal scores by it.
		PassTime(1s);
		Services().Get<Local::Leaderboards>().SetScore(
			kBoard, {.userID = who.id, .score = score, .metadata = metadata}, Services().Now());
	}

	// How many requests it takes to read the board so.
	int RequestsFor(const ScoresQuery& query)
	{
		// Leaves only this read in the count, so 0 means that the cache answered.
		wire->calls.clear();
		Await(GetScores(*player, kBoard, query));
		return wire->CountOf(kTop);
	}
};

TEST_F(LeaderboardsTest, ABoardIsShownWithAvatarsAndMedalsButWithoutEmptyScores)
{
	Post(SignUp("Idle"), 0);
	// A repeated key makes the metadata unreadable, so this entry is shown with the default
	// avatar, though its score still counts in the sum of 800.
	Post(SignUp("Garbled"), 300, "av,13;av,13");
	Post(account, 500, WriteMetadata(CosmeticId::AvatarHarrowThink, {{4, 1}}));

	const auto shown = Await(LoadScores(kBoard));

	ASSERT_EQ(shown.size(), 2);
	EXPECT_EQ(shown[0].userID, account.id);
	EXPECT_EQ(shown[0].avatarId, CosmeticId::AvatarHarrowThink);
	EXPECT_THAT(shown[0].medals, ElementsAre(MedalCountData{4, 1}));
	EXPECT_EQ(shown[1].avatarId, CosmeticId::AvatarBaseScout);
	EXPECT_EQ(Await(LoadCombinedScore(kBoard)), 800);
}

TEST_F(LeaderboardsTest, EntriesAreKeptForTheirLifeAndOnlyForTheSameQuery)
{
	EXPECT_EQ(RequestsFor({}), 1);
	EXPECT_EQ(RequestsFor({}), 0);
	EXPECT_EQ(RequestsFor({.useCache = false}), 1);
	EXPECT_EQ(RequestsFor({.maxScores = 50}), 1);
	// The same query as at the start, yet it asks again: the read with 50 scores has taken the
	// place of the board's entry.
	EXPECT_EQ(RequestsFor({}), 1);

	ClearCache(kBoard);
	EXPECT_EQ(RequestsFor({}), 1);
	// An entry as old as the cache life is still used; one second more ends it.
	QMTimer::Tick(ToSeconds(kCacheLife));
	EXPECT_EQ(RequestsFor({}), 0);
	QMTimer::Tick(1);
	EXPECT_EQ(RequestsFor({}), 1);
}

TEST_F(LeaderboardsTest, TheRankAgreesWithTheListWhereScoresAreEqual)
{
	// The rival posts first, so the services put the player second, which is rank 1 counted from
	// 0. By time stamp 100 comes before 200, so with the check the player gets rank 0.
	Post(SignUp("Rival"), 500, "ts,200");
	Post(account, 500, "ts,100");

	EXPECT_EQ(Await(GetRank(*player, kBoard, {.checkTimeStamps = false})).rank, 1);
	// Without the check of time stamps, the rank is taken as the services give it and the list is
	// not requested.
	EXPECT_EQ(wire->CountOf(kTop), 0);
	const Vessa::RankModel rank = Await(GetRank(*player, kBoard, {.useCache = false}));
	EXPECT_EQ(rank.rank, 0);
	EXPECT_EQ(rank.total, 2);
}

TEST_F(LeaderboardsTest, ClearingAnEventsBoardDropsItsDailyRanksButNotTheGlobalOne)
{
	const auto requestsForRanks = [&] {
		wire->calls.clear();
		for (const std::string& board : {GetLeaderboardId("E1"), GetDailyLeaderboardId("E1", 12), GetGlobalLeaderboardId("E1")})
			Await(LoadRank(account.id, board));
		return wire->CountOf(kRank);
	};

	EXPECT_EQ(requestsForRanks(), 3);
	EXPECT_EQ(requestsForRanks(), 0);
	ClearCache(GetLeaderboardId("E1"));
	// The event's own board and its daily board are asked for again; the global rank still comes
	// from the cache.
	EXPECT_EQ(requestsForRanks(), 2);
}

TEST_F(LeaderboardsTest, FailuresGiveDefaultsAndAreNotCached)
{
	Post(account, 500);
	const LogCapture log;
	wire->Fail(kTop);
	EXPECT_THAT(Await(LoadScores(kBoard)), IsEmpty());
	EXPECT_EQ(log.Count("Failed loading scores! "), 1);
	EXPECT_EQ(Await(LoadCombinedScore(kBoard)), 0);
	// While the list fails, the result carries the id that was asked for and -1 throughout. Once
	// the rank request fails, it is an empty rank under the signed-in player's id instead.
	EXPECT_THAT(Await(LoadRank("asked", kBoard)), testing::FieldsAre("asked", -1, -1, -1));
	wire->Fail(kRank);
	EXPECT_THAT(Await(LoadRank("asked", kBoard)), testing::FieldsAre(account.id, 0, -1, 0));

	// The real rank appears with no cache cleared in between, so neither failure was kept.
	wire->Mend();
	EXPECT_THAT(Await(LoadRank("asked", kBoard)), testing::FieldsAre(account.id, 500, 0, 1));
}

TEST_F(LeaderboardsTest, ARankBelongsToThePlayerWhoAsked)
{
	Post(account, 500);
	wire->Hold(kRank);
	const auto asked = LoadRank(account.id, kBoard);
	ASSERT_TRUE(StepUntil([&] { return wire->held == 1; }));
	LogOut();
	EXPECT_THAT(Await(LoadRank("guest", kBoard)), testing::FieldsAre("", 0, -1, 0));
	SignIn(SignUp("Next"));

	// The first player's answer arrives only now, when another player is signed in.
	wire->Release();
	Await(asked);

	// The new player has no score, so the rank is -1. A 0 here would be the first player's late
	// answer.
	EXPECT_EQ(Await(LoadRank(account.id, kBoard)).rank, -1);
}

TEST_F(LeaderboardsTest, AStaticDocumentIsCutBeforeItIsSortedAndMayBeMissing)
{
	WebResponse response;
	wire->intercept = [&](const TestWire::Call& call) {
		// The slash and the question mark in the id "../a?b" are escaped, so the id stays a single
		// part of the path.
		const bool isBoard = call.request.url.ends_with("/storage/static/appdocs/21/leaderboards/..%2Fa%3Fb.json");
		return isBoard ? std::optional(response) : std::nullopt;
	};
	const auto read = [&](int status, const std::string& data) {
		response = {.status = status, .body = Json{{"data", data}}.dump()};
		return UsersOf(Await(GetScores(*player, "../a?b", {.isHighPriority = false, .maxScores = 2, .useCache = false})));
	};

	// The first two entries, a and b, are taken and then sorted, which gives b, a. Sorting before
	// the cut would give c, b.
	EXPECT_THAT(read(200, R"({"scores": {"equal": [{"userID": "a", "score": 1}, {"userID": "b", "score": 2},
		{"userID": "c", "score": 3}]}})"),
		ElementsAre("b", "a"));
	// 404 and 403 both count as a document that does not exist. Other failures are thrown, and so
	// is a document without scores.
	EXPECT_THAT(read(404, ""), IsEmpty());
	EXPECT_THAT(read(403, ""), IsEmpty());
	EXPECT_THROW(read(500, ""), Vessa::NetworkException);
	EXPECT_THROW(read(200, "{}"), JsonError);
}

} // namespace
