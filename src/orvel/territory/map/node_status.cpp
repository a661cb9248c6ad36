/*
 * Works out what a captured tile's score is worth now and when it drops. The clock comes from
 * Config and the decay from the event's settings, and the number of intervals held selects the
 * multiplier. NodeStatus keeps the score and both degrade times in mutable fields, so its const
 * getters may write. The full degrade is checked before the kept score, because a tile past it is
 * worth 0.
 */
#include "orvel/territory/map/node_status.h"

#include "common/basics/saturate.h"
#include "orvel/config.h"
#include "orvel/territory/ct_config.h"
#include "orvel/territory/settings/ct_settings.h"
#include "orvel/utils/date_time_extensions.h"

#include <cmath>

namespace Orvel {
namespace {

using DateTimeExtensions::kEndOfTime;

constexpr TimeSpan kLookAhead = std::chrono::days(7);

DateTime Now()
{
	return Config::Current().GetServerTime();
}

const CtSettings* Settings()
{
	return CtConfig::Current().GetCtSettings();
}

bool HasPassed(std::optional<DateTime> moment)
{
	// Strict, so a moment equal to now has not passed yet, and an empty one never passes.
	return moment && *moment < Now();
}

// Null unless the score decays step by step.
const ScoreIncrementSettings* SteppedDecay(const CtSettings* settings, std::optional<CtTileType> tileType)
{
	const ScoreIncrementSettings* decay = settings ? settings->GetScoreIncrements(tileType) : nullptr;
	return decay && decay->GetMaxTileHeld() ? decay : nullptr;
}

// To the whole millisecond.
DateTime AfterIntervals(DateTime start, TimeSpan interval, int64_t count)
{
	const double seconds = ToSeconds(interval) * static_cast<double>(count);
	// Compared as doubles before any conversion, so a huge count ends at kEndOfTime and does not
	// overflow the clock's integers.
	if (seconds >= ToSeconds(kEndOfTime - start))
		return kEndOfTime;
	return start + std::chrono::milliseconds(std::llround(seconds * 1000));
}

} // namespace

int32_t ScoringExtensions::GetCurrentScore(
	const CtSettings* ctSettings, int32_t captureScore, DateTime captureTime, DateTime now, std::optional<CtTileType> ctTileType)
{
	if (!ctSettings)
		throw std::invalid_argument("ctSettings must not be null");
	if (captureScore < 1)
		return 0;
	const ScoreIncrementSettings* decay = ctSettings->GetScoreIncrements(ctTileType);
	if (!decay || !decay->HasMultipliers())
		return captureScore;

	const std::vector<float>& multipliers = *decay->DegradationMultipliers;
	const double elapsed = ToSeconds(now - captureTime);
	const double interval = ToSeconds(decay->DegradationIntervals);
	// Goes backwards, so the first match is the latest step reached. With one-hour intervals and
	// multipliers 1, 0.5 and 0, a score of 5 after 90 minutes misses step 2 and takes step 1: 2.5,
	// rounded to 2. Before the capture time no step matches and the full score stands.
	for (size_t step = multipliers.size(); step-- > 0;) {
		if (elapsed >= interval * static_cast<double>(step))
			return Saturate<int32_t>(std::nearbyint(captureScore * static_cast<double>(multipliers[step])));
	}
	return captureScore;
}

bool ScoringExtensions::IsBetterScore(ScoringType scoringType, int32_t scoreA, int32_t scoreB)
{
	switch (scoringType) {
	case ScoringType::Lowest:
		return scoreA < scoreB;
	case ScoringType::Highest:
		return scoreA > scoreB;
	}
	throw std::logic_error("Scoring type " + ToString(scoringType) + " is not implemented");
}

NodeStatus::NodeStatus(
	std::string guildId, std::string userId, DateTime capturedAt, int32_t score, Orvel::ScoringType scoringType)
	: GuildId(std::move(guildId)), UserId(std::move(userId)), CapturedAt(capturedAt), Score(score), ScoringType(scoringType)
{}

int32_t NodeStatus::GetCurrentScore(std::optional<CtTileType> ctTileType) const
{
	if (HasPassed(GetFullDegradeAt(ctTileType)))
		return 0;
	if (!currentScore || HasPassed(currentScoreHoldsUntil)) {
		currentScore = ScoringExtensions::GetCurrentScore(Settings(), Score, CapturedAt, Now(), ctTileType);
		currentScoreHoldsUntil = GetNextDegradeAt(ctTileType).value_or(kEndOfTime);
	}
	return *currentScore;
}

std::optional<DateTime> NodeStatus::GetNextDegradeAt(std::optional<CtTileType> ctTileType) const
{
	// An empty result is worked out again on the next call, so a boundary that was too far ahead
	// is found once it comes within the week.
	if (!nextDegradeAt || HasPassed(nextDegradeAt))
		nextDegradeAt = CalculateNextDegradeAt(ctTileType);
	return nextDegradeAt;
}

std::optional<DateTime> NodeStatus::GetFullDegradeAt(std::optional<CtTileType> ctTileType) const
{
	if (!fullDegradeAt || HasPassed(fullDegradeAt))
		fullDegradeAt = CalculateFullDegradeAt(ctTileType);
	return fullDegradeAt;
}

std::optional<DateTime> NodeStatus::CalculateNextDegradeAt(std::optional<CtTileType> ctTileType) const
{
	const CtSettings* settings = Settings();
	if (!settings)
		return std::nullopt;
	// A tile already back to neutral reports that past moment, not an empty one.
	if (const auto full = GetFullDegradeAt(ctTileType); HasPassed(full))
		return full;
	const ScoreIncrementSettings* decay = SteppedDecay(settings, ctTileType);
	if (!decay)
		return std::nullopt;

	const DateTime now = Now();
	const TimeSpan interval = decay->DegradationIntervals;

	// The boundaries that are certainly past need no visit; rounding moves one by less than a millisecond.
	for (int64_t count = std::max<int64_t>(1, (now - CapturedAt - 1ms) / interval);; ++count) {
		// After 2.5 intervals the count starts at 2, whose boundary is past and skipped, and 3 is
		// the first one tested.
		const DateTime boundary = AfterIntervals(CapturedAt, interval, count);
		if (boundary > now + kLookAhead)
			return std::nullopt;
		if (boundary < now)
			continue;
		// Compared with the capture score, not the current one, so after a first drop a later
		// boundary counts even where two neighbouring multipliers are equal.
		if (ScoringExtensions::GetCurrentScore(settings, Score, CapturedAt, boundary, ctTileType) != Score)
			return boundary;

		// Past the last multiplier nothing changes any more.
		if (boundary - CapturedAt > decay->GetMaxTileHeld())
			return std::nullopt;
	}
}

std::optional<DateTime> NodeStatus::CalculateFullDegradeAt(std::optional<CtTileType> ctTileType) const
{
	const ScoreIncrementSettings* decay = SteppedDecay(Settings(), ctTileType);
	if (!decay)
		return std::nullopt;
	const std::vector<float>& multipliers = *decay->DegradationMultipliers;
	const auto zero = std::ranges::find(multipliers, 0.0f);
	if (zero == multipliers.end())
		return std::nullopt;
	// The index is the number of intervals: multipliers 1, 0.5 and 0 give two intervals after the
	// capture. Only a multiplier of exactly 0 counts, not a score that rounds to 0 earlier.
	return AfterIntervals(CapturedAt, decay->DegradationIntervals, zero - multipliers.begin());
}

} // namespace Orvel
