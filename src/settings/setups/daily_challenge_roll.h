#pragma once

#include "data/challenges.h"
#include "settings/setups/prepared_match.h"

struct DailyChallengeSettings;

// The match of one day, which is the same for everybody.
struct DailyChallengeRoll {
	static constexpr int kMulligans = 5;

	// Nothing when one of the tables has no entry to draw; that is logged.
	static std::optional<DailyChallengeRoll> Of(const DailyChallengeSettings& settings, int challengeId);

	// Logs an error for each deck, map and effect of the content that the tables do not name.
	static void ReportMissingEntries(const DailyChallengeSettings& settings);

	PreparedMatch Prepare(std::string vessaId, const std::vector<CosmeticId>& playerCosmetics) const;

	const StarterDeckData* playerDeck = nullptr;
	const StarterDeckData* opponentDeck = nullptr;
	const MapData* map = nullptr;
	const DailyChallengeData::MatchEffectDataPair* effects = nullptr;
};
