/*
 * Holds the shared services: Get creates the default ones on first use, Install replaces them, and
 * a global state reset drops them.
 */
#include "ingame_ui/screen/match_screen_services.h"

#include "engine/core/global_state.h"

namespace {

std::shared_ptr<MatchScreenServices> installed;
const GlobalState reset([] { installed.reset(); });

} // namespace

MatchScreenServices& MatchScreenServices::Get()
{
	if (!installed)
		installed = std::make_shared<MatchScreenServices>();
	return *installed;
}

void MatchScreenServices::Install(std::shared_ptr<MatchScreenServices> services)
{
	installed = std::move(services);
}
