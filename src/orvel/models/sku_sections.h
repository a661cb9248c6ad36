#pragma once

#include "orvel/models/achievements.h"
#include "orvel/models/quests.h"
#include "orvel/models/ranked.h"
#include "orvel/models/store.h"

namespace Orvel {

// The sections of the settings document that the game services read too. The game's document derives from this.
struct SkuSections {
	using Weights = OrderedMap<std::string, float>;
	using WeightsByRarity = OrderedMap<ZuvCardRarity, Weights>;

	const WeightsByRarity* TryGetCardRollWeights(std::string_view cardRollWeightsId) const
	{
		return CardRollWeights.Find(cardRollWeightsId);
	}

	OrderedMap<std::string, WeightsByRarity> CardRollWeights;
	std::optional<Orvel::QuestSettings> QuestSettings;
	std::optional<Orvel::AchievementsSettings> AchievementsSettings;
	std::optional<DailyStoreSettings> DailyStore;
	std::optional<RankedSeasonSettings> RankedSeason;

	// By random-reward key.
	OrderedMap<std::string, Weights> RandomItems;
	std::optional<DailyRewardsSettings> DailyRewards;
	std::optional<CardPacksSettings> CardPacks;

	FIELDS(CardRollWeights, QuestSettings, AchievementsSettings, DailyStore, RankedSeason, RandomItems, DailyRewards, CardPacks)
};

} // namespace Orvel
