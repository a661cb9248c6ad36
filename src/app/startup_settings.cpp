/*
 * Reads the startup settings from their file on first use and keeps them.
 */
#include "app/startup_settings.h"

#include "engine/core/global_state.h"
#include "engine/core/paths.h"

namespace {

std::optional<StartupSettings> current;
const GlobalState reset([] { current.reset(); });

} // namespace

StartupSettings& StartupSettings::Current()
{
	// Callers share this one object, so a change made through the reference lasts until the global
	// state is reset.
	if (!current) {
		const std::string path = ContentPath("settings/startup.json");
		current = FromJsonText<StartupSettings>(ReadWholeFile(path), JsonReader(path));
	}
	return *current;
}
