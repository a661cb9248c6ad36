/*
 * Writes a scene of one empty screen and a popup host, then serves it from the packaged assets.
 */
#include "menus/startup/stand_in_screens.h"

void StandInScreens::Add(const std::string& sceneName) const
{
	assets.Write("scenes/" + sceneName + ".json",
		R"({"objects": [{"name": "screen", "StandInScreen": {"menuPopups": "menuPopups"}}, {"template": "popups/host"}]})");
	assets.Install(AssetStore::Packaged);
}

REGISTER_KINDS(StandInScreen);
