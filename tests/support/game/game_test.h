#pragma once

#include "support/display/fixture.h"
#include "support/local_services/local_services_test.h"
#include "vessa/models/bank.h"

class MatchSimulator;
class ZuvPlayer;
struct PlayerSaveData;

// The whole game, headless, against the real local services in a folder of the test's own:
//
//     BootToMainMenu();
//     Give({{"Currencies", {{"DuziviRudid", 500}}}});
//     Press("storeButton");
//     WaitForScreen(MenuNames::Store);
//
// Nothing runs before the first boot, so a test may prepare the services first. What waits here steps frames, and throws
// std::runtime_error when the simulated time runs out.
class GameTest : public TestServices, public DisplayTest {
protected:
	explicit GameTest(ApplicationOptions options = {});
	~GameTest() override;

	// Loads "Main", without the splash, and does not wait.
	void StartGame();

	// Ends when the title stands.
	void BootToTitle();

	// From the title: signs the device in without the account screen, as in SignIn(SignUp("Mira")).
	void SignIn(const TestAccount& which);

	// From the title: presses Play, and ends when the main menu stands. What it shows on opening may still come.
	void PlayToMainMenu();

	// The three above in a row, with a new account unless the test has put one into "account".
	void BootToMainMenu();

	// Ends the game as closing its window does, and forgets all that is not in a file. Any boot may follow.
	void QuitGame();

	// A new run on the same folders, up to the main menu of the player who was signed in.
	void QuitAndStartAgain();

	// Quits, and an hour later the next boot is on the device of that name, which is new unless it was named before.
	void MoveToDevice(const std::string& name);

	// From the lobby, or on the way to it: accepts the map, and ends when the opening hand is offered.
	void PlayToMulligan();

	// From there or from the lobby: passes so many turns, and then has the rules fell one of the heroes. Ends when the match
	// screen offers its "exitBtn". The default is long enough to earn experience.
	enum class Ending { Win, Loss };
	void PlayMatch(Ending ending, int turns = 3);

	// The rules of the match that is on, in this process or at the services' host. Throws std::logic_error without one.
	MatchSimulator& RulesOfMatch();

	// Adds to the account's wallets on the service's side. Give also has the game fetch them.
	void GiveOnService(const Vessa::Wallets& amounts);
	void Give(const Vessa::Wallets& amounts);

	// Both throw std::logic_error while no player is loaded.
	static ZuvPlayer& Player();
	static PlayerSaveData& Save();

	void WaitUntil(const std::function<bool()>& condition, TimeSpan limit = 60s);
	void WaitUntil(std::string_view what, const std::function<bool()>& condition, TimeSpan limit = 60s);

	template <class T>
	T WaitFor(Task<T> task)
	{
		WaitUntil([&] { return task.IsDone(); });
		return task.Result();
	}

	// On top, open and uncovered.
	static bool IsOnScreen(std::string_view sceneName);
	void WaitForScreen(std::string_view sceneName);

	// Waits until the object is there and can be pressed, then clicks it.
	void Press(std::string_view path);
	void PressKey(Key key) { player.PressKeys({key}); }

	// Whether there is an active object of that name; whether a text on the screen contains the words.
	static bool IsShown(std::string_view path);
	static bool ShowsText(std::string_view words);
	void WaitForText(std::string_view words);

	// The one that was signed in last.
	TestAccount account;

	// Otherwise an account that signs in has seen the tutorial, and lands on the main menu.
	bool startsWithTutorial = false;

	// Otherwise the latest letter counts as read, so that it does not open over the main menu.
	bool opensLetters = false;
};
