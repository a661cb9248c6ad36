/*
 * Repairs a territory event's settings after they are read, and answers questions about score
 * decay and bonus rewards. AfterRead runs ValidateBase first and then, for a hexagon map,
 * Validate, which fills missing sections and corrects single tile types. Validate alone does not
 * apply the base's limits.
 */
#include "orvel/territory/settings/ct_settings.h"

#include "common/basics/saturate.h"
#include "engine/core/json.h"
#include "orvel/territory/settings/ct_defaults.h"

#include <cmath>

namespace Orvel {
namespace {

constexpr TimeSpan kLongestSignupPeriod = std::chrono::days(6);
constexpr TimeSpan kShortestSignupCooldown = 4h;

bool IsUnusable(const std::optional<ScoreIncrementSettings>& increments)
{
	if (!increments)
		return false;
	const auto& multipliers = increments->DegradationMultipliers;
	// The multipliers may be absent, but a list without entries counts as unusable, as does an
	// interval of zero or less.
	return (multipliers && multipliers->empty()) || increments->DegradationIntervals <= 0s;
}

} // namespace

void BaseGuildMetadata::WriteJson(Json& json, JsonWriter&) const
{
	json = {{"stance", ToString(stance)}};
}

std::optional<TimeSpan> ScoreIncrementSettings::GetMaxTileHeld() const
{
	if (!HasMultipliers() || DegradationIntervals <= 0s)
		return std::nullopt;
	// The first multiplier applies from the capture itself, so four multipliers an hour apart make
	// three steps, or 3 hours.
	const int64_t steps = std::ssize(*DegradationMultipliers) - 1;
	// Dividing finds an overflow before the multiplication could cause it; the result then stops
	// at the longest time span.
	return steps > TimeSpan::max() / DegradationIntervals ? TimeSpan::max() : DegradationIntervals * steps;
}

void CtSettings::ValidateBase()
{
	if (IsUnusable(ScoreIncrements))
		ScoreIncrements.reset();
	Competitive.SignupPeriod = std::min(Competitive.SignupPeriod, kLongestSignupPeriod);
	Competitive.SignupCooldown = std::max(Competitive.SignupCooldown, kShortestSignupCooldown);
}

const ScoreIncrementSettings* CtSettings::GetScoreIncrements(std::optional<CtTileType>) const
{
	return ScoreIncrements ? &*ScoreIncrements : nullptr;
}

void HexfallCtSettings::Validate()
{
	if (!RewardSettings)
		RewardSettings = CtDefaults::GetDefaultRewardSettings();
	if (!TileTypeScoring)
		TileTypeScoring = CtDefaults::GetDefaultTileTypeScoring();
	if (!MapGenerationSettings)
		MapGenerationSettings.emplace().Validate();

	// Walks a copy, so that entries can be erased on the way.
	for (const auto& [type, increments] : TileScoreIncrements.value_or(ByTileType<ScoreIncrementSettings>{})) {
		// A null entry is not unusable and stays, because GetScoreIncrements reads it as no decay
		// for that type.
		if (IsUnusable(increments))
			TileScoreIncrements->erase(type);
	}
	for (auto& [type, scoring] : *TileTypeScoring) {
		if (scoring)
			scoring->HoldInterval = std::max(scoring->HoldInterval, MinScoringInterval);
	}
}

void HexfallCtSettings::AfterRead(JsonReader& reader)
{
	CtSettings::AfterRead(reader);
	Validate();
}

const ScoreIncrementSettings* HexfallCtSettings::GetScoreIncrements(std::optional<CtTileType> tileType) const
{
	if (TileScoreIncrements) {
		for (const CtTileType type : {tileType.value_or(CtTileType::Regular), CtTileType::Regular}) {
			// An entry ends the search even when it is null. One that Validate erased does not, so
			// a relic tile then falls back to the regular entry.
			if (const auto* entry = TileScoreIncrements->Find(type))
				return *entry ? &**entry : nullptr;
		}
	}
	return CtSettings::GetScoreIncrements(tileType);
}

int32_t HexfallCtSettings::GetGoldmereBonusRewards(int32_t baseReward) const
{
	// With the multiplier 0.25, a base of 10 gives 2.5 and so 2, 14 gives 3.5 and so 4, and 2
	// gives 0.5, which rounds to 0 and is raised to 1.
	const double bonus = std::nearbyint(GoldmereMultiplier * static_cast<float>(baseReward));
	return bonus >= 1 ? Saturate<int32_t>(bonus) : 1;
}

} // namespace Orvel
