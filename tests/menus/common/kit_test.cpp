/*
 * Tests two widgets against the clock: a cover that shields the interface during a request, and a
 * countdown. The waits are chosen to land just before or well after the moments of change.
 */
#include "menus/widgets/kit.h"

#include "engine/ui/widget.h"
#include "menus/widgets/busy.h"
#include "settings/application.h"
#include "support/display/fixture.h"

namespace {

using KitTest = DisplayTest;

Task<> FailAfter(BusyCover& cover, TimeSpan time)
{
	// The scope lives as long as the coroutine's body, so the throw lifts the cover too.
	const BusyFlag::Scope scope = cover.Begin();
	co_await Delay(time);
	throw std::runtime_error("No reply");
}

TEST_F(KitTest, ACoverShieldsAtOnceShowsOnlyALongWaitAndLiftsAfterAFailure)
{
	LoadInterface(R"({"template": "widgets/button"}, {"template": "kit/busy"})");
	int clicks = 0;
	Find<Button>("button").onClick.Add([&] { ++clicks; });
	BusyCover& cover = Find<BusyCover>("busy");

	const Task<> request = FailAfter(cover, 1s);
	request.IgnoreFailure();
	// A second Begin gives nothing while the first scope is held.
	EXPECT_FALSE(cover.Begin());
	Click("button");
	EXPECT_FALSE(cover.sign->IsActive());
	Wait(500ms);
	EXPECT_TRUE(cover.sign->IsActive());
	// That makes 1.1 s, just past the failure at 1 s, so only the second click counts.
	Wait(600ms);
	Click("button");
	EXPECT_FALSE(cover.sign->IsActive());
	EXPECT_EQ(clicks, 1);
}

TEST_F(KitTest, ACountdownStopsAtZeroAndSaysSoOnce)
{
	// This makes the game's time that of the machine, so that nothing has to tick it.
	QMApplication::Current().IsDedicatedServer = true;
	LoadInterface(R"({"name": "timer", "QM_TextUI": {}, "Countdown": {}})");
	Countdown& countdown = Find<Countdown>("timer");
	int ends = 0;
	countdown.onEnded.Add([&] { ++ends; });
	countdown.Start(Clock::UtcNow() + 2500ms);
	Step();
	// Parts of a second are cut off, so just under 2.5 s reads as 2.
	EXPECT_EQ(Find<Text>("timer").GetText(), "00:00:02");
	Wait(5s);
	EXPECT_EQ(Find<Text>("timer").GetText(), "00:00:00");
	EXPECT_EQ(ends, 1);
}

} // namespace
