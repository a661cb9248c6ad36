/*
 * Checks when the game may ask for a rating, by playing through launches of several versions. Each
 * launch builds a new manager on statistics that have passed through JSON, so what a manager must
 * remember has to survive a save. The clock moves only through Pass.
 */
#include "common/time/timer.h"
#include "spare/tools/rating_manager.h"
#include "support/support.h"

namespace {

class Rating : public testing::Test {
protected:
	// As a new run of the game, in which the statistics come from a save.
	RatingManager Launch(const std::string& version)
	{
		*stats = FromJsonText<RatingStatTracking>(ToJsonText(*stats));
		// The statistics were replaced inside the same shared object, so a manager from an earlier
		// launch goes on seeing the current ones.
		RatingManager manager(version);
		manager.Setup(std::make_shared<RatingPromptSettings>(), stats);
		return manager;
	}

	static void Pass(TimeSpan time) { QMTimer::ServerTimeSuccess(TimeUtil::OnlineTime() + time); }

	std::shared_ptr<RatingStatTracking> stats = std::make_shared<RatingStatTracking>();
};

TEST_F(Rating, NeedsUsesEventsAndALaterVersionThanTheFirst)
{
	RatingManager first = Launch("2.3.1");
	first.IncreaseSignificantEventCount(1);
	EXPECT_FALSE(first.GetIsAllowedToPrompt());

	RatingManager second = Launch("2.3.1");
	EXPECT_TRUE(second.GetIsAllowedToPrompt());
	EXPECT_FALSE(Launch("1.0.5").GetIsAllowedToPrompt());
	second.SetNeverPromptAgain(true);
	EXPECT_FALSE(second.GetIsAllowedToPrompt());
	second.SetNeverPromptAgain(false);
	EXPECT_TRUE(second.GetIsAllowedToPrompt());
	second.IncreaseSignificantEventCount(-1);
	EXPECT_FALSE(second.GetIsAllowedToPrompt());
}

TEST_F(Rating, AsksOnceInAVersionAfterAWaitAndThreeTimesInAll)
{
	*stats = {.significantEventCount = 1, .appUseCount = 1};
	Launch("2.3.1").UserPrompted();
	Pass(48h - 6min);
	EXPECT_FALSE(Launch("2.4.0").GetIsAllowedToPrompt());
	Pass(6min);
	EXPECT_TRUE(Launch("2.4.0").GetIsAllowedToPrompt());
	// The wait is over here, yet 2.3.9 is refused after the prompt in 2.3.1: a change in the last
	// number alone earns no new prompt.
	EXPECT_FALSE(Launch("2.3.9").GetIsAllowedToPrompt());

	Launch("2.4.0").UserPrompted();
	Launch("2.5.0").UserPrompted();
	// With a long wait and a new version, the three prompts so far are what is left to refuse.
	Pass(100h);
	EXPECT_FALSE(Launch("2.6.0").GetIsAllowedToPrompt());
}

TEST_F(Rating, AllowsNothingWithoutItsRecords)
{
	RatingManager manager("2.0.0");
	manager.UserPrompted();
	manager.IncreaseSignificantEventCount(1);
	manager.SetNeverPromptAgain(false);
	EXPECT_FALSE(manager.GetIsAllowedToPrompt());
	manager.Setup(nullptr, stats);
	EXPECT_FALSE(manager.GetIsAllowedToPrompt());
}

} // namespace
