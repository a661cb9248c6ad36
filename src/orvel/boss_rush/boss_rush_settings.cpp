/*
 * Completes a boss rush's settings after they are read, and answers questions about stages, bosses
 * and maps from them. A figure comes from its table, or from a fallback if the table or the name
 * is missing. For initial health and starting cash, an override for the stage goes before both.
 * The getters change nothing.
 */
#include "orvel/boss_rush/boss_rush_settings.h"

#include <algorithm>

namespace Orvel {
namespace {

// For a boss that the settings do not name.
constexpr int32_t kFallbackHealth = 400;
constexpr int32_t kFallbackCash = 2000;
constexpr int32_t kFallbackShield = 100;
constexpr float kFallbackMultiplier = 0.5f;

// A stored 0 is a value like any other and does not bring in the fallback.
template <class T>
T Lookup(const BossRushBalanceSettings::Table<T>& table, std::string_view name, T fallback)
{
	const T* value = table ? table->Find(name) : nullptr;
	return value ? *value : fallback;
}

// The document's own entries win. If it gives only the first boss a health of 500, the other two
// get the usual 200 and 300. The usual table must have a value, as it is dereferenced unchecked.
template <class T>
void AddMissing(BossRushBalanceSettings::Table<T>& table, const BossRushBalanceSettings::Table<T>& usual)
{
	// A table that is absent altogether stays so, and Lookup then gives the fallback for each
	// name.
	if (!table)
		return;
	for (const auto& [name, value] : *usual) {
		if (!table->contains(name))
			(*table)[name] = value;
	}
}

template <class T>
bool HasStage(const std::optional<std::vector<T>>& list, int32_t stage)
{
	// std::ssize is signed, so the stage is compared without turning into an unsigned number.
	return list && stage >= 0 && stage < std::ssize(*list);
}

int32_t OverrideOr(const std::optional<std::vector<int32_t>>& overrides, int32_t stage, int32_t usual)
{
	// Only a negative stage throws, and only if this list exists. A stage past its end gets the
	// usual figure.
	if (overrides && stage < 0)
		throw std::out_of_range("There is no stage " + std::to_string(stage));
	return HasStage(overrides, stage) ? (*overrides)[stage] : usual;
}

} // namespace

void BossRushBalanceSettings::AfterRead(JsonReader&)
{
	// Its tables come from the member initialisers. Nothing is read into it, so this method is not
	// entered again.
	const BossRushBalanceSettings usual;
	AddMissing(InitialHealths, usual.InitialHealths);
	AddMissing(BossSpeeds, usual.BossSpeeds);
	AddMissing(HealthMultipliers, usual.HealthMultipliers);
	AddMissing(StartingCash, usual.StartingCash);
	AddMissing(KillCash, usual.KillCash);
	AddMissing(MapKillCashMultiplier, usual.MapKillCashMultiplier);
	AddMissing(BossShield, usual.BossShield);
}

void BossRushSettings::Validate()
{
	RandomSettings.Validate();
	// The initial 0 becomes 1, and 9 would become 4.
	DailyScoreSlots = std::clamp(DailyScoreSlots, 1, kMaxScoreSlots);
	if (!StageScores)
		StageScores = {500, 600, 900, 1000, 2000};
	if (StageScores->size() > kMaxStageCount)
		StageScores->resize(kMaxStageCount);
	// Follows the cut above, so that there is one empty reward for each stage that is left. A list
	// that was given keeps its length.
	if (!StageRewards)
		StageRewards.emplace(StageScores->size());
}

std::optional<int32_t> BossRushSettings::GetRequiredScore(int32_t bossStage) const
{
	return HasStage(StageScores, bossStage) ? std::optional((*StageScores)[bossStage]) : std::nullopt;
}

Vessa::MaybeText BossRushSettings::GetStageRewards(int32_t stage) const
{
	// No value can mean a stage outside the list or one without a reward.
	return HasStage(StageRewards, stage) ? (*StageRewards)[stage] : std::nullopt;
}

int32_t BossRushSettings::GetInitialHealth(std::string_view bossName, int32_t stage) const
{
	const int32_t usual = Lookup(BalanceSettings.InitialHealths, bossName, kFallbackHealth);
	return Overrides ? OverrideOr(Overrides->StageBossHealth, stage, usual) : usual;
}

int32_t BossRushSettings::GetStartingCash(std::string_view bossName, int32_t stage) const
{
	const int32_t usual = Lookup(BalanceSettings.StartingCash, bossName, kFallbackCash);
	return Overrides ? OverrideOr(Overrides->StageStartingCash, stage, usual) : usual;
}

float BossRushSettings::GetBossHealthMultiplier(std::string_view bossName) const
{
	// A boss that is not in the table gets 0.5, not a neutral 1.
	return Lookup(BalanceSettings.HealthMultipliers, bossName, kFallbackMultiplier);
}

float BossRushSettings::GetBossSpeedMultiplier(std::string_view bossName) const
{
	return Lookup(BalanceSettings.BossSpeeds, bossName, kFallbackMultiplier);
}

int32_t BossRushSettings::GetBossShield(std::string_view bossName) const
{
	return Lookup(BalanceSettings.BossShield, bossName, kFallbackShield);
}

int32_t BossRushSettings::GetKillCash(std::string_view bossName) const
{
	return Lookup(BalanceSettings.KillCash, bossName, kFallbackCash);
}

float BossRushSettings::GetKillCashMultiplier(std::string_view mapName) const
{
	// The general factor applies to every map. A map with 1.2 gets 1.0225 * 1.2 = 1.227, and one
	// without an entry gets 1.0225.
	return BalanceSettings.CashKillMultiplier * Lookup(BalanceSettings.MapKillCashMultiplier, mapName, 1.0f);
}

} // namespace Orvel
