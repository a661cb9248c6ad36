#pragma once

#include "common/text/json_forms.h"
#include "engine/system/device.h"

// When a player may be asked for a rating. The names are keys in documents.
struct RatingPromptSettings {
	// This and the address of the store's page are for whoever shows the prompt.
	bool ratingpromptenabled = false;

	int requiredeventcount = 1;
	int requiredusecount = 2;
	int retryhours = 48;
	int maxpromptcount = 3;
	std::string ratingurl;

	FIELDS(ratingpromptenabled, requiredeventcount, requiredusecount, retryhours, maxpromptcount, ratingurl)
};

// What one player has done and been asked so far.
struct RatingStatTracking {
	int significantEventCount = 0;
	int appUseCount = 0;
	DateTime ratingPromptLastSeenTime;
	int promptCount = 0;

	// Starting here keeps the versions 1.0.x from ever asking.
	std::string ratingLastPromptVersion = "1.0.0";

	bool neverPromptAgain = false;

	FIELDS(significantEventCount, appUseCount, ratingPromptLastSeenTime, promptCount, ratingLastPromptVersion, neverPromptAgain)
};

// Decides whether the player may be asked to rate the game. Its owner shows the prompt and saves the statistics.
// Without statistics it allows nothing and counts nothing.
class RatingManager {
public:
	explicit RatingManager(std::string appVersion = AppFacts::VersionText()) : appVersion(std::move(appVersion)) {}

	// Counts one use of the game.
	void Setup(std::shared_ptr<const RatingPromptSettings> settings, std::shared_ptr<RatingStatTracking> playerRatingStats);

	bool GetIsAllowedToPrompt() const;
	void UserPrompted();
	void IncreaseSignificantEventCount(int increment);
	void SetNeverPromptAgain(bool neverAgain);

private:
	std::string appVersion;
	std::shared_ptr<const RatingPromptSettings> ratingSettings;
	std::shared_ptr<RatingStatTracking> ratingStats;
};
