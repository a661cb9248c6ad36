#include "local_services/economy/economy_test.h"
#include "orvel/endpoints.h"

using namespace Orvel;

namespace {

class GoalsTest : public EconomyTest {
protected:
	ActiveQuests Quests() { return Await(QUESTS_Get(*player)).PlayerQuests.value(); }
	const QuestDetails& DetailsOf(const std::string& id) const { return *Settings().QuestSettings->GetQuestDetails(id); }
	void Advance(const std::string& id, int score) { Held().Add(kStats, DetailsOf(id).StatKeys.back(), score); }

	void ExpectNoClaim(const std::string& id, const std::string& code)
	{
		ExpectRefusal([&] { return Await(QUESTS_Claim(*player, id)).Error; }, code);
	}

	// So that a quest which counted from 0 would be done at once.
	void GiveOldStatistics()
	{
		for (const auto& [id, quest] : Settings().QuestSettings->Daily.Quests)
			Advance(id, 1000);
	}
};

} // namespace

TEST_F(GoalsTest, AQuestCountsFromWhenItCameAndPaysOnce)
{
	GiveOldStatistics();
	const ActiveQuests quests = Quests();
	ASSERT_EQ(quests.DailyQuests.size(), 3);
	ASSERT_EQ(quests.WeeklyQuests.size(), 3);
	const std::string id = quests.DailyQuests[1].Id;

	Advance(id, DetailsOf(id).RequiredStatIncrement - 1);
	ExpectNoClaim(id, "NOTHING_TO_CLAIM");
	Advance(id, 1);
	RestartServices();

	ClaimQuestsResponse reply = Await(QUESTS_Claim(*player, id));
	ASSERT_TRUE(reply.Success());
	EXPECT_TRUE(reply.PlayerQuests->DailyQuests[1].HasClaimedRewards);
	EXPECT_EQ(Coins(), *DetailsOf(id).Rewards->Find(kCurrencies)->Find(kDuziviRudid));
	EXPECT_EQ((*reply.Rewards)[kCurrencies].size(), 2) << "the coins and one kind of token";
	EXPECT_EQ(reply.NewBalances, (Wallets{{kCurrencies, Held().Read(kCurrencies)}}));
	ExpectNoClaim(id, "ALREADY_CLAIMED");
	ExpectNoClaim("NoSuchQuest", "QUEST_NOT_ACTIVE");
}

TEST_F(GoalsTest, AQuestStaysUntilItIsRerolledWhichIsAllowedWhenTheGameSaysSo)
{
	GiveOldStatistics();
	ActiveQuests quests = Quests();
	const DateTime start = Now();

	// Through two weeks in half days, with the clock set back at the end.
	int rerolls[2] = {};
	for (int step = 0; step <= 29; ++step) {
		GoTo(step < 29 ? start + step * 12h : start + days(12));
		const ActiveQuests before = std::exchange(quests, Quests());
		ASSERT_EQ(ToJsonText(quests.DailyQuests), ToJsonText(before.DailyQuests));
		EXPECT_GE(quests.DailyQuestStartTime, before.DailyQuestStartTime);

		for (const QuestPeriod period : {QuestPeriod::Daily, QuestPeriod::Weekly}) {
			const ActiveQuest quest = (period == QuestPeriod::Daily ? quests.DailyQuests : quests.WeeklyQuests)[0];
			const RerollQuestResponse reply = Await(QUESTS_Reroll(*player, quest.Id));
			ASSERT_EQ(reply.Success(), quest.CanReroll(quests, Now(), period, *Settings().QuestSettings)) << step;
			if (!reply.Success())
				continue;
			++rerolls[static_cast<int>(period)];
			EXPECT_FALSE(quests.Find(reply.NewQuest->Id)) << "neither the same one nor that of another slot";
			ExpectNoClaim(reply.NewQuest->Id, "NOTHING_TO_CLAIM");
			quests = *reply.PlayerQuests;
		}
	}
	EXPECT_THAT(rerolls, testing::ElementsAre(14, 2));
}

TEST(Quests, MilestonesArePaidOneByOneAndAQuestThatWasDroppedIsReplaced)
{
	EditedServices services({{"quests.json", R"({"Rewards": {"Currencies": {"DuziviRudid": 100}},)",
		R"({"MilestoneRewards": {"50": {"Misc": {"DeckSlot": 1}}, "100": {"Misc": {"DeckSlot": 10}}},)"}});
	services.Get(services.account, "quests/get");
	services.Services().database.Run(
		"UPDATE quests SET state = ?", {R"({"DailyQuests": [{"Id": "Dropped"}, {"Id": "PopPlimps"}]})"});
	const auto claimAt = [&](int pops) {
		services.held.Set(kStats, "PopPlimp", pops);
		services.Ask(services.account, "quests/claim", {{"QuestId", "PopPlimps"}});
		return services.held.Amount(kMisc, kDeckSlot);
	};
	EXPECT_THAT(
		(std::vector{claimAt(9), claimAt(10), claimAt(19), claimAt(20), claimAt(99)}), testing::ElementsAre(0, 1, 1, 11, 11));

	const Json quests = services.Get(services.account, "quests/get")["PlayerQuests"]["DailyQuests"];
	EXPECT_EQ(quests.size(), 3);
	EXPECT_EQ(quests[0]["ClaimedPercentages"], Json::array({50, 100}));
}

TEST_F(GoalsTest, WhoeverCannotCraftEnoughCardsIsNotAskedTo)
{
	const std::string crafting = "WeekOfCrafting";
	const auto start = [&](const char* state) {
		Services().database.Run("INSERT OR REPLACE INTO quests VALUES (?, ?)", {account.id, state});
		return Quests();
	};
	const auto own = [&](int lacking) {
		for (const CardData* card : GameData::Shipped().All().allCardsData.allCards) {
			const int lacks = card->availableToPlayer ? std::exchange(lacking, 0) : 0;
			Held().Set(kCards, ToString(card->DataId), card->MaxOwneable() - lacks);
		}
	};
	const char* const underWay = R"({"WeeklyQuests": [{"Id": "WeekOfCrafting"}]})";

	own(2);
	EXPECT_TRUE(start(underWay).Find(crafting));
	own(1);
	EXPECT_FALSE(start(underWay).Find(crafting));
	for (int draw = 0; draw < 40; ++draw)
		ASSERT_FALSE(start("{}").Find(crafting));

	// One that is half done needs only one more, and one that is done still pays.
	Advance(crafting, 1);
	EXPECT_TRUE(start(underWay).Find(crafting));
	own(0);
	Advance(crafting, 1);
	EXPECT_TRUE(start(underWay).Find(crafting));
	EXPECT_TRUE(Await(QUESTS_Claim(*player, crafting)).Success());
	EXPECT_TRUE(Quests().Find(crafting)) << "until it is rerolled";
}

TEST_F(GoalsTest, AFeatPaysOnceAlsoWhenTwoDevicesAskAtOnce)
{
	Held().Add(kStats, "CraftCard:1", 20);
	Held().Add(kStats, "CraftCard:3", 4);
	ExpectRefusal([&] { return Await(ACHIEVEMENTS_Claim(*player, "SawdustEverywhere")).Error; }, "NOTHING_TO_CLAIM");
	Held().Add(kStats, "CraftCard:2", 1);

	wire->Hold("achievements/claim");
	const Task<ClaimAchievementResponse> first = ACHIEVEMENTS_Claim(*player, "SawdustEverywhere");
	ASSERT_TRUE(StepUntil([&] { return wire->held == 1; }));
	EXPECT_EQ(Ask(SignInAgain(account), "achievements/claim", {{"AchievementId", "SawdustEverywhere"}}).error, "ALREADY_CLAIMED");
	wire->Release();

	ClaimAchievementResponse reply = Await(first);
	ASSERT_TRUE(reply.Success());
	EXPECT_EQ((*reply.Rewards)[kCurrencies][kDuziviRudid], Coins());
	EXPECT_TRUE(reply.NewBalances->contains(AchievementsSettings::kAchievementsWalletId));
	EXPECT_EQ(Await(ACHIEVEMENTS_GetClaimed(*player)), Texts{"SawdustEverywhere"});
}
