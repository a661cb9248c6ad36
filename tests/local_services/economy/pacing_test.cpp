// The goals against what the AI gets done with the premade decks. A person does better.

#include "data/game_data.h"
#include "local_services/economy/content.h"
#include "simbridge/model/premade_setups.h"
#include "support/match/headless_match.h"
#include "support/support.h"
#include "user/stats/trackers/player_progress_stats.h"

namespace {

// Scores are averaged over this many duels, so a smaller number makes the results swing more.
constexpr int kMatches = 120;

// The wallet of statistics after so many duels with the deck, against each premade deck in turn.
Vessa::Wallet StatsAfterMatches(const DeckSaveData& deck, Vessa::Wallet stats = {})
{
	const std::vector<DeckSaveData> opponents = StarterDecks();
	const auto& maps = AllData::Get().allMapData.allMaps;
	for (int seed = 0; seed < kMatches; ++seed) {
		MatchOptions options = {.gameInfo = GameInfo::FakeRankedDuel, .seed = seed, .stage = MatchOptions::Stage::Mulligan};
		options.setups[0].deck = deck;
		options.setups[1].deck = opponents[seed % opponents.size()];
		for (SimBridge::PlayerInfo& setup : options.setups) {
			setup.isAIControlled = true;
			// The map changes only after a full round of opponents: with 10 of them, seeds 0 to 9
			// would play on the first map and 10 to 19 on the second.
			setup.mapId = maps[seed / opponents.size() % maps.size()]->uniqueId;
		}
		HeadlessMatch match(std::move(options));
		// Made before the first tick and read after the last, so that it spans the whole match.
		const PlayerProgressStats progress(match.sim, match.Side(0));
		while (!match.sim.matchEnded)
			match.Tick(1);

		const StatUpdates updates = progress.CalculateStatUpdates(match.sim.gameInfo, Wallet(stats.begin(), stats.end()));
		for (const auto& [key, count] : updates.incremental)
			stats[key] += count;
		// Targets replace the stored figure where increments add to it: on a stored 5, an
		// increment of 3 gives 8 and a target of 3 gives 3.
		for (const auto& [key, count] : updates.targets)
			stats[key] = count;
	}
	return stats;
}

// Duels never count these: they come from the collection or from other modes, as in first_evening_test.cpp.
bool IsEarnedElsewhere(const Vessa::Texts& keys)
{
	constexpr std::string_view kPrefixes[] = {
		"CraftCard", "AddACardToDeck", "WinDailyChallenge", "BossDamage", "WinBossBattle", "RankedSeason", "LB", "LunetPrologue"};
	// Only the first key decides, so later keys of the same goal have no say.
	return std::ranges::any_of(kPrefixes, [&](std::string_view prefix) { return keys[0].starts_with(prefix); });
}

} // namespace

TEST(Pacing, EveryQuestIsDoneInAFewMatchesWithTheFirstDeck)
{
	GameData::Shipped().Install();
	const Vessa::Wallet stats = StatsAfterMatches(MakeCopy(AllData::Get().startingData.harrowStarterDeck));
	const Orvel::QuestSettings& settings = *Local::EconomyContent::Shipped().settings.QuestSettings;
	for (const auto& [kind, mostMatches] : {std::pair(&settings.Daily, 8), {&settings.Weekly, 25}}) {
		for (const auto& [id, quest] : kind->Quests) {
			if (IsEarnedElsewhere(quest->StatKeys))
				continue;
			// A score of 60 after 120 matches gives 0.5, which lets a daily quest ask for at most
			// 4 (0.5 * 8). The double keeps the fraction.
			const double perMatch = Orvel::ActiveQuest().GetCurrentScore(&stats, quest->StatKeys) / double{kMatches};
			EXPECT_GE(perMatch * mostMatches, quest->RequiredStatIncrement) << id;
		}
	}
}

TEST(Pacing, EveryFeatOfTheDuelsIsReachedWithThePremadeDecks)
{
	GameData::Shipped().Install();
	Vessa::Wallet stats;
	// Each deck carries on from the totals of the one before, so a feat has the duels of all the
	// decks together to be reached in.
	for (const DeckSaveData& deck : StarterDecks())
		stats = StatsAfterMatches(deck, stats);
	const Orvel::AchievementsSettings& settings = *Local::EconomyContent::Shipped().settings.AchievementsSettings;
	for (const auto& [id, feat] : settings.Achievements) {
		const int64_t score = settings.TryGetAchievementProgress(id, &stats)->CurrentScore;
		if (!IsEarnedElsewhere(feat->StatKeys))
			EXPECT_GE(score, feat->RequiredScore) << id;
	}
}
