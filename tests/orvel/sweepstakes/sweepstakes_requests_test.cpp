/*
 * Checks the sweepstakes requests, the reading of their replies and above all the status kept
 * between calls. Replies that carry a status, such as those to a claim or a shared code, also
 * refresh the kept one. Tests change the reply's ticket count between calls, so the number that
 * comes back shows whether a status was kept or fetched. The fixture signs in two players and
 * supplies the server time, which tests move by changing now.
 */
#include "orvel/config.h"
#include "orvel/sweepstakes/sweepstakes_requests.h"
#include "support/services/test_device.h"

using namespace Orvel;
using namespace Orvel::SweepstakesWebRequests;

namespace {

class Sweepstakes : public testing::Test {
protected:
	Sweepstakes()
	{
		// Both players sign in before the interception below, since afterwards every request gets
		// the canned reply.
		Outcome(device.SignIn());
		Outcome(otherDevice.SignIn("x@y.z"));
		Configure(Vessa::Environments::STAGING);
		services->calls.clear();
		services->intercept = [this](auto&) { return reply; };
	}

	// Can be called again during a test to switch the environment.
	void Configure(Vessa::Environments environment)
	{
		Config::Initialize({.AppId = 21,
			.SkuId = 2103,
			.GetServerTime = [this] { return now; },
			.GetVessaSession = [] { return "tok"; },
			.Environment = environment});
	}

	// The unlock time counts from now, so set now first. Passing nullopt leaves it out, as if no
	// further task were coming.
	void ReplyWith(int32_t tickets, std::optional<TimeSpan> untilNextTask = 24h)
	{
		SweepstakesStatusResponse status = {.TotalTickets = tickets};
		if (untilNextTask)
			status.NextTaskUnlockTime = now + *untilNextTask;
		reply.body = ToJsonText(status);
	}

	const std::shared_ptr<FakeServices> services = FakeServices::Install();
	TestDevice device;
	TestDevice otherDevice;
	const Player& player = device.Load();
	const Player& other = otherDevice.Load();
	DateTime now = kTestStart;
	WebResponse reply = {.status = 200, .body = "{}"};
};

TEST_F(Sweepstakes, EveryRequestPostsItsPathHeadersAndBody)
{
	// The first two calls name different events, so the status from one cannot answer the other
	// and both are sent. The shared code loses its outer blanks, including the no-break and the
	// wide space, but keeps the inner one.
	const std::pair<Task<>, std::string> cases[] = {
		{SWEEPSTAKES_GetCachedStatus(player, "first"), "getStatus {}"},
		{SWEEPSTAKES_GetStatus(player, "e", false), "getStatus {}"},
		{SWEEPSTAKES_Claim(player, "e", 3, 1), R"(claim {"TaskIndex":3,"TaskStepIndex":1})"},
		{SWEEPSTAKES_ClaimMulti(player, "e", {{2, {0, 1}}, {0, {}}}), R"(multiClaim {"TasksStepsIndexes":{"2":[0,1],"0":[]}})"},
		{SWEEPSTAKES_ShareCode(player, "e"), "shareCode {}"},
		{SWEEPSTAKES_SeeShareCode(player, "e", " \u00A0a b\u3000\n"), R"(seeShareCode {"ShareCode":"a b"})"},
		{SWEEPSTAKES_CanParticipate(player), "canParticipate {}"},
		{SWEEPSTAKES_GetWinners(player, "e"), R"(getWinners {"EventId":"e"})"},
		{SWEEPSTAKES_DEBUG_Reset(player), "debug/reset {}"},
		{SWEEPSTAKES_DEBUG_Unlock(player, "e"), "debug/unlock {}"},
	};
	size_t index = 0;
	for (const auto& [call, expected] : cases) {
		Outcome(call);
		const FakeServices::Call& sent = services->calls.at(index++);
		EXPECT_EQ(sent.path + ' ' + sent.request.body, "/sweepstakes/" + expected);
		EXPECT_EQ(sent.request.headers.Get("Player-Id"), "a@b.c");
		EXPECT_EQ(sent.request.headers.Get("Session"), "tok");
		EXPECT_EQ(sent.request.headers.Get("SkuId"), "2103");
	}
}

TEST_F(Sweepstakes, RepliesAreRead)
{
	// The fields stand in the order in which they are written out, so the claim can be compared
	// with this text as a whole.
	reply.body = R"({"Error":null,"TotalTickets":12,"ClaimedCsv":"0:0,2:1","ShareCode":"mine","WasShareSeen":true,)"
				 R"("HasOpenedReferral":true,"UnlockedTaskIndex":2,"NextTaskUnlockTime":"2026-03-15T00:00:00Z","HasShared":true,)"
				 R"("UnlockIntervalIndex":4,"EarnedTickets":5})";
	const SweepstakesTicketClaimResponse claim = Outcome(SWEEPSTAKES_Claim(player, "e", 2, 1));
	EXPECT_EQ(ToJsonText(claim), reply.body);
	// ClaimedCsv lists pairs of task and step, so 0:0,2:1 means step 0 of task 0 and step 1 of
	// task 2.
	EXPECT_TRUE(claim.HasClaimed(0, 0) && claim.HasClaimed(2, 1));
	EXPECT_FALSE(claim.HasClaimed(0, 2) || claim.HasClaimed(1, 2));
	EXPECT_EQ(claim.GetClaimTaskStepKey(1000, 1), "1,000:1");

	reply.body = R"({"CanParticipate":true})";
	EXPECT_TRUE(Outcome(SWEEPSTAKES_CanParticipate(player)).CanParticipate);

	// A null list has no winners. Otherwise the text is split at each comma, and empty parts and
	// blanks are kept.
	const std::pair<std::string, Texts> winners[] = {{"null", {}}, {R"("")", {""}}, {R"("a,, b")", {"a", "", " b"}}};
	for (const auto& [csv, ids] : winners) {
		reply.body = R"({"WinnerIdsCsv":)" + csv + "}";
		EXPECT_EQ(Outcome(SWEEPSTAKES_GetWinners(player, "e")).GetWinnerIds(), ids);
	}
}

TEST_F(Sweepstakes, AStatusIsServedOnlyWhileItIsCurrent)
{
	struct Case {
		TimeSpan age;
		bool served;
		std::optional<TimeSpan> untilNextTask = 24h;
		TimeSpan cacheTime = 5s;
		bool force = false;
	};
	// With a cache time of 5 s a status is served at 4 s and no longer at 5 s. It also ends when
	// the next task unlocks, here at 3 s, and is not served without an unlock time. A clock set
	// back by 1 s makes it stale too.
	const Case cases[] = {{4s, true}, {5s, false}, {0s, false, std::nullopt}, {3s, false, 3s}, {2s, true, 3s},
		{.age = -1s, .served = false, .cacheTime = 0s}, {.age = 0s, .served = false, .force = true}};
	for (const Case& test : cases) {
		SCOPED_TRACE(&test - cases);
		Config::SweepstakesCacheTime = test.cacheTime;
		ReplyWith(1, test.untilNextTask);
		// Forced, so that each round starts with a new status whatever the last one left behind.
		Outcome(SWEEPSTAKES_GetStatus(player, "e", true));
		now = now + test.age;
		ReplyWith(2);
		// The cached call ignores age and returns 1 in every case. It has to come first, because
		// the next call may replace the kept status with 2.
		EXPECT_EQ(Outcome(SWEEPSTAKES_GetCachedStatus(player, "e")).TotalTickets, 1);
		EXPECT_EQ(Outcome(SWEEPSTAKES_GetStatus(player, "e", test.force)).TotalTickets, test.served ? 1 : 2);
	}
}

TEST_F(Sweepstakes, AStatusIsNeverServedToAnotherPlayerOrForAnotherEvent)
{
	using Ask = Task<SweepstakesStatusResponse> (*)(const Player&, std::string);
	const Ask ways[] = {SWEEPSTAKES_GetCachedStatus,
		[](const Player& who, std::string event) { return SWEEPSTAKES_GetStatus(who, event, false); }};
	for (const Ask ask : ways) {
		// One case changes only the player, the other only the case of the event's name.
		for (const auto& [who, event] : {std::pair(&other, "e"), std::pair(&player, "E")}) {
			ReplyWith(1);
			// The claim itself stores the status, so the first question below is answered with 1
			// although the services would now say 2.
			Outcome(SWEEPSTAKES_Claim(player, "e", 0, 0));
			ReplyWith(2);
			EXPECT_EQ(Outcome(ask(player, "e")).TotalTickets, 1);
			EXPECT_EQ(Outcome(ask(*who, event)).TotalTickets, 2);
		}
	}
}

TEST_F(Sweepstakes, FailuresLeaveTheStatusButEvenARefusedResetDropsIt)
{
	ReplyWith(1);
	Outcome(SWEEPSTAKES_ShareCode(player, "e"));
	reply = {.status = 500};
	EXPECT_THROW(Outcome(SWEEPSTAKES_ShareCode(player, "e")), Vessa::NetworkException);
	reply = {.status = 200, .body = R"({"Error":"TOO_SOON"})"};
	EXPECT_FALSE(Outcome(SWEEPSTAKES_Claim(player, "e", 0, 0)).Success());
	// Neither the failed request nor the refused claim replaced the status of the first call.
	EXPECT_EQ(Outcome(SWEEPSTAKES_GetCachedStatus(player, "e")).TotalTickets, 1);

	EXPECT_EQ(Outcome(SWEEPSTAKES_DEBUG_Reset(player)).value().Error, "TOO_SOON");
	// The reset dropped the status although it was refused, so this call has to ask and receives
	// the refusal.
	EXPECT_EQ(Outcome(SWEEPSTAKES_GetCachedStatus(player, "e")).Error, "TOO_SOON");
}

TEST_F(Sweepstakes, AClaimThatIsAnsweredAfterLogOutStillSucceeds)
{
	services->hold = [](auto&) { return true; };
	const auto claim = SWEEPSTAKES_Claim(player, "e", 0, 0);
	// The request is already out when the configuration is reset, and its reply must still reach
	// the caller.
	Config::Reset();
	services->Release();
	EXPECT_TRUE(Outcome(claim).Success());
}

TEST_F(Sweepstakes, WhatCannotSucceedIsNotSent)
{
	// The limit is 64 UTF-16 units. The last code has 64 characters, but its emoji takes two
	// units, which makes 65.
	for (const std::string& code : Texts{"", " \t", std::string(65, 'x'), std::string(63, 'x') + "\U0001F600"})
		EXPECT_EQ(Outcome(SWEEPSTAKES_SeeShareCode(player, "e", code)).Error, "INVALID_CODE");

	TestDevice guestDevice;
	const Player& guest = guestDevice.Load();
	// The account is checked before the code, so the guest gets an exception where a signed-in
	// player gets INVALID_CODE.
	for (const Task<>& call :
		std::initializer_list<Task<>>{SWEEPSTAKES_GetStatus(guest, "e", false), SWEEPSTAKES_Claim(guest, "e", 0, 0),
			SWEEPSTAKES_SeeShareCode(guest, "e", ""), SWEEPSTAKES_GetWinners(guest, "e"), SWEEPSTAKES_DEBUG_Reset(guest)})
		EXPECT_THROW(Outcome(call), Vessa::InvalidOperationException);

	Configure(Vessa::Environments::PRODUCTION);
	// In production the debug calls return an empty result instead of throwing.
	EXPECT_FALSE(Outcome(SWEEPSTAKES_DEBUG_Reset(player)));
	EXPECT_FALSE(Outcome(SWEEPSTAKES_DEBUG_Unlock(player, "e")));
	// Covers everything above: bad codes, guests and debug calls in production.
	EXPECT_TRUE(services->calls.empty());

	// Asking whether one can take part needs no account.
	EXPECT_TRUE(Outcome(SWEEPSTAKES_CanParticipate(guest)).Success());
	// The leading blank is removed before the length is checked, leaving exactly 64.
	EXPECT_TRUE(Outcome(SWEEPSTAKES_SeeShareCode(player, "e", ' ' + std::string(64, 'x'))).Success());
}

} // namespace
