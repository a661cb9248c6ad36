/*
 * Builds the web address of a stored replay from the hosts in the settings file. The short Get
 * takes game and environment from Config and calls the long one, which reads the host through
 * Current() and puts both ids through SegmentOf.
 */
#include "orvel/content_browser/deployment.h"

#include "engine/core/global_state.h"
#include "engine/core/paths.h"
#include "engine/net/web.h"
#include "orvel/config.h"
#include "vessa/errors/errors.h"

#include <fmt/core.h>

namespace Orvel {
namespace {

std::optional<ContentBrowserDeployment> current;
// After a reset the next Current() reads the file again, and references given out before are no
// longer valid.
const GlobalState reset([] { current.reset(); });

std::string SegmentOf(std::string_view id)
{
	// Escaped or not, these would be followed as steps of the path.
	if (id == "." || id == "..")
		throw std::invalid_argument(fmt::format("'{}' cannot be an id in the address of a replay", id));
	return Web::EscapeUrl(id);
}

} // namespace

ContentBrowserDeployment& ContentBrowserDeployment::Current()
{
	if (!current) {
		const std::string path = ContentPath("settings/content_browser.json");
		current = FromJsonText<ContentBrowserDeployment>(ReadWholeFile(path), JsonReader(path));
	}
	return *current;
}

std::string ReplayUrl::Get(int32_t appId, Vessa::Environments environment, std::string_view userId, std::string_view replayId)
{
	const auto& hosts = ContentBrowserDeployment::Current();
	// Every environment but PRODUCTION goes to the staging host.
	const auto& host = environment == Vessa::Environments::PRODUCTION ? hosts.productionReplayHost : hosts.stagingReplayHost;
	return fmt::format("https://{}/{}/{}/{}", host, appId, SegmentOf(userId), SegmentOf(replayId));
}

std::string ReplayUrl::Get(std::string_view userId, std::string_view replayId)
{
	const Config& config = Config::Current();
	// An id of 0 or less means that no game is configured.
	if (config.AppId <= 0)
		throw Vessa::InvalidOperationException("Config hasn't been initialized! Consider using the full Get function.");
	return Get(config.AppId, config.Environment, userId, replayId);
}

} // namespace Orvel
