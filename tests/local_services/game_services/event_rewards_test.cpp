/*
 * Checks the rewards of ranked seasons and boss events: what is paid, when, and that it is paid
 * once. The tests write progress straight into the player's wallets or the leaderboards instead of
 * playing matches, then move the clock across the end of the event and claim. Boss rewards can be
 * reached in two ways, by claim endpoints and by gift codes announced in the inbox, and a stage
 * paid one way counts as claimed for the other. What was paid is read back as coins, cards and
 * medals.
 */
#include "common/text/unicode.h"
#include "data/medals.h"
#include "local_services/economy/economy_test.h"
#include "local_services/game_services/ranked_rewards.h"
#include "local_services/matches/leaderboards.h"
#include "orvel/endpoints.h"

using namespace Orvel;
using testing::ElementsAre;

namespace {

using Keys = RankedSeasonSettings::WalletKeys;

class EventRewardsTest : public EconomyTest {
protected:
	bool Enter(const Local::Season& season)
	{
		// A named copy, because EnterSeason works on wallets that its caller holds.
		Local::AccountWallets wallets = Held();
		return Services().Get<Local::RankedRewards>().EnterSeason(wallets, season);
	}

	// Tier and points share one number, with the tier in the millions: tier 2 with 10 points is
	// 2'000'010.
	void Reach(int tier, int points) { Held().Set(Keys::WalletId, Keys::AvailableRewardTier, tier * 1'000'000 + points); }
	Wallet Medals() const { return Held().Read(MedalKeys::kMedalWalletId); }

	// Takes the endpoint as a function pointer, so ranked, stage and final claims share one check
	// as long as their signatures agree.
	void ExpectNoClaim(Task<RewardsClaimResponse> (*claim)(const Player&, const std::string&), const std::string& eventId,
		const std::string& code)
	{
		ExpectRefusal([&] { return Await(claim(*player, eventId)).Error; }, code);
	}

	Local::Leaderboards& boards = Services().Get<Local::Leaderboards>();
	// Fixed when the fixture is built. Moving the clock later does not change which season or boss
	// event these mean.
	const Local::Season season = Economy().calendar.SeasonAt(Now());
	const Local::BossEvent boss = Economy().calendar.BossEventAt(Now());
};

} // namespace

TEST_F(EventRewardsTest, ARankedClaimPaysWhatLiesBetweenClaimedAndReached)
{
	ASSERT_TRUE(Enter(season));
	// The first reward lies at 50 points, so 49 earn nothing.
	Reach(0, 49);
	ExpectNoClaim(RANKED_ClaimRewards, season.id, "NOTHING_TO_CLAIM");
	Reach(0, 50);
	// Progress counts only for the season in which it was made; naming the next one pays nothing.
	ExpectNoClaim(RANKED_ClaimRewards, Economy().calendar.SeasonAt(season.next).id, "NOTHING_TO_CLAIM");
	EXPECT_EQ(Await(RANKED_ClaimRewards(*player, season.id)).Rewards, (Wallets{{kCurrencies, {{kDuziviRudid, 100}}}}));

	// Also after the season's end.
	Reach(2, 10);
	GoTo(season.next + days(1));
	RewardsClaimResponse reply = Await(RANKED_ClaimRewards(*player, season.id));
	// The claimed mark moves up to exactly what was reached, so only what lies above it can pay
	// next time.
	EXPECT_EQ((*reply.NewBalances)[Keys::WalletId][Keys::ClaimedRewardTier], 2'000'010);
	// The total includes the 100 already claimed, so this claim added 150.
	EXPECT_EQ(Coins(), 250);
	EXPECT_EQ(Medals(),
		(Wallet{{MedalKeys::GetRankedSeasonMedalString(season.number, 1), 1},
			{MedalKeys::GetRankedSeasonMedalString(season.number, 2), 1}}));
	ExpectNoClaim(RANKED_ClaimRewards, season.id, "NOTHING_TO_CLAIM");
}

TEST_F(EventRewardsTest, ANewSeasonPaysWhatTheOldOneLeftAndNeverGivesWayToIt)
{
	ASSERT_TRUE(Enter(season));
	Reach(1, 0);
	Held().Set(Keys::WalletId, Keys::Tier, 1);
	// Entering the same season again succeeds but settles nothing.
	ASSERT_TRUE(Enter(season));
	EXPECT_EQ(Coins(), 0);

	const Local::Season next = Economy().calendar.SeasonAt(season.next);
	// Entering the next season pays what was never claimed, here the medal of tier 1 and 100
	// coins.
	ASSERT_TRUE(Enter(next));
	EXPECT_EQ(Medals(), (Wallet{{MedalKeys::GetRankedSeasonMedalString(season.number, 1), 1}}));
	EXPECT_FALSE(Enter(season));
	EXPECT_EQ(Total(Held().Read(Keys::WalletId)), next.LongId()) << "all but the season's id is 0";

	Reach(0, 50);
	EXPECT_TRUE(Await(RANKED_ClaimRewards(*player, next.id)).Success());
	// 100 from the old season and 100 for the first 50 points of the new one.
	EXPECT_EQ(Coins(), 200);
}

TEST_F(EventRewardsTest, EachBeatenStageOfABossPaysEverybodyOnce)
{
	const std::string board = BossEventSettings::GetGlobalLeaderboardId(boss.id);
	// The score is a sum for all players. This one adds nothing of their own and is still paid
	// once the last point falls.
	boards.AddToSum(board, boss.settings->Stages.Find(0)->CompletionScore - 1);
	ExpectNoClaim(ZUV_BOSS_ClaimStageRewards, boss.id, "NOTHING_TO_CLAIM");
	boards.AddToSum(board, 1);
	EXPECT_EQ(Await(ZUV_BOSS_ClaimStageRewards(*player, boss.id)).Rewards, (Wallets{{kCurrencies, {{kDuziviRudid, 150}}}}));
	ExpectNoClaim(ZUV_BOSS_ClaimStageRewards, boss.id, "ALREADY_CLAIMED");

	boards.AddToSum(board, 1'000'000);
	// A minute past the time limit the further stages are lost; with the clock back at the event's
	// end they can be claimed.
	GoTo(boss.next + Settings().GameEvents.Bosses.MaxRewardClaimTime + 1min);
	ExpectNoClaim(ZUV_BOSS_ClaimStageRewards, boss.id, "NOTHING_TO_CLAIM");
	GoTo(boss.next);
	EXPECT_EQ(Total((*Await(ZUV_BOSS_ClaimStageRewards(*player, boss.id)).Rewards)[kCards]), 2);
	// Still 150: the second claim paid only the newly beaten stages, not the first again.
	EXPECT_EQ(Coins(), 150);
}

TEST_F(EventRewardsTest, WhatOldBossEventsLeftLiesInTheInboxAndIsPaidOnce)
{
	const auto inbox = [this] {
		std::vector<std::string> texts;
		const Json channel = Get(account, "pubsub/user/read", {{"channel", "inbox"}})["channel"];
		for (const Json& message : channel["messages"])
			texts.push_back(Json::parse(message["messageData"]["payload"].get<std::string>())["message"]);
		return texts;
	};
	const auto redeem = [this](const TestAccount& who, const std::string& code) {
		return Ask(who, "support/giftcode/redeem", {{"giftCode", code}}).error;
	};
	// Gift codes are a word followed by the event's id in capitals.
	const std::string id = Unicode::ToUpper(boss.id);
	const TestAccount idler = SignUp("Idler");
	boards.AddToSum(BossEventSettings::GetGlobalLeaderboardId(boss.id), boss.settings->Stages.Find(0)->CompletionScore);
	boards.SetScore(BossEventSettings::GetLeaderboardId(boss.id), {.userID = account.id, .score = 40}, Now());
	EXPECT_THAT(inbox(), ElementsAre("WelcomeGift"));

	// The game still asks for the place.
	GoTo(boss.next);
	// At the end of the event only the stages are announced; the code for the place is not valid
	// yet.
	EXPECT_THAT(inbox(), ElementsAre("WelcomeGift", "BossStagesGift"));
	EXPECT_EQ(redeem(account, "PLACE" + id), "ERR_GIFTING_NOTVALID");
	EXPECT_EQ(redeem(account, "STAGES" + id), "");
	EXPECT_EQ(Coins(), 150);
	EXPECT_EQ(redeem(account, "STAGES" + id), "ERR_GIFTING_ALREADYCONSUMED");
	// The code and the endpoint share one record, so redeeming one closes the other.
	ExpectNoClaim(ZUV_BOSS_ClaimStageRewards, boss.id, "ALREADY_CLAIMED");

	// The place is announced only when the following event has ended as well. The stages gift,
	// being redeemed, is gone.
	GoTo(Economy().calendar.BossEventAt(boss.next).next);
	EXPECT_THAT(inbox(), ElementsAre("WelcomeGift", "BossPlaceGift"));
	// Without a score there is no place to reward.
	EXPECT_EQ(redeem(idler, "PLACE" + id), "ERR_GIFTING_NOTVALID");
	// Exactly at the limit the place is still paid.
	GoTo(boss.next + Settings().GameEvents.Bosses.MaxRewardClaimTime);
	EXPECT_EQ(redeem(account, "PLACE" + id), "");
	EXPECT_EQ(Medals(), (Wallet{{MedalKeys::GetBossMedalString(boss.settings->BossName, 1), 1}}));
	EXPECT_THAT(inbox(), ElementsAre("WelcomeGift"));
}

TEST_F(EventRewardsTest, AfterABossEventEachWhoScoredGetsTheMedalOfTheirPlace)
{
	const std::string board = BossEventSettings::GetLeaderboardId(boss.id);
	boards.SetScore(board, {.userID = SignUp("Best").id, .score = 90}, Now());
	GoTo(boss.next);
	// Somebody has scored, but not this player, so there is nothing for them.
	ExpectNoClaim(ZUV_BOSS_ClaimFinalRewards, boss.id, "NOTHING_TO_CLAIM");

	boards.SetScore(board, {.userID = account.id, .score = 40}, Now());
	// One minute before the end the places may still change, so no claim is accepted.
	GoTo(boss.next - 1min);
	ExpectNoClaim(ZUV_BOSS_ClaimFinalRewards, boss.id, "EVENT_NOT_ENDED");
	GoTo(boss.next);
	EXPECT_TRUE(Await(ZUV_BOSS_ClaimFinalRewards(*player, boss.id)).Success());
	// 40 points stand behind the 90 of the other account, which makes this the medal for place 2.
	EXPECT_EQ(Medals(), (Wallet{{MedalKeys::GetBossMedalString(boss.settings->BossName, 2), 1}}));
	ExpectNoClaim(ZUV_BOSS_ClaimFinalRewards, boss.id, "ALREADY_CLAIMED");
}
