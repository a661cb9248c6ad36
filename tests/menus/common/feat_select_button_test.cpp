/*
 * Checks one feat's row by itself and then the order of a list of such rows. Init fills a row from
 * the score and the claimed flag, and its text, its sort key and its claim button follow from
 * these. The order is read back from the scene and not from the sorted vector, so the rows
 * themselves must have moved.
 */
#include "menus/common/feat_select_button.h"

#include "data/all_data.h"
#include "support/game/game_test.h"

#include <gmock/gmock.h>

namespace {

using FeatRowTest = GameTest;
using Claimed = FeatSelectButton::Claimed;

TEST_F(FeatRowTest, OffersAClaimOnlyForAFeatThatIsReachedAndUnclaimed)
{
	BootToMainMenu();
	const FeatArtData& art = *AllData::Get().allFeatData.GetDataWithName("OldSalt")->artData;
	auto& row = *Templates::Instantiate("hub/feat", &Find("MainMenu")).GetComponent<FeatSelectButton>();

	// The key is minus the share reached, in ten-thousandths: 2 of 10 gives -2000, and 12 of 10
	// gives -12000 although the text stops at 10/10. The claimed row gives -10000 in spite of its
	// score of 3.
	const std::tuple<int64_t, Claimed, std::string, int, bool> cases[] = {
		{2, Claimed::No, "2/10", -2000, false},
		{3, Claimed::Yes, "Claimed", -10'000, false},
		{10, Claimed::No, "10/10", -10'000, true},
		{12, Claimed::No, "10/10", -12'000, true},
	};
	for (const auto& [score, claimed, text, order, ready] : cases) {
		SCOPED_TRACE(score);
		row.Init("OldSalt", art, {.RequiredScore = 10, .CurrentScore = score}, claimed, &FeatSelectButton::SetClaimed);
		EXPECT_EQ(row.progressSlider->value->PlainText(), text);
		EXPECT_EQ(row.GetProgressInverseNormalized(), order);
		EXPECT_EQ(row.IsReadyToClaim(), ready);
		EXPECT_EQ(IsShown("collectFeatReward"), ready);
	}

	// The last case left the row ready, so there is a button to press, and it calls the SetClaimed
	// that was handed to Init.
	Press("collectFeatReward");
	EXPECT_TRUE(row.IsClaimed() && IsShown("claimedObject"));
	EXPECT_FALSE(IsShown("collectFeatReward"));
}

TEST_F(FeatRowTest, FeatsToClaimComeFirstAndClaimedOnesLast)
{
	BootToMainMenu();
	const FeatArtData& art = *AllData::Get().allFeatData.GetDataWithName("OldSalt")->artData;
	SceneObject& list = SceneObject::Create("list", &Find("MainMenu"));
	std::vector<Ref<FeatSelectButton>> rows;
	for (const auto& [id, score, claimed] : {std::tuple("claimed", 10, Claimed::Yes), {"fifth", 2, Claimed::No},
			 {"half", 5, Claimed::No}, {"done", 10, Claimed::No}, {"farBeyond", 200, Claimed::No}}) {
		rows.emplace_back(Templates::Instantiate("hub/feat", &list).GetComponent<FeatSelectButton>());
		rows.back()->Init(id, art, {.RequiredScore = 10, .CurrentScore = score}, claimed);
	}
	// A stable sort keeps rows with equal keys as they were made. Both done and farBeyond can be
	// claimed, and 200 of 10 must not put farBeyond first.
	std::ranges::stable_sort(rows, {}, SortByCompleted);
	SortFeatsBy(rows);

	std::vector<std::string> order;
	for (const FeatSelectButton* row : list.FindAllBelow<FeatSelectButton>())
		order.push_back(row->featId);
	EXPECT_THAT(order, testing::ElementsAre("done", "farBeyond", "half", "fifth", "claimed"));
}

} // namespace
