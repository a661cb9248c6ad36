/*
 * Keeps a player's rating statistics and checks them against the settings. Setup comes first,
 * since it supplies both and counts a use; the later calls change the shared statistics in place,
 * and GetIsAllowedToPrompt agrees only if every condition holds.
 */
#include "spare/tools/rating_manager.h"

#include "common/basics/version.h"
#include "common/time/timer.h"

void RatingManager::Setup(
	std::shared_ptr<const RatingPromptSettings> settings, std::shared_ptr<RatingStatTracking> playerRatingStats)
{
	ratingSettings = std::move(settings);
	ratingStats = std::move(playerRatingStats);
	if (ratingStats)
		ratingStats->appUseCount++;
}

bool RatingManager::GetIsAllowedToPrompt() const
{
	if (!ratingStats || !ratingSettings)
		return false;

	const RatingStatTracking& stats = *ratingStats;
	const RatingPromptSettings& settings = *ratingSettings;
	if (stats.neverPromptAgain || stats.promptCount >= settings.maxpromptcount)
		return false;
	// One prompt for each major and minor version: after a prompt in 1.2.0, 1.2.5 is refused and
	// 1.3.0 may ask.
	if (Version::GetMajorMinorVersionString(appVersion) == Version::GetMajorMinorVersionString(stats.ratingLastPromptVersion))
		return false;
	if (stats.appUseCount < settings.requiredusecount || stats.significantEventCount < settings.requiredeventcount)
		return false;
	// Fractions of an hour count, so with retryhours at 48 a prompt seen 47.5 hours ago still
	// refuses.
	return (TimeUtil::OnlineTime() - stats.ratingPromptLastSeenTime) / 1.0h >= settings.retryhours;
}

void RatingManager::UserPrompted()
{
	if (!ratingStats)
		return;
	ratingStats->ratingLastPromptVersion = appVersion;
	ratingStats->ratingPromptLastSeenTime = TimeUtil::OnlineTime();
	ratingStats->promptCount++;
}

void RatingManager::IncreaseSignificantEventCount(int increment)
{
	if (ratingStats)
		ratingStats->significantEventCount += increment;
}

void RatingManager::SetNeverPromptAgain(bool neverAgain)
{
	if (ratingStats)
		ratingStats->neverPromptAgain = neverAgain;
}
