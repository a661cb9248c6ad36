#pragma once

#include "common/basics/store.h"
#include "data/ids.h"
#include "engine/core/clock.h"
#include "engine/core/fields.h"

// On which days after the first one a returning player is reported.
struct AnalyticRetentionSettings {
	// Nothing means no last day.
	std::optional<int> maxDay = 7;

	// Nothing means every day.
	std::optional<std::vector<int>> reportDays = std::vector{0, 1, 3, 7};

	FIELDS(maxDay, reportDays)
};

// The analytics section of the per-build settings.
struct AnalyticsSettings {
	AnalyticRetentionSettings retention;

	FIELDS(retention)
};

// All that the events ask of the application above them. As it stands it answers for a client with default settings
// and nobody signed in.
class AnalyticsHost {
public:
	virtual ~AnalyticsHost() = default;

	virtual AnalyticsSettings Settings() const { return {}; }
	virtual DateTime OnlineTime() const;

	// The player's id while there is no account.
	virtual std::string NoVessaId() const;

	// Of the active language: "pt-BR".
	virtual std::string LanguageTag() const { return "en"; }

	// Of the signed-in player.
	virtual int GetCardCount(CardId) const { return 0; }
	virtual int64_t RankedWinStreak() const { return 0; }
	virtual int AdventureChoiceCount() const { return 0; }

	Common::Store store = Common::Store::Google;
	bool isDebug = false;
	bool isStaging = false;
	bool isDedicatedServer = false;
	bool isAppleArcade = false;
};
