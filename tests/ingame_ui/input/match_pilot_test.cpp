/*
 * Lets the pilot make a move in two awkward situations, an ability without a target and an offer
 * whose cards are already gone, and judges it by the simulation and by whose turn it is.
 */
#include "ingame_ui/input/match_pilot.h"

#include "ingame_ui/input/client_ui.h"
#include "simbridge/events/hand_events.h"
#include "simulation/match.h"
#include "support/screen/match_screen_test.h"

using MatchPilotTest = MatchScreenTest;

// It is on offer as long as the pilot does not use it, and no clock ends a lesson's turn.
TEST_F(MatchPilotTest, UsesAnAbilityThatNeedsNoTarget)
{
	StartMatch(MatchSetup::Between(3, "Kestrel"));
	// Without gold, cards that cost something are out, which leaves the ability.
	Me().SetPlayerGold(0);
	Me().SetPlayerPlimptonium(10);
	Me().CompileAndSendAvailableActions();
	WaitUntilIdle();
	MatchPilot(player).Move();
	WaitUntilIdle();
	EXPECT_LT(Me().hero->GetInt(VariableId::CurrentPlimptonium), 10);
}

TEST_F(MatchPilotTest, WaitsForTheRestOfAnAnswer)
{
	StartMatch();
	Me().SetPlayerGold(10);
	Me().CompileAndSendAvailableActions();
	WaitUntilIdle();
	ASSERT_FALSE(Ui().clientUI->availableActions.CanPlayCards().empty());
	// Takes the cards off the screen while the offer still lists them, as when only half of an
	// answer has arrived. The pilot must not take this for the end of its turn.
	for (const PlayCard* card : Ui().clientUI->availableActions.CanPlayCards())
		Play(RemoveCardFromHandEvent{Me().playerIndex, card->id});
	const int round = Ui().CurrentRound();
	MatchPilot(player).Move();
	WaitUntilIdle();
	EXPECT_EQ(Ui().ActivePlayer(), Me().playerIndex);
	EXPECT_EQ(Ui().CurrentRound(), round);
}
