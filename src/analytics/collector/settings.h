#pragma once

#include "analytics/analytics_data.h"
#include "engine/core/fields.h"

// How a build talks to its event collector.
struct CollectorSettings {
	// The start of the user agent.
	std::string gameName;

	// Scheme and host, without a slash at the end. While it is empty, nothing is queued or sent.
	std::string host;

	// The secret behind the signatures. It must never reach a log.
	std::string salt;

	std::string multiEndpoint = "multi";
	std::string pathFormat = "game/mobile/{0}";
	std::string attributionPathFormat = "vessa/mobile/{0}";

	// The most events in one request.
	int maxMultiBundle = 100;
	int maximumQueueLength = 1000;

	// In seconds.
	int requestTimeout = 3;

	// Further attempts at an event that the collector refused.
	int eventRetries = 3;

	// Zero or less means no backups, so that a restart loses what was not sent.
	float backupIntervalInSeconds = 0;

	// Other names for events and for columns. A column whose new name is empty is left out.
	AnalyticsColumns eventNameRemap;
	AnalyticsColumns eventDataRemap;

	bool AreBackupsEnabled() const { return backupIntervalInSeconds > 0; }

	FIELDS(gameName, host, salt, multiEndpoint, pathFormat, attributionPathFormat, maxMultiBundle, maximumQueueLength,
		requestTimeout, eventRetries, backupIntervalInSeconds, eventNameRemap, eventDataRemap)
};
