#pragma once

#include "vessa/utils/values.h"

// Reports trouble with the player's files to the collector of the settings, past the game's own analytics.
namespace Vessa::Client::Analytics {

struct AnalyticsEvent {
	std::string Name;
	TextMap form;
};

AnalyticsEvent DataCorruptionEvent(const std::string& fileName, const std::string& extension);
AnalyticsEvent IgnoreFailedReadEvent(const std::string& fileName);
AnalyticsEvent IndexFileRegenEvent(bool success);

namespace AnalyticsService {

extern bool isDisabled;
extern std::string noVessaID;

// When set, events are signed with it.
extern MaybeText salt;

// Returns at once. Nothing is retried, and nobody learns of a failure.
void Send(AnalyticsEvent event);

} // namespace AnalyticsService
} // namespace Vessa::Client::Analytics
