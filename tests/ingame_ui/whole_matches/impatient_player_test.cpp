/*
 * Plays a random match with hurried pointer gestures mixed in, to see whether the screen still
 * agrees with the rules. PlayToTheEnd runs the match and calls Fidget, which presses, drags and
 * releases at places that AnyPlace draws from the views present at that moment.
 */
#include "engine/graphics/screen.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/consumable_belt.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/input/target_picker.h"
#include "ingame_ui/input/turn_controls.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/whole_matches/pointer_match.h"

namespace {

// A player who waits for nothing: grabs, drops and clicks in the midst of animations, legal or not.
class ImpatientPlayerTest : public PointerMatchTest {
protected:
	void Fidget(Random& random)
	{
		for (int gesture = 0; gesture < kGesturesBetweenLooks && !Ui().HasEnded(); ++gesture) {
			player.MoveTo(AnyPlace(random));
			player.Press();
			// Next(n) yields 0 to n - 1, so a press is followed by up to two moves. One gesture in
			// twelve also right-clicks while the left button is held.
			for (int moves = random.Next(3); moves > 0; --moves)
				player.MoveTo(AnyPlace(random));
			if (random.Next(12) == 0)
				player.Click(Input::PointerPosition(), PointerButton::Right);
			player.Release();
			Step(1 + random.Next(6));
		}
	}

private:
	Vector2 AnyPlace(Random& random) const
	{
		const ClientUI& half = *Ui().clientUI;
		// Collected anew for each draw because views come and go. The confirm button is there from
		// the start, so the list is never empty.
		std::vector<const SceneObject*> things = {&half.targetPicker->confirmBtn->Object()};
		const auto add = [&](const auto& views) {
			for (const auto* view : views)
				things.push_back(&view->Object());
		};
		add(half.handUI->GetCards());
		add(half.cardPreviewUI->GetCards());
		add(half.consumableBeltUI->GetConsumables());
		add(Ui().GetTargets());
		add(half.heroUI->Object().FindAllBelow<HeroAbilityButton>());
		// Offered in only a quarter of the draws, so that turns are not ended too soon.
		if (random.Next(4) == 0)
			things.push_back(&half.turnControls->endTurnBtn->Object());

		// A quarter of the draws give a free point instead, between 0.20 and 0.79 of the width and
		// 0.25 and 0.74 of the height.
		if (random.Next(4) == 0)
			return Screen::Size() * Vector2{0.2f + random.Next(60) / 100.0f, 0.25f + random.Next(50) / 100.0f};
		return ScriptedPlayer::PositionOf(*things[random.Next(static_cast<int>(things.size()))]);
	}

	static constexpr int kGesturesBetweenLooks = 25;
};

TEST_F(ImpatientPlayerTest, LeavesTheScreenInAgreementWithTheMatch)
{
	for (const int seed : Seeds(1)) {
		SCOPED_TRACE(fmt::format("seed {}", seed));
		OpenRandomMatch(seed);
		Bridge().ConfirmHand();
		// The same seed fixes the match and the gestures, so a failing run can be repeated.
		Random random(seed);
		PlayToTheEnd([&] { Fidget(random); });
		// The driver unsubscribes from the bridge when destroyed, so it goes before the screen
		// does.
		driver.reset();
		CloseScreen();
	}
}

} // namespace
