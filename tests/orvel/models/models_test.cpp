/*
 * Checks the rules that the models apply to settings and player data: quest scores and rerolls,
 * store costs, ranked tiers, boss rewards and achievements. Most tests parse a small JSON document
 * with Read and then ask the resulting model a question, so they cover parsing and calculation
 * together. Tables of cases hold the limits at which an answer changes.
 */
#include "orvel/models/bosses.h"
#include "orvel/models/sku_sections.h"
#include "support/services/fake_services.h"

#include <gmock/gmock.h>

using namespace Orvel;

namespace {

template <class T>
T Read(std::string_view json)
{
	return FromJsonText<T>(json, JsonReader({}, JsonReader::Mode::Lenient));
}

TEST(Quests, ScoreWhatWasGainedSinceTheyWereGiven)
{
	const auto settings = Read<QuestSettings>(R"({"Weekly":{"Quests":{"q":{"StatKeys":["Wins"],"RequiredStatIncrement":5,)"
											  R"("MilestoneRewards":{"50":{"A":{"x":1}},"100":{"A":{"x":2},"B":{"y":3}}}}}}})");
	const auto quests = Read<ActiveQuests>(R"({"WeeklyQuests":[{"Id":"q","ClaimedPercentages":[50]}]})");
	// The quest was given when the statistic stood at 10, so the score is wins minus 10. Losses is
	// not among the quest's StatKeys and must not count.
	const auto statusAt = [&](int64_t wins, const char* id = "q") {
		const Wallet stats = {{"Wins", wins}, {"Losses", 30}};
		return ActiveQuest{id, 10}.GetActiveQuestStatus(&stats, quests, settings, kTestStart, QuestPeriod::Weekly);
	};

	// With 5 wins required, 12 wins score 2 and give 2 / 5 = 0.4. A negative score of -7 is kept
	// but its progress stops at 0, while progress above 1 is not capped. Three billion wins exceed
	// 32 bits, so the score stops at INT32_MAX.
	const std::tuple<int64_t, int32_t, float, bool> cases[] = {{3, -7, 0, false}, {12, 2, 0.4f, false}, {15, 5, 1, true},
		{20, 10, 2, true}, {3'000'000'000, INT32_MAX, INT32_MAX / 5.f, true}};
	for (const auto& [wins, score, progress, isCompleted] : cases) {
		const ActiveQuestStatus status = statusAt(wins);
		EXPECT_EQ(std::tuple(status.CurrentScore, status.Progress, status.IsCompleted), std::tuple(score, progress, isCompleted));
	}
	// The groups A and B of a milestone are merged into a single set of rewards.
	EXPECT_EQ(ToJsonText(statusAt(0).MilestoneRewards), R"({"50":{"x":1},"100":{"x":2,"y":3}})");
	EXPECT_EQ(statusAt(0).ClaimedPercentages, std::vector{50});
	// A quest that the settings do not know scores -1, although its 20 wins would otherwise give
	// 10.
	EXPECT_EQ(statusAt(20, "unknown").CurrentScore, -1);
}

TEST(Quests, CanBeRerolledOnceTheirPeriodIsOver)
{
	const ActiveQuests quests = {.DailyQuestStartTime = kTestStart, .WeeklyQuestStartTime = kTestStart};
	const ActiveQuest fresh = {.StartTime = kTestStart};
	// Given one second before the current daily period began, this quest belongs to an earlier one
	// and can go at once.
	EXPECT_TRUE(ActiveQuest{.StartTime = kTestStart - 1s}.CanReroll(quests, kTestStart, QuestPeriod::Daily, {}));
	// A quest of the current period is still locked after exactly 24 hours and free after 25,
	// while the weekly one stays locked.
	EXPECT_FALSE(fresh.CanReroll(quests, kTestStart + 24h, QuestPeriod::Daily, {}));
	EXPECT_TRUE(fresh.CanReroll(quests, kTestStart + 25h, QuestPeriod::Daily, {}));
	EXPECT_FALSE(fresh.CanReroll(quests, kTestStart + 25h, QuestPeriod::Weekly, {}));
	// The staging option skips the time check altogether.
	EXPECT_TRUE(fresh.CanReroll(quests, kTestStart, QuestPeriod::Weekly, {.CanStagingInfiniteReroll = true}));
}

TEST(Quests, OneBadQuestMakesTheSettingsUnreadable)
{
	// Each quest breaks one rule: it has no rewards, milestones without 100, both kinds of reward,
	// or no required increment. The error has to come through all enclosing sections.
	const std::pair<const char*, const char*> cases[] = {
		{"{}", "must contain rewards!"},
		{R"({"MilestoneRewards":{"50":{}}})", "with key 100!"},
		{R"({"Rewards":{},"MilestoneRewards":{}})", "but not both!"},
		{R"({"Rewards":{}})", "positive RequiredStatIncrement!"},
	};
	for (const auto& [quest, message] : cases) {
		const std::string document = R"({"QuestSettings":{"Daily":{"Quests":{"q":)" + std::string(quest) + "}}}}";
		EXPECT_THAT(MessageOf<JsonError>([&] { Read<SkuSections>(document); }), testing::EndsWith(message));
	}
	EXPECT_THROW(Read<QuestSettings>(R"({"Daily":{"Quests":{"q":null}},"Weekly":{"Quests":{"q":null}}})"), JsonError);
}

TEST(DailyStore, CostsThatAreLeftOutStayTheUsualOnes)
{
	const auto store = Read<DailyStoreSettings>(R"({"Costs":{"Card":[1,2,3]}})");
	// Only Card was given, so Token keeps its default of 50 each.
	EXPECT_EQ(ToJsonText(store.Costs), R"({"Card":[1,2,3],"Token":[50,50,50]})");
}

TEST(Ranked, PointsFillInnerTiers)
{
	// Each step is paid from the points and the rest is left over: 250 - 100 = 150 is too little
	// for 200, giving tier 1 with 150. An endless tier repeats its last step, so 500 - 100 - 200 -
	// 200 gives tier 3 with 0. A last step of 0 must not repeat, or the loop would never end.
	const std::tuple<std::vector<int32_t>, bool, int32_t, RankedSeasonTierSettings::InnerTier> cases[] = {
		{{100, 200}, false, 99, {0, 99}}, {{100, 200}, false, 100, {1, 0}}, {{100, 200}, false, 250, {1, 150}},
		{{100, 200}, false, 500, {2, 200}}, {{100, 200}, true, 450, {2, 150}}, {{100, 200}, true, 500, {3, 0}},
		{{100, 200}, true, -5, {0, -5}}, {{100, 0}, true, 150, {1, 50}}, {{}, true, 7, {0, 7}}};
	for (const auto& [steps, isEndless, points, expected] : cases) {
		const RankedSeasonTierSettings tier = {.InnerTiersStepPoints = steps, .HasEndlessInnerTiers = isEndless};
		EXPECT_EQ(tier.GetInnerTier(points), expected) << points;
	}
}

TEST(Bosses, TheNarrowestBracketPays)
{
	// The brackets are deliberately unsorted, written as numbers, texts and percentages, and
	// include one that cannot be read and is skipped.
	const auto rewards = Read<BossRewards>(
		R"({"FinalRewards":[{"position":"odd"},{"position":"50%","rewards":[{"Quantity":4}]},)"
		R"({"position":"10","rewards":[{"Quantity":2}]},{"position":"5%","rewards":[{"Quantity":3}]},{"position":1,"rewards":[{"Quantity":1}]}]})");
	// Ranks start at 0, so rank 9 is the tenth place and the last in bracket 10. Of 1000 players
	// 5% is 50, which makes rank 49 the last to get 3. Ranks past 50% or below 0 get nothing.
	for (const auto& [rank, quantity] : {std::pair(0, 1), {1, 2}, {9, 2}, {10, 3}, {49, 3}, {50, 4}, {600, 0}, {-1, 0}}) {
		const RewardLines lines = rewards.GetLeaderboardRewards(rank, 1000);
		EXPECT_EQ(lines.empty() ? 0 : lines[0].Quantity, quantity) << rank;
	}
	// With no players a percentage covers nobody, and rank 20 is beyond the fixed places.
	EXPECT_TRUE(rewards.GetLeaderboardRewards(20, 0).empty());

	// The second line for a replaces the first instead of adding to it. The line with a key goes
	// under RandomRewards and not under W.
	const RewardLines lines = {
		{"W", "a", false, "", 1}, {"W", "a", false, "", 2}, {"W", "", false, "", 3}, {"W", "b", false, "key", 4}};
	EXPECT_EQ(ToJsonText(BossRewards::ParseBossRewards(lines)), R"({"W":{"a":2},"RandomRewards":{"key":4}})");
}

TEST(Achievements, CountEachMatchingStatisticOnce)
{
	const auto settings = Read<AchievementsSettings>(
		R"({"Achievements":{"a":{"StatKeys":["Win*","*:1","Play*Card","Exact",""],"DisplayScreen":"Feats"}}})");
	// Win:1 matches two patterns but counts once: 1 + 10 + 100 + 1000 = 1111. The values of 5
	// belong to names that must not match, and any of them would change the sum.
	const Wallet stats = {
		{"Win:1", 1}, {"Loss:1", 10}, {"PlayRareCard", 100}, {"Exact", 1000}, {"PlayRare", 5}, {"Exactly", 5}, {"", 5}};
	EXPECT_EQ(settings.TryGetAchievementProgress("a", &stats).value().CurrentScore, 1111);
	EXPECT_FALSE(settings.TryGetAchievementProgress("b", &stats));
	// Screen names are compared without regard to case.
	EXPECT_TRUE(settings.TryGetAchievementDetails("a")->CanShowOnScreen("FEATS"));
	EXPECT_FALSE(settings.TryGetAchievementDetails("a")->CanShowOnScreen("Default"));
	EXPECT_TRUE(AchievementDetails{.DisplayScreen = "ALL"}.CanShowOnScreen("Feats"));
}

} // namespace
