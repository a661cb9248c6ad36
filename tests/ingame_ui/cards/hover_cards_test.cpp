/*
 * Builds the hover card template without a match around it and checks how it shows, keeps and
 * removes cards. A request names an object id, the clock is run on, and the outcome is read back
 * through that id or by counting the card views below the template.
 */
#include "ingame_ui/animation/info_layout.h"
#include "ingame_ui/cards/card_fixture.h"
#include "ingame_ui/cards/hover_cards.h"

namespace {

class HoverCardsTest : public CardViewTest {
protected:
	static constexpr ObjectId kId{5};

	void Show(std::string_view name, Vector3 from = {}) { hovers.ShowHoverCard(kId, &Data(name), {}, from, {}, {}); }
	size_t CardCount() const { return hovers.Object().FindAllBelow<Cards::Card>(Search::IncludeInactive).size(); }

	HoverCards& hovers = *Templates::Instantiate("match/hover_cards").GetComponent<HoverCards>();
};

TEST_F(HoverCardsTest, ACardGrowsOnTheSideAwayFromItsUnitAndShrinksAway)
{
	for (const float x : {-3.f, 3.f}) {
		Show("Puffling", {x, 0, 0});
		// The id already has a card, so this second request must change nothing: the name checked
		// below is still Puffling.
		Show("Hailstone");
		Wait(300ms);
		const Cards::Card& card = *hovers.GetHoverCard(kId);
		EXPECT_EQ(card.cardData->name, "Puffling");
		EXPECT_EQ(OnScreen(*card.graphics).x > 640, x < 0);
		EXPECT_TRUE(Near(card.graphics->localScale, Vector3::kOne));
		EXPECT_FALSE(card.cardBtn);

		hovers.HideHoverCard(kId);
		Wait(500ms);
		EXPECT_EQ(CardCount(), 0u);
	}
}

TEST_F(HoverCardsTest, TheForecastPrintsTheKeywordsThatAStormGives)
{
	for (const auto& [id, text] : {std::pair(HoverCards::kStormId, "Undead"), {kId, "sunset"}}) {
		hovers.ShowHoverCard(id, &Data("PinkPlimp"), {{VariableId::IsUndead, 1}}, {}, {}, {});
		EXPECT_THAT(hovers.GetHoverCard(id)->descriptionText->GetText(), testing::HasSubstr(text));
	}
}

TEST_F(HoverCardsTest, ManyBoxesStayOnTheScreen)
{
	std::vector<int64_t> infos;
	for (const char* name : {"OnFire", "Armor", "IsShielded", "IsStunned", "Camo", "MustPop", "Detect"})
		infos.push_back(AllInfoData::GetInfoObjecttWithName(name)->uniqueId);
	hovers.ShowHoverCard(kId, &Data("Puffling"), {}, {}, infos, {});
	Wait(500ms);
	SaveScreenshot("many_boxes");
	const std::vector<InfoBox*> boxes = hovers.GetHoverCard(kId)->Object().FindAllBelow<InfoBox>();
	ASSERT_EQ(boxes.size(), infos.size());
	// Corner 0 of the last box must lie above the lower edge, and corner 1 of the first below the
	// upper one at 720.
	EXPECT_GT(Camera::Main()->WorldToScreenPoint(boxes.back()->Object().WorldCorners()[0]).y, 0);
	EXPECT_LT(Camera::Main()->WorldToScreenPoint(boxes.front()->Object().WorldCorners()[1]).y, 720);
}

TEST_F(HoverCardsTest, WhileCardsLoadOnlyTheLastWishCounts)
{
	// Slow loads let a hide overtake the card it is meant for, which must then not appear when its
	// load ends.
	DelayLoads();
	Show("Puffling");
	hovers.HideAllHoverCards();
	Wait(1s);
	EXPECT_EQ(CardCount(), 0u);

	Show("Drizzlet");
	hovers.HideHoverCard(kId);
	Show("Hailstone");
	Wait(1s);
	ASSERT_EQ(CardCount(), 1u);
	EXPECT_EQ(hovers.GetHoverCard(kId)->cardData->name, "Hailstone");
}

TEST_F(HoverCardsTest, AFailedBuildDoesNotBlockItsId)
{
	const CardArtData noArt;
	PlimpCardData broken;
	broken.cardArtData = &noArt;
	{
		const LogCapture log;
		hovers.ShowHoverCard(kId, &broken, {}, {}, {}, {});
		Step();
		EXPECT_EQ(log.Count("has no template"), 1);
	}

	// A request for an id that still counts as shown is ignored, so the failed build must have
	// given its id up.
	Show("Puffling");
	EXPECT_TRUE(hovers.GetHoverCard(kId));
}

TEST_F(HoverCardsTest, TheTrackFullBannerBridgesTheWayFromOneCardToTheNext)
{
	hovers.ShowOrUpdatePlimpLimitReached();
	hovers.ReleasePlimpLimit();
	Wait(100ms);
	EXPECT_TRUE(hovers.plimpLimitMessage->IsActive());

	// Showing the banner again must cancel the hide that the first release began, which would
	// otherwise fall due within the next second.
	hovers.ShowOrUpdatePlimpLimitReached();
	Wait(1s);
	EXPECT_TRUE(hovers.plimpLimitMessage->IsActive());

	hovers.ReleasePlimpLimit();
	Wait(300ms);
	EXPECT_FALSE(hovers.plimpLimitMessage->IsActive());
}

} // namespace
