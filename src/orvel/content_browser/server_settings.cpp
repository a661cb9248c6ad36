/*
 * Checks settings once they have been read. Unusable analysis values and missing content kinds are
 * quietly replaced, while a title symbol that is not exactly one character makes the reader fail.
 */
#include "orvel/content_browser/server_settings.h"

#include "common/text/unicode.h"

#include <algorithm>

namespace Orvel {
namespace {

constexpr TimeSpan kShortestDownloadWait = 5s;
constexpr TimeSpan kClosedCreationTimeout = 24h;

} // namespace

void TitleSettings::AfterRead(JsonReader& reader)
{
	const JsonReader::Step step(reader, "AllowedSymbols");
	if (std::ranges::any_of(AllowedSymbols, [](const std::string& symbol) { return Unicode::Decode(symbol).size() != 1; }))
		reader.Fail("every symbol must be one character");
}

void ContentAnalysisSettings::Validate()
{
	const ContentAnalysisSettings usual;
	if (DelayBetweenChecks < 0s)
		DelayBetweenChecks = usual.DelayBetweenChecks;
	if (MaxDownloadWaitTime < 0s)
		MaxDownloadWaitTime = usual.MaxDownloadWaitTime;
	// This runs after the negative case has been replaced: -1s has become 20s and stays so, while
	// 2s is raised to 5s.
	MaxDownloadWaitTime = std::max(MaxDownloadWaitTime, kShortestDownloadWait);
	if (!EsUpdateFailureDelays || EsUpdateFailureDelays->empty())
		EsUpdateFailureDelays = std::vector<TimeSpan>{500ms, 1s, 3s, 10s, 30s, 1min, 2min, 5min, 10min};
}

void ContentBrowserServerSettings::Validate()
{
	for (const ContentType kind : EnumValues<ContentType>()) {
		// An entry that was read is left alone, whatever its timeout. The added one is closed
		// because IsEnabled starts as false.
		if (!ContentTypeSettings.contains(kind))
			ContentTypeSettings[kind].CreationTimeout = kClosedCreationTimeout;
	}
}

} // namespace Orvel
