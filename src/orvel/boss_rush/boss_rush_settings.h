#pragma once

#include "orvel/boss_rush/boss_rush_randomizer.h"

namespace Orvel {

struct BossRushTicketSettings {
	TimeSpan RefilInterval = 6h;
	int32_t RefilCount = 2;
	int32_t StartingTickets = 4;
	int32_t MaxTickets = 8;
	int32_t TicketPrice = 100;

	FIELDS(RefilInterval, RefilCount, StartingTickets, MaxTickets, TicketPrice)
};

// The tables go by the boss's name, except for the one that names maps.
struct BossRushBalanceSettings {
	template <class T>
	using Table = std::optional<OrderedMap<std::string, T>>;

	template <class T>
	static OrderedMap<std::string, T> ByBoss(T first, T second, T third)
	{
		return {{CtDefaults::kBosses[0], first}, {CtDefaults::kBosses[1], second}, {CtDefaults::kBosses[2], third}};
	}

	// The entries that a document's tables leave out stay the usual ones.
	void AfterRead(JsonReader&);

	float IncomeTowerMultiplier = 1;
	int32_t ReviveCount = 2;
	std::string GameDifficulty = "Medium";
	int32_t MaxTowerCount = 10;
	int32_t MaxCashScaling = 90;
	Table<int32_t> InitialHealths = ByBoss(400, 200, 300);
	Table<float> BossSpeeds = ByBoss(1.0f, 1.0f, 1.0f);
	Table<float> HealthMultipliers = ByBoss(1.0f, 1.0f, 1.0f);
	float MapLengthSpeedMultiplier = 0.001f;
	Table<int32_t> StartingCash = ByBoss(2000, 2000, 2000);
	Table<int32_t> KillCash = ByBoss(750, 1000, 1000);
	Table<float> MapKillCashMultiplier = OrderedMap<std::string, float>{{"MapName", 1.0f}};
	float CashKillMultiplier = 1.0225f;
	Table<int32_t> BossShield = ByBoss(100, 0, 100);

	FIELDS(IncomeTowerMultiplier, ReviveCount, GameDifficulty, MaxTowerCount, MaxCashScaling, InitialHealths, BossSpeeds,
		HealthMultipliers, MapLengthSpeedMultiplier, StartingCash, KillCash, MapKillCashMultiplier, CashKillMultiplier,
		BossShield)
};

// The settings document of a boss rush. Stages count from 0.
struct BossRushSettings {
	static constexpr size_t kMaxStageCount = 8;
	static constexpr int32_t kMaxScoreSlots = 4;

	// Fills in what is missing and cuts what is too much; it never fails.
	void Validate();
	void AfterRead(JsonReader&) { Validate(); }

	std::optional<int32_t> GetRequiredScore(int32_t bossStage) const;
	Vessa::MaybeText GetStageRewards(int32_t stage) const;

	// The stage's override wins over the boss's figure. Where there are overrides, a negative stage is a std::out_of_range.
	int32_t GetInitialHealth(std::string_view bossName, int32_t stage) const;
	int32_t GetStartingCash(std::string_view bossName, int32_t stage) const;

	// Each has a figure for a name that the settings lack.
	float GetBossHealthMultiplier(std::string_view bossName) const;
	float GetBossSpeedMultiplier(std::string_view bossName) const;
	int32_t GetBossShield(std::string_view bossName) const;
	int32_t GetKillCash(std::string_view bossName) const;
	float GetKillCashMultiplier(std::string_view mapName) const;

	std::optional<std::vector<int32_t>> StageScores;
	int32_t DailyScoreSlots = 0;
	std::optional<std::vector<Vessa::MaybeText>> StageRewards;
	BossRushTicketSettings TicketSettings;
	BossRushRandomizerSettings RandomSettings;
	BossRushBalanceSettings BalanceSettings;
	std::optional<BossRushRandomSettingsOverrides> Overrides;
	std::optional<int32_t> MaximumScore;

	FIELDS(StageScores, DailyScoreSlots, StageRewards, TicketSettings, RandomSettings, BalanceSettings, Overrides, MaximumScore)
};

} // namespace Orvel
