/*
 * Turns a store of loaded records into the catalogues and single records of AllData. Init hands
 * the work to a Cataloguer, which notes mistakes as it goes and throws only at the end, so that
 * one failed load reports them together. By then the object is already filled, so after a throw
 * its content must not be used.
 */
#include "data/all_data.h"

#include <algorithm>
#include <fmt/core.h>

REGISTER_KINDS(AllData);

namespace {

// Fills catalogues from a store, and notes what only shows once all records are known.
class Cataloguer {
public:
	explicit Cataloguer(const DataStore& store) : store(store) {}

	// The field's type is left open because a pointer to an inherited member names the base that
	// declares it, not T. Clearing first lets Init run again on the same object.
	template <class T, class Id>
	void Fill(Catalogue<T, Id>& catalogue, auto idField)
	{
		catalogue = {};
		for (const T* record : store.All<T>()) {
			if (const DataAsset* rival = catalogue.Add(record->*idField, *record))
				Fail(*record, "Duplicates found! It has the id or the name of " + store.PlaceOf(*rival));
		}
	}

	template <class... T>
	void FillByUniqueId(Catalogue<T>&... catalogues)
	{
		(Fill(catalogues, &T::uniqueId), ...);
	}

	// A kind without a record is set back to its defaults, so nothing of an earlier Init stays
	// behind.
	template <class... T>
	void CopyLast(T&... records)
	{
		((records = store.Last<T>() ? *store.Last<T>() : T()), ...);
	}

	// The other player's game finds them by their ids, which travel with 16 bits.
	void CheckEmoteSounds(const AudioDataList& audio)
	{
		for (const EmoteCosmeticObject* emote : store.All<EmoteCosmeticObject>()) {
			VoiceLines sounds = {emote->emoteSound};
			for (const HeroVoiceLine& lines : emote->voiceLines)
				sounds.insert(sounds.end(), lines.audioData.begin(), lines.audioData.end());
			// An id of 32767 still passes and 32768 does not. The lookup must give back this very
			// record; otherwise the id would lead to another sound or to none. Empty entries are
			// skipped.
			for (const AudioData* sound : sounds) {
				if (sound && (sound->uniqueId > INT16_MAX || audio.GetSoundAudioDataFromId(sound->uniqueId) != sound))
					Fail(*sound, fmt::format("as a sound of {} it needs its own uniqueId of at most {}", emote->name, INT16_MAX));
			}
		}
	}

	void ThrowIfFailed() const { mistakes.ThrowIfFailed(); }

private:
	void Fail(const DataAsset& record, const std::string& message) { mistakes.Fail(store.PlaceOf(record) + ": " + message); }

	const DataStore& store;
	JsonReader mistakes;
};

// Whoever is not in the list of player-facing heroes counts as a boss. It reads allHeroes, so that
// catalogue must be filled before.
void SortOutBosses(AllHeroesData& heroes)
{
	heroes.heroesOnly.clear();
	heroes.bossesOnly.clear();
	for (const HeroData* hero : heroes.allHeroes) {
		const bool isPlayable = std::ranges::count(HeroIdExtensions::PlayerFacingHeroes, hero->heroId) > 0;
		(isPlayable ? heroes.heroesOnly : heroes.bossesOnly).push_back(hero->heroId);
	}
}

} // namespace

const AllData& AllData::Get()
{
	if (const AllData* data = Instance())
		return *data;
	throw std::logic_error("No game data is installed");
}

void AllData::Init(const DataStore& store)
{
	Cataloguer cataloguer(store);
	// This has to come before the catalogues are filled: it replaces allArtData as a whole, and
	// would wipe the art records that FillByUniqueId puts inside it.
	cataloguer.CopyLast(allArtData, deckData, startingData, rarityData, classIconData, rewardArtData, dailyChallengeData,
		aITutorialDeckData, strongDecksData, bossBattleData);

	cataloguer.Fill(allCardsData.allCards, &CardData::DataId);
	cataloguer.Fill(allHeroesData.allHeroes, &HeroData::heroId);
	cataloguer.Fill(allCosmeticData.allCosmetics, &CosmeticObject::cosmeticId);
	cataloguer.Fill(allCampaignData.allCampaigns, &CampaignData::campaignId);
	cataloguer.Fill(allCurrencyData.allCurrencies, &CurrencyObject::id);
	cataloguer.FillByUniqueId(allArtData.allArtData, allChildrenData.allChildren, allAnimationData.allAnimations,
		allEffectData.allEffects, allMapData.allMaps, allInfoData.allInfo, allMessageData.allMessages, allMarkerData.allMarkers,
		allDialogueData.allDialogues, allFeatData.allFeatData, allMedalData.allMedals, allBlockerData.allBlockerData,
		allTrapsData.allTraps, allConsumableData.allConsumables, allVictoryConditionsData.allVictoryConditions);

	allAudio = AudioDataList::Of(store);
	allRankedSeasonArtData.allRankedSeasonArtData = store.All<RankedSeasonArtData>();
	SortOutBosses(allHeroesData);

	cataloguer.CheckEmoteSounds(allAudio);
	cataloguer.ThrowIfFailed();
}
