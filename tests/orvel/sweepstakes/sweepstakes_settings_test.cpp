/*
 * Checks the mistakes that sweepstakes event settings report about themselves. An event is parsed
 * from JSON, validated over a window that opens at the fixed test start, and judged by the message
 * that comes back. One table varies the event's length against its tasks and their unlock
 * interval; the other keeps the length and varies the tasks.
 */
#include "orvel/sweepstakes/sweepstakes_settings.h"
#include "support/support.h"

using namespace Orvel;

namespace {

// The default of 72 hours holds three intervals of 24 hours, enough for the longest task list in
// the second table, so its rows fail on their tasks and not on the length.
std::string MistakeIn(const std::string& event, TimeSpan length = 72h)
{
	const auto settings = Vessa::JsonValue::Parse(event).As<SweepstakesEventSettings>();
	return settings.Validate(kTestStart, kTestStart + length).message.value_or("none");
}

TEST(SweepstakesSettings, AnEventMustLastAnIntervalForEachTask)
{
	const std::string task = R"({"Id":"t","StepRewards":[5],"StepTargets":[1]})";
	const std::string twoTasks = R"({"TasksSettings":[)" + task + ',' + task + ']';
	const std::string tooShort = "Event is too short! it should be long enough to unlock all tasks within the defined interval.";
	// The length divided by the interval must reach the number of tasks: 48 hours give 2 intervals
	// for 2 tasks, while 36 hours give 1.5 and fail. An interval of zero lifts the limit, so even
	// -1 hour passes.
	const std::tuple<std::string, TimeSpan, std::string> cases[] = {
		{"{}", 48h, "Null TasksSettings!"},
		{R"({"TasksSettings":[]})", 0h, "none"},
		{R"({"TasksSettings":[]})", -24h,
			tooShort + " | TaskUnlockInterval 24 hours | Event Length -1 days | Event Intervals -1 | Tasks 0"},
		{twoTasks + "}", 48h, "none"},
		{twoTasks + "}", 36h,
			tooShort + " | TaskUnlockInterval 24 hours | Event Length 1.5 days | Event Intervals 1.5 | Tasks 2"},
		{twoTasks + R"(,"TaskUnlockInterval":"00:00:00"})", -1h, "none"},
		{twoTasks + R"(,"TaskUnlockInterval":"-00:00:01"})", 48h, "Negative TaskUnlockInterval!"},
	};
	for (const auto& [event, length, mistake] : cases)
		EXPECT_EQ(MistakeIn(event, length), mistake) << event;
}

TEST(SweepstakesSettings, TheFirstFaultyTaskIsNamed)
{
	// Two rewards mean that a valid task needs two targets or two conditions.
	const auto taskWith = [](const std::string& members) { return R"({"Id":"t","StepRewards":[5,10],)" + members + "}"; };
	// The condition under test comes second. The one before it shows that an empty Ids list and a
	// missing Count are accepted.
	const auto withCondition = [&](const std::string& last) { return taskWith(R"("StepConditions":[{"Ids":[]},)" + last + "]"); };
	const std::string different = "Different number of rewards and targets or conditions! Task Id t";
	// The rows also fix the order of the checks. A list that is present but empty still counts as
	// given, so targets beside empty conditions are "both", and a bad Count is reported before a
	// bad Id.
	const std::pair<std::string, std::string> cases[] = {
		{taskWith(R"("StepTargets":[1,3])") + ",null,{}", "Null task settings!"},
		{"{},null", "Null or empty task Id!"},
		{R"({"Id":"t","StepRewards":null})", "Null or empty StepRewards! Task Id t"},
		{taskWith(R"("StepTargets":[1,3],"StepConditions":[])"),
			"Invalid task settings! Tasks can only have StepTargets or StepConditions but not both. Task Id t"},
		{taskWith(R"("StepTargets":[1])"), different},
		{taskWith(R"("StepTargets":null)"), different},
		{taskWith(R"("StepConditions":[null])"), different},
		{withCondition("null"), "StepConditions can't be null! Task Id t"},
		{withCondition(R"({"Count":0})"), "StepCondition.Ids can't be null! Task Id t"},
		{withCondition(R"({"Ids":[""],"Count":0})"), "StepCondition Count must be at least 1! Count 0 | Task Id t"},
		{withCondition(R"({"Ids":["a",""]})"), "StepCondition Id can't be null or empty! Task Id t"},
		{withCondition(R"({"Ids":[null]})"), "StepCondition Id can't be null or empty! Task Id t"},
		{withCondition(R"({"Ids":["a"],"Count":1})"), "none"},
	};
	for (const auto& [tasks, mistake] : cases)
		EXPECT_EQ(MistakeIn(R"({"TasksSettings":[)" + tasks + "]}"), mistake) << tasks;
}

} // namespace
