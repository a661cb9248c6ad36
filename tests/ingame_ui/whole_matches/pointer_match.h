#pragma once

#include "ingame_ui/whole_matches/pointer_driver.h"
#include "support/screen/match_screen_test.h"

#include <set>

// Matches against the AI with random heroes, decks, maps and seats, played through the pointer.
class PointerMatchTest : public MatchScreenTest {
protected:
	// ZUV_SCREEN_MATCHES=300 makes a long run, and ZUV_SCREEN_SEED=17 begins at that seed.
	static std::vector<int> Seeds(int usualCount);

	// Every fifth is a boss battle.
	void OpenRandomMatch(int seed);

	// Waits until the screen has shown everything and wants a move; false once the match is over. Throws when the screen
	// disagrees with the match in any frame in which it has nothing left to show.
	bool WaitForTheMove();

	// Plays to the end panel, and fails the test at the first fault.
	void PlayToTheEnd();
	void PlayToTheEnd(const std::function<void()>& move);

	std::optional<PointerDriver> driver;
	std::set<std::string> seen;

	// Runs before each frame that WaitForTheMove steps.
	std::function<void()> whileWaiting;

private:
	void NoteWhatOccurs(const SimEventPtr& event);

	int openSeed = 0;
	int recordsSinceComparison = 0;
};
