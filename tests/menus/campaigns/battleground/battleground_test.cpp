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
	std::string came;
	for (Wait(100ms); !CanFight(); Wait(100ms)) {
		if (IsShown("talkingHeads")) {
			came += 't';
			Press("talkingHeads/skipButton");
		} else if (IsShown("rollerPanel")) {
			came += IsShown("itemHint") ? 'i' : IsShown("cardHint") ? 'c' : 'p';
			Press("rollerPanel/confirmBtn");
		}
	}
	return came;
}

void BattlegroundTest::Fight(Ending ending)
{
	Press("playBtn");
	PlayMatch(ending);
	Press("exitBtn");
	for (; !IsOnScreen(kScreen); Wait(300ms)) {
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
