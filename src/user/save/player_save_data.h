#pragma once

#include "common/basics/version.h"
#include "settings/document/tutorial_group.h"
#include "user/progress/feats_manager.h"
#include "user/save/activity_saves.h"
#include "user/save/campaign_saves.h"
#include "user/save/seen_saves.h"

// The code of a content creator.
struct SavedCreatorCode {
	std::optional<std::string> CreatorId() const { return isValid ? creatorId : std::nullopt; }

	std::optional<std::string> creatorId;
	bool isValid = false;

	FIELDS(creatorId, isValid)
};

// All that only the client knows about a player. Balances, levels and statistics are in the bank's wallets instead.
// Whoever changes a member calls ZuvPlayer::Save or SaveAndSync. The members' names are the keys of the save file.
struct PlayerSaveData {
	static constexpr int CURRENT_VERSION = 26;

	NESTED_ENUM(TutorialStage, int32_t, NOT_STARTED, PLAYING_LEVEL_X, FINISHED_TUTORIAL);
	using TutorialGroup = ::TutorialGroup;
	using NexusSettings = SavedCreatorCode;

	// Brings a save that is new, old or flawed up to date. Reading does it by itself.
	void Validate();
	void AfterRead(JsonReader&) { Validate(); }

	// Whether this game is too old for the save, which it must then neither play with nor replace.
	bool IsFromNewerGame() const;

	// RANDOM becomes one of the other two.
	void SetupTutorialGroup(TutorialGroup skuGroup);
	TutorialStage GetCurrentTutorialStage();

	int GetWinsForDeck(const std::string& deckUniqueId) const;
	void AddSelectedEmote(CosmeticId emote);
	void RemoveSelectedEmote(CosmeticId emote);

	int version = 0;

	// Stamped by every write. The id is that of the account that wrote this save first.
	std::optional<DottedVersion> savedByGameVersion;
	std::string miscId;
	DateTime timeStamp;

	std::vector<SavedDeck> savedDecks;
	std::string selectedDeckId = SavedDeck::kNoId;
	OrderedMap<std::string, int> savedDeckWins;

	// The names of those that came from the bank. The player may have changed or deleted them since.
	OrderedSet<std::string> receivedPreBuiltDecks;

	// First steps
	bool hasSeenTutorial = false;
	TutorialStage tutorialStage = TutorialStage::NOT_STARTED;
	std::optional<TutorialGroup> tutorialGroup;
	bool hasPurchasedInitialPack = false;
	bool hasPurchasedAdventurePack = false;

	// The request for a rating
	DateTime lastSeenRateGamePrompt;
	bool hasWonLastGame = false;
	bool neverShowRateGamePrompt = false;

	// What the player has been shown
	int seenDailyChallengeId = 0;
	int seenChallengeTabId = 0;

	// A day, counted since 1970: each boss event numbers its own days from 1.
	int seenBossBattleId = 0;

	// The day of the calendar whose gift was seen waiting.
	int seenDailyRewardIndex = -1;

	int lastSeenDailyStoreDay = 0;
	std::string seenRankedSeason;
	SeenCardsData seenCards;
	SeenGameModesData seenGameModes;
	UnlockedModesData unlockedGameModes;
	SeenEmotesData seenEmotes;
	SeenStoreCosmeticsData seenStoreCosmetics;
	PlayerSeasonRankedCache rankedCache;
	OrderedSet<std::string> claimedInboxItems;
	OrderedSet<std::string> deletedPatchNotes;

	// Choices
	bool autoAttackEnabled = false;
	bool canShowPrivateMatchCode = true;
	bool useMobileSettings = true;
	CosmeticId selectedAvatarId = CosmeticId::NoCosmetic;
	std::optional<NexusSettings> nexus;

	// Only the names are stored, also those that this game does not know.
	OrderedSet<std::string> rawSelectedEmotes;
	OrderedSet<CosmeticId> selectedEmotes;

	// Nothing uses it; it is carried along.
	float fastForwardSlider = 0;

	// Progress
	LunetAdventureSaveData lunetSaveData;
	LunetPrologueSaveData lunetPrologueSaveData;
	TutorialAdventureSaveData tutorialSaveData;
	TrainingAdventureSaveData trainingSaveData;
	LancersBattlegroundMayhemSaveData lancersBattlegroundSaveData;
	StarterCampaign1SaveData starterCampaign1SaveData;
	StarterCampaign2SaveData starterCampaign2SaveData;
	StarterCampaign3SaveData starterCampaign3SaveData;
	StarterCampaign4SaveData starterCampaign4SaveData;
	BossBattleSaveData bossBattleSaveData;
	DailyRewardSaveData dailyRewardSaveData;
	PlayedGamesData lastPlayedGames;

	// The day's number.
	int lastDailyAdWatch = 0;

	// The day of a film that was watched to the end, and perhaps not paid for yet.
	int pendingDailyAdWatch = 0;

	User::PlayerFeatsManager featsCache = User::PlayerFeatsManager::NewPlayerFeatsManager();

	// Awards that failed, to be tried again.
	bool isPendingChangeOfPaceFeat = false;
	bool isPendingNoAdditivesNecessaryFeat = false;

	// Matches begun and adventure choices made, for analytics.
	int gameIndex = 0;
	int analyticAdventureChoiceCount = 0;

	FIELDS(version, savedByGameVersion, miscId, timeStamp, savedDecks, hasSeenTutorial, tutorialStage, tutorialGroup,
		lastSeenRateGamePrompt, hasWonLastGame, neverShowRateGamePrompt, seenDailyChallengeId, seenChallengeTabId,
		seenBossBattleId, seenDailyRewardIndex, seenRankedSeason, autoAttackEnabled, fastForwardSlider, selectedDeckId,
		claimedInboxItems, deletedPatchNotes, gameIndex, lastDailyAdWatch, pendingDailyAdWatch, lastSeenDailyStoreDay,
		selectedAvatarId, rawSelectedEmotes, seenCards, seenGameModes, unlockedGameModes, seenEmotes, seenStoreCosmetics,
		lastPlayedGames, nexus, lunetSaveData, lunetPrologueSaveData, tutorialSaveData, trainingSaveData,
		lancersBattlegroundSaveData, bossBattleSaveData, dailyRewardSaveData, starterCampaign1SaveData, starterCampaign2SaveData,
		starterCampaign3SaveData, starterCampaign4SaveData, savedDeckWins, hasPurchasedInitialPack, hasPurchasedAdventurePack,
		featsCache, canShowPrivateMatchCode, rankedCache, isPendingChangeOfPaceFeat, isPendingNoAdditivesNecessaryFeat,
		analyticAdventureChoiceCount, useMobileSettings, receivedPreBuiltDecks)

private:
	bool wasReadInLaterVersion = false;
};

// Whether this game may use a save which that version of the game wrote: up to the limit that the settings name, or else any
// of the same major version.
bool IsCompatibleWithThisGameVersion(const std::optional<DottedVersion>& savedByGameVersion);
