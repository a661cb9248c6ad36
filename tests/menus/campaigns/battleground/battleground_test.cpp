/*
 * Carries out the steps that the battleground tests are written in, by pressing widgets by path
 * and waiting for what follows. StartRun goes from the main menu into a run, Arrive clears the
 * crates and talks before a match, and Fight plays it and returns to the screen. Fight presses
 * playBtn, so Arrive has to come first while a drop is open.
 */
#include "menus/campaigns/battleground/battleground_test.h"

#include "engine/ui/widget.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_manager.h"
#include "user/zuv_player.h"

RunSave& BattlegroundTest::Run()
{
	return Save().lancersBattlegroundSaveData;
}

bool BattlegroundTest::CanFight()
{
	return IsShown("playBtn") && Find<Button>("playBtn").IsInteractable();
}

void BattlegroundTest::Open()
{
	GoTo(kScreen);
	WaitForScreen(kScreen);
}

void BattlegroundTest::GoBack()
{
	Press("backButton");
	WaitForScreen(MenuNames::MainMenu);
}

void BattlegroundTest::OpenAgain()
{
	GoBack();
	Open();
}

void BattlegroundTest::StartRun()
{
	Open();
	Press("talkingHeads/skipButton");
	Press("heroPicker/confirmBtn");
}

std::string BattlegroundTest::Arrive()
{
	// The second press of a double click takes nothing.
	std::string came;
	for (Wait(400ms); !CanFight() && came.size() < 10; Wait(400ms)) {
		if (IsShown("talkingHeads")) {
			came += 't';
			Press("talkingHeads/skipButton");
		} else if (IsShown("rollerPanel")) {
			// Neither hint means potions, so a crate of each kind gives "icp".
			came += IsShown("itemHint") ? 'i' : IsShown("cardHint") ? 'c' : 'p';
			Press("rollerPanel/confirmBtn");
		}
	}
	return came;
}

void BattlegroundTest::Fight(Ending ending)
{
	Press("playBtn");
	// Whoever stands idle does not outlast the later opponents for long.
	PlayMatch(ending, 2);
	Press("exitBtn");
	// Rewards and news vary, so the first name found is clicked, for at most 100 rounds of 400 ms.
	for (int presses = 0; !IsOnScreen(kScreen) && presses < 100; Wait(400ms), ++presses) {
		const std::array names = {"summary/confirmButton", "skipAll", "skipBtn", "nextBtn", "confirmBtn"};
		if (const auto shown = std::ranges::find_if(names, IsShown); shown != names.end())
			Click(*shown);
	}
}

void BattlegroundTest::CloseReveal()
{
	Press("summary/confirmButton");
	WaitUntil([] { return !IsShown("rewardPanel"); });
}
