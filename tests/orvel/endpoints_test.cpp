/*
 * Calls the game service endpoints against fake services and checks what is sent and how replies
 * are taken. A test sets the reply, starts a call, and uses Outcome to get its result or its
 * exception. The recorded calls then show path, headers and body. Requests share one queue that
 * spaces them out, so some tests move the clock step by step or log out while a call is still
 * waiting.
 */
#include "engine/system/device.h"
#include "orvel/endpoints.h"
#include "orvel/game_services_test.h"

#include <gmock/gmock.h>

using namespace Orvel;

namespace {

class GameServices : public GameServicesTest {
protected:
	// The blanks around the object check that padding in a reply does no harm.
	GameServices() { reply.body = " {} "; }
};

// The digests were worked out with other tools.
TEST_F(GameServices, SignsTheLengthInUtf16AndSendsItsHeadersInOrder)
{
	Vessa::Deployment::Current().gameServicesSalt = "ABCDEFGHIJKLM";
	// The signature depends on the length in UTF-16 units. This body has 15 units but 16 bytes in
	// UTF-8, and the next one has 4 units but 6 bytes, as the emoji takes two units and four
	// bytes.
	EXPECT_EQ(WebRequests::Sign(21, "1.0", "00000000000000000030", R"({"QuestId":"é"})"), "d0c4601b46206bbad637ca11f2b3162d");
	EXPECT_EQ(WebRequests::Sign(21, "1.0", "00000000000000000030", "{\U0001F600}"), "cb46dc3a72e6e3b2e9077782c18b296f");

	Outcome(QUESTS_Claim(player, "é"));
	const WebRequest& sent = services->calls.at(0).request;
	// The nonce differs between requests, so it is read back from the sent one and used to work
	// out the expected signature.
	const std::string nonce = sent.headers.Get("Nonce").value();
	EXPECT_THAT(nonce, testing::MatchesRegex("[0-9]{20}"));
	const std::vector<HttpHeaders::Line> expected = {{"Content-Type", "application/json; charset=utf-8"},
		{"User-Agent", "Vessa-Corvex-51.3.0"}, {"Player-Id", "a@b.c"}, {"App-Id", "21"}, {"Nonce", nonce},
		{"Signature", WebRequests::Sign(21, AppFacts::VersionText(), nonce, sent.body)}, {"SignatureV", "3"},
		{"Version", AppFacts::VersionText()}, {"Session", "tok"}, {"SkuId", "2103"}};
	// Compared as a sequence, so a header that moves fails the test as surely as one with a wrong
	// value.
	EXPECT_EQ(std::vector(sent.headers.begin(), sent.headers.end()), expected);
}

TEST_F(GameServices, EveryEndpointPostsItsPathAndBodyHalfASecondApart)
{
	// All calls are started while this array is built and then wait for their turns. In a daily
	// store claim, the field that does not apply is sent as -1: TokenIndex for a card, CardType
	// for a token.
	const std::pair<Task<>, std::string> cases[] = {
		{QUESTS_Get(player), "/quests/get {}"},
		{QUESTS_Claim(player, "q"), R"(/quests/claim {"QuestId":"q"})"},
		{QUESTS_Reroll(player, "q"), R"(/quests/reroll {"QuestId":"q"})"},
		{QUESTS_DEBUG_Reset(player), "/quests/debugReset {}"},
		{ACHIEVEMENTS_Claim(player, "a"), R"(/achievements/claim {"AchievementId":"a"})"},
		{DAILYSTORE_Get(player), "/zuv/dailyStore/get {}"},
		{DAILYSTORE_Reroll(player), "/zuv/dailyStore/reroll {}"},
		{DAILYSTORE_ClaimCard(player, ZuvCardRarity::Rare), R"(/zuv/dailyStore/claim {"Type":0,"CardType":2,"TokenIndex":-1})"},
		{DAILYSTORE_ClaimToken(player, 3), R"(/zuv/dailyStore/claim {"Type":1,"CardType":-1,"TokenIndex":3})"},
		{CARDPACK_Open(player, "p"), R"(/cardPack/open {"CardPackId":"p"})"},
		{DAILY_REWARDS_Claim(player), "/dailyRewards/claim {}"},
		{DAILY_REWARDS_DEBUG_Reset(player), "/dailyRewards/debug/reset {}"},
		{RANKED_ClaimRewards(player, "e"), R"(/ranked/claim {"EventId":"e"})"},
		{ZUV_BOSS_ClaimStageRewards(player, "e"), R"(/zuv/boss/claimStage {"EventId":"e"})"},
		{ZUV_BOSS_ClaimFinalRewards(player, "e"), R"(/zuv/boss/claimEnd {"EventId":"e"})"},
		{ZUV_BOSS_DEBUG_Clear(player, "e"), R"(/zuv/boss/debug/clear {"EventId":"e"})"},
	};
	size_t started = 0;
	for (const auto& [call, expected] : cases) {
		// The checks fall 400, 900, 1400 ms and so on after the start and must find 1, 2, 3 calls.
		// A request sent early or late changes the count.
		StepFor(400ms, 100ms);
		ASSERT_EQ(services->calls.size(), ++started);
		EXPECT_EQ(services->calls.back().path + ' ' + services->calls.back().request.body, expected);
		EXPECT_TRUE(call.Succeeded());
		StepFor(100ms, 100ms);
	}
}

TEST_F(GameServices, WhatIsNoReplyIsANetworkFailure)
{
	// Makes one call with the current reply and returns the text of its NetworkException.
	const auto failure = [&] { return MessageOf<Vessa::NetworkException>([&] { Outcome(QUESTS_Get(player)); }); };
	// A failed request reports status, body and error. With status 200, a body that is missing or
	// is not an object gets one message, and an object that cannot be parsed gets a slightly
	// different one.
	const std::pair<WebResponse, const char*> cases[] = {
		{{.status = 500, .body = "{}"}, "500 / '{}' / ''"},
		{WebResponse::NoReply("no route"), "0 / '' / 'no route'"},
		{{.status = 200}, "Invalid server response! Are Game API servers down?"},
		{{.status = 200, .body = "[]"}, "Invalid server response! Are Game API servers down?"},
		{{.status = 200, .body = "{x}"}, "Invalid server response, are Game API servers down?"},
	};
	for (const auto& [given, message] : cases) {
		reply = given;
		EXPECT_THAT(failure(), testing::EndsWith(message));
	}

	// This is a valid object whose PlayerQuests has the wrong shape, which counts as an invalid
	// response and not as a network failure.
	reply.body = R"({"PlayerQuests":[]})";
	EXPECT_THROW(Outcome(QUESTS_Get(player)), Vessa::InvalidResponseException);

	// Every request is now held without an answer, so the call can end only by timeout or
	// cancellation.
	services->hold = [](auto&) { return true; };
	EXPECT_THAT(failure(), testing::EndsWith(" - 15s timeout reached!"));
	const CancellationSource cancellation;
	const auto cancelled = WebRequests::SendWebRequest<EmptyResponse>("/x", "{}", "id", nullptr, cancellation.Token());
	cancellation.Cancel();
	// Cancelling gives an empty result, while a timeout throws.
	EXPECT_FALSE(Outcome(cancelled));
}

TEST_F(GameServices, NothingIsSentWithoutAnAccountOrAfterLogOut)
{
	TestDevice guest;
	// The argument is checked before the account, as this player lacks one too. Load also has to
	// run here, before guest.player is used below. Both calls throw at once, without a task to
	// await.
	EXPECT_THROW(RANKED_ClaimRewards(guest.Load(), ""), std::invalid_argument);
	EXPECT_THROW(QUESTS_Get(*guest.player), Vessa::InvalidOperationException);

	QUESTS_Get(player);
	// The first call goes out at once and this one waits for its turn. The reset comes before that
	// turn, so the call fails and just one request is recorded.
	const auto waiting = QUESTS_Get(player);
	Config::Reset();
	EXPECT_THROW(Outcome(waiting), Vessa::InvalidOperationException);
	EXPECT_EQ(services->calls.size(), 1u);
}

TEST_F(GameServices, RepliesJudgeTheirOwnSuccess)
{
	EXPECT_TRUE(Outcome(QUESTS_Claim(player, "q")).Success());
	// The same empty object is a success for a claim but not for a list of quests, since each
	// reply type has its own rule.
	EXPECT_FALSE(Outcome(QUESTS_Get(player)).Success());
	EXPECT_EQ(Outcome(DAILY_REWARDS_Claim(player)).CurrentRewardIndex, -1);

	reply.body = R"({"Error":"","Rewards":{},"NewBalances":{},"NextClaimTime":"2026-03-14T00:00:00Z"})";
	const auto refused = Outcome(DAILY_REWARDS_Claim(player));
	EXPECT_FALSE(refused.Success());
	// The time of the next claim can be read even when the claim was refused.
	EXPECT_EQ(refused.NextClaimTime, kTestStart);

	reply.body = R"({"error":null,"rewards":{},"DailyStoreInfo":{"CardSlotsAvailable":[false,true],"NextRefreshAt":1000}})";
	const auto claim = Outcome(DAILYSTORE_ClaimToken(player, 0));
	ASSERT_TRUE(claim.Success());
	EXPECT_TRUE(!claim.DailyStoreInfo->CardSlotsAvailable.at(0) && claim.DailyStoreInfo->CardSlotsAvailable.at(1));
	// The number is in milliseconds, so 1000 means one second after the Unix epoch.
	EXPECT_EQ(claim.DailyStoreInfo->NextRefreshAt, DateTime::FromUnixTime(1s));

	// Only a positive amount marks an achievement as claimed: of 1, 0 and -2 just the first
	// counts.
	reply = FakeServices::Signed(R"({"wallets":{"ClaimedAchievements":{"currencies":{"a":1,"b":0,"c":-2}}}})");
	EXPECT_EQ(Outcome(ACHIEVEMENTS_GetClaimed(player)), Texts{"a"});
}

} // namespace
