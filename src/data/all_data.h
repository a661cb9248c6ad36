#pragma once

#include "common/records/asset_singleton.h"
#include "data/campaigns.h"
#include "data/cards.h"
#include "data/challenges.h"
#include "data/heroes.h"
#include "data/rewards.h"

// The root of the game's content: one catalogue for each kind of record. GameData loads and installs it.
struct AllData : AssetSingleton<AllData> {
	// Instance for those who cannot go on without: throws std::logic_error when no data is installed.
	static const AllData& Get();

	// Fills every catalogue with the store's records of its kind. Of a kind that there is only one of,
	// such as DeckData, the last counts. Throws JsonError when records share an id or a name.
	void Init(const DataStore& store);

	AudioDataList allAudio;
	AllArtData allArtData;
	AllCardsData allCardsData;
	AllChildrenData allChildrenData;
	AllHeroesData allHeroesData;
	AllAnimationData allAnimationData;
	AllCurrencyData allCurrencyData;
	AllCosmeticData allCosmeticData;
	AllEffectData allEffectData;
	AllMapData allMapData;
	AllInfoData allInfoData;
	AllMessageData allMessageData;
	AllMarkerData allMarkerData;
	AllCampaignData allCampaignData;
	AllDialogueData allDialogueData;
	DeckData deckData;
	AllFeatData allFeatData;
	StartingData startingData;
	AllRarity rarityData;
	AllClassIcons classIconData;
	RewardArtData rewardArtData;
	AllRankedSeasonArtData allRankedSeasonArtData;
	AllMedalData allMedalData;
	DailyChallengeData dailyChallengeData;
	AITutorialDeckData aITutorialDeckData;
	StrongDecksData strongDecksData;
	AllBlockerData allBlockerData;
	AllTrapsData allTrapsData;
	BossBattleData bossBattleData;
	AllConsumableData allConsumableData;
	AllVictoryConditionsData allVictoryConditionsData;

	// The word list for when the filter's service cannot be reached.
	TextAssetReference profanityFilter;

	FIELDS(profanityFilter)
};
