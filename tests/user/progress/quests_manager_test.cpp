/*
 * Checks the cache of active quests and the progress worked out from it. Quests come from one
 * shared fetch; a claim or a reroll then changes the cached lists. UpdateQuestProgress compares
 * the cached stats with the scores it knew before, so the order in which stats and quests are
 * updated matters in these tests.
 */
#include "settings/document/sku_settings.h"
#include "support/player/wallet_test.h"
#include "user/progress/quests_manager.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/stats_manager.h"

#include <gmock/gmock.h>

using namespace User;
using testing::IsEmpty;

namespace {

constexpr const char* kGet = "quests/get";

class QuestsManagerTest : public WalletTest {
protected:
	PlayerQuestsManager& Quests() const { return *player->QuestsManager; }
	// value() throws if there are no quests to give, which ends the test at once.
	Orvel::ActiveQuests Active() const { return Await(Quests().GetQuests()).value(); }

	// Has the services count enough for the first daily quest, and gives its id.
	std::string CompleteAQuest()
	{
		const std::string id = Active().DailyQuests.at(0).Id;
		// The stat to raise and the amount needed stand in the settings, found by the quest's id.
		const Orvel::QuestDetails& details = *SkuSettings::Current().QuestSettings->GetQuestDetails(id);
		PutInBank(account, "Stats", {{details.StatKeys.at(0), details.RequiredStatIncrement}});
		return id;
	}
};

TEST_F(QuestsManagerTest, CallersShareOneFetchAndThenItsResult)
{
	// All three start before a reply is there and must join the same request. Active() then reads
	// the cache, so the count stays at 1.
	Await(WhenAll({Quests().RefreshCache(), Quests().TryRefreshCache(), Quests().GetQuests()}));
	EXPECT_FALSE(Active().WeeklyQuests.empty());
	EXPECT_EQ(wire->CountOf(kGet), 1);

	// Unlike GetQuests, RefreshCache fetches again even while the cache is valid.
	Await(Quests().RefreshCache());
	EXPECT_EQ(wire->CountOf(kGet), 2);
}

TEST_F(QuestsManagerTest, AfterAFailedFetchTheLastQuestsStayReadable)
{
	const std::string id = Active().DailyQuests.at(0).Id;
	const LogCapture log;

	wire->Refuse(kGet, "NOPE");
	EXPECT_FALSE(Await(Quests().TryRefreshCache()));
	// The services refused the first fetch; from here on the network fails. Active() must still
	// give the quests of the last good fetch, although the cache no longer counts as valid.
	wire->Fail(kGet);
	EXPECT_NE(Active().Find(id), nullptr);
	EXPECT_FALSE(Quests().HasValidCache());
	EXPECT_EQ(log.Count("Failed refreshing quests cache! "), 1);

	wire->Mend();
	EXPECT_TRUE(Await(Quests().TryRefreshCache()));
}

TEST_F(QuestsManagerTest, AClaimMarksTheQuestAndFillsTheWallets)
{
	// A blank id throws before anything is sent: the two requests counted below are the refused
	// claim and the good one.
	EXPECT_THROW(Await(Quests().ClaimQuest("  ")), std::invalid_argument);
	EXPECT_FALSE(Await(Quests().ClaimQuest(Active().DailyQuests.at(0).Id)).Success());
	const std::string id = CompleteAQuest();

	auto reply = Await(Quests().ClaimQuest(id));

	ASSERT_TRUE(reply.Success());
	EXPECT_TRUE(Active().Find(id)->HasClaimedRewards);
	EXPECT_GT(player->PlayerCurrencyManager->GetCurrency("DuziviRudid"), 0);
	EXPECT_EQ(wire->CountOf("quests/claim"), 2);
	// Still the first fetch: the claim marks the cached quest itself instead of loading the lists
	// again.
	EXPECT_EQ(wire->CountOf(kGet), 1);
}

TEST_F(QuestsManagerTest, ALateFetchDoesNotUndoAClaim)
{
	const std::string id = CompleteAQuest();
	wire->Hold(kGet);
	// This fetch stays open while the claim goes through, so its lists may date from before the
	// claim. Taking them as they are would offer the claimed quest again.
	const Task<> fetch = Quests().RefreshCache();
	ASSERT_TRUE(StepUntil([&] { return wire->held == 1; }));
	ASSERT_TRUE(Await(Quests().ClaimQuest(id)).Success());

	wire->Release();
	Await(fetch);

	EXPECT_TRUE(Active().Find(id)->HasClaimedRewards);
}

TEST_F(QuestsManagerTest, ARerollReplacesTheQuest)
{
	const std::string id = Active().DailyQuests.at(0).Id;
	PassTime(24h);

	const auto reply = Await(Quests().RerollQuest(id));

	ASSERT_TRUE(reply.Success());
	// The cached lists must have swapped the old quest for the new one from the reply.
	EXPECT_EQ(Active().Find(id), nullptr);
	EXPECT_NE(Active().Find(reply.NewQuest->Id), nullptr);

	CompleteAQuest();
	Await(player->PlayerStatsManager->Refresh());
	EXPECT_FALSE(Quests().UpdateQuestProgress().empty());
}

TEST_F(QuestsManagerTest, TheFirstMatchShowsItsProgressWhicheverScreenAskedFirst)
{
	CompleteAQuest();
	Await(player->PlayerStatsManager->Refresh());
	Await(Quests().RefreshCache());
	// Nothing has called UpdateQuestProgress before, and the stats came in ahead of the last quest
	// fetch. The very first call must report the progress all the same.
	EXPECT_FALSE(Quests().UpdateQuestProgress().empty());
}

TEST_F(QuestsManagerTest, AClaimThatOutlastsItsPlayerPaysNobodyElse)
{
	wire->Hold("quests/claim");
	const auto claim = Quests().ClaimQuest(CompleteAQuest());
	ASSERT_TRUE(StepUntil([&] { return wire->held == 1; }));
	LogOut();
	SignIn(SignUp("Next"));

	wire->Release();

	// The caller still learns that the claim worked, but the rewards must not appear in the
	// wallets of the player now signed in.
	EXPECT_TRUE(Await(claim).Success());
	EXPECT_EQ(player->PlayerCurrencyManager->CachedCurrencies(), nullptr);
	EXPECT_FALSE(Quests().HasValidCache());
}

TEST_F(QuestsManagerTest, ProgressIsReportedOnceAndOnlyForUnfinishedQuests)
{
	ChangeSettings([](Sku& sku) {
		sku.QuestSettings->Weekly.Quests["Ten"] = {.StatKeys = {"WinGame"}, .RequiredStatIncrement = 10, .Rewards = {{}}};
	});
	const Orvel::ActiveQuests listed = {.WeeklyQuests = {{.Id = "Ten"}}};
	const auto progressAt = [&](int64_t wins) {
		player->PlayerStatsManager->SetStatsCache({{"WinGame", wins}});
		return Quests().UpdateQuestProgress();
	};
	Quests().UpdateCachedActiveQuests(listed);

	// The first call only notes 3 as the starting score. The step to 5 is then reported with 3 as
	// the previous score, and a second 5 is no step.
	EXPECT_THAT(progressAt(3), IsEmpty());
	const auto moved = progressAt(5);
	ASSERT_EQ(moved.size(), 1);
	EXPECT_EQ(moved[0].previousScore, 3);
	EXPECT_FALSE(moved[0].quest.IsDaily);
	EXPECT_THAT(progressAt(5), IsEmpty());

	// One that leaves the lists is forgotten.
	Quests().UpdateCachedActiveQuests(Orvel::ActiveQuests());
	progressAt(5);
	Quests().UpdateCachedActiveQuests(listed);
	// The 7 becomes a new starting score; had the old 5 been kept, this would be reported as a
	// step from 5 to 7.
	EXPECT_THAT(progressAt(7), IsEmpty());

	// The step from 7 to 10 finishes the quest and is still reported. From 10 to 12 it was
	// finished already, so nothing is.
	EXPECT_EQ(progressAt(10).size(), 1);
	EXPECT_THAT(progressAt(12), IsEmpty());
}

} // namespace
