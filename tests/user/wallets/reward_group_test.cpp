/*
 * Checks how a table of rewards by wallet is sorted into the typed lists of a RewardGroup. Plain
 * rewards are sorted as soon as the group is built, while products must first be opened with the
 * catalogue, which is fetched over the wire when ParseAndValidate runs. Products may hold other
 * products, so counts are multiplied on the way down and merged at the end.
 */
#include "data/card_id.h"
#include "data/game_data.h"
#include "support/local_services/local_services_test.h"
#include "user/wallets/reward_group.h"
#include "vessa/errors/errors.h"

#include <gmock/gmock.h>

using Orvel::RewardTable;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using User::RewardGroup;

namespace {

constexpr const char* kCatalogue = "storage/static/appdocs/21/appdocs/bank_purchasable_items";

class RewardGroupTest : public LocalServicesTest {
protected:
	void SetUp() override
	{
		GameData::Shipped().Install();
		// A Crate holds one RedPlimp and two Pouches, a Pouch one RedPlimp and 50 DuziviRudid. The
		// Knot holds itself and a Pouch, which would never end if it were opened without a guard.
		wire->Answer(kCatalogue, {.status = 200, .body = R"({"items": {
			"Crate": {"rewards": [{"wallet": "Cards", "reward": {"RedPlimp": 1}}, {"itemReward": true, "reward": {"Pouch": 2}}]},
			"Pouch": {"rewards": [
				{"wallet": "Cards", "reward": {"RedPlimp": 1}}, {"wallet": "Currencies", "reward": {"DuziviRudid": 50}}]},
			"Knot": {"rewards": [{"itemReward": true, "reward": {"Knot": 1, "Pouch": 1}}]}}})"});
	}

	static RewardGroup::Ptr Parsed(const RewardTable& rewards)
	{
		const RewardGroup::Ptr group = RewardGroup::BuildRewards(rewards);
		Finish(group->ParseAndValidate());
		return group;
	}
};

TEST_F(RewardGroupTest, PlainRewardsAreSortedAtOnceAndUnknownOnesSkipped)
{
	// Names must match exactly, so "harrow" in lower case is skipped like an unknown hero. Some
	// names are translated on the way: AltPyrelHeroCard01 becomes the hero Pyralis, and
	// PreBuilt_Sparks_v2 the deck Sparks. Of the Adventure entries only a known purchase counts.
	const auto group = RewardGroup::BuildRewards(RewardTable{
		{"Heroes", {{"Lunet", 1}, {"harrow", 1}}},
		{"Cards", {{"Puffling", 2}, {"NoSuchCard", 1}, {"RedPlimp", 1}}},
		{"Currencies", {{"Claim_LB_1", 1}, {"UniversalToken", 30}}},
		{"Cosmetics",
			{{"AvatarBaseScout", 1}, {"CardBackDefault", 1}, {"HeroBaseDefault", 1}, {"EmoteGoodLuck", 1},
				{"AltVoiceHarrow01", 1}, {"AltPyrelHeroCard01", 1}, {"Storm", 1}}},
		{"Adventure", {{"Purchased_LunetTheAmazing", 1}, {"Purchased_Nothing", 1}, {"Seen_LunetPrologue", 1}}},
		{"Misc", {{"DeckSlot", 1}, {"DeckSlotBonus", 2}, {"RemoveAds", 1}, {"PreBuilt_Sparks_v2", 1}}},
		{"RandomRewards", {{"RandomRareCard", 2}}},
		{"Stats", {{"Puffling", 9}}},
	});

	// The task is already finished without a single step of the loop, because there is no product
	// to look up. The empty call list at the end confirms it.
	ASSERT_TRUE(group->ParseAndValidate().Succeeded());
	EXPECT_THAT(group->heroes, ElementsAre(HeroId::Lunet));
	EXPECT_THAT(group->cards, ElementsAre(Pair(CardId::Puffling, 2), Pair(CardId::RedPlimp, 1)));
	ASSERT_EQ(group->currency.size(), 1);
	EXPECT_EQ(group->currency[0].currency->name, "UniversalToken");
	EXPECT_THAT(group->avatars, ElementsAre(CosmeticId::AvatarBaseScout));
	EXPECT_THAT(group->cardBacks, ElementsAre(CosmeticId::CardBackDefault));
	EXPECT_THAT(group->platforms, ElementsAre(CosmeticId::HeroBaseDefault));
	EXPECT_THAT(group->emotes, ElementsAre(CosmeticId::EmoteGoodLuck));
	EXPECT_THAT(group->voicePacks, ElementsAre(CosmeticId::AltVoiceHarrow01));
	EXPECT_THAT(group->heroCards, ElementsAre(HeroId::Pyralis));
	EXPECT_THAT(group->adventures, ElementsAre(CampaignId::LunetTheAmazing));
	EXPECT_THAT(group->preMadeDecks, ElementsAre("Sparks"));
	EXPECT_THAT(group->randomRewards, ElementsAre(Pair("RandomRareCard", 2)));
	// DeckSlot and DeckSlotBonus feed the same number, here 1 + 2.
	EXPECT_EQ(group->DeckSlots, 3);
	EXPECT_EQ(group->NoAds, 1);
	EXPECT_THAT(wire->calls, IsEmpty());
}

TEST_F(RewardGroupTest, ProductsAreOpenedMultipliedAndMerged)
{
	const auto group = Parsed({{"Cards", {{"RedPlimp", 1}}}, {"BankCards", {{"Crate", 3}, {"NoSuchProduct", 1}}}});

	// Three Crates give 3 RedPlimp directly and 3 * 2 more from their Pouches, and the plain one
	// makes 10. The currency is 3 * 2 * 50 = 300. The unknown product adds nothing and does not
	// fail the group.
	EXPECT_THAT(group->cards, ElementsAre(Pair(CardId::RedPlimp, 10)));
	EXPECT_EQ(group->currency.at(0).cost, 300);
}

TEST_F(RewardGroupTest, AProductThatHoldsItselfIsOpenedOnceAndSumsDoNotWrap)
{
	// The inner Knot is skipped, so the Knot yields one Pouch and the table another: 2 * 50 = 100.
	// In the next line the product of INT32_MAX * 2 * 50 stops at the largest int32_t instead of
	// wrapping.
	EXPECT_EQ(Parsed({{"_BankItems", {{"Knot", 1}, {"Pouch", 1}}}})->currency.at(0).cost, 100);
	EXPECT_EQ(Parsed({{"_BankItems", {{"Crate", INT32_MAX}, {"Pouch", 1}}}})->currency.at(0).cost, INT32_MAX);
}

TEST_F(RewardGroupTest, WithoutTheCatalogueAGroupOfProductsFailsAndStaysEmpty)
{
	const LogCapture log;
	wire->Fail(kCatalogue);
	const auto group = RewardGroup::BuildRewards(RewardTable{{"Cards", {{"RedPlimp", 1}}}, {"BankCards", {{"Crate", 1}}}});

	// The failure is kept, so Any throws too rather than answering for a half-filled group. Even
	// the plain RedPlimp, which needed no catalogue, stays out.
	EXPECT_THROW(Finish(group->ParseAndValidate()), Vessa::InternetException);
	EXPECT_THROW(Finish(group->Any()), Vessa::InternetException);
	EXPECT_THAT(group->cards, IsEmpty());
}

TEST_F(RewardGroupTest, EntriesMakeAGroupWorthShowing)
{
	EXPECT_FALSE(Finish(RewardGroup::BuildRewards(std::nullopt)->Any()));
	// Deck slots count by their number, so 0 is nothing to show, and Levels is no wallet the group
	// displays. A card counts by its entry, even with a count of 0.
	EXPECT_FALSE(Finish(Parsed({{"Misc", {{"DeckSlot", 0}}}, {"Levels", {{"XP", 5}}}})->Any()));
	EXPECT_TRUE(Finish(Parsed({{"Misc", {{"DeckSlot", 1}}}})->Any()));
	EXPECT_TRUE(Finish(Parsed({{"Cards", {{"RedPlimp", 0}}}})->Any()));
}

TEST_F(RewardGroupTest, ACountBeyond32BitsIsRefused)
{
	const auto build = [](int64_t count) { return RewardGroup::BuildRewards(Vessa::Wallets{{"Cards", {{"RedPlimp", count}}}}); };

	// The cards can be read without ParseAndValidate, since a group with no products is filled
	// while it is built. One more than INT32_MAX throws instead of being cut to fit.
	EXPECT_THAT(build(INT32_MAX)->cards, ElementsAre(Pair(CardId::RedPlimp, INT32_MAX)));
	EXPECT_THROW(build(int64_t{INT32_MAX} + 1), std::out_of_range);
}

} // namespace
