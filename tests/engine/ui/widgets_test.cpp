/*
 * Loads small interfaces from JSON, works them with a scripted pointer and keys, and checks what
 * the widgets report and how they look. Most tests collect the callbacks in a counter or list, so
 * that a missing, doubled or misordered report fails as surely as a wrong one. Looks are read
 * after a wait of 300 ms, which gives fades time to end. The last test has no expectations of its
 * own: it loads the templates together and saves two pictures.
 */
#include "engine/ui/canvas_group.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "support/display/fixture.h"

namespace {

using WidgetTest = DisplayTest;

} // namespace

TEST_F(WidgetTest, AButtonClicksOnlyWhileInteractableAndShowsItsState)
{
	LoadInterface(R"({"name": "group", "CanvasGroup": {}, "children": [{"name": "ok", "template": "widgets/primary_button"}]})");
	int clicks = 0;
	Find<Button>("ok").onClick.Add([&] { ++clicks; });
	// Waits before it captures, so that a change of state is measured once its fade is over and
	// not halfway.
	const auto brightness = [&] {
		Wait(300ms);
		Capture();
		return PixelAt(560, 360).g;
	};

	const int usual = brightness();
	Hover("ok");
	EXPECT_GT(brightness(), usual);
	player.Press();
	EXPECT_LT(brightness(), usual);
	player.Release();
	EXPECT_EQ(clicks, 1);

	// With its group, a whole screen is switched off when it leaves, and must not pale before that.
	bool &own = Find<Button>("ok").interactable, &ofGroup = Find<CanvasGroup>("group").interactable;
	// Each switch alone must stop both the pointer and a direct call of Click(). They differ in
	// looks: the button's own switch takes it below two thirds of its usual brightness, while the
	// group's leaves it as it was.
	for (bool* interactable : {&own, &ofGroup}) {
		*interactable = false;
		Click("ok");
		Find<Button>("ok").Click();
		EXPECT_EQ(brightness() < usual * 2 / 3, !own);
		*interactable = true;
	}
	EXPECT_EQ(clicks, 1);
	// The pointer still rests on the button, and hovering would brighten it.
	player.MoveTo({});
	EXPECT_EQ(brightness(), usual);

	// This listener destroys the button's whole group while the click is still being reported. The
	// counter was added first and must have its second click by then.
	Find<Button>("ok").onClick.Add([&] { Find("group").Destroy(); });
	Click("ok");
	Step();
	EXPECT_EQ(clicks, 2);
}

TEST_F(WidgetTest, QuickClicksCountByTheKindOfButton)
{
	struct Kind {
		const char* name;
		int own, uncovered;
	};

	// Of seven clicks on the button, and of seven of which the first takes away another one that covers it.
	for (const auto& [kind, own, uncovered] : {Kind{"Button", 7, 6}, {"SingleClickButton", 1, 0}, {"RowButton", 7, 5}}) {
		LoadInterface(R"({"name": "below", "size": 100, "Image": {}, "Button": {"kind": ")" + std::string(kind) +
			R"("}}, {"name": "above", "size": 100, "Image": {}, "Button": {}})");
		int clicks = 0;
		Find<Button>("below").onClick.Add([&] { ++clicks; });
		Find<Button>("above").onClick.Add([] { Find("above").SetActive(false); });
		// The covered round has to come first, because its first click hides the upper button for
		// good. Of the other six clicks an ordinary button counts 6, a RowButton 5 and a
		// SingleClickButton none.
		for (const int expected : {uncovered, own}) {
			// A longer pause than the 200 ms between clicks sets the rounds apart, so that the
			// second starts a new series.
			Wait(1s);
			clicks = 0;
			for (int click = 0; click < 7; ++click) {
				Click("below");
				Wait(200ms);
			}
			EXPECT_EQ(clicks, expected) << kind;
		}
	}
}

TEST_F(WidgetTest, InAGroupTheToggleThatGoesOffIsHeardFirst)
{
	LoadInterface(R"({"name": "group", "ToggleGroup": {}, "Column": {}, "children": [
		{"name": "a", "template": "widgets/radio"}, {"name": "b", "template": "widgets/tab", "on": true},
		{"ToggleGroup": {}, "size": 40, "children": [{"name": "inner", "template": "widgets/toggle", "on": true}]}]})");
	std::string heard;
	// The name is copied into each listener, since the loop variable is gone by the time a toggle
	// changes.
	for (const std::string name : {"a", "b", "inner"})
		Find<Toggle>(name).onValueChanged.Add([&heard, name](bool on) { heard += (on ? "+" : "-") + name; });

	Click("a");
	// A second click on the chosen toggle changes nothing as long as the group doesn't allow
	// switching off.
	Click("a");
	EXPECT_EQ(heard, "-b+a");
	// Setting b quietly still turns a off, and that is quiet too: no "-a" turns up in what is
	// heard. The inner toggle belongs to the nested group and stays on throughout.
	Find<Toggle>("b").SetIsOnWithoutNotify(true);
	EXPECT_FALSE(Find<Toggle>("a").IsOn());
	Find<ToggleGroup>("group").allowSwitchOff = true;
	Click("b");
	EXPECT_EQ(heard, "-b+a-b");

	Wait(300ms);
	EXPECT_EQ(Find<CanvasGroup>("b/mark").alpha, 0);
	EXPECT_EQ(Find<CanvasGroup>("inner/mark").alpha, 1);
}

TEST_F(WidgetTest, ASliderFollowsThePointerAtAnyScale)
{
	LoadInterface(R"({"template": "widgets/slider", "size": [224, 40], "Slider": {"maxValue": 10, "wholeNumbers": true}})");
	Resize(2560, 1440);
	Slider& slider = Find<Slider>("slider");
	std::vector<float> heard;
	slider.onValueChanged.Add([&](float value) { heard.push_back(value); });

	player.MoveTo({1280 + 85, 720});
	player.Press();
	// At this size the knob travels 400 pixels around the centre at 1280. The pointer at +85 means
	// 0.5 + 85 / 400 = 0.7125, or 7.125 of 10, which is rounded to 7, and the knob settles at +80
	// rather than under the pointer.
	EXPECT_NEAR(PositionOf("knob").x, 1280 + 80, 0.01);
	player.MoveTo({0, 0});
	player.Release();
	// The value is 0 after the drag, and -3 is clamped to 0, so there is no change to report. The
	// quiet 99 is clamped to 10.
	slider.SetValue(-3);
	slider.SetValueWithoutNotify(99);
	slider.interactable = false;
	Click("slider");
	EXPECT_EQ(heard, (std::vector<float>{7, 0}));
	EXPECT_EQ(slider.Value(), 10);
}

TEST_F(WidgetTest, ADropDownOpensOverEverythingAndClosesOnAChoiceOrBesideIt)
{
	LoadInterface(
		R"({"template": "widgets/drop_down", "options": ["One", "Two", {"text": "Three", "icon": "pictures/widgets/check.svg"}]},
		{"name": "later", "template": "widgets/button", "position": [0, -130], "size": [900, 200]})");
	DropDown& dropDown = Find<DropDown>("dropDown");
	std::vector<int> heard;
	dropDown.onValueChanged.Add([&](int index) { heard.push_back(index); });
	Find<Button>("later").onClick.Add([&] { heard.push_back(-1); });

	Click("dropDown");
	// The later button lies beneath the open list and comes after it in the scene, so a list that
	// didn't open on top would lose this click to it and -1 would be heard.
	Click("option2");
	EXPECT_EQ(Find<Text>("caption/label").GetText(), "Three");
	EXPECT_TRUE(Find<Image>("caption/icon").sprite);

	Click("dropDown");
	// This point is on the later button but beside the list. The click closes the list and goes no
	// further.
	player.Click({250, 230});
	EXPECT_FALSE(dropDown.IsOpen());
	Click("dropDown");
	player.PressKeys({Key::Escape});
	EXPECT_FALSE(dropDown.IsOpen());
	// An index beyond the three options must not be reported.
	dropDown.SetIndex(7);
	EXPECT_EQ(heard, std::vector{2});
}

TEST_F(WidgetTest, ALongDropDownAtTheBottomOpensUpwardsAtItsChoice)
{
	LoadInterface(R"({"template": "widgets/drop_down", "anchor": "bottom"})");
	Find<DropDown>("dropDown").options.resize(30);
	Find<DropDown>("dropDown").SetIndex(20);
	Click("dropDown");
	EXPECT_EQ(Find("list").Size().y, 300);
	// 150 is half the list's height of 300, so the chosen option appears in the middle of the list
	// and not at its start.
	EXPECT_NEAR(PositionOf("option20").y, 48 + 6 + 150, 0.01);
}

TEST_F(WidgetTest, TheListOfANarrowDropDownIsAsWideAsItsLongestOption)
{
	LoadInterface(
		R"({"template": "widgets/drop_down", "size": [120, 40], "options": ["One", "The longest option of them all"]})");
	Click("dropDown");
	const Text& longest = Find<Text>("option1/label");
	EXPECT_GE(longest.Object().Size().x, longest.PreferredWidth());
	const float width = Find("list").Size().x;
	Click("option0");
	Click("dropDown");
	// The width comes from all the options and not from the current choice, so choosing the short
	// one leaves it the same.
	EXPECT_EQ(Find("list").Size().x, width);
}

TEST_F(WidgetTest, EveryTemplateLoadsAndDraws)
{
	LoadInterface(R"({"template": "widgets/panel", "anchor": "fill", "margin": 40, "Row": {"spacing": 70}, "children": [
		{"Column": {"spacing": 18}, "size": 240, "children": [
			{"template": "widgets/button", "text": "Usual"}, {"name": "hovered", "template": "widgets/button", "text": "Hovered"},
			{"template": "widgets/button", "text": "Disabled", "Button": {"interactable": false}},
			{"template": "widgets/primary_button", "text": "Primary"},
			{"template": "widgets/toggle", "text": "Off"}, {"template": "widgets/toggle", "text": "On", "on": true},
			{"template": "widgets/radio", "text": "Off"}, {"template": "widgets/radio", "text": "On", "on": true}]},
		{"Column": {"spacing": 18}, "size": 320, "children": [
			{"Row": {"spacing": 4}, "size": 46, "children": [
				{"template": "widgets/tab", "text": "Chosen", "on": true}, {"template": "widgets/tab", "text": "Other"}]},
			{"template": "widgets/slider", "value": 0.6}, {"template": "widgets/input_field", "placeholder": "Your name"},
			{"template": "widgets/input_field", "text": "secret", "password": true},
			{"name": "edited", "template": "widgets/input_field", "text": "Half selected"},
			{"template": "widgets/scroll_view", "size": [320, 150], "items": [{"template": "widgets/button", "text": "One"},
				{"template": "widgets/button", "text": "Two"}, {"template": "widgets/button", "text": "Three"}]}]},
		{"template": "widgets/drop_down", "index": 1,
			"options": ["Low", "Medium", {"text": "High", "icon": "pictures/widgets/check.svg", "tint": "#7f9"}]}]})");
	Click("edited");
	player.PressKeys({Key::Control, Key::Shift, Key::Left});
	// Hovering comes last because there is one pointer, and the click on the input field would
	// have taken it off this button.
	Hover("hovered");
	Wait(300ms);
	SaveScreenshot("widgets");

	Click("dropDown");
	Hover("option0");
	Wait(300ms);
	SaveScreenshot("widgets_open");
}
