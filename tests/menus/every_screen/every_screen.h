#pragma once

#include "support/game/game_test.h"

class EveryScreen;

// A row of the one table of all screens and popups. Each area adds its rows in a file of its own:
//     SCREEN_ROWS(Hub, {"MainMenu", "MainMenu", [](EveryScreen& game) { game.BootToMainMenu(); }});
struct ScreenRow {
	// Of the test, and of its pictures.
	std::string name;

	// The object that is in front, with all that the player can press now.
	std::string front;

	// Brings it up with believable data, from a game that has not started.
	std::function<void(EveryScreen&)> open;

	friend void PrintTo(const ScreenRow& row, std::ostream* stream) { *stream << row.name; }
};

// The fixture as the rows see it.
class EveryScreen : public GameTest, public testing::WithParamInterface<ScreenRow> {
public:
	using GameTest::BootToMainMenu;
	using GameTest::BootToTitle;
	using GameTest::Ending;
	using GameTest::Find;
	using GameTest::Give;
	using GameTest::GiveOnService;
	using GameTest::Hover;
	using GameTest::IsShown;
	using GameTest::opensLetters;
	using GameTest::player;
	using GameTest::Player;
	using GameTest::PlayMatch;
	using GameTest::PlayToMainMenu;
	using GameTest::Press;
	using GameTest::PressKey;
	using GameTest::Save;
	using GameTest::SignIn;
	using GameTest::SignUp;
	using GameTest::StartGame;
	using GameTest::startsWithTutorial;
	using GameTest::Wait;
	using GameTest::WaitFor;
	using GameTest::WaitForScreen;
	using GameTest::WaitUntil;
};

#define SCREEN_ROWS(area, ...) \
	INSTANTIATE_TEST_SUITE_P( \
		area, EveryScreen, testing::ValuesIn(std::vector<ScreenRow>{__VA_ARGS__}), testing::PrintToStringParamName())
