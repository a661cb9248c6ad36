#pragma once

#include "data/challenges.h"
#include "settings/setups/prepared_match.h"

namespace Orvel {
struct BossStageSettings;
}

// One stage of a boss event, as a match plays it.
struct BossSetup {
	static constexpr const char* kMapName = "DreadplimpArena";

	// Nothing when the content has no such boss. The first stage is 0.
	static std::optional<BossSetup> Of(const Orvel::BossStageSettings& stage, int stageIndex);

	// Among the effects of a match, and then those of a phase. Null when there is none.
	static const DailyChallengeData::MatchEffectDataPair* FindEffects(std::string_view name);

	// What sets the effects of a skull to the boss's phase that they begin with. Skulls count from 0.
	static VariableMap PhaseOf(int skull);

	PreparedMatch Prepare(std::string vessaId, DeckSaveData deck, const std::vector<CosmeticId>& playerCosmetics) const;

	const BossBattleData::BossDataPair* boss = nullptr;
	int stageIndex = 0;
	std::vector<MatchEffectId> playerEffects;
	std::vector<MatchEffectId> opponentEffects;
};
