/*
 * Checks how the score of a captured node decays with time and when its next and last changes
 * come. The node holds the capture itself, while the multipliers, their interval and the current
 * time are read through configuration callbacks at each question. Tests can therefore move the
 * clock or replace the settings under an existing node.
 */
#include "orvel/territory/map/node_status.h"

#include "orvel/config.h"
#include "orvel/territory/ct_config.h"
#include "orvel/territory/settings/ct_settings.h"

#include <gtest/gtest.h>

namespace Orvel {
namespace {

constexpr DateTime kCapture = DateTime::FromDate(std::chrono::year(2024) / 3 / 5);

struct NodeScore : testing::Test {
	void SetUp() override
	{
		Config::Initialize({.GetServerTime = [this] { return now; }});
		CtConfig::Initialize([this] { return &settings; });
	}

	// Changes the settings that all nodes of the test share, so earlier nodes decay by the new
	// multipliers too.
	NodeStatus Capture(int32_t score, std::vector<float> multipliers, TimeSpan interval = 1h)
	{
		settings.ScoreIncrements = {multipliers, interval};
		return {"guild", "user", kCapture, score, ScoringType::Highest};
	}

	CtSettings settings;
	DateTime now = kCapture;
};

TEST_F(NodeScore, DecaysStepByStepUntilTheTileIsNeutral)
{
	const NodeStatus node = Capture(101, {1, 1, 0.5f, 0});
	// The second multiplier equals the first, so nothing changes after one hour and the next
	// moment is 2 hours. At 121 minutes 101 * 0.5 = 50.5 gives 50. A time before the capture
	// counts as the first step.
	const std::tuple<TimeSpan, int32_t, TimeSpan> steps[] = {{-5h, 101, 2h}, {119min, 101, 2h}, {121min, 50, 3h}, {9h, 0, 3h}};
	for (const auto& [elapsed, score, next] : steps) {
		now = kCapture + elapsed;
		EXPECT_EQ(node.GetCurrentScore(), score);
		EXPECT_EQ(node.GetNextDegradeAt(), kCapture + next);
		EXPECT_EQ(node.GetFullDegradeAt(), kCapture + 3h);
	}
}

TEST_F(NodeScore, IsRoundedInDoublePrecisionWithHalvesToEven)
{
	// As a double, 5 * 0.1f lies just above 0.5 and gives 1; as a float it would be 0.5 and give
	// 0. Results stay between 0 and INT32_MAX.
	const std::tuple<int32_t, float, int32_t> cases[] = {
		{101, 0.5f, 50}, {103, 0.5f, 52}, {5, 0.1f, 1}, {-4, 1, 0}, {INT32_MAX, 2, INT32_MAX}};
	now = kCapture + 1h;
	for (const auto& [score, multiplier, expected] : cases)
		EXPECT_EQ(Capture(score, {1, multiplier}).GetCurrentScore(), expected) << score;
}

TEST_F(NodeScore, HasNoNextMomentWithoutAChangeInTheComingWeek)
{
	// A change after exactly a week, 168 hours, is still found.
	EXPECT_EQ(Capture(10, {1, 0.5f}, 168h).GetNextDegradeAt(), kCapture + 168h);
	EXPECT_FALSE(Capture(10, {1, 0.5f}, 169h).GetNextDegradeAt());
	// No multiplier is zero, so the score never runs out.
	EXPECT_FALSE(Capture(10, {1, 0.5f}).GetFullDegradeAt());

	// With an interval of zero the last multiplier applies at once: 10 * 0.5 = 5.
	const NodeStatus atOnce = Capture(10, {1, 0, 0.5f}, 0s);
	EXPECT_EQ(atOnce.GetCurrentScore(), 5);
	EXPECT_FALSE(atOnce.GetNextDegradeAt());

	// Visiting each of these boundaries would take days.
	now = kCapture + 1000h;
	EXPECT_FALSE(Capture(10, {1, 1}, TimeSpan(1)).GetNextDegradeAt());
}

TEST_F(NodeScore, SurvivesIntervalsThatOutlastTheCalendar)
{
	// The total time held must stop at the largest span; if it wrapped, the tile would seem to
	// have decayed already.
	const NodeStatus node = Capture(10, {1, 1, 0}, TimeSpan::max());
	EXPECT_EQ(settings.ScoreIncrements->GetMaxTileHeld(), TimeSpan::max());
	EXPECT_EQ(node.GetCurrentScore(), 10);
	EXPECT_GT(node.GetFullDegradeAt(), now);
}

TEST_F(NodeScore, NeedsSettingsAndRemembersNoFailure)
{
	const NodeStatus node = Capture(10, {1, 0});
	CtConfig::Initialize([] { return nullptr; });
	// Without settings the moment is simply absent, but the score throws.
	EXPECT_FALSE(node.GetNextDegradeAt());
	EXPECT_THROW(node.GetCurrentScore(), std::invalid_argument);

	// Brings the settings back, and the same node must answer again.
	SetUp();
	EXPECT_EQ(node.GetCurrentScore(), 10);
}

TEST(Scoring, OnlyAStrictlyBetterScoreWins)
{
	using ScoringExtensions::IsBetterScore;
	// A tie at 5 wins in neither direction.
	for (const int32_t score : {4, 5, 6}) {
		EXPECT_EQ(IsBetterScore(ScoringType::Highest, score, 5), score == 6);
		EXPECT_EQ(IsBetterScore(ScoringType::Lowest, score, 5), score == 4);
	}
	EXPECT_THROW(IsBetterScore(ScoringType{2}, 1, 2), std::logic_error);
}

} // namespace
} // namespace Orvel
