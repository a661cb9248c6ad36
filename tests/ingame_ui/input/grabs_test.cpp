/*
 * Drives a running match with a scripted pointer and checks what can be picked up, carried,
 * dropped, aimed, used or refused. A test deals cards and places units through the fixture,
 * carries one of them with the pointer, and then compares the simulation, reached through Me() and
 * Sim(), with the screen, reached through Half(). Values written straight into the simulation
 * reach the screen's offers by way of Settle(), so a test that leaves it out wants the screen to
 * act on old knowledge. Waits are part of the conditions: many checks hold only while an answer or
 * an animation is still under way. The last test needs no match and checks the aiming angle alone.
 */
#include "engine/graphics/camera.h"
#include "engine/scene/scene_loop.h"
#include "ingame_ui/board/placeholder.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/hover_cards.h"
#include "ingame_ui/halves/consumable_belt.h"
#include "ingame_ui/input/aim.h"
#include "ingame_ui/input/input_fixture.h"
#include "ingame_ui/input/refusal_note.h"
#include "ingame_ui/panels/ability_description.h"
#include "ingame_ui/panels/side_panels.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "simbridge/events/all_events.h"
#include "support/display/heard.h"

using namespace PointerPlaces;

namespace {

class GrabTest : public InputTest {
protected:
	// Rules and screen must agree: the simulated hand still has the card, its place in the hand is
	// unlocked, no action is under way and no placeholder is left on the field. HasCard() comes
	// first, so the view is looked up only for a card that the rules still hold.
	bool IsBackInHand(ObjectId card) const
	{
		return Me().hand->HasCard(card) && !Half().handUI->GetCard(card)->handSpacer->IsLocked() &&
			!Half().IsPerformingAction() && !Half().playFieldUI->Object().FindBelow<Placeholder>();
	}

	std::string ReasonForPressing(Vector2 point)
	{
		// The pointer rests in the corner for two seconds, so that the click starts afresh and
		// does not follow on from an earlier press or hover.
		player.MoveTo({1, 1});
		Wait(2s);
		player.Click(point);
		// A hidden note counts as no reason, whatever text it still holds from an earlier refusal.
		return Half().refusalNote->note->IsActive() ? Half().refusalNote->reason->GetText() : "";
	}
};

TEST_F(GrabTest, AMonkeyLandsOnTheSlotThatItWasDroppedOn)
{
	// Both slots differ from slot 2, where the pointer goes next, so a drop that used the newest
	// pointer position would land in the wrong place.
	for (const int slot : {4, 0}) {
		TakeAndCarry(player, OnHandCard(Deal(CardId::PotScrubber)), OnMonkeySlot(slot));
		SaveScreenshot("carrying_a_monkey");

		// A long frame also holds what the hand does next.
		InputFeed::Release();
		// No step lies between the release and this move, so both arrive in the same frame. The
		// drop has to keep the position it had at the release.
		InputFeed::MovePointer(OnMonkeySlot(2));
		player.Press();
		player.Release();
		// Asked before Settle(), so the play must have reached the rules without any further
		// waiting.
		EXPECT_TRUE(Me().playField->HasMonkeyAt(slot));
		Settle();
		EXPECT_FALSE(Half().IsPerformingAction());
	}
}

TEST_F(GrabTest, ACardInMidAirIsCalledOffInEveryWay)
{
	// The place in the hand is read once, while the card lies there, and serves both as the start
	// of each carry and as the spot to return to.
	const ObjectId card = Deal(CardId::PotScrubber);
	const Vector2 home = OnHandCard(card);
	const std::vector<std::pair<const char*, std::function<void()>>> ways = {
		{"brought nearly back", [&] { player.MoveTo(home + Vector2{0, 20}); }},
		{"right click", [&] { player.Click(OnMonkeySlot(1), PointerButton::Right); }},
		{"Escape", [&] { player.PressKeys({Key::Escape}); }},
		{"another window in front", [] { InputFeed::LetGo(); }},
		{"a panel that opens", [&] { Ui().sidePanels->Toggle(*Ui().sidePanels->historyPanel); }},
		{"locked", [&] { Play(LockPlayerInputsEvent{.playerNumber = Me().playerIndex, .inputLock = 26}); }},
		{"out of time",
			[&] {
				// This way stands last because it ends the player's turn, which the ways before it
				// need in order to take the card.
				Me().PlayerEndTurn(true);
				WaitUntilIdle();
			}},
	};
	for (const auto& [name, callOff] : ways) {
		// Lifts what the round before may have left behind, as the way called "locked" does. The
		// next round could not take the card under a lock.
		InputController::SetInputLock(InputLockType::None);
		TakeAndCarry(player, home, OnMonkeySlot(1));
		// Stops the test if nothing is in the air, because a card that was never taken would pass
		// as back in the hand.
		ASSERT_TRUE(Half().IsPerformingAction()) << name;
		callOff();
		// The button is still down from the carry. Letting go of it over the board must not play a
		// card that was already called off.
		player.Release();
		EXPECT_TRUE(IsBackInHand(card)) << name;
		// Escape is used up by calling off the card and must not open the options as well.
		EXPECT_FALSE(Ui().sidePanels->optionsPanel->IsOpen()) << name;
		Ui().sidePanels->CloseAll();
		player.MoveTo({1, 1});
		Wait(500ms);
	}
}

TEST_F(GrabTest, ACardThatWaitsForItsAnswerCannotBeTakenAgain)
{
	const ObjectId card = Deal(CardId::PotScrubber);
	// The card is already over its slot when the queue is filled, so everything queued below comes
	// ahead of the answer to its own play.
	TakeAndCarry(player, OnHandCard(card), OnMonkeySlot(1));

	// An earlier play ends while this one still waits in the queue.
	Queue(DelayEvent{.delayMilliseconds = 500});
	// Only the player is given here and no card, so this ending does not say which play it belongs
	// to.
	Queue(EndPlayCardEvent{.playerNumber = Me().playerIndex});
	// The earlier play ends after 0.5 seconds and the queue then stands still until 5.5. The check
	// one second after the release falls between the two, when the card is still unanswered.
	Queue(DelayEvent{.delayMilliseconds = 5000});
	player.Release();
	Wait(1s);

	// Calls the handler directly and not through the pointer, so the refusal must come from the
	// card's own state and not from where it happens to lie.
	Half().handUI->GetCard(card)->handSpacer->OnPress();
	EXPECT_FALSE(Half().IsHoldingSomething());
}

TEST_F(GrabTest, WhatWasUsedIsNotOnOfferUntilItIsAnswered)
{
	constexpr int kAbility = 3;
	Me().SetPlayerPlimptonium(Me().hero->GetAbilityCost(kAbility));
	Settle();
	const int own = Me().playerIndex;
	// CallOff() tells whether something was held and drops it at the same time, so the release
	// that follows has nothing left to use.
	const auto canTake = [&](Vector2 point) {
		player.MoveTo(point);
		player.Press();
		const bool isTaken = Half().CallOff();
		player.Release();
		return isTaken;
	};
	const auto isLit = [&] {
		return Half().heroUI->GetAbility(kAbility)->animator.Object()->GetComponent<Animator>()->GetBool("Usable");
	};

	// With the bridge stopped the test plays the answers itself and decides when each one arrives.
	Bridge().Stop();
	// Taken before the click, while the ability is still on offer. Playing it later imitates an
	// offer that was sent before the rules knew of the use.
	const UpdateActionsEvent offer = {.playerNumber = own, .availableActions = Half().availableActions};
	EXPECT_TRUE(isLit());
	player.Click(OnAbility(kAbility));

	// These were on their way before.
	Play(offer);
	EXPECT_FALSE(isLit());
	EXPECT_FALSE(canTake(OnAbility(kAbility)));

	// A denial is an answer too. It puts the ability back on offer without a new list of actions.
	Play(HeroStartUseAbilityEvent{.playerNumber = own, .actionDenied = true, .abilityIndex = kAbility});
	EXPECT_TRUE(isLit());
	Wait(500ms);
	EXPECT_TRUE(canTake(OnAbility(kAbility)));

	player.Click(OnAbility(kAbility));
	// Now the use is answered as done, so the very offer that was ignored above counts again and
	// lights the button.
	Play(EndHeroAbilityEvent{.playerNumber = own, .abilityIndex = kAbility});
	Play(offer);
	EXPECT_TRUE(isLit());
}

TEST_F(GrabTest, WhatIsAimedTwiceInQuickSuccessionIsUsedTwice)
{
	const ObjectId monkey = OwnMonkey(), plimp = EnemyPlimp();
	// Two shots, the price of two uses, and 99 health so that the target is not gone before the
	// fourth drag. If one drag were swallowed, a shot or the price of one use would be left over
	// at the end.
	Sim().FindObject(monkey)->SetValue(VariableId::CurrentAmmo, 2, true);
	Sim().FindObject(plimp)->SetValue(VariableId::CurrentHealth, 99, true);
	Me().SetPlayerPlimptonium(2 * Me().hero->GetAbilityCost(1));
	Settle();
	for (const Vector2 from : {OnTarget(monkey), OnTarget(monkey), OnAbility(1), OnAbility(1)}) {
		player.Drag(from, OnTarget(plimp));
		// Deliberately shorter than Settle(), which would wait until the screen is idle and so
		// hide a second use that gets lost.
		Wait(200ms);
	}
	Settle();
	EXPECT_EQ(Sim().FindObject(monkey)->GetInt(VariableId::CurrentAmmo), 0);
	EXPECT_EQ(Me().hero->GetCurrentPlimptonium(), 0);
}

TEST_F(GrabTest, AMonkeyShootsAsSoonAsItIsPlaced)
{
	for (const bool isBoss : {false, true}) {
		if (isBoss) {
			// The first round's match has to be closed before another opponent can be started. The
			// new match also brings an empty field, which the wait below relies on.
			CloseScreen();
			StartAgainst("DreadPlimpArmouredCore");
		}
		// Against the boss the opposing hero is the target, so no plimp is made in that round.
		const ObjectId target = isBoss ? Opponent().hero->id : EnemyPlimp();
		const int health = Health(target);
		TakeAndCarry(player, OnHandCard(Deal(CardId::PotScrubber)), OnMonkeySlot(2));
		player.Release();
		// Waits only until the first monkey appears on the field and not until the screen is idle,
		// so the drag begins at the earliest moment there is something to drag.
		WaitUntil([this] { return !Half().playFieldUI->Monkeys().empty(); });
		player.Drag(OnMonkeySlot(2), OnTarget(target));
		EXPECT_FALSE(Half().refusalNote->note->IsActive());
		EXPECT_LT(Health(target), health);
	}
}

TEST_F(GrabTest, ARefusalEndsTheActionAlsoWhenItsConsumableIsGone)
{
	// The action is started by hand with no consumable behind it, so the refusal has to end it
	// without finding anything to put back.
	Half().SetPerformingAction(true);
	Play(StartUseConsumableEvent{.playerNumber = Me().playerIndex, .consumableId = ObjectId{500}, .actionDenied = true});
	EXPECT_FALSE(Half().IsPerformingAction());
}

TEST_F(GrabTest, APlayThatTheRulesRefuseFreesThePointerAgain)
{
	const ObjectId card = Deal(CardId::PotScrubber);
	TakeAndCarry(player, OnHandCard(card), OnMonkeySlot(1));
	// The gold goes after the card is in the air and without a Settle(), so the screen still takes
	// the play for affordable and the refusal comes from the rules.
	Me().hero->SetValue(VariableId::CurrentGold, 0, true);
	player.Release();
	WaitUntilIdle();
	EXPECT_TRUE(IsBackInHand(card));
}

TEST_F(GrabTest, SlidingAlongTheHandChangesTheCardOnlyUntilOneHasRisen)
{
	const ObjectId left = Deal(CardId::Puffling);
	const ObjectId right = Deal(CardId::Drizzlet);
	const Vector2 onLeft = OnHandCard(left);
	const Vector2 onRight = OnHandCard(right) + Vector2{45, 0};
	std::vector<CardId> grabbed;
	// Records each change of the held card in order. The two cards differ in kind, so the list
	// tells them apart.
	Half().onGrabbedCard.Add([&](CardId card) { grabbed.push_back(card); });

	// Sliding takes Puffling and then swaps it for Drizzlet. Once Drizzlet has risen over the
	// board, passing over the left card again adds no third entry, and the release plays Drizzlet.
	TakeAndCarry(player, onLeft, onRight);
	player.MoveTo(OnBoard());
	player.MoveTo(onLeft);
	player.MoveTo(OnBoard());
	player.Release();
	EXPECT_EQ(grabbed, (std::vector{CardId::Puffling, CardId::Drizzlet}));
	EXPECT_TRUE(Me().hand->HasCard(left));
	EXPECT_FALSE(Me().hand->HasCard(right));
}

TEST_F(GrabTest, ACardThatIsTooDearIsSlidPastButTakesNothingAlong)
{
	const ObjectId left = Deal(CardId::PotScrubber), dear = Deal(CardId::PotScrubber), right = Deal(CardId::PotScrubber);
	// Far above the purse of 10. No Settle() is needed here, since OwnMonkey() and EnemyPlimp()
	// below each call it and carry the new price to the screen.
	Sim().FindObject(dear)->SetValue(VariableId::CostToPlayCard, 99);
	const ObjectId monkey = OwnMonkey(), plimp = EnemyPlimp();
	const int health = Health(plimp);
	// The places are read after the last deal, because the hand can shift with each card that
	// joins it.
	const Vector2 onLeft = OnHandCard(left), onDear = OnHandCard(dear), onRight = OnHandCard(right);

	// Steeply enough to mean the board, over the neighbour and a monkey.
	TakeAndCarry(player, onDear, onRight + Vector2{0, 90});
	for (const Vector2 point : {OnTarget(monkey), OnTarget(plimp)})
		player.MoveTo(point);
	player.Release();
	// Nothing was played and nobody shot: the press on the dear card took neither the neighbour
	// nor the monkey that the pointer crossed.
	EXPECT_EQ(Me().hand->cards.size(), 3u);
	EXPECT_EQ(Health(plimp), health);

	// The same hand, now starting from an affordable card. The slide passes over the dear one in
	// the middle, and the right card is the one that is held and played.
	TakeAndCarry(player, onLeft, onRight);
	player.MoveTo(OnMonkeySlot(3));
	player.Release();
	EXPECT_TRUE(Me().hand->HasCard(left));
	EXPECT_FALSE(Me().hand->HasCard(right));
}

TEST_F(GrabTest, CardsThatAreDrawnDoNotChangeTheOneThatIsHeld)
{
	const ObjectId held = Deal(CardId::PotScrubber);
	player.MoveTo(OnHandCard(held));
	// Pressed but not yet moved, so the card has not risen and could still be swapped. The hand
	// then grows from one card to four beneath the resting pointer.
	player.Press();
	for (int drawn = 0; drawn < 3; ++drawn)
		Deal(CardId::PotScrubber);
	player.MoveTo(OnMonkeySlot(3));
	player.Release();
	EXPECT_FALSE(Me().hand->HasCard(held));
}

TEST_F(GrabTest, APressBesideAMonkeyStillAimsIt)
{
	const ObjectId monkey = OwnMonkey(), plimp = EnemyPlimp();
	const int health = Health(plimp);
	const Vector2 onMonkey = OnTarget(monkey);
	// The press lands 60 units left of the monkey's middle, and the pointer only then crosses the
	// monkey on its way to the plimp.
	player.MoveTo(onMonkey - Vector2{60, 0});
	player.Press();
	player.MoveTo(onMonkey);
	player.MoveTo(OnTarget(plimp));
	player.Release();
	EXPECT_LT(Health(plimp), health);
}

TEST_F(GrabTest, AMonkeyCanBeTakenWhereItsCardStillLies)
{
	const ObjectId card = Deal(CardId::PotScrubber), plimp = EnemyPlimp();
	const int health = Health(plimp);
	const Vector2 onSlot = OnMonkeySlot(3), onPlimp = OnTarget(plimp);
	player.Drag(OnHandCard(card), onSlot);
	// Follows the drop without a wait, while the played card's picture may still cover the slot.
	// The press is held for half a second and must end up aiming the new monkey.
	player.Press();
	Wait(500ms);
	player.MoveTo(onPlimp);
	player.Release();
	EXPECT_LT(Health(plimp), health);
}

TEST_F(GrabTest, ACardThatIsStillBeingDrawnTakesNothingAlong)
{
	const ObjectId monkey = OwnMonkey(), plimp = EnemyPlimp();
	const int health = Health(plimp);
	const Vector2 onMonkey = OnTarget(monkey), onPlimp = OnTarget(plimp);
	// Added directly and not with Deal(), whose Settle() would let the draw finish. After 300
	// milliseconds the card is still on its way.
	Me().AddCardToHand(CardId::PinPrick);
	Wait(300ms);
	// The hand was empty, so the front view is the new card. Its position is read at this moment
	// because it is moving.
	TakeAndCarry(player, On(Half().handUI->GetCards().front()->Object()), onMonkey);
	player.MoveTo(onPlimp);
	player.Release();
	// The pointer crossed a loaded monkey with the button down, yet neither the card nor the
	// monkey may have been used.
	EXPECT_EQ(Health(plimp), health);
}

TEST_F(GrabTest, AnAimedCardLightsItsTargetsAndIsPlayedOnlyOnOne)
{
	const ObjectId monkey = OwnMonkey();
	const ObjectId plimp = EnemyPlimp();
	const ObjectId card = Deal(CardId::PinPrick);
	const int health = Health(plimp);

	TakeAndCarry(player, OnHandCard(card), OnTarget(monkey));
	// The pointer rests on the own monkey, but only the plimp is a target for this card. The
	// release here therefore sends the card back.
	EXPECT_EQ(Lit(), std::vector{plimp});
	player.Release();
	EXPECT_TRUE(IsBackInHand(card));
	EXPECT_TRUE(Lit().empty());

	Wait(500ms);
	TakeAndCarry(player, OnHandCard(card), OnTarget(plimp));
	Wait(500ms);
	SaveScreenshot("aiming_a_card");
	player.Release();
	EXPECT_LT(Health(plimp), health);
}

TEST_F(GrabTest, ABlowShakesTheArenaByItsWeightButNeverWhileOneAims)
{
	const ObjectId plimp = EnemyPlimp();
	const Vector2 card = OnHandCard(Deal(CardId::PinPrick));
	const SceneObject& camera = InGameUI::GetActiveCamera()->Object();
	const Vector3 rest = camera.WorldPosition();
	// Tells the hero's view of a loss without touching the simulation, then returns the farthest
	// the camera strayed from its rest within 30 frames. Zero means that it did not move at all in
	// any frame measured.
	const auto shakenBy = [&](int damage) {
		HeroUI& hero = *Half().heroUI;
		hero.UpdateVariable(VariableId::CurrentHealth, hero.GetInt(VariableId::CurrentHealth), -damage);
		float farthest = 0;
		for (int frame = 0; frame < 30; ++frame) {
			farthest = std::max(farthest, Distance(camera.WorldPosition(), rest));
			Step();
		}
		return farthest;
	};
	const float scratch = shakenBy(1);
	EXPECT_GT(scratch, 0);
	EXPECT_GT(shakenBy(16), scratch);
	EXPECT_EQ(camera.WorldPosition(), rest);

	TakeAndCarry(player, card, OnTarget(plimp));
	// The same weight that shook the camera above must now leave it exactly in place, since a
	// moving camera would shift the targets beneath the pointer.
	EXPECT_EQ(shakenBy(16), 0);
}

TEST_F(GrabTest, AnAttackThatIsLetGoUnderTheLockIsNotSentWhenTheLockLifts)
{
	const ObjectId monkey = OwnMonkey();
	const ObjectId plimp = EnemyPlimp();
	const int health = Health(plimp);

	TakeAndCarry(player, OnTarget(monkey), OnTarget(plimp));
	InputController::SetInputLock(InputLockType::AttackWithMonkey);
	player.Release();
	InputController::SetInputLock(InputLockType::None);
	// An attack that was merely held back by the lock would go out in these frames.
	Step(2);
	EXPECT_EQ(Health(plimp), health);

	// The same drag without a lock does hurt the plimp, which shows that the lock was what stopped
	// the first.
	TakeAndCarry(player, OnTarget(monkey), OnTarget(plimp));
	Wait(500ms);
	SaveScreenshot("aiming_a_monkey");
	player.Release();
	EXPECT_LT(Health(plimp), health);

	// The pointer still rests on it.
	Settle();
	EXPECT_TRUE(Half().hoverCards->GetHoverCard(plimp));
	SaveScreenshot("after_an_attack");
}

TEST_F(GrabTest, InAFullRowTheMonkeyThatWouldGoIsMarked)
{
	// Each one is added at the fixture's default slot 2, so filling the row relies on the field
	// moving the others aside.
	for (int slot = 0; slot < PlayField::kMonkeySlots; ++slot)
		OwnMonkey();
	constexpr int kSlot = 1;
	const auto monkeys = Half().playFieldUI->Monkeys();
	const InGameUI::Monkey& leaving = **std::ranges::find(monkeys, kSlot, &InGameUI::Monkey::boardIndex);
	// Kept by value, because the view that leaving refers to is gone after the drop and must not
	// be touched then.
	const ObjectId id = leaving.GetId();
	const SceneObject& mark = *Half().playFieldUI->replacedMark;

	TakeAndCarry(player, OnHandCard(Deal(CardId::PotScrubber)), OnMonkeySlot(kSlot));
	Wait(500ms);
	SaveScreenshot("replacing_a_monkey");
	EXPECT_TRUE(mark.IsActive());
	EXPECT_EQ(mark.WorldPosition(), leaving.GetPosition());

	player.Release();
	Settle();
	EXPECT_FALSE(mark.IsActive());
	EXPECT_EQ(InGameUI::TryGetTarget(id), nullptr);
}

TEST_F(GrabTest, AnAbilityWithoutATargetIsUsedOnlyByAClickOnItsButton)
{
	const int cost = Me().hero->GetAbilityCost(3);
	Me().SetPlayerPlimptonium(cost);
	Settle();
	player.MoveTo(OnAbility(3));
	Wait(300ms);
	SaveScreenshot("ability_description");
	// One drag ends on the button and the other starts on it. Neither may spend anything, and the
	// note left behind tells what to do instead.
	player.Drag(OnBoard(), OnAbility(3));
	player.Drag(OnAbility(3), OnBoard());
	EXPECT_EQ(Me().hero->GetCurrentPlimptonium(), cost);
	EXPECT_EQ(Half().refusalNote->reason->GetText(), "Click the ability instead");
	player.Click(OnAbility(3));
	EXPECT_EQ(Me().hero->GetCurrentPlimptonium(), 0);

	// The pointer still rests on it.
	EXPECT_FALSE(Half().heroDescription->Object().IsActive());
	WaitUntilIdle();
	EXPECT_TRUE(Half().heroDescription->Object().IsActive());
}

TEST_F(GrabTest, AFingerUsesAnAbilityAndCanReadWhyACardIsRefused)
{
	// Feeds the input directly to act like a finger: there is no hovering before the contact,
	// which lasts six frames, and no pointer stays behind after it.
	const auto tap = [this](Vector2 point) {
		InputFeed::MovePointer(point);
		InputFeed::Press();
		Step(6);
		InputFeed::Release();
		InputFeed::LeavePointer();
		Wait(150ms);
	};
	const int cost = Me().hero->GetAbilityCost(3);
	// Enough for two uses, so the second tap could be paid for. That one price is left at the end
	// shows it was ignored and not merely unaffordable.
	Me().SetPlayerPlimptonium(2 * cost);
	const Vector2 onDear = OnHandCard(Deal(CardId::CumulusRex));
	Me().SetPlayerGold(0);
	Settle();

	// A doubled tap wants one use.
	tap(OnAbility(3));
	tap(OnAbility(3));
	EXPECT_EQ(Me().hero->GetCurrentPlimptonium(), cost);
	WaitUntilIdle();
	tap(onDear);
	EXPECT_TRUE(Half().refusalNote->note->IsActive());
	EXPECT_EQ(Half().refusalNote->reason->GetText(), "Not enough gold");
}

TEST_F(GrabTest, AMarkedPlimpLosesWhatTheAimForetold)
{
	const ObjectId monkey = OwnMonkey(CardId::LensGrinder), plimp = EnemyPlimp();
	auto& marked = *Sim().FindObject(plimp);
	marked.SetValue(VariableId::CurrentHealth, 40);
	marked.SetValue(VariableId::CurrentArmor, 3);
	// The marks are made by playing the cards, so the rules hold whatever the flares did to the
	// plimp before the aim is read.
	for (int flare = 0; flare < 2; ++flare) {
		TakeAndCarry(player, OnHandCard(Deal(CardId::LanternFlare)), OnTarget(plimp));
		player.Release();
		Settle();
	}
	TakeAndCarry(player, OnTarget(monkey), OnTarget(plimp));
	// Read while the aim is still held. Despite its name the text gives the health that will be
	// left, which is why it is compared with Health() after the shot.
	const std::string foretold = Find<Text>("incomingDamage").GetText();
	SaveScreenshot("aiming_at_a_marked_plimp");
	player.Release();
	WaitUntilIdle();
	EXPECT_EQ(foretold, std::to_string(Health(plimp)));
}

TEST_F(GrabTest, EveryShotOfAPrismCutterIsForetoldWhenThereIsOnePlimpToShootAt)
{
	const ObjectId cutter = OwnMonkey(CardId::PrismCutter), plimp = EnemyPlimp();
	Sim().FindObject(plimp)->SetValue(VariableId::CurrentHealth, 40);
	Sim().FindObject(plimp)->SetValue(VariableId::CurrentArmor, 1);
	Settle();
	TakeAndCarry(player, OnTarget(cutter), OnTarget(plimp));
	const std::string foretold = Find<Text>("incomingDamage").GetText();
	player.Release();
	WaitUntilIdle();
	// The loss must be greater than one shot's basic damage, so more than one shot has hit.
	// Otherwise a forecast for a single shot would pass as well.
	EXPECT_LT(Health(plimp), 40 - Sim().FindObject(cutter)->GetInt(VariableId::BasicDamage));
	EXPECT_EQ(foretold, std::to_string(Health(plimp)));
}

TEST_F(GrabTest, WhatIsDraggedSaysSoWhenItIsOnlyPressed)
{
	constexpr int kPocketFirework = 1;
	Me().hero->AddConsumables({{.consumableId = kPocketFirework}});
	const ObjectId monkey = OwnMonkey();
	// Without an enemy on the field the answer would be that there is nothing to aim at, and not
	// how to use the thing.
	EnemyPlimp();
	Click("showConsumables");
	Wait(500ms);
	EXPECT_EQ(ReasonForPressing(On(Half().consumableBeltUI->GetConsumables().front()->Object())), "Drag it onto a target");
	SaveScreenshot("pressing_a_potion");
	// Both presses expect the same words, so the first answer is wiped lest it pass for the
	// second.
	Half().refusalNote->reason->SetText("");
	Click("showConsumables");
	Wait(500ms);
	EXPECT_EQ(ReasonForPressing(OnTarget(monkey)), "Drag it onto a target");
}

TEST_F(GrabTest, APotionThatIsPutBackBesideItsPlaceIsNotDrunk)
{
	constexpr int kBrothOfCourage = 10;
	Me().hero->AddConsumables({{.consumableId = kBrothOfCourage}});
	Settle();
	Click("showConsumables");
	Wait(500ms);
	const Vector2 home = On(Half().consumableBeltUI->GetConsumables().front()->Object());
	TakeAndCarry(player, home, OnBoard());
	// Let go 100 units beside its place and not exactly on it, after a trip to the board. The
	// potion must still count as put back.
	player.MoveTo(home + Vector2{100, 0});
	player.Release();
	EXPECT_EQ(Me().hero->consumables.size(), 1u);
}

TEST_F(GrabTest, WhatCannotBeUsedSaysWhy)
{
	const ObjectId monkey = OwnMonkey();
	// No enemy plimp has been made, so a loaded monkey lacks only a target.
	EXPECT_EQ(ReasonForPressing(OnTarget(monkey)), "There is nothing to aim it at");
	// There is still no target here, so being unable to attack is the reason that goes first.
	EXPECT_EQ(ReasonForPressing(OnTarget(OwnMonkey(CardId::UmbrellaGuard, 3))), "It cannot attack");

	const ObjectId dear = Deal(CardId::CumulusRex);
	const ObjectId aimless = Deal(CardId::FairWind);
	Me().SetPlayerGold(3);
	Sim().FindObject(monkey)->SetValue(VariableId::CurrentAmmo, 0);
	Settle();
	EXPECT_EQ(ReasonForPressing(OnHandCard(dear)), "") << "the raised card says so";
	EXPECT_TRUE(IsHeard("refused"));
	// The empty magazine likewise goes before the missing target.
	EXPECT_EQ(ReasonForPressing(OnTarget(monkey)), "Out of ammunition");
	Wait(300ms);
	SaveScreenshot("refusal");
	EXPECT_EQ(ReasonForPressing(OnAbility(3)), "Not enough Plimptonium");

	const Vector2 onAimless = OnHandCard(aimless);
	EXPECT_EQ(ReasonForPressing(onAimless), "");
	Click("endTurnBtn");
	// Clicked at once, because ReasonForPressing() would first wait two seconds and the turn could
	// have moved on by then.
	player.Click(onAimless);
	EXPECT_EQ(Half().refusalNote->reason->GetText(), "It is not your turn");
}

TEST_F(GrabTest, AnAbilityAsksForATargetOnlyWhenThatIsWhatItLacks)
{
	// SetUp() has already opened a match with another hero, which must be closed first.
	CloseScreen();
	StartMatch(MatchSetup::Between(1, "LancerVane", "Pyralis"));
	// The price is covered, so a lack of Plimptonium cannot be the answer.
	Me().SetPlayerPlimptonium(Me().hero->GetAbilityCost(2));
	Settle();
	EXPECT_EQ(ReasonForPressing(OnAbility(2)), "That would do nothing now");
	// With a shield the ability would have an effect, so the missing target is now the only thing
	// in its way.
	Me().hero->SetValue(VariableId::CurrentShield, 2);
	Settle();
	EXPECT_EQ(ReasonForPressing(OnAbility(2)), "There is nothing to aim it at");
}

TEST(AimAngleTest, IsSignedAndStopsAtARightAngle)
{
	const Vector3 monkey = {1, 0, 1};
	// The target is 1 to the right and 1 towards smaller z, which gives 45 degrees. Its height of
	// 5 does not count. One step towards larger z, as in the next line, gives the same angle with
	// a minus.
	EXPECT_NEAR(AimAngle(monkey, Vector3::kRight, {2, 5, 0}), 45, 0.01);
	EXPECT_NEAR(AimAngle(monkey, Vector3::kRight, {2, 0, 2}), -45, 0.01);
	// The offset is -4 in x and -1 in z, well behind the right angle, so the result is held at 90.
	EXPECT_EQ(AimAngle(monkey, Vector3::kRight, {-3, 0, 0}), 90);
	// A target at the monkey's own place has no direction and gives 0.
	EXPECT_EQ(AimAngle(monkey, Vector3::kRight, monkey), 0);
}

} // namespace
