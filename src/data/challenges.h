/*
 * Holds the pools of decks, bosses and effects from which daily challenges and boss battles are
 * put together. Decks are stored by value, while effects and tooltips are pointers to records kept
 * elsewhere, so copying one of these structs shares them.
 */
#pragma once

#include "data/decks.h"
#include "data/match_records.h"

// What the match of the day is drawn from.
struct DailyChallengeData : DataAsset {
	// One effect for each side.
	struct MatchEffectDataPair {
		std::string matchEffectName;
		const MatchEffectData* playerEffect = nullptr;
		const MatchEffectData* opponentEffect = nullptr;

		FIELDS(matchEffectName, playerEffect, opponentEffect)
	};

	std::vector<StarterDeckData> decks;
	std::vector<MatchEffectDataPair> matchEffects;

	FIELDS(decks, matchEffects)
};

// What a boss battle is put together from.
struct BossBattleData : DataAsset {
	struct BossDataPair {
		HeroId bossId = HeroId::None;
		StarterDeckData deck;

		FIELDS(bossId, deck)
	};

	std::vector<BossDataPair> possibleBosses;
	// Both pools reuse the pair type of the daily challenge, so a change to its fields changes
	// boss records too.
	std::vector<DailyChallengeData::MatchEffectDataPair> possiblePhaseEffects;
	std::vector<DailyChallengeData::MatchEffectDataPair> possibleMatchEffects;
	const ChildObjectData* matchScoreTracker = nullptr;
	const ChildObjectData* monkeysCanAttackBossesTooltipData = nullptr;
	const ChildObjectData* bossesAreUnaffectedTooltipData = nullptr;

	FIELDS(possibleBosses, possiblePhaseEffects, possibleMatchEffects, matchScoreTracker, monkeysCanAttackBossesTooltipData,
		bossesAreUnaffectedTooltipData)
};
