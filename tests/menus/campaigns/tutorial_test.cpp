// The lessons from a fresh account, by pointer alone: as they are meant, and by somebody who does everything else.

#include "common/random/random.h"
#include "data/all_data.h"
#include "ingame_ui/input/match_pilot.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "local_services/bank/bank.h"
#include "local_services/claims.h"
#include "menus/campaigns/starter_campaign.h"
#include "menus/framework/menu_names.h"
#include "simulation/match.h"
#include "support/display/heard.h"
#include "support/game/game_test.h"
#include "support/game/sent_events.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

namespace {

constexpr const char* kChart = MenuNames::TutorialCampaign;
constexpr int kLessons = 4;

class Tutorial : public GameTest {
protected:
	// Set in the constructor, so that it holds before a test boots the game.
	Tutorial() { startsWithTutorial = true; }

	// A new account comes from the title straight into the lobby of the first lesson, without
	// seeing the chart.
	void EnterTheFirst()
	{
		BootToTitle();
		SignIn(SignUp());
		Press("playBtn");
		WaitForScreen(MenuNames::Lobby);
		Press("skipButton");
		WaitForMatch();
	}

	// Lessons count from 1 and rows from 0, so lesson 2 is the row at index 1. A lesson without a
	// row throws.
	void Enter(int lesson)
	{
		WaitForScreen(kChart);
		Wait(1s);
		player.Click(ScriptedPlayer::PositionOf(*Find<ItemList>("stepContainer").Rows().at(lesson - 1)));
		WaitForScreen(MenuNames::Lobby);
		Press("confirmMap");
		WaitForMatch();
	}

	void WaitForMatch()
	{
		// There is no instance until the match is loaded, and its round is 0 until play begins.
		WaitUntil("the match", [] { return InGameUI::Instance() && InGameUI::Instance()->CurrentRound() > 0; });
	}

	void WinMatch()
	{
		while (pilot.AwaitMove()) {
			// Keeps a match that the pilot cannot win from going on for ever. A failed assertion
			// leaves this method, not the test that called it.
			ASSERT_LT(InGameUI::Instance()->CurrentRound(), 25);
			pilot.Move();
		}
		WaitForText("Victory");
		EXPECT_TRUE(IsHeard("victory"));
	}

	// From the end of a match to the chart, past whatever is shown on the way.
	void ReturnToChart()
	{
		Press("exitBtn");
		WaitUntil("the chart", [this] {
			for (const char* button : {"summary/confirmButton", "skipAll", "confirmBtn"}) {
				// A button can be seen before it takes clicks, so both are asked for.
				if (IsShown(button) && Find<Button>(button).IsInteractable())
					Click(button);
			}
			return IsOnScreen(kChart);
		});
	}

	void TakeReward()
	{
		WaitForText("Received");
		Press("summary/confirmButton");
		WaitUntil("the chart", [] { return !IsShown("summary"); });
	}

	// Unlike EnterTheFirst this does not sign in: the account must still be known after quitting.
	void StartAgain()
	{
		QuitGame();
		BootToTitle();
		Press("playBtn");
	}

	static int CountPassed() { return static_cast<int>(Player().GetCompletedSteps(CampaignId::Campaign1).size()); }
	int CountStepsInStatistics()
	{
		// The statistics are fetched anew, so that lessons finished since the last look are
		// counted.
		WaitFor(Player().PlayerStatsManager->RefreshAllStats());
		return static_cast<int>(std::ranges::count(Player().PlayerStatsManager->StatWrappers(), StatType::CompleteTutorialOneStep,
			[](const auto& stat) { return stat.id.type; }));
	}

	static int CountPacks() { return Player().PlayerCurrencyManager->GetTotalCardPacks(); }

	MatchPilot pilot{player};
};

} // namespace

TEST_F(Tutorial, LeadsANewPlayerThroughFourLessonsToTheMainMenu)
{
	EnterTheFirst();
	const int packs = CountPacks();
	// Stands before the match, so that the event sent at its end is counted.
	const SentEvents sent;
	WinMatch();
	ReturnToChart();
	EXPECT_EQ(sent.CountOf("tutorialStepsComplete"), 1u);
	TakeReward();
	EXPECT_EQ(CountPacks(), packs + 1);
	EXPECT_EQ(CountPassed(), 1);

	Enter(2);
	WinMatch();
	ReturnToChart();
	TakeReward();

	StartAgain();
	WaitForScreen(kChart);
	EXPECT_EQ(CountPassed(), 2);

	// Whoever looks around then comes back to the game modes, not past them.
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::GameModes);
	Press("questsBtn");
	WaitForScreen(MenuNames::Quests);
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::GameModes);
	Press("starterCampaign1Mode");
	WaitForScreen(kChart);
	for (const int lesson : {3, 4}) {
		Enter(lesson);
		WinMatch();
		ReturnToChart();
		// The way onward is shown after lesson 4, not after lesson 3.
		EXPECT_EQ(IsShown("nextLabel"), lesson == kLessons);
		TakeReward();
	}
	EXPECT_EQ(CountStepsInStatistics(), kLessons);
	const int allPacks = CountPacks();
	// The first lesson paid one pack, so at least one more has come from the other three.
	EXPECT_GE(allPacks, packs + 2);

	Press("endCampaignBtn");
	WaitForScreen(MenuNames::MainMenu);
	StartAgain();
	WaitForScreen(MenuNames::MainMenu);
	// The start after the last lesson leads to the main menu and not to the chart, and pays
	// nothing a second time.
	EXPECT_EQ(CountPacks(), allPacks);
}

// One for each lesson.
class Troublemaker : public Tutorial, public testing::WithParamInterface<int> {
protected:
	void EnterLesson()
	{
		EnterTheFirst();
		if (GetParam() == 1)
			return;
		// The later lessons do not play the earlier ones. The first match is given up, and the
		// loop enters what winning would have left behind in the save, the claims and the bank.
		Concede();
		for (int lesson = 1; lesson < GetParam(); ++lesson) {
			// Relies on the steps being numbered in a row: lesson 3 is the first step plus 2.
			const auto step = static_cast<CampaignStepId>(static_cast<int>(CampaignStepId::StarterCampaign1_Step1) + lesson - 1);
			Player().CompleteCampaignStep(CampaignId::TutorialCampaign, step);
			Player().CompleteCampaignStep(CampaignId::Campaign1, step);
			Player().ClaimRewardStep(CampaignId::Campaign1, step);

			// Or it could be claimed again.
			std::ignore = Local::Claims::Take(Services().database, account.id, Local::Bank::kLessonWon, ToString(step));
			const CampaignData& campaign = *AllData::Get().allCampaignData.GetCampaignById(CampaignId::Campaign1);
			// The bank gives the reward for a lesson that its claims know as won, so this comes
			// after the entry above.
			EXPECT_TRUE(WaitFor(Player().TryClaimProduct(campaign.GetCampaignStepData(step)->bankId)).success);
		}
		StartAgain();
		Enter(GetParam());
	}

	void Concede()
	{
		// Waits until the match has got to the player's move before opening the options.
		pilot.AwaitMove();
		Press("optionsButton");
		Press("concedeBtn");
		Press("rightButton");
		WaitForText("Defeat");
		ReturnToChart();
	}

	// Drags anything anywhere, and now and then ends the turn.
	void MakeMischief()
	{
		// The points stay between 280 and 1269 or so across and within 10 to 640 down, a part of
		// the screen and not the whole.
		const auto anywhere = [this] { return Vector2{float(random.Next(280, 1270)), float(random.Next(10, 640))}; };
		// Twelve tries at most, and fewer if the match ends on the way.
		for (int tries = 0; tries < 12 && pilot.AwaitMove(); ++tries) {
			player.Drag(anywhere(), anywhere());
			player.Click(anywhere(), PointerButton::Right);
			Wait(300ms);
			PressKey(Key::Escape);
			PressKey(Key::Escape);
		}
	}

	// Seeded with the number of the lesson, so that a failing run can be repeated with the same
	// drags.
	Random random{GetParam()};
};

TEST_P(Troublemaker, CanStillPass)
{
	EnterLesson();

	// Not a card is played in these turns.
	for (int turn = 0; turn < 6 && pilot.AwaitMove(); ++turn) {
		// Idling this long must not end the lesson or keep the turn from being ended by hand.
		Wait(3min);
		Click("endTurnBtn");
		Wait(1s);
	}
	MakeMischief();

	// The nurse comes as often as it takes.
	MatchSimulator& rules = RulesOfMatch();
	for (int faint = 0; faint < 2 && pilot.AwaitMove(); ++faint) {
		// Writing the health changes nothing by itself. RunChecks makes the rules act on it, and
		// the match must go on afterwards.
		rules.GetPlayer(0).SetPlayerHealth(0);
		rules.RunChecks();
	}
	WinMatch();
	// The earlier lessons and this one: in lesson 3 that is two entered by EnterLesson and one
	// won.
	EXPECT_EQ(CountPassed(), GetParam());
}

TEST_P(Troublemaker, MayLeaveAndComeBack)
{
	EnterLesson();
	const int packs = CountPacks();
	pilot.AwaitMove();
	StartAgain();
	// With no lesson passed, the new start leads into the first lobby again. Later there is a
	// chart to choose from.
	if (GetParam() == 1) {
		WaitForScreen(MenuNames::Lobby);
		Press("skipButton");
		WaitForMatch();
	} else {
		Enter(GetParam());
	}
	Concede();
	Wait(2s);
	EXPECT_FALSE(ShowsText("Received"));
	// A lesson given up does not count and pays nothing, but can be entered again, as the last
	// line shows.
	EXPECT_EQ(CountPassed(), GetParam() - 1);
	EXPECT_EQ(CountPacks(), packs);
	Enter(GetParam());
}

// The end of the range is left out, so kLessons + 1 gives the lessons 1 to 4.
INSTANTIATE_TEST_SUITE_P(Lessons, Troublemaker, testing::Range(1, kLessons + 1));
