/*
 * Loads the service settings on first use and builds request URLs from them. The environment picks
 * a set of base addresses, and WithPath joins one of them with the caller's path.
 */
#include "vessa/deployment.h"

#include "common/basics/strings.h"
#include "engine/core/global_state.h"
#include "engine/core/paths.h"
#include "engine/net/web.h"

namespace Vessa {
namespace {

std::optional<Deployment> current;
const GlobalState reset([] { current.reset(); });

} // namespace

Deployment& Deployment::Current()
{
	// The cached object is handed out by reference, so changes made to it last until the global
	// reset drops it and the next call reads the settings again.
	if (!current) {
		const std::string path = ContentPath("settings/services.json");
		current = FromJsonText<Deployment>(ReadWholeFile(path), JsonReader(path));
	}
	return *current;
}

const UrlsDefinition& GetUrlsForEnum(Environments environment)
{
	if (!IsDefined(environment))
		throw std::invalid_argument("There is no environment " + ToString(environment));
	return environment == Environments::PRODUCTION ? Deployment::Current().production : Deployment::Current().staging;
}

std::string WithPath(std::string_view address, std::string_view path)
{
	const size_t scheme = address.find("://");
	std::string url(address.substr(0, address.find('/', scheme == address.npos ? 0 : scheme + 3)));
	for (const std::string& step : Strings::Split(path.substr(path.starts_with('/')), '/')) {
		// Has to come before the escaping, while the step is still as the caller wrote it.
		if (step == "..")
			throw std::invalid_argument("The path leads out of its folder: " + std::string(path));
		url += '/' + Web::EscapeUrl(step);
	}
	return url;
}

std::string GetUriForVessa(Environments environment, std::string_view path)
{
	return WithPath(GetUrlsForEnum(environment).api, path);
}

std::string GetUriForCdn(Environments environment, std::string_view path)
{
	return WithPath(GetUrlsForEnum(environment).cdn, path);
}

std::string GetUriForWebview(Environments environment, std::string_view path)
{
	return WithPath(GetUrlsForEnum(environment).webview, path);
}

std::string GetUriForPriorityCdn(Environments environment, std::string_view path)
{
	return WithPath(GetUrlsForEnum(environment).priority, path);
}

} // namespace Vessa
