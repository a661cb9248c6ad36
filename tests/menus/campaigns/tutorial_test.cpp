// The lessons from a fresh account, by pointer alone: as they are meant, and by somebody who does everything else.

#include "common/random/random.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/input/pointer_places.h"
#include "ingame_ui/input/target_picker.h"
#include "menus/campaigns/starter_campaign.h"
#include "menus/framework/menu_names.h"
#include "simbridge/client/client_bridge.h"
#include "simulation/match.h"
#include "support/game/game_test.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

namespace {

constexpr const char* kChart = MenuNames::TutorialCampaign;
constexpr int kLessons = 4;

class Tutorial : public GameTest {
protected:
	Tutorial() { startsWithTutorial = true; }

	void EnterTheFirst()
	{
		BootToTitle();
		SignIn(SignUp());
		Press("playBtn");
		WaitForScreen(MenuNames::Lobby);
		Press("skipButton");
		WaitForMatch();
	}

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
		WaitUntil("the match", [] { return InGameUI::Instance() && InGameUI::Instance()->CurrentRound() > 0; });
	}

	// Listens until the teacher is silent and the player has the move, or the match is over.
	bool WaitForMove()
	{
		const InGameUI& screen = *InGameUI::Instance();
		const auto hasMove = [&] {
			return screen.IsIdle() && screen.ActivePlayer() == screen.Bridge().GetClientPlayerNumber() && CanEndTurn();
		};
		WaitUntil(
			"the player's move",
			[&] {
				if (IsShown("messageObject"))
					player.Click({640, 360});
				return screen.HasEnded() || hasMove();
			},
			5min);
		return !screen.HasEnded();
	}

	static bool CanEndTurn() { return IsShown("endTurnBtn") && Find<Button>("endTurnBtn").IsInteractable(); }

	void Drag(Vector2 from, Vector2 to)
	{
		TakeAndCarry(player, from, to);
		player.Release();
	}

	// Does whatever the rules offer, and ends the turn when that is nothing.
	void MakeSensibleMove()
	{
		player.MoveTo({1, 1});
		Wait(500ms);
		if (IsShown("messageObject"))
			return;
		const ClientUI& half = *InGameUI::GetClientUI();
		const AvailableActions actions = half.availableActions;
		if (half.cardPreviewUI->IsPreviewingCards()) {
			player.Click(PointerPlaces::On(half.cardPreviewUI->GetCards().at(0)->Object()));
		} else if (half.targetPicker->IsPicking()) {
			player.Click(PointerPlaces::OnTarget(half.targetPicker->Candidates().front()));
			player.Click(ScriptedPlayer::PositionOf(half.targetPicker->confirmBtn->Object()));
		} else if (!actions.canAttackWithMonkeys.empty()) {
			const AttackWithMonkey& shot = actions.canAttackWithMonkeys.front();
			Drag(PointerPlaces::OnTarget(shot.id), PointerPlaces::OnTarget(shot.validTargets.front()));
		} else if (const auto cards = actions.CanPlayCards(); !cards.empty()) {
			const PlayCard& card = *cards.front();
			const bool isMonkey = half.handUI->GetCard(card.id)->cardData->Type() == CardType::Monkey;
			Drag(PointerPlaces::OnHandCard(card.id),
				card.requiresATarget ? PointerPlaces::OnTarget(card.validTargets.front())
					: isMonkey       ? PointerPlaces::OnMonkeySlot(half.playFieldUI->GetAllMonkeys().size() % 5)
									 : PointerPlaces::OnBoard());
		} else if (const UseHeroAbility& first = actions.canUseHeroAbility.at(0); first.valid && !first.validTargets.empty()) {
			Drag(PointerPlaces::OnAbility(1), PointerPlaces::OnTarget(first.validTargets.front()));
		} else {
			Click("endTurnBtn");
		}
		Wait(500ms);
	}

	void WinMatch()
	{
		while (WaitForMove()) {
			ASSERT_LT(InGameUI::Instance()->CurrentRound(), 25);
			MakeSensibleMove();
		}
		WaitForText("Victory");
	}

	// From the end of a match to the chart, past whatever is shown on the way.
	void ReturnToChart()
	{
		Press("exitBtn");
		WaitUntil("the chart", [this] {
			for (const char* button : {"summary/confirmButton", "skipAll", "confirmBtn"}) {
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

	void StartAgain()
	{
		QuitGame();
		BootToTitle();
		Press("playBtn");
	}

	static int CountPassed() { return static_cast<int>(Player().GetCompletedSteps(CampaignId::Campaign1).size()); }
	static int CountPacks() { return Player().PlayerCurrencyManager->GetTotalCardPacks(); }
};

} // namespace

TEST_F(Tutorial, LeadsANewPlayerThroughFourLessonsToTheMainMenu)
{
	EnterTheFirst();
	const int packs = CountPacks();
	WinMatch();
	ReturnToChart();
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
	for (const int lesson : {3, 4}) {
		Enter(lesson);
		WinMatch();
		ReturnToChart();
		EXPECT_EQ(IsShown("nextLabel"), lesson == kLessons);
		TakeReward();
	}
	const int allPacks = CountPacks();
	EXPECT_GE(allPacks, packs + 2);

	Press("backButton");
	WaitForScreen(MenuNames::GameModes);
	Press("backButton");
	WaitForScreen(MenuNames::MainMenu);
	StartAgain();
	WaitForScreen(MenuNames::MainMenu);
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
		Concede();
		for (int lesson = 1; lesson < GetParam(); ++lesson) {
			const auto step = static_cast<CampaignStepId>(static_cast<int>(CampaignStepId::StarterCampaign1_Step1) + lesson - 1);
			Player().CompleteCampaignStep(CampaignId::TutorialCampaign, step);
			Player().CompleteCampaignStep(CampaignId::Campaign1, step);
			Player().ClaimRewardStep(CampaignId::Campaign1, step);
		}
		StartAgain();
		Enter(GetParam());
	}

	void Concede()
	{
		WaitForMove();
		Press("optionsButton");
		Press("concedeBtn");
		Press("rightButton");
		WaitForText("Defeat");
		ReturnToChart();
	}

	// Drags anything anywhere, and now and then ends the turn.
	void MakeMischief()
	{
		const auto anywhere = [this] { return Vector2{float(random.Next(280, 1270)), float(random.Next(10, 640))}; };
		for (int tries = 0; tries < 12 && WaitForMove(); ++tries) {
			player.Drag(anywhere(), anywhere());
			player.Click(anywhere(), PointerButton::Right);
			Wait(300ms);
			PressKey(Key::Escape);
			PressKey(Key::Escape);
		}
	}

	Random random{GetParam()};
};

TEST_P(Troublemaker, CanStillPass)
{
	EnterLesson();

	// Not a card is played in these turns.
	for (int turn = 0; turn < 6 && WaitForMove(); ++turn) {
		Wait(3min);
		Click("endTurnBtn");
		Wait(1s);
	}
	MakeMischief();

	// The nurse comes as often as it takes.
	MatchSimulator& rules = RulesOfMatch();
	for (int faint = 0; faint < 2 && WaitForMove(); ++faint) {
		rules.GetPlayer(0).SetPlayerHealth(0);
		rules.RunChecks();
	}
	WinMatch();
	EXPECT_EQ(CountPassed(), GetParam());
}

TEST_P(Troublemaker, MayLeaveAndComeBack)
{
	EnterLesson();
	const int packs = CountPacks();
	WaitForMove();
	StartAgain();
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
	EXPECT_EQ(CountPassed(), GetParam() - 1);
	EXPECT_EQ(CountPacks(), packs);
	Enter(GetParam());
}

INSTANTIATE_TEST_SUITE_P(Lessons, Troublemaker, testing::Range(1, kLessons + 1));
