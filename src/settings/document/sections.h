#pragma once

// The plain records of the settings document. What a document leaves out keeps the value given here.

#include "analytics/events/analytics_host.h"
#include "common/basics/version.h"
#include "common/random/weighted_chance.h"
#include "data/ids.h"
#include "data/storm_sets.h"
#include "orvel/models/bosses.h"
#include "settings/document/account_config.h"
#include "settings/document/tutorial_group.h"
#include "settings/game_time.h"

struct SaveFileSettings {
	bool ignoreCorrupted = false;

	// The newest game whose saves this one accepts. Without it, any of the same major version.
	std::optional<DottedVersion> latestCompatible;

	FIELDS(ignoreCorrupted, latestCompatible)
};

// How ranked wins become the rank that is shown for duels.
struct DuelSettings {
	bool useScores = true;
	int maxScore = 14;

	// The rank at which a step begins, and the net wins for each rank within it.
	std::vector<std::vector<int>> scoreSteps = {{0, 3}, {5, 6}, {9, 12}};

	FIELDS(useScores, maxScore, scoreSteps)
};

struct MatchmakingSettings {
	// The services compare each search with all that wait.
	static constexpr size_t kMostVersions = 16;

	// This build's: "1.4.0.1922" when strict, else "1.4.0".
	std::string GetMatchmakingVersion() const;

	// That and the compatible ones, each once.
	Vessa::Texts GetMatchmakingVersions() const;

	TimeSpan timeout = 5min;
	Vessa::Texts compatibleVersions;
	bool isStrict = true;
	DuelSettings duelSettings;

	FIELDS(timeout, compatibleVersions, isStrict, duelSettings)
};

// Creator codes.
struct NexusSettings {
	bool isEnabled = false;

	FIELDS(isEnabled)
};

// The client's switches and limits.
struct PlayerSettings {
	static std::string UsualImageUrlPrefix();

	// Goes before a banner's source that is no whole address.
	std::string imageUrlPrefix = UsualImageUrlPrefix();

	TimeSpan skuCacheLife = 30s;
	TimeSpan skuRefreshFrequency = 5min;
	TimeSpan bankCacheTime = 30s;
	bool useMultiDownloads = false;

	// -1 leaves these two to the player service.
	int dataBackupPeriodSeconds = -1;
	int playSessionChecksPerBackup = -1;
	SaveFileSettings saveFile;

	bool forceQuitOnException = true;
	int maxErrorLines = 2;

	// The accounts whose hero begins every match with 50 health.
	Vessa::Texts naughtyList;
	std::optional<AccountManagementConfig> accountManagement;
	MatchmakingSettings matchmaking;
	NexusSettings nexus;
	AnalyticsSettings analytics;
	bool forceLogAdRevenue = false;

	bool showLossStreakTooltip = true;
	int lossStreakTooltipCount = 3;
	TutorialGroup forcedTutorialGroup = TutorialGroup::RANDOM;
	bool allowRatePrompt = true;
	TimeSpan skuRatePromptInterval = std::chrono::days(3);

	bool enableLevelLockedProgression = true;
	int rankedLevelRequirement = 5;
	int adventureLevelRequirement = 1;
	int bossBattleLevelRequirement = 3;
	int dailyChallengeLevelRequirement = 3;
	int livePlayerDuelsLevelRequirement = 5;
	int privateDuelLevelRequirement = 3;

	// Part of the format; nothing reads them.
	int dailyResetUTCOffset = 8;
	TimeSpan latencyLogInterval = 30s;

	FIELDS(imageUrlPrefix, skuCacheLife, skuRefreshFrequency, bankCacheTime, useMultiDownloads, dataBackupPeriodSeconds,
		playSessionChecksPerBackup, saveFile, forceQuitOnException, maxErrorLines, naughtyList, accountManagement, matchmaking,
		nexus, analytics, forceLogAdRevenue, showLossStreakTooltip, lossStreakTooltipCount, forcedTutorialGroup, allowRatePrompt,
		skuRatePromptInterval, enableLevelLockedProgression, rankedLevelRequirement, adventureLevelRequirement,
		bossBattleLevelRequirement, dailyChallengeLevelRequirement, livePlayerDuelsLevelRequirement, privateDuelLevelRequirement,
		dailyResetUTCOffset, latencyLogInterval)
};

// The experience that a match gives.
struct XpSettings {
	// Each count from min to max earns this much.
	struct XpBracket {
		int min = 0;
		int max = 0;
		int xpRewarded = 0;

		FIELDS(min, max, xpRewarded)
	};

	// What the counts from 1 to maxRange earn together, divided by the scale.
	int SumXpRewarded(const std::vector<XpBracket>& xpBrackets, int maxRange) const;

	int GetHeroDamageXp(int heroDamage) const { return SumXpRewarded(heroDamageBrackets, heroDamage); }
	int GetCardsPlayedXp(int cardsPlayed) const { return SumXpRewarded(cardsPlayedBrackets, cardsPlayed); }
	int GetRoundsPlayedXp(int roundsPlayed) const { return SumXpRewarded(roundsPlayedBrackets, roundsPlayed); }

	std::vector<XpBracket> heroDamageBrackets;
	std::vector<XpBracket> cardsPlayedBrackets;
	std::vector<XpBracket> roundsPlayedBrackets;
	int startingXp = 0;
	float winnerModifier = 0;
	float loserModifier = 0;
	int maxXpAllowed = 9999;
	int roundsBeforeEarningXp = 1;
	int turnToGainXpOnQuit = 3;
	int xpScale = 1;
	int tutorialStageXp = 5;
	int tutorialStageRepeatXp = 1;

	FIELDS(heroDamageBrackets, cardsPlayedBrackets, roundsPlayedBrackets, startingXp, winnerModifier, loserModifier, maxXpAllowed,
		roundsBeforeEarningXp, turnToGainXpOnQuit, xpScale, tutorialStageXp, tutorialStageRepeatXp)
};

// The switches of whoever hosts the matches.
struct DedicatedServerSettings {
	// Whether gameTypesWithoutValidation lists it. Nothing asks.
	bool CanIgnoreValidation(GameType gameType) const;

	bool disableMultiplayer = false;
	TimeSpan maxStartWaitTime = 1min;
	TimeSpan maxStartWaitTimePrivateMatch = 10min;
	bool enforceValidDeck = true;
	bool canKillStaleSessions = true;
	std::optional<XpSettings> xpSettings;

	// Part of the format; nothing reads them.
	TimeSpan skuRefreshFrequency = 35s;
	TimeSpan vessaHeartbeatInterval = 10s;
	TimeSpan rewardsRetryMaxTime = 15min;
	TimeSpan rewardsRetryInterval = 5s;
	bool logFullExceptions = true;
	bool infoDebugLogs = false;
	Vessa::Texts gameTypesWithoutValidation;

	FIELDS(disableMultiplayer, maxStartWaitTime, maxStartWaitTimePrivateMatch, enforceValidDeck, canKillStaleSessions, xpSettings,
		skuRefreshFrequency, vessaHeartbeatInterval, rewardsRetryMaxTime, rewardsRetryInterval, logFullExceptions, infoDebugLogs,
		gameTypesWithoutValidation)
};

// What the match of the day is drawn from.
struct DailyChallengeSettings {
	using Weights = OrderedMap<std::string, float>;
	using Chances = std::vector<WeightedChanceValue<std::string>>;

	// The day's number, which is also its seed.
	int GetCurrentId(DateTime now = ZuvTimeUtil::OnlineTime()) const { return ZuvTimeUtil::GetTodaysDayCount(utcOffset, now); }

	// In the document's order, without the entries that weigh nothing or that the installed content lacks.
	Chances GetDeckChances() const;
	Chances GetMapChances() const;
	Chances GetEffectChances() const;

	bool isActive = false;
	TimeSpan utcOffset = 8h;
	Weights randomDeck;
	Weights randomMap;
	Weights randomEffect;

	FIELDS(isActive, utcOffset, randomDeck, randomMap, randomEffect)
};

// The match chooses among these, and has a storm of its own for when there is none.
struct StormSettings {
	StormSets stormSets;

	FIELDS(stormSets)
};

struct LeaderboardSettings {
	TimeSpan LeaderboardExpiry = std::chrono::days(45);

	// How long a screen goes on showing a board that it downloaded.
	TimeSpan CacheLife = {};

	FIELDS(LeaderboardExpiry, CacheLife)
};

// The tables that timed events refer to by key.
struct GameEvents {
	Orvel::BossEventSettings Bosses;
	LeaderboardSettings Leaderboards;

	FIELDS(Bosses, Leaderboards)
};

// One of the store's deals. Neighbours with the same layout share a block.
struct StoreItemSetting {
	std::string id;
	std::string layout;
	bool enabled = false;

	FIELDS(id, layout, enabled)
};

struct StoreSettings {
	std::vector<StoreItemSetting> storeItems;

	FIELDS(storeItems)
};

// For a client that puts a server under load. Part of the format; nothing reads it.
struct TestClientPlayerSettings {
	OrderedMap<CardId, int> CardsInDeck;
	int MinCardsInDeck = 40;
	bool CanAutoReconnect = false;
	int ClientCount = 10;
	std::string ServerIp;
	int ServerPort = 1030;
	TimeSpan ConnectionDelay = 50ms;

	FIELDS(CardsInDeck, MinCardsInDeck, CanAutoReconnect, ClientCount, ServerIp, ServerPort, ConnectionDelay)
};
