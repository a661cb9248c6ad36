#pragma once

#include "menus/framework/menu_manager.h"
#include "menus/modes/game_modes.h"
#include "settings/document/sku_settings.h"
#include "support/game/game_test.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

// The whole game at its main menu, with ways into the departure hall.
class ModesTest : public GameTest {
protected:
	void SetUp() override { BootToMainMenu(); }

	// On the services' side too. With "unlocked", every mode has had its cover taken off already.
	enum class Covers { On, Unlocked };
	void ReachLevel(int level, Covers covers = Covers::Unlocked);

	// Only for this client.
	static void EditSettings(const std::function<void(Sku&)>& edit);

	// The record is the one that the screen keeps for the way back.
	std::shared_ptr<const GameModesMenuData> OpenModes(GameType gameType);

	// Ends when that screen stands.
	void PressFor(std::string_view path, std::string_view sceneName);
	void DoubleClick(std::string_view path);

	static std::string TextOf(std::string_view path) { return Find<Text>(path).GetText(); }

	// From the main menu up.
	static std::vector<std::string> Stack();
};
