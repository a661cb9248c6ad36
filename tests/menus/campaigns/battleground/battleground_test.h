#pragma once

#include "menus/campaigns/battleground/run.h"
#include "support/game/game_test.h"

// Plays on the battleground by pointer. What lies between two matches is taken as it comes.
class BattlegroundTest : public GameTest {
protected:
	static constexpr const char* kScreen = "LancersBattleground";

	static RunSave& Run();
	static bool CanFight();

	void Open();
	void GoBack();
	void OpenAgain();

	// From the main menu, with the first deck.
	void StartRun();

	// Takes the first of everything and skips every talk, until the next match can begin. Gives what came: an "i", "c" or "p" for
	// a crate of items, cards or potions, and a "t" for a talk.
	std::string Arrive();

	// Ends when the screen is back.
	void Fight(Ending ending);
	void CloseReveal();
};
