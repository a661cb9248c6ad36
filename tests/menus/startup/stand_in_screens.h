#pragma once

#include "common/assets/test_assets.h"
#include "menus/framework/menu.h"

class StandInScreen : public Menu {
public:
	using Menu::data;

	bool HasCustomEscKey() override { return false; }
};

// Empty screens in the place of those that the start only leads to.
class StandInScreens {
public:
	// After the boot, which installs the packaged assets.
	void Add(const std::string& sceneName) const;

private:
	TestAssets assets;
};
