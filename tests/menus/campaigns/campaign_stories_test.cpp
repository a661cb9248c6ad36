// The matches of the starter campaigns after the tutorial.

#include "data/all_data.h"
#include "data/card_id.h"
#include "data/game_data.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/input/pointer_places.h"
#include "local_services/host/exhibition_match.h"
#include "menus/framework/menu_manager.h"
#include "menus/rewards/lesson_rewards.h"
#include "menus/widgets/kit.h"
#include "settings/setups/prepared_match.h"
#include "simulation/match.h"
#include "support/game/game_test.h"
#include "support/game/mode_setup.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

namespace {

// The seeds tried for each step, so that one unlucky match does not decide.
constexpr int kMatchesOfEach = 12;

ExhibitionMatch MatchOf(CampaignId campaign, const StarterCampaignLevelStepData& step, int seed)
{
	// Both sides come prepared from the step. The pupil's deck is then replaced by the lesson deck
	// of the step's hero, and the seed settles the rest of the match.
	auto [pupil, rival] = PrepareTutorial(step, {}, CosmeticId::AvatarBaseScout);
	pupil.deck = LessonDeck(step.playerHeroDataId);
	return {seed, {.GameType = GameType::Tutorial, .CampaignId = campaign, .CampaignStepId = step.campaignStepId},
		std::move(pupil), std::move(rival)};
}

class CampaignStoriesTest : public GameTest {
protected:
	void Enter(int step)
	{
		WaitForScreen("Campaign2");
		Wait(1s);
		// Steps are counted from 1 and rows from 0, and at() throws if the chart has no such row.
		player.Click(ScriptedPlayer::PositionOf(*Find<ItemList>("stepContainer").Rows().at(step - 1)));
		PlayToMulligan();
		Press("confirmHandBtn");
	}

	// Past what the match has earned, back to the chart.
	void Leave()
	{
		Press("exitBtn");
		// Rewards may come up one after the other, so the button is clicked on any look at which
		// it can be used, until the chart is back.
		WaitUntil("the chart", [this] {
			if (IsShown("confirmBtn") && Find<Button>("confirmBtn").IsInteractable())
				Click("confirmBtn");
			return IsOnScreen("Campaign2");
		});
	}

	// Listens to whoever speaks. False once the match is over.
	bool WaitForMove()
	{
		const InGameUI& screen = *InGameUI::Instance();
		WaitUntil(
			"the player's move",
			[&] {
				// A click in the middle of the screen moves the speaker on. While a message stands
				// there the turn button may not be usable.
				if (IsShown("messageObject"))
					player.Click({640, 360});
				// A finished match also ends the wait, or it would run into its limit with no
				// further move to come.
				return screen.HasEnded() ||
					(screen.IsIdle() && IsShown("endTurnBtn") && Find<Button>("endTurnBtn").IsInteractable());
			},
			5min);
		return !screen.HasEnded();
	}

	// False when there is no such card, or it cannot be paid for.
	bool Play(CardType type)
	{
		const ClientUI& half = *InGameUI::GetClientUI();
		for (const PlayCard* card : half.availableActions.CanPlayCards()) {
			if (half.handUI->GetCard(card->id)->cardData->Type() != type)
				continue;
			// The number of monkeys on the field is the index of the first slot after them, so the
			// new one goes to the right end: with two there, to slot 2.
			const int slot = static_cast<int>(half.playFieldUI->GetAllMonkeys().size());
			// The card is only carried here, and the release below plays it. A monkey has to land
			// on a slot, while other cards can go anywhere on the board.
			TakeAndCarry(player, PointerPlaces::OnHandCard(card->id),
				type == CardType::Monkey ? PointerPlaces::OnMonkeySlot(slot) : PointerPlaces::OnBoard());
			player.Release();
			Wait(500ms);
			return true;
		}
		return false;
	}
};

} // namespace

// Or nobody pays for it later, when the reward could not be claimed at once.
TEST(CampaignStories, EveryLessonIsInAStarterCampaign)
{
	for (const auto* lesson : GameData::Shipped().store.All<StarterCampaignLevelStepData>()) {
		const auto hasIt = [&](CampaignId id) {
			const CampaignData* campaign = GameData::Shipped().All().allCampaignData.GetCampaignById(id);
			// The record itself is counted by its address, so a copy with the same content in a
			// campaign would not do.
			return std::ranges::count(campaign->campaignSteps, lesson) > 0;
		};
		EXPECT_TRUE(std::ranges::any_of(kStarterCampaigns, hasIt)) << lesson->name;
	}
}

// Each is played to its end without a mistake in the log, and the AI wins some at the player's side.
TEST(CampaignStories, EveryMatchComesToItsEndAndCanBeWon)
{
	GameData::Shipped().Install();
	// The first starter campaign is the tutorial, which is left out here.
	for (const CampaignId campaign : std::span(kStarterCampaigns).subspan(1)) {
		for (const CampaignStepData* record : AllData::Get().allCampaignData.GetCampaignById(campaign)->campaignSteps) {
			SCOPED_TRACE(record->name);
			const auto& step = dynamic_cast<const StarterCampaignLevelStepData&>(*record);
			// Both sides play by themselves with different seeds, and one win in twelve is enough.
			EXPECT_GT(CountWins(kMatchesOfEach, [&](int seed) { return MatchOf(campaign, step, seed); }), 0);
		}
	}
}

TEST_F(CampaignStoriesTest, AMatchIsWonByPointerAfterALostOneAndPaysOnTheChart)
{
	BootToMainMenu();
	// Campaign2 is entered as by a player who has finished the one before it.
	CompleteCampaign(*this, CampaignId::Campaign1);
	WaitFor(MenuManager::Instance()->OpenMenu("Campaign2", nullptr, {.unloadCurrentScene = true}));
	const auto Coins = [] { return Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"); };
	const auto coins = Coins();

	// The lost match comes first, to show that the step can still be entered and paid for
	// afterwards.
	Enter(1);
	WaitForMove();
	Press("optionsButton");
	Press("concedeBtn");
	Press("rightButton");
	WaitForText("Defeat");
	Leave();
	Enter(1);

	ASSERT_TRUE(WaitForMove());
	Simulation::Player& me = RulesOfMatch().GetPlayer(0);
	// The hand and the gold are changed in the rules, behind the screen's back. Sending the
	// actions anew tells the client that the Deckhand can be played. Without it Play would look
	// through the old list and could find no monkey.
	me.AddCardToHand(CardId::Deckhand);
	me.SetPlayerGold(10);
	me.CompileAndSendAvailableActions();
	ASSERT_TRUE(WaitForMove());
	EXPECT_TRUE(Play(CardType::Monkey));
	// With one health left, the rival falls to the first hit, which keeps the match short.
	RulesOfMatch().GetPlayer(1).SetPlayerHealth(1);
	while (WaitForMove()) {
		// Ends the test if the match drags on, since the loop would otherwise run until somebody
		// wins.
		ASSERT_LT(InGameUI::Instance()->CurrentRound(), 15);
		// Plimps are played as long as one can be paid for, and then the turn is ended.
		if (!Play(CardType::Plimp))
			Click("endTurnBtn");
		Wait(1s);
	}
	WaitForText("Victory");
	Leave();
	WaitForText("Received");
	EXPECT_TRUE(Player().HasClaimedAdventureReward(CampaignId::Campaign2, CampaignStepId::StarterCampaign2_Step1));
	EXPECT_GT(Coins(), coins);

	// The stats are fetched again first, so the count below is about what the service holds. The
	// stat must be there exactly once.
	WaitFor(Player().PlayerStatsManager->RefreshAllStats());
	EXPECT_EQ(std::ranges::count(Player().PlayerStatsManager->StatWrappers(), StatType::CompleteTutorialTwoStep,
				  [](const auto& stat) { return stat.id.type; }),
		1);
}
