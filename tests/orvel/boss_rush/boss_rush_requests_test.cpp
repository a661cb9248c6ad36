/*
 * Drives the boss rush requests against fake game services and checks what is sent, what comes
 * back and what is remembered in between. Submissions fill one shared configuration with entry
 * ids, scores and the guild status, and later calls answer from it or go to the server. Order
 * therefore matters: a reply is set, a submission fills the state, and the count of recorded calls
 * tells a stored answer from a fetched one.
 */
#include "orvel/boss_rush/boss_rush_requests.h"
#include "orvel/game_services_test.h"

using namespace Orvel;
using namespace Orvel::BossRushWebRequests;

namespace {

// ScoreIncrement does not fit in 32 bits, and Damage is above the signed 64-bit maximum of about
// 9.2e18, so narrower fields would fail here. Entry ids 11 and 22 are what later tests expect in
// the configuration.
constexpr const char* kSubmitted = R"({"IsKillingBlow":true,"IsScoreSubmitted":true,"ScoreIncrement":4000000000,"BossRushStatus":{
	"SubmittedScores":[{"Damage":18000000000000000000,"Stage":1,"DaysSinceEventStart":3}],"CurrentStageScore":70,
	"PlayerTotalScores":{"p":5},"GuildEntryId":11,"UserEntryId":22,"CurrentStage":2,"LatestScoreId":9}})";

class BossRush : public GameServicesTest {
protected:
	BossRush()
	{
		GuildConfig::Initialize([]() -> Task<Vessa::Guild_GetMemberResponse> { co_return Vessa::Guild_GetMemberResponse(); });
		GuildConfig::Update("g", "key");
	}

	BossRushScoreResponse Submit(std::string body = kSubmitted)
	{
		// The body stays in place after the call, so later requests get it too until a test
		// replaces it.
		reply.body = std::move(body);
		return Outcome(BR_SubmitScore(player, "e", 1, 1, 1, 0, 0, false));
	}

	// Whether the call had to ask the server.
	bool Asks(const std::function<Task<>()>& call)
	{
		const size_t before = services->calls.size();
		Outcome(call());
		return services->calls.size() > before;
	}

	BossRushConfig& config = BossRushConfig::Current();
};

TEST_F(BossRush, EveryRequestPostsItsPathHeadersAndBody)
{
	config = {.EventId = "e", .UserServerIds = UserServerIds{11, 22}};
	const std::string ids = R"({"EventId":"e","UserServerIds":{"GuildEntryId":11,"UserEntryId":22,"InstanceId":0})";
	// Ce and Cs are sent rounded, with halves going to the even neighbour: 2.5 becomes 2.0 and 3.5
	// becomes 4.0. The event "old" is not the configured one, so its entry ids are sent as null.
	const std::tuple<Task<>, std::string, std::string> cases[] = {
		{BR_SubmitScore(player, "e", 4'000'000'000, 200, -7, 2.5f, 3.5f, true), "/bossRush/submitScore",
			ids + R"(,"Score":4000000000,"Stage":200,"IsDebug":true,"GameId":-7,"Ce":2.0,"Cs":4.0})"},
		{BR_SubmitScore(player, "e", 0, 0, 1, 2.4f, 2.6f, false), "/bossRush/submitScore",
			ids + R"(,"Score":0,"Stage":0,"IsDebug":false,"GameId":1,"Ce":2.0,"Cs":3.0})"},
		{BR_GetCompletedTier(player, "old"), "/bossRush/completed", R"({"EventId":"old","UserServerIds":null})"},
		{BR_GetStatus(player, "e", false), "/bossRush/getStatus", ids + "}"},
		{BR_GetScores(player, "e", 3, 4), "/bossRush/getScores", ids + R"(,"Stage":4})"},
		{BR_ClaimTeamTrophies(player, "e"), "/bossRush/claimTeamTrophies", ids + "}"},
	};
	size_t index = 0;
	for (const auto& [call, path, body] : cases) {
		Outcome(call);
		const FakeServices::Call& sent = services->calls.at(index++);
		EXPECT_EQ(sent.path, path);
		EXPECT_EQ(sent.request.body, body);
		EXPECT_EQ(sent.request.headers.Get("Player-Id"), "a@b.c");
		EXPECT_EQ(sent.request.headers.Get("Guild-Id"), "g");
		EXPECT_EQ(sent.request.headers.Get("Ct-Token"), "key");
		EXPECT_FALSE(sent.request.headers.Get("Session"));
	}
}

TEST_F(BossRush, RepliesAreReadAndJudgeTheirOwnSuccess)
{
	const BossRushScoreResponse submitted = Submit();
	ASSERT_TRUE(submitted.Success());
	EXPECT_TRUE(submitted.IsKillingBlow);
	EXPECT_EQ(submitted.ScoreIncrement, 4'000'000'000);
	EXPECT_EQ(submitted.BossRushStatus->SubmittedScores, (std::vector<SubmittedScore>{{18'000'000'000'000'000'000u, 1, 3}}));
	// The reply body still holds the submission, which has no BossRushGuildStatus member, so this
	// status comes from what the submission stored.
	EXPECT_EQ(ToJsonText(Outcome(BR_GetStatus(player, "e", false)).BossRushGuildStatus),
		R"({"CurrentStageScore":70,"PlayerTotalScores":{"p":5},"GuildEntryId":11,"CurrentStage":2,"LatestScoreId":9})");

	reply.body = R"({"CompletedTier":3,"TeamTrophies":40,"PlayerStatus":{"SubmittedScores":null,"UserEntryId":5}})";
	EXPECT_EQ(Outcome(BR_GetCompletedTier(player, "e")).CompletedTier, 3);
	EXPECT_EQ(Outcome(BR_ClaimTeamTrophies(player, "e")).TeamTrophies, 40);
	EXPECT_FALSE(Outcome(BR_GetScores(player, "e", 0, 0)).Success());
	// The forced call reaches the server because the earlier status call used up the submission's
	// answer.
	EXPECT_FALSE(Outcome(BR_GetStatus(player, "e", true)).Success());
	EXPECT_FALSE(Submit("{}").Success());
	EXPECT_FALSE(Submit(R"({"Error":"","BossRushStatus":{"GuildEntryId":99}})").Success());
	// The failed reply carried entry id 99, which must not replace the 11 stored earlier.
	EXPECT_EQ(config.UserServerIds, (UserServerIds{11, 22}));
}

TEST_F(BossRush, ARefusalForgetsTheEventOrTheGuildThatIsGone)
{
	const std::tuple<std::string, bool, bool> cases[] = {{"", true, true}, {"TOO_SOON", true, true},
		{"NO_ACTIVE_SKU_EVENT", false, true}, {"GUILD_MISSMATCH", true, false}, {"PLAYER_KICKED", true, false}};
	for (const auto& [error, keepsEvent, keepsGuild] : cases) {
		SCOPED_TRACE(error);
		// The round before may have dropped the guild or the event state, so both are set up
		// again.
		GuildConfig::Update("g", "key");
		Submit();
		EXPECT_EQ(Submit(R"({"Error":")" + error + R"("})").Error, error);
		for (const bool held : {config.EventId == "e", config.UserServerIds.has_value(), config.CachedSubmittedScores.has_value(),
				 config.BossRushGuildStatusCache.status.has_value()})
			EXPECT_EQ(held, keepsEvent);
		EXPECT_EQ(GuildConfig::Current().GuildId == "g", keepsGuild);
	}
	// This relies on the last case having dropped the guild.
	EXPECT_THROW(Submit(), Vessa::InvalidOperationException);
}

TEST_F(BossRush, TheStatusOfASubmissionIsServedOnceEvenToAForcedUpdate)
{
	const auto asks = [&](std::string event, bool force) { return Asks([&] { return BR_GetStatus(player, event, force); }); };
	Submit();
	reply.body = R"({"BossRushGuildStatus":{"CurrentStage":5,"GuildEntryId":0}})";
	// Even a forced call takes the submission's status the first time; after that, forcing asks
	// the server each time.
	EXPECT_FALSE(asks("e", true));
	EXPECT_FALSE(asks("e", false));
	EXPECT_TRUE(asks("e", true));
	EXPECT_TRUE(asks("e", true));
	EXPECT_EQ(Outcome(BR_GetStatus(player, "e", false)).BossRushGuildStatus->CurrentStage, 5);
	EXPECT_EQ(config.UserServerIds, (UserServerIds{11, 22}));

	EXPECT_TRUE(asks("next", false));
	EXPECT_FALSE(config.UserServerIds || config.CachedSubmittedScores);
	EXPECT_TRUE(asks("", false));
	EXPECT_TRUE(asks("", false));
}

TEST_F(BossRush, ScoresAreServedWhileAllBelongToTheDayAndStage)
{
	const auto asks = [&](int day, uint8_t stage) { return Asks([&] { return BR_GetScores(player, "e", day, stage); }); };
	EXPECT_TRUE(Outcome(BR_GetScores(player, "e", 3, 1)).PlayerStatus->SubmittedScores.value().empty());
	EXPECT_TRUE(services->calls.empty());

	Submit();
	// This submission was not counted and lists no scores, so the score stored by the first one
	// must stay.
	Submit(R"({"IsScoreSubmitted":false,"BossRushStatus":{"SubmittedScores":[]}})");
	EXPECT_EQ(Outcome(BR_GetScores(player, "e", 3, 1)).PlayerStatus->SubmittedScores->size(), 1u);
	EXPECT_EQ(services->calls.size(), 2u);

	reply.status = 500;
	// Stage 2 does not match the stored score of stage 1, so the server is asked, and its failure
	// leaves no stored scores behind.
	EXPECT_THROW(asks(3, 2), Vessa::NetworkException);
	EXPECT_FALSE(config.CachedSubmittedScores);

	reply.status = 200;
	Submit();
	reply.body = R"({"PlayerStatus":{"SubmittedScores":[],"UserEntryId":23}})";
	EXPECT_TRUE(asks(4, 1));
	// The stored list is now empty and so holds no score from another day or stage, which lets
	// even 9 and 9 be answered without a request.
	EXPECT_FALSE(asks(9, 9));
	EXPECT_EQ(config.UserServerIds, (UserServerIds{11, 23}));
}

TEST_F(BossRush, ALateReplyDoesNotFillAnotherEventsState)
{
	reply.body = kSubmitted;
	services->hold = [](auto&) { return true; };
	const auto late = BR_SubmitScore(player, "e", 1, 1, 1, 0, 0, false);
	// The event may change only once the request is in flight, otherwise the reply would not be
	// late.
	ASSERT_TRUE(StepUntil([&] { return services->held == 1; }));
	BossRushConfig::RefreshEventData("next");
	services->Release();
	EXPECT_TRUE(Outcome(late).Success());
	EXPECT_FALSE(config.UserServerIds || config.CachedSubmittedScores || config.BossRushGuildStatusCache.status);
}

} // namespace
