/*
 * Moves the test player and the settings into the state that a test needs, and drives the screens
 * by pointer. Levels are given through the wallet, while settings are replaced as a whole.
 */
#include "menus/modes/modes_test.h"

#include "user/wallets/xp_manager.h"

void ModesTest::ReachLevel(int level, Covers covers)
{
	if (covers == Covers::Unlocked) {
		for (const GameType mode : {GameType::RankedSeason, GameType::BossBattle, GameType::DailyChallenge})
			Save().unlockedGameModes.MarkUnlocked(mode);
	}
	// The wallet adds what it is given, so only the difference is sent: from level 1 to level 5
	// that is 4.
	Give({{"Levels", {{User::PlayerLevels::level, level - Player().PlayerXPManager->GetPlayerLevel()}}}});
}

void ModesTest::EditSettings(const std::function<void(Sku&)>& edit)
{
	// The edit works on a copy, which then takes the place of the current settings.
	const auto sku = std::make_shared<Sku>(SkuSettings::Current());
	edit(*sku);
	SkuSettings::SetInstance(sku);
}

std::shared_ptr<const GameModesMenuData> ModesTest::OpenModes(GameType gameType)
{
	if (IsOnScreen(MenuNames::GameModes))
		PressFor("backButton", MenuNames::MainMenu);
	const auto record = std::make_shared<GameModesMenuData>(gameType);
	WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::GameModes, record, {.unloadCurrentScene = true}));
	Wait(500ms);
	return record;
}

void ModesTest::PressFor(std::string_view path, std::string_view sceneName)
{
	Press(path);
	WaitForScreen(sceneName);
}

void ModesTest::DoubleClick(std::string_view path)
{
	// The position is taken once, since the first click may already take the button away.
	const Vector2 position = PositionOf(path);
	player.Click(position);
	player.Click(position);
}

std::vector<std::string> ModesTest::Stack()
{
	const std::vector<std::string> names = MenuManager::Instance()->SceneNames();
	// Without a main menu among the names the result is empty.
	return {std::ranges::find(names, MenuNames::MainMenu), names.end()};
}
