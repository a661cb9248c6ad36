/*
 * Drives the player's half of the match screen with a simulation running behind it: clicks and
 * pointer moves go in at the screen, and the views are compared with the simulated players. Some
 * tests call the simulation directly or play records by hand, to set the order in which news
 * arrives. The pre-match tests open the match themselves, and the last two check the input lock
 * and the pointer position without one.
 */
#include "engine/graphics/camera.h"
#include "engine/graphics/graphic.h"
#include "engine/graphics/screen.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/toggle.h"
#include "ingame_ui/animation/variable_texts.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/cards/hover_cards.h"
#include "ingame_ui/input/input_fixture.h"
#include "ingame_ui/input/refusal_note.h"
#include "ingame_ui/input/turn_controls.h"
#include "ingame_ui/panels/emotes.h"
#include "ingame_ui/panels/pre_match.h"
#include "ingame_ui/panels/turn_timer.h"
#include "ingame_ui/units/hero_ui.h"
#include "simbridge/events/all_events.h"
#include "support/display/heard.h"
#include "support/near.h"

namespace {

using ClientUITest = InputTest;

TEST_F(ClientUITest, TheTurnEndsOnceAndNotUnderTheLock)
{
	int answers = 0;
	Bridge().OnSimEventReceived.Add([&](const SimEventPtr& event) { answers += event->As<EndTurnEvent>() != nullptr; });
	Button& button = *Half().turnControls->endTurnBtn;

	InputController::SetInputLock(InputLockType::EndTurn);
	button.Click();
	EXPECT_EQ(answers, 0);

	InputController::SetInputLock(InputLockType::None);
	Me().CompileAndSendAvailableActions();
	Queue(DelayEvent{.delayMilliseconds = 10});
	// Calling onClick runs the handlers themselves, so the second call and the one further down
	// must be turned away there.
	button.onClick();
	button.onClick();

	// The legal actions that were still waiting say that the player is active.
	Step(2);
	button.onClick();
	EXPECT_EQ(answers, 1);
	EXPECT_TRUE(Half().turnControls->activeOpponent->IsActive());
}

TEST_F(ClientUITest, ARefusedEndGivesBackOnlyATurnThatGoesOn)
{
	const Ref<Cards::Card> card = Half().handUI->GetCard(Deal(CardId::Puffling));
	// With the bridge stopped the simulation gives no answer, and the test plays the answers
	// itself.
	Bridge().Stop();
	const int own = Me().playerIndex;
	const SceneObject& ownSign = *Half().turnControls->activePlayer;
	// The sign, the timer and the mark of a playable card must agree, whichever way the turn
	// stands.
	const auto showsATurn = [&] {
		Step();
		const bool isShown = ownSign.IsActive();
		EXPECT_EQ(Ui().turnTimer->playerTurnTimerAnimator->Object().IsActive(), isShown);
		EXPECT_EQ(card->animator->GetBool("CardPlayable"), isShown);
		return isShown;
	};
	EXPECT_TRUE(showsATurn());
	Half().turnControls->endTurnBtn->Click();
	EXPECT_FALSE(showsATurn());
	Play(EndTurnEvent{.playerNumber = own, .actionDenied = true});
	EXPECT_TRUE(showsATurn());

	// Time ran out before the player's wish arrived.
	Queue(EndTurnEvent{.playerNumber = own});
	// The real end comes first, so this refusal belongs to a turn that is already over and must
	// not revive it.
	Play(EndTurnEvent{.playerNumber = own, .actionDenied = true});
	EXPECT_FALSE(ownSign.IsActive());
	EXPECT_TRUE(Half().hasEndedTurn);
}

TEST_F(ClientUITest, ATurnThatRunsOutIsOverWhileItsAttacksAreShown)
{
	Queue(DelayEvent{.delayMilliseconds = 1000});
	Sim().localMatch = false;
	Sim().turnTimer = 0.1f;
	Sim().updateTurnTimer = true;
	// The timer runs out after 0.1 s, while the queue is held up for 1000 ms. At 300 ms the sign
	// must have changed without waiting for the queue.
	Wait(300ms);
	EXPECT_TRUE(Half().turnControls->activeOpponent->IsActive());
}

TEST_F(ClientUITest, TheBellGlowsOnlyWhenNothingUsefulIsLeft)
{
	EXPECT_TRUE(Half().turnControls->endTurnGlow->IsActiveInHierarchy());
	SaveScreenshot("nothing_left");
	OwnMonkey(CardId::Deckhand, 0);
	EnemyPlimp();
	// A monkey with a target is something left to do and puts the glow out. Automatic attacks
	// bring it back, since that monkey no longer needs the player, and a card that can be played
	// puts it out again.
	EXPECT_FALSE(Half().turnControls->endTurnGlow->IsActiveInHierarchy());
	Half().toggleAutoAttackBtn->SetIsOn(true);
	EXPECT_TRUE(Half().turnControls->endTurnGlow->IsActiveInHierarchy());
	Deal(CardId::Puffling);
	EXPECT_FALSE(Half().turnControls->endTurnGlow->IsActiveInHierarchy());
}

TEST_F(ClientUITest, AnOfferedCardHidesTheUnitBehindIt)
{
	const ObjectId monkey = OwnMonkey();
	player.MoveTo(PointerPlaces::OnTarget(monkey));
	Wait(300ms);
	EXPECT_TRUE(Half().hoverCards->GetHoverCard(monkey));
	Play(GivePlayerPreviewCardEvent{.playerNumber = Me().playerIndex, .cardObjectId = ObjectId(987), .cardId = CardId::Puffling});
	Wait(500ms);
	EXPECT_FALSE(Half().hoverCards->GetHoverCard(monkey));
}

TEST_F(ClientUITest, WhatIsHeldUpLiesOverTheCardOfAUnitAndWhatHasLandedDoesNot)
{
	const ObjectId monkey = OwnMonkey();
	player.MoveTo(PointerPlaces::OnTarget(monkey));
	Play(AddCardToOpponentHandEvent{.playerNumber = Opponent().playerIndex, .cardObjectId = ObjectId(988)});
	// A draw group with the higher queue is drawn on top. The unit's hover card is looked up anew
	// on each call and must exist, which is why the pointer stays on the monkey throughout.
	const auto liesOver = [&](const Cards::Card* card) {
		const auto queueOf = [](const Cards::Card* shown) { return shown->Object().FindBelow<DrawGroup>()->queue; };
		return queueOf(card) > queueOf(Half().hoverCards->GetHoverCard(monkey));
	};

	Queue(AddCardToPlayerHandEvent{.playerNumber = Me().playerIndex, .cardObjectId = ObjectId(987), .cardId = CardId::Puffling});
	Wait(700ms);
	EXPECT_TRUE(liesOver(Half().handUI->GetCard(ObjectId(987))));
	// At 700 ms the new card is held up; at 1400 ms it lies in the hand and must have given up its
	// higher queue.
	Wait(700ms);
	EXPECT_FALSE(liesOver(Half().handUI->GetCard(ObjectId(987))));

	Queue(OpponentPlayCardEvent{.playerNumber = Opponent().playerIndex,
		.cardObjectId = ObjectId(988),
		.cardId = CardId::UmbrellaGuard,
		.playFieldIndex = 3});
	const SceneObject& played = *Ui().opponentUI->playFieldUI->playedCardContainer;
	Wait(1400ms);
	EXPECT_TRUE(liesOver(played.FindBelow<Cards::Card>()));
	Wait(300ms);
	EXPECT_FALSE(liesOver(played.FindBelow<Cards::Card>()));
}

TEST_F(ClientUITest, ACardBringsThePlimptoniumThatItsHoverForetold)
{
	OwnMonkey(CardId::Auctioneer, 0);
	EnemyPlimp(), EnemyPlimp();
	const auto* stored = Half().heroUI->Object().FindBelow<VariableCurrentAndMaxPreviewable>();
	for (const CardId id :
		{CardId::Puffling, CardId::Staticling, CardId::HarbourDues, CardId::Clockmaker, CardId::BottledLightning}) {
		// The last one takes effect twice.
		if (id == CardId::BottledLightning)
			OwnMonkey(CardId::Glassblower, 1);
		// Starting from zero makes the amount after the play equal to the gain.
		Me().SetPlayerPlimptonium(0);
		const ObjectId card = Deal(id);
		player.MoveTo(PointerPlaces::OnHandCard(card));
		Wait(300ms);
		ASSERT_TRUE(Me().PlayerPlayCard(card, -1, {}, 3));
		const int gained = Me().hero->GetCurrentPlimptonium();
		EXPECT_GT(gained, 0);
		// The play went straight to the simulation and no frame has passed, so the text is still
		// the one from the hover. A gain of 2 needs a text that starts with 2/, which 25/ does
		// not.
		EXPECT_TRUE(stored->previewingText->GetText().starts_with(std::to_string(gained) + "/")) << ToString(id);
		Settle();
	}
}

TEST_F(ClientUITest, TheLessonsHandLeadsToTheSamePlaceHoweverLargeItsCardIs)
{
	const ObjectId card = Deal(CardId::PotScrubber);
	const MarkerData* marker = AllData::Get().allMarkerData.allMarkers.Find("LessonHand");
	Play(ShowMarkerEvent{.playerNumber = Me().playerIndex, .targetId = card, .markerId = marker->uniqueId});

	// The point at which it has all but vanished.
	const auto end = [&] {
		// The hand repeats its way. This first wait carries it past the vanishing point of the
		// round before, which would otherwise be read a second time.
		Wait(500ms);
		const SceneObject& hand = Find("lessonHand/hand");
		while (hand.GetComponent<CanvasGroup>()->alpha > 0.05f)
			Step();
		return InGameUI::GetActiveCamera()->WorldToScreenPoint(hand.WorldPosition()).XY();
	};
	constexpr float kPixels = 12;
	EXPECT_TRUE(Near(end(), PointerPlaces::OnMonkeySlot(2), kPixels));
	player.MoveTo(PointerPlaces::OnHandCard(card));
	// The hovered card is shown larger, which must not shift the place where the hand ends.
	EXPECT_TRUE(Near(end(), PointerPlaces::OnMonkeySlot(2), kPixels));
	SaveScreenshot("lesson_hand");

	OwnMonkey(CardId::PotScrubber, 2);
	EXPECT_TRUE(Near(end(), PointerPlaces::OnMonkeySlot(1), kPixels));
}

TEST_F(ClientUITest, ConcedingAsksFirst)
{
	Ui().ToggleOptions();
	Wait(500ms);
	Click("concedeBtn");
	Wait(500ms);
	EXPECT_FALSE(Me().HasLost() || Sim().matchEnded);
	Click("rightButton");
	WaitUntil([this] { return Ui().HasEnded(); }, 10s);
}

TEST_F(ClientUITest, NobodyIsAskedWhetherToConcedeAMatchThatIsOver)
{
	Half().concedeBtn->onClick();
	Wait(500ms);
	EXPECT_TRUE(MenuPopups::IsPopupActive());
	// The opponent gives up while the question is still open, so it has to close without an
	// answer.
	Opponent().PlayerConcede();
	Wait(2s);
	EXPECT_FALSE(MenuPopups::IsPopupActive());
	EXPECT_TRUE(Ui().HasEnded());
}

TEST_F(ClientUITest, ARefusedAttackAbilityOrConsumableEndsTheAction)
{
	constexpr int kPocketFirework = 1;
	Me().hero->AddConsumables({{.consumableId = kPocketFirework}});
	Settle();
	const int own = Me().playerIndex;

	Half().SetPerformingAction(true);
	Play(CancelAttackEvent{.playerNumber = own});
	EXPECT_FALSE(Half().IsPerformingAction());

	// The refusal before has cleared the flag, so it is set again for the next kind of record.
	Half().SetPerformingAction(true);
	Play(HeroStartUseAbilityEvent{.playerNumber = own, .actionDenied = true, .abilityIndex = 1});
	EXPECT_FALSE(Half().IsPerformingAction());

	Half().SetPerformingAction(true);
	Play(StartUseConsumableEvent{.playerNumber = own, .consumableId = Me().hero->consumables[0]->id, .actionDenied = true});
	EXPECT_FALSE(Half().IsPerformingAction());
}

TEST_F(ClientUITest, WhatTheOpponentNamesMayBeAnything)
{
	const int other = Opponent().playerIndex;
	Half().SetPerformingAction(true);
	// The two ends of the signed 16-bit range stand beside two small values. The ids and the index
	// may match nothing, and the refusals belong to the opponent, so the player's own action must
	// go on.
	for (const int value : {-32768, 0, 4, 32767}) {
		Queue(HeroStartUseAbilityEvent{
			.playerNumber = other, .targetId = ObjectId(value), .actionDenied = true, .abilityIndex = value});
		Queue(StartUseConsumableEvent{.playerNumber = other, .consumableId = ObjectId(value), .actionDenied = true});
		Play(HoveredOverCardEvent{.playerNumber = other, .cardObjectId = ObjectId(value)});
	}
	EXPECT_TRUE(Half().IsPerformingAction());
}

TEST_F(ClientUITest, AChoiceHoldsTheBellBackAndEndsWithTheMatch)
{
	constexpr int kAllButHovering = 58;
	const int own = Me().playerIndex;
	Queue(LockPlayerInputsEvent{.playerNumber = own, .inputLock = kAllButHovering});
	for (const CardId card : {CardId::GateWarden, CardId::NightWatch, CardId::Rainbowbelly})
		Queue(GivePlayerPreviewCardEvent{.playerNumber = own, .cardObjectId = ObjectId(900 + int(card)), .cardId = card});
	WaitUntilIdle();
	Sim().turnTimer = 9;
	Sim().updateTurnTimer = true;
	Wait(1s);

	const Button& bell = *Half().turnControls->endTurnBtn;
	// The bell does not react to the press, and the note has to tell the player why.
	player.Click(ScriptedPlayer::PositionOf(bell.Object()));
	EXPECT_FALSE(bell.IsInteractable());
	EXPECT_EQ(Half().refusalNote->reason->GetText(), "Make your choice first");
	for (const Cards::Card* card : Half().cardPreviewUI->GetCards()) {
		player.MoveTo(PointerPlaces::On(card->Object()));
		Wait(500ms);
		SaveScreenshot(fmt::format("choosing_{}", card->cardData->name));
	}

	Bridge().Concede();
	WaitUntil([this] { return Ui().HasEnded(); }, 10s);
	EXPECT_FALSE(Half().cardPreviewUI->IsPreviewingCards());
}

TEST_F(ClientUITest, AnOfferedCardIsPickedByAPressThatIsMeantForIt)
{
	const Vector2 onHand = PointerPlaces::OnHandCard(Deal(CardId::PotScrubber));
	Bridge().PlayCard(Deal(CardId::ChartTheSkies), 0, ObjectId::Default, 0);
	WaitUntil([this] { return Half().cardPreviewUI->GetCards().size() == 3; });
	Wait(200ms);
	const Vector2 onOffered = PointerPlaces::On(Half().cardPreviewUI->GetCards()[1]->Object());

	// The second half of a doubled click on an earlier offer, and a pointer that slides over the row.
	player.Click(onOffered);
	Wait(1s);
	player.Drag(onHand, onOffered);
	// Two gestures are checked at once: a click 200 ms after the offers came, and a drag that
	// began on the hand and ended on an offer. Had either picked a card, the list would be empty.
	// The plain click that follows does pick one.
	EXPECT_FALSE(Me().offeredCards.empty());
	player.Click(onOffered);
	EXPECT_TRUE(Me().offeredCards.empty());
}

TEST_F(ClientUITest, CardsThatComeToARestingPointerAreNoSignOfLife)
{
	const ObjectId card = Deal(CardId::PotScrubber);
	Deal(CardId::PotScrubber);
	// With the pointer parked 40 pixels beside the card's place, the hand shifts under it as cards
	// come in. Such hovers are not input, so after two turns without a move the player still gets
	// no more than the short time.
	player.MoveTo(PointerPlaces::OnHandCard(card) + Vector2{40, 0});
	for (int turn = 0; turn < 2; ++turn) {
		Me().PlayerEndTurn(true);
		WaitForOwnTurn();
	}
	EXPECT_LE(Sim().turnTimer, static_cast<float>(Me().hero->GetInt(VariableId::ShortTurnTime)));
}

using PreMatchTest = MatchScreenTest;

TEST_F(PreMatchTest, TheChosenCardIsSwapped)
{
	OpenMatch();
	Wait(1s);
	const PreMatch& preGame = *Ui().clientUI->preGame;
	const ObjectId first = Me().hand->cards[0]->id, second = Me().hand->cards[1]->id;
	EXPECT_FALSE(preGame.mulliganBtn->Object().IsActive());
	EXPECT_EQ(preGame.firstTurnText->GetText() == "You go first", Sim().startingPlayer == Me().playerIndex);

	player.Click(PointerPlaces::OnHandCard(first));
	player.Click(PointerPlaces::OnHandCard(second));
	Wait(500ms);
	SaveScreenshot("mulligan");
	Click("mulliganBtn");
	// The second press moves the choice from the first card to the second, so one card is
	// exchanged and not two.
	EXPECT_TRUE(Me().hand->HasCard(first));
	EXPECT_FALSE(Me().hand->HasCard(second));
}

TEST_F(PreMatchTest, UnderTheVeilTheHeroesTakeNoClicks)
{
	OpenMatch();
	Wait(1s);
	// The heroes are clicked before the match has begun, and neither the mute panel nor the emote
	// picker may open.
	for (const Simulation::Player* side : {&Me(), &Opponent()})
		player.Click(ScriptedPlayer::PositionOf(InGameUI::TryGetTarget(side->hero->id)->GetRoot("")));
	EXPECT_FALSE(Ui().emoteOptions->mutePanel->IsActive());
	EXPECT_FALSE(dynamic_cast<PlayerEmoteUI&>(*Ui().clientUI->emoteUI).emoteSelectPopup->IsActive());
}

TEST_F(PreMatchTest, AHeroTellsOfItsAbilitiesWithTheirCosts)
{
	OpenMatch(MatchSetup::Between(1, "Pyralis", "DreadPlimpArmouredCore"));
	Click("opponentHero/openButton");
	EXPECT_TRUE(IsHeard("click"));
	Wait(500ms);
	SaveScreenshot("hero_details");
	const HeroIntroduction& boss = *Ui().clientUI->preGame->opponentHero;
	EXPECT_EQ(
		boss.abilities[1]->cost->GetText(), std::to_string(Opponent().hero->GetInt(VariableId::SecondAbilityPlimptoniumCap)));
	Click("opponentHero/closeButton");
	EXPECT_TRUE(IsHeard("click"));
	EXPECT_FALSE(boss.popup->IsActive());
}

TEST_F(PreMatchTest, TheCountdownShowsWholeSecondsAndHidesWithoutATimer)
{
	OpenMatch();
	const Text& timer = *Ui().clientUI->preGame->mulliganTimer;
	Bridge().Stop();
	// Nothing else may report a time, or it would overwrite the ones given here.
	quickPlay->CleanUpServerAndBridge();
	Bridge().MulliganTimeChanged(75.9f);
	Step();
	// The fraction is cut off and not rounded: 75.9 becomes 75, which is 1:15, where rounding
	// would give 1:16.
	EXPECT_EQ(timer.GetText(), "1:15");
	Bridge().MulliganTimeChanged(-1);
	Step();
	EXPECT_FALSE(timer.Object().IsActive());
}

TEST(InputControllerTest, ALockHoldsOnlyWhenAllItsActionsAreLocked)
{
	using namespace InputController;
	SetInputLock(InputLockType::PlayCard);
	AddInputLock(InputLockType::HoverCard);
	EXPECT_TRUE(IsInputLocked(InputLockType::PlayCard | InputLockType::HoverCard));
	// EndTurn is not among the locked actions, so the pair as a whole counts as free.
	EXPECT_FALSE(IsInputLocked(InputLockType::PlayCard | InputLockType::EndTurn));
	SetInputLock(InputLockType::None);
	EXPECT_FALSE(IsInputLocked(InputLockType::PlayCard));
}

TEST(InputControllerTest, OnlyAFingerAimsAboveItself)
{
	using namespace InputController;
	InputFeed::MovePointer({0, Screen::Size().y});
	Input::Update();
	EXPECT_FLOAT_EQ(GetInputPositionNormalized(true).y, 1);
	SetPointingDevice(PointingDevice::Touch);
	// A finger aims 0.04 of the screen height above itself, and the result may pass 1 at the upper
	// edge. A call that passes false gets the plain position even for a finger.
	EXPECT_FLOAT_EQ(GetInputPositionNormalized(true).y, 1.04f);
	EXPECT_FLOAT_EQ(GetInputPositionNormalized(false).y, 1);
}

} // namespace
