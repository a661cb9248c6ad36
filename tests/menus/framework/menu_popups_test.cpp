/*
 * Checks the queue of popups. A request waits for a host and for its turn, and its task ends when
 * the popup is answered, dismissed or dropped. The fixture makes hosts from a template and puts a
 * pause around each press, so that one popup can go and the next can come. The title on screen
 * tells whose turn it is, and an empty one means that no popup is up.
 */
#include "engine/scene/templates.h"
#include "menus/framework/menu_popups.h"
#include "support/display/fixture.h"

namespace {

class MenuPopupsTest : public DisplayTest {
protected:
	SceneObject& AddHost()
	{
		SceneObject& host = Templates::Instantiate("popups/host");
		Settle();
		return host;
	}

	void Settle() { Wait(400ms); }
	void Press(std::string_view button)
	{
		Settle();
		Click(button);
		Settle();
	}

	// The point lies in the corner, beside the popup, so the click counts as one on the
	// background.
	void ClickBeside() { player.Click({10, 10}); }
	// Asks for an active popup first, because Find throws when there is no such object.
	static std::string ShownTitle() { return MenuPopups::IsPopupActive() ? Find<Text>("genericPopup/title").GetText() : ""; }
};

} // namespace

TEST_F(MenuPopupsTest, RequestsWaitForAHostAndThenForEachOther)
{
	std::string calls;
	const Task<> first = MenuPopups::ShowOkPopup("First", "", [&] { calls += "ok "; });
	const Task<bool> second = MenuPopups::CanTryAgainPopup("Second", "");
	const Task<bool> third = MenuPopups::CanTryAgainPopup("Third", "");
	Settle();
	AddHost();
	EXPECT_EQ(ShownTitle(), "First");

	// Dismissing ends the caller's task without running the action of the button.
	ClickBeside();
	Settle();
	EXPECT_TRUE(first.IsDone());
	EXPECT_EQ(calls, "") << "dismissing is not answering";
	EXPECT_EQ(ShownTitle(), "Second");

	// The right button answers true and the left one false, each for the popup then on screen.
	Press("rightButton");
	EXPECT_TRUE(second.Result());
	Press("leftButton");
	EXPECT_FALSE(third.Result());
	EXPECT_THROW(Find("background"), ScriptError);
}

TEST_F(MenuPopupsTest, AButtonActsBeforeThePopupClosesOrKeepsItOpen)
{
	AddHost();
	std::string calls;
	const PopupContent content = {.title = "Ask",
		.right = {"Go", [&] { calls += "go "; }},
		.left = {.text = "Stay", .onClick = [&] { calls += "stay "; }, .closes = false},
		.onPopupClosed = [&] { calls += "closed"; }};
	MenuPopups::ShowGenericPopup(content, {.canBackgroundAndEscKeyClosePopup = false});

	Press("leftButton");
	// Nothing comes of this press: after Stay the buttons are off until ButtonsInteractable turns
	// them on again. That is why the calls at the end hold a single "go".
	Press("rightButton");
	// True means that a popup was there to take the request, not that it closed. This one refuses
	// and stays.
	EXPECT_TRUE(MenuPopups::TryClosePopup());
	EXPECT_EQ(ShownTitle(), "Ask");

	dynamic_cast<GenericPopup&>(*MenuPopups::ActivePopup()).ButtonsInteractable(true);
	Press("rightButton");
	EXPECT_EQ(calls, "stay go closed");
}

TEST_F(MenuPopupsTest, WhatCannotWaitTakesThePlaceOfTheOneOnScreen)
{
	AddHost();
	const Task<> first = MenuPopups::ShowOkPopup("First", "", {}, {.canBackgroundAndEscKeyClosePopup = false});
	const Task<> second = MenuPopups::ShowOkPopup("Second", "");
	Settle();
	// Takes the place of First, whose task stays open, and First returns ahead of Second, which
	// was already waiting.
	const Task<> urgent = MenuPopups::ShowOkPopup("Quit?", "", {}, {.cannotWait = true});
	Settle();
	EXPECT_EQ(ShownTitle(), "Quit?");

	ClickBeside();
	Settle();
	EXPECT_TRUE(urgent.IsDone() && !first.IsDone());
	EXPECT_EQ(ShownTitle(), "First");
	// First does not close by its background, so this click changes nothing and the button has to
	// be pressed.
	ClickBeside();
	Press("rightButton");
	EXPECT_TRUE(first.IsDone());
	EXPECT_EQ(ShownTitle(), "Second");

	MenuPopups::ShowOkPopup("Quit?", "", {}, {.cannotWait = true});
	Settle();
	// A restart ends Second too, which at this moment is displaced by the urgent popup, and
	// nothing may come back afterwards.
	MenuPopups::OnGameRestarted();
	Settle();
	EXPECT_TRUE(second.IsDone());
	EXPECT_EQ(ShownTitle(), "");
}

TEST_F(MenuPopupsTest, WhatIsTrueNoMoreGoesUnpressedOrNeverComes)
{
	AddHost();
	int presses = 0;
	bool isLost = true;
	for (const char* title : {"Lost", "Still lost"})
		MenuPopups::ShowOkPopup(title, "", [&] { ++presses; }, {.isTrue = [&] { return isLost; }});
	MenuPopups::ShowOkPopup("After it", "");
	Settle();
	MenuPopups::ShowOkPopup("Quit?", "", {}, {.cannotWait = true});
	Settle();
	// Lost is displaced and Still lost has never been shown when their condition turns false. Both
	// are passed over without a press, and the next in the queue is After it.
	isLost = false;
	Settle();
	EXPECT_EQ(ShownTitle(), "Quit?");
	Press("rightButton");
	EXPECT_EQ(ShownTitle(), "After it");
	EXPECT_EQ(presses, 0);
}

TEST_F(MenuPopupsTest, NoCallerIsLeftWaitingAndNoQueueBlocked)
{
	AddHost();
	SceneObject& newer = AddHost();
	// A button with a text but no action is an error, which reaches the caller through the task.
	EXPECT_THROW(MenuPopups::ShowGenericPopup({.right = {.text = "No action"}}).Result(), std::logic_error);

	const Task<bool> lost = MenuPopups::CanTryAgainPopup("Lost", "");
	const Task<> shown = MenuPopups::ShowOkPopup("On the older host", "");
	const Task<> waiting = MenuPopups::ShowOkPopup("Never", "");
	// The popup on the destroyed host counts as answered with no, and the requests behind it move
	// on to the older host.
	newer.Destroy();
	Settle();
	EXPECT_FALSE(lost.Result());
	EXPECT_EQ(ShownTitle(), "On the older host");

	MenuPopups::OnGameRestarted();
	Settle();
	EXPECT_TRUE(shown.Succeeded() && waiting.Succeeded());
	EXPECT_EQ(ShownTitle(), "");
}
