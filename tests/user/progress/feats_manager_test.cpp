/*
 * Checks how the claimed feats are fetched with the bank balances, kept in the save data and
 * compared with a player's stats. The tests fill the bank or the cache, then fail or hold the
 * balances request on the test wire and look at what the manager's static calls give back. A
 * claimed list can be present and still not be valid, so both are checked.
 */
#include "settings/document/sku.h"
#include "support/player/wallet_test.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Optional;
using testing::Pair;
using Feats = User::PlayerFeatsManager;

namespace {

constexpr const char* kClaimed = "ClaimedAchievements";

using FeatsManagerTest = WalletTest;

TEST_F(FeatsManagerTest, TheClaimedListIsSavedWhenItChangesAndKnownAfterARestart)
{
	PutInBank(account, kClaimed, {{"FirstLantern", 1}});
	Await(Feats::RefreshCache());
	StepFor(2s);
	// The same list arrives a second time, so no new save may be due. The two seconds before it
	// let the save from the first refresh finish.
	Await(Feats::RefreshCache());
	EXPECT_FALSE(player->IsPendingSave);

	// With the balances failing, the list after the restart can only come from the save.
	wire->Fail(kBalances);
	Restart();

	const Feats::ClaimedFeats feats = Await(Feats::GetClaimedFeats());
	EXPECT_TRUE(feats.valid);
	EXPECT_THAT(feats.claimed, ElementsAre("FirstLantern"));
}

TEST_F(FeatsManagerTest, AFailedRefreshKeepsTheListButDistrustsIt)
{
	// An entry with a count of 0 is not claimed, so only "Old" is expected below.
	player->Data().featsCache.UpdateCache({{"Old", 1}, {"Unclaimed", 0}});
	const LogCapture log;
	wire->Fail(kBalances);
	Await(Feats::TryRefreshCache());

	const Feats::ClaimedFeats stale = Await(Feats::GetClaimedFeats());
	EXPECT_FALSE(stale.valid);
	EXPECT_THAT(stale.claimed, ElementsAre("Old"));
	// TryRefreshCache logs one failure and GetClaimedFeats the other, since it tries again while
	// the cache is not valid.
	EXPECT_EQ(log.Count("Failed refreshing feat cache! "), 2);

	wire->Mend();
	EXPECT_TRUE(Await(Feats::GetClaimedFeats()).valid);
}

TEST_F(FeatsManagerTest, AFeatIsReportedOnceWhenItBecomesComplete)
{
	ChangeSettings([](Sku& sku) {
		const Orvel::AchievementDetails oneWin = {.StatKeys = {"WinGame"}, .RequiredScore = 1};
		auto& feats = sku.AchievementsSettings->Achievements;
		// Apart from "One" and "Ten", none may be reported: "Claimed" is in the bank already,
		// "Elsewhere" has another DisplayScreen and "Null" has no details.
		feats = {{"One", oneWin}, {"Claimed", oneWin}, {"Elsewhere", oneWin}, {"Ten", oneWin}, {"Null", std::nullopt}};
		feats["Elsewhere"]->DisplayScreen = "Battleground";
		feats["Ten"]->RequiredScore = 10;
	});
	PutInBank(account, kClaimed, {{"Claimed", 1}});
	const auto completedAt = [](int64_t wins) { return Await(Feats::UpdateProgressedFeats({{"WinGame", wins}})); };
	{
		const LogCapture log;
		wire->Fail(kBalances);
		// Without the claimed list there is no answer at all, and "One" must not count as
		// reported, or the next call would miss it.
		EXPECT_EQ(completedAt(4), std::nullopt);
		wire->Mend();
	}

	EXPECT_THAT(completedAt(4), Optional(ElementsAre(Pair("One", 4))));
	EXPECT_THAT(completedAt(9), Optional(IsEmpty()));
	// "Ten" comes with 9, the score of the call before, not with the 10 that completed it.
	EXPECT_THAT(completedAt(10), Optional(ElementsAre(Pair("Ten", 9))));
	EXPECT_THAT(completedAt(11), Optional(IsEmpty()));
}

TEST_F(FeatsManagerTest, AListThatArrivesAfterALogOutStaysOutOfTheNextSave)
{
	PutInBank(account, kClaimed, {{"FirstLantern", 1}});
	wire->Hold(kBalances);
	const auto progressed = Feats::UpdateProgressedFeats({});
	// The request has to be under way before the log-out, or nothing would arrive late.
	ASSERT_TRUE(StepUntil([&] { return wire->held == 1; }));
	LogOut();
	SignIn(SignUp("Next"));

	wire->Release();

	EXPECT_EQ(Await(progressed), std::nullopt);
	// The late list belongs to the player before, so the new player's cache must still ask for its
	// own.
	EXPECT_TRUE(player->Data().featsCache.CacheRequiresRefresh());
}

} // namespace
