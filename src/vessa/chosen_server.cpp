/*
 * Parses the address of one server, writes it over both the staging and the production hosts, and
 * gives that server its own folder. The address is matched before anything changes, so a refused
 * one leaves hosts and folders as they were. The flag for private services is separate, and
 * UseServer does not touch it.
 */
#include "vessa/chosen_server.h"

#include "common/text/regex.h"
#include "common/text/unicode.h"
#include "engine/core/global_state.h"
#include "engine/system/user_folders.h"
#include "vessa/deployment.h"

#include <filesystem>

namespace Vessa {
namespace {

bool isPrivate = false;
const GlobalState reset([] { isPrivate = false; });

} // namespace

void UseServer(std::string_view address)
{
	static const Regex form(R"(^(?:(https?)://)?([a-z0-9][a-z0-9.-]*|\[[0-9a-f:]+\])(?::([0-9]{1,5}))?/?\z)");
	const std::optional<RegexMatch> parts = form.Match(Unicode::ToLower(address));
	if (!parts)
		throw std::invalid_argument(std::string(address) + " is not a server's address such as http://127.0.0.1:8080");

	const std::string scheme = parts->groups[1].empty() ? "http" : parts->groups[1];
	const std::string hostAndPort = parts->groups[2] + (parts->groups[3].empty() ? "" : ':' + parts->groups[3]);
	const std::string url = scheme + "://" + hostAndPort;
	Deployment::Current().staging = Deployment::Current().production = {url, url, url, url, url};

	// The scheme is part of the name, so that a session made under TLS is never sent in the clear.
	UserFolders::Redirect(std::filesystem::path(UserFolders::Persistent()) / "servers" / (scheme + '_' + hostAndPort));
}

void SetPrivateServices(bool value)
{
	isPrivate = value;
}

bool HasPrivateServices()
{
	return isPrivate;
}

} // namespace Vessa
