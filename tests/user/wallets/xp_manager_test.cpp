/*
 * Checks how experience is turned into levels by buying them from the bank, one purchase a level,
 * for the player and for heroes. A recursive call goes on buying while the experience lasts and
 * announces the rewards of the whole chain in one message. The fixture records those messages, so
 * each test can compare purchases, final level and announcements. Costs come from the bank data
 * itself, not from fixed numbers.
 */
#include "settings/remote/bank_data.h"
#include "support/player/wallet_test.h"
#include "user/wallets/xp_manager.h"

#include <gmock/gmock.h>

using namespace User;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::StrEq;
using testing::ThrowsMessage;
using Recursive = PlayerXPManager::Recursive;
using RewardList = PlayerXPManager::RewardList;

namespace {

class XPManagerTest : public WalletTest {
protected:
	void SetUp() override
	{
		WalletTest::SetUp();
		bank = Await(BankData::GetVessaBankData());
		Messaging<PlayerXPManager::PlayerLevelChanged>::Register(
			{this, [this](bool, const RewardList& rewards, const RewardList&) { announced.push_back(rewards); }});
	}

	PlayerXPManager& Levels() const { return *player->PlayerXPManager; }
	void LevelUp(Recursive isRecursive = Recursive::Yes) { Await(Levels().LevelUpPlayer(isRecursive)); }

	std::shared_ptr<const VessaBankData> bank;
	std::vector<RewardList> announced;
};

TEST_F(XPManagerTest, LevelsAreBoughtWhileTheExperienceLastsAndAnnouncedOnce)
{
	// One point short of level 7, so the chain has to stop at 6. The wallet pays for levels 4, 5
	// and 6 exactly, and this rest must survive.
	const int64_t leftOver = bank->GetPlayerLevelXpCost(7) - 1;
	Give("Levels",
		{{"CurrentLvl", 3},
			{"XP", bank->GetPlayerLevelXpCost(4) + bank->GetPlayerLevelXpCost(5) + bank->GetPlayerLevelXpCost(6) + leftOver}});

	LevelUp(Recursive::No);
	EXPECT_EQ(Levels().GetPlayerLevel(), 4);
	LevelUp(Recursive::Yes);

	EXPECT_EQ(Levels().GetPlayerLevel(), 6);
	EXPECT_EQ(Levels().GetPlayerXp(), leftOver);
	// Three levels and three purchases: the level that cannot be paid for is not even tried.
	EXPECT_EQ(wire->CountOf(kPurchase), 3);
	// Each call gives one message, the first with one level's rewards and the second with those of
	// levels 5 and 6.
	ASSERT_THAT(announced, ElementsAre(SizeIs(1), SizeIs(2)));
	EXPECT_TRUE(announced[1][0].contains("Currencies"));
}

TEST_F(XPManagerTest, AHeroClimbsToItsCapAndNoFurther)
{
	std::vector<std::pair<HeroId, size_t>> heard;
	Messaging<PlayerXPManager::HeroLevelChanged>::Register(
		{this, [&](const RewardList& rewards, const RewardList&, HeroId hero) { heard.emplace_back(hero, rewards.size()); }});
	Give("Levels", {{"Harrow_XP", 1'000'000}});

	Await(Levels().LevelUpHero(HeroId::Harrow, Recursive::Yes));

	// The first level is not announced.
	EXPECT_THAT(heard, ElementsAre(std::pair(HeroId::Harrow, 14)));
	// The cap is 15, and with the first level left out 14 rewards are heard.
	EXPECT_EQ(Levels().GetHeroLevel(HeroId::Harrow), 15);
	EXPECT_THAT([&] { Await(Levels().LevelUpHero(HeroId::Harrow, Recursive::No)); },
		ThrowsMessage<LevelUpException>(StrEq("Max level reached! (15)")));
	EXPECT_THROW(Await(Levels().LevelUpHero(HeroId::None, Recursive::No)), std::invalid_argument);
	EXPECT_THAT(announced, IsEmpty());
}

TEST_F(XPManagerTest, ARefusalFailsWithItsReason)
{
	const LogCapture log;
	Give("Levels", {{"CurrentLvl", 3}});

	EXPECT_THAT([&] { LevelUp(); }, ThrowsMessage<LevelUpException>(StrEq("NotEnoughFunds")));
	EXPECT_THAT(announced, IsEmpty());
}

TEST_F(XPManagerTest, AChainEndsWhenTheLevelDoesNotRise)
{
	const LogCapture log;
	// These refusals mean that there is no such level to buy, so LevelUp must end without an
	// exception, unlike the lack of funds above.
	const std::pair<int, const char*> cases[] = {
		{0, "ERR_BANK_PURCHASE_ITEM_NOT_FOUND"}, {3, "ERR_BANK_APP_MAXIMUM_PURCHASE_LIMIT"}};
	for (const auto& [level, refusal] : cases) {
		Give("Levels", {{"CurrentLvl", level}, {"XP", 1'000'000}});
		wire->Refuse(kPurchase, refusal);
		// Cleared so that the counts below cover nothing but the LevelUp call.
		wire->calls.clear();

		LevelUp();

		EXPECT_EQ(wire->CountOf(kPurchase), 1) << refusal;
		// The balances are read once more after the refusal. As the level has not risen, the chain
		// ends there instead of buying again.
		EXPECT_EQ(wire->CountOf(kBalances), 1) << refusal;
	}
	EXPECT_THAT(announced, IsEmpty());
}

TEST_F(XPManagerTest, ALevelWhoseReplyWasLostIsCaughtUpWith)
{
	const LogCapture log;
	Give("Levels", {{"CurrentLvl", 3}, {"XP", bank->GetPlayerLevelXpCost(4) + bank->GetPlayerLevelXpCost(5)}});
	// The bank carries out the purchase but its answer never arrives, so the bank is at level 4
	// while the caller sees a failure.
	wire->LoseReplies(kPurchase);
	EXPECT_THROW(LevelUp(), LevelUpException);
	wire->Mend();

	LevelUp();

	EXPECT_EQ(Levels().GetPlayerLevel(), 5);
	// The second call announces two levels, the one already paid for and level 5, so the rewards
	// of the lost reply are not passed over.
	EXPECT_THAT(announced, ElementsAre(SizeIs(2)));
}

TEST_F(XPManagerTest, AChainStopsUnheardWhenItsPlayerLeaves)
{
	Give("Levels", {{"CurrentLvl", 3}, {"XP", 1'000'000}});
	wire->Hold(kPurchase);
	const Task<> chain = Levels().LevelUpPlayer(Recursive::Yes);
	ASSERT_TRUE(StepUntil([&] { return wire->held == 1; }));
	LogOut();
	// Another player is signed in before the reply is released, so anything the old chain still
	// did would land on the wrong account.
	SignIn(SignUp("Next"));

	wire->Release();
	Await(chain);

	EXPECT_EQ(wire->CountOf(kPurchase), 1);
	EXPECT_EQ(Levels().GetPlayerLevel(), 0);
	EXPECT_THAT(announced, IsEmpty());
}

TEST(LevelRewards, AreSummedByWalletAndItem)
{
	// A appears in two wallets and must be summed within each: 5 + 2 in Currencies, but 1 in
	// Cards. The empty level in the middle adds nothing.
	const RewardList levels = {{{"Currencies", {{"A", 5}}}}, {}, {{"Cards", {{"A", 1}}}, {"Currencies", {{"A", 2}, {"B", 1}}}}};

	EXPECT_EQ(PlayerXPManager::GetMergedRewards(levels), (Wallets{{"Currencies", {{"A", 7}, {"B", 1}}}, {"Cards", {{"A", 1}}}}));
}

} // namespace
