/*
 * Checks how targets are chosen when a card asks for them, first with requests played straight to
 * the screen and then with a real card through the rules. The picker starts with candidates
 * already chosen, clicks change that choice, and confirming sends it on. Once it is over, neither
 * the highlights nor the lock on playing cards may remain.
 */
#include "ingame_ui/input/target_picker.h"

#include "ingame_ui/input/input_fixture.h"
#include "simbridge/events/choice_events.h"

using namespace PointerPlaces;

namespace {

class TargetPickerTest : public InputTest {
protected:
	TargetPicker& Picker() const { return *Half().targetPicker; }

	void Ask(std::vector<ObjectId> candidates, int count)
	{
		Play(
			PlayerStartPickingTargets{.playerNumber = Me().playerIndex, .availableTargets = candidates, .maxTargetCount = count});
	}
};

TEST_F(TargetPickerTest, AFullChoiceDropsItsFirstPickAndAnIncompleteOneCannotBeConfirmed)
{
	const ObjectId a = EnemyPlimp(), b = EnemyPlimp(), c = EnemyPlimp(), stranger = EnemyPlimp();
	// The unknown id 999 and the second a fall away, which leaves a, b and c. The first two are
	// picked from the start because two are asked for.
	Ask({ObjectId(999), a, a, b, c}, 2);
	EXPECT_EQ(Picker().Picked(), (std::vector{a, b}));
	EXPECT_EQ(Lit(), (std::vector{a, b, c}));

	// After these three clicks c has taken the place of a. The stranger is on the field but was
	// not among the candidates, so clicking it changes nothing.
	player.Click(OnTarget(stranger));
	player.Click(OnTarget(c));
	player.Click(OnTarget(c));
	EXPECT_EQ(Picker().Picked(), (std::vector{c, b}));
	EXPECT_TRUE(Picker().confirmBtn->interactable);

	player.Click(OnTarget(b));
	EXPECT_EQ(Picker().Picked(), std::vector{c});
	// One pick of two is not enough to confirm.
	EXPECT_FALSE(Picker().confirmBtn->interactable);

	Play(PlayerStopPickingTargets{.playerNumber = Me().playerIndex});
	Step();
	EXPECT_TRUE(Lit().empty());
	EXPECT_FALSE(Picker().marks->FindDescendant("pickMark"));
}

TEST_F(TargetPickerTest, AskedForMoreThanThereAreTakesAllThatThereAre)
{
	// Three are asked for but only two exist, so the request drops to 2 and both are already
	// picked.
	Ask({EnemyPlimp(), EnemyPlimp()}, 3);
	EXPECT_TRUE(Picker().confirmBtn->interactable);
	EXPECT_EQ(Picker().request->GetText(), "Choose 2 targets");
}

TEST_F(TargetPickerTest, TheRulesHitWhatWasConfirmed)
{
	const ObjectId spared = EnemyPlimp(), hit = EnemyPlimp();
	// Both plimps are made from the same card, so this one number serves as the starting health of
	// either.
	const int health = Health(hit);
	player.Drag(OnHandCard(Deal(CardId::HatpinVolley)), OnBoard());
	WaitUntilIdle();
	player.Click(OnTarget(spared));
	Wait(500ms);
	SaveScreenshot("picking");
	Click("confirmBtn");
	WaitUntilIdle();

	EXPECT_EQ(Health(spared), health);
	EXPECT_LT(Health(hit), health);
	EXPECT_FALSE(Picker().IsPicking());
	EXPECT_FALSE(InputController::IsInputLocked(InputLockType::PlayCard));
}

TEST_F(TargetPickerTest, ASecondChoiceIsOverWhenTheFirstLeftNobody)
{
	const ObjectId only = EnemyPlimp();
	// One health lets the first volley remove the only target. The doubled power then asks again
	// with nobody left, and that second request must close by itself and free the hand.
	Sim().FindObject(only)->SetValue(VariableId::CurrentHealth, 1);
	const ObjectId volley = Deal(CardId::HatpinVolley);
	Sim().FindObject(volley)->SetValue(VariableId::DoublePowers, 1);
	player.Drag(OnHandCard(volley), OnBoard());
	WaitUntilIdle();
	Click("confirmBtn");
	WaitUntilIdle();

	EXPECT_FALSE(Picker().IsPicking() || Me().pickEvent.IsOpen());
	EXPECT_FALSE(InputController::IsInputLocked(InputLockType::PlayCard));
}

} // namespace
