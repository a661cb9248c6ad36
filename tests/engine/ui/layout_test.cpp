/*
 * Builds small scenes from JSON, lets the layout rules size and place the children, and checks the
 * outcome in rounded numbers. The first test calls Layout::Arrange on a group by itself. The
 * others go through LoadInterface, Step or Resize and read the result straight afterwards, so
 * rules that depend on each other have to settle within that one call.
 */
#include "engine/text/text.h"
#include "engine/ui/layout_rules.h"
#include "support/display/fixture.h"

#include <fmt/core.h>

namespace {

// "x,y,width,height" of each active child, from the parent's top left corner.
std::string PlacesOfChildren(const SceneObject& parent)
{
	std::string places;
	for (const SceneObject* child : parent.Children()) {
		// Corner 1 is the top left one. Both corners are taken in the parent's space, so its own
		// position does not matter, and y is negated below because it grows upwards.
		const Vector3 corner = parent.ToLocal(child->WorldCorners()[1]) - parent.ToLocal(parent.WorldCorners()[1]);
		if (child->IsActive())
			places += fmt::format("{}{},{},{},{}", places.empty() ? "" : " ", std::lround(corner.x), std::lround(-corner.y),
				std::lround(child->Size().x), std::lround(child->Size().y));
	}
	return places;
}

using LayoutTest = DisplayTest;

} // namespace

TEST_F(LayoutTest, PlacesChildren)
{
	struct Case {
		const char* rule;
		const char* children;
		const char* places;
	};
	// Each group is 200 by 100. In the first row the children take 20 + 10 + 40 = 70, so they
	// start at 65 and the inactive one gets no room. With stretch, 200 - 20 = 180 is shared 1 to 2
	// as 60 and 120. Two grid columns of 90 with a gap of 10 leave 5 on either side, and a cell
	// wider than the group still gets a column.
	const Case cases[] = {
		{R"("Row": {"spacing": 10})", R"({"size": 20}, {"size": 99, "active": false}, {"size": 40, "anchor": "topRight"})",
			"65,40,20,20 95,30,40,40"},
		{R"("Column": {"padding": [1, 2, 3, 4], "align": "bottomLeft"})", R"({"size": 20}, {"size": 30})",
			"1,46,20,20 1,66,30,30"},
		{R"("Row": {"stretch": true})", R"({"LayoutItem": {"grow": 1}}, {"size": 20}, {"LayoutItem": {"grow": 2}})",
			"0,0,60,100 60,0,20,100 80,0,120,100"},
		{R"("Column": {"align": "top"})", R"({"anchor": "fill", "LayoutItem": {"ignore": true}}, {"size": 20})",
			"0,0,200,100 90,0,20,20"},
		{R"("Grid": {"cellSize": [90, 30], "spacing": 10, "align": "top"})", "{}, {}, {}", "5,0,90,30 105,0,90,30 5,40,90,30"},
		{R"("Grid": {"cellSize": 50, "rows": 2, "align": "left"})", "{}, {}, {}", "0,0,50,50 0,50,50,50 50,0,50,50"},
		{R"("Grid": {"cellSize": 300, "align": "topLeft"})", "{}, {}", "0,0,300,300 0,300,300,300"},
		{R"("active": true)", R"({"AspectFit": {"ratio": 1}}, {"AspectFit": {"ratio": 1, "cover": true}})",
			"50,0,100,100 0,-50,200,200"},
	};
	for (const auto& [rule, children, places] : cases) {
		SceneObject& group =
			Templates::InstantiateText(fmt::format(R"({{"size": [200, 100], {}, "children": [{}]}})", rule, children));
		Layout::Arrange(group);
		EXPECT_EQ(PlacesOfChildren(group), places) << rule;
	}
}

TEST_F(LayoutTest, NestedFitsSettleInOneFrameAndShrinkAgain)
{
	LoadInterface(
		R"({"name": "box", "size": 200, "Column": {"stretch": true, "padding": 10}, "FitContent": {"height": true}, "children": [
		{"name": "tiles", "Grid": {"cellSize": 60}, "FitContent": {"height": true}, "children": [{}, {}, {}, {}]},
		{"name": "words", "Text": {"text": "Several words that cannot stand on one short line"},
			"FitContent": {"height": true}}]})");
	const Text& words = Find<Text>("words");
	EXPECT_GT(words.LineCount(), 1);
	// The padding takes 20 of both width and height. In the remaining 180 three tiles of 60 fit
	// side by side, so four need two rows, 120 high.
	EXPECT_FLOAT_EQ(Find("box").Size().y, 20 + 120 + words.PreferredHeight(180));

	Find("words").SetActive(false);
	// Three tiles fill one row and the inactive words take no room, which leaves 20 + 60 = 80.
	Find("tiles").Children().back()->Destroy();
	Step();
	EXPECT_EQ(Find("box").Size(), (Vector2{200, 80}));
}

TEST_F(LayoutTest, AWidthThatFollowsFromAHeightReachesTheChildrenInTheSameFrame)
{
	LoadInterface(R"({"size": [900, 100], "Column": {"stretch": true}, "children": [{"LayoutItem": {"grow": 1}, "children": [
		{"name": "card", "AspectFit": {"ratio": 2}, "Row": {"stretch": true}, "children": [
			{"size": 50}, {"LayoutItem": {"grow": 1}}]}]}]})");
	// The card is 100 high, so the ratio 2 makes it 200 wide. The fixed child takes 50 of that and
	// the growing one gets 150.
	EXPECT_EQ(PlacesOfChildren(Find("card")), "0,0,50,100 50,0,150,100");
}

TEST_F(LayoutTest, AGridFillsWindowsOfEveryShapeWithoutLeavingThem)
{
	LoadInterface(R"({"name": "grid", "anchor": "fill", "Grid": {"cellSize": 200}})");
	for (int count = 0; count < 18; ++count)
		SceneObject::Create("cell", &Find("grid"));

	// Six cells of 200 are wider than 1024, so layout units are not window pixels here and the
	// interface has to be scaled to the window.
	for (const auto [width, height, columns] : {std::array{1920, 1080, 6}, {1024, 768, 6}, {844, 390, 7}, {3440, 1440, 8}}) {
		Resize(width, height);
		int inTopRow = 0;
		for (const SceneObject* cell : Find("grid").Children()) {
			// Counts the cells level with the one that Find returns, which has to stand in the top
			// row.
			inTopRow += cell->localPosition.y == Find("cell").localPosition.y;
			// All four corners must lie in the window, so neither too many columns nor too many
			// rows would pass.
			for (const Vector3 corner : cell->WorldCorners())
				EXPECT_TRUE((Rect{0, 0, 1.f * width, 1.f * height}.Contains(corner.XY()))) << width;
		}
		EXPECT_EQ(inTopRow, columns) << width;
	}
}
