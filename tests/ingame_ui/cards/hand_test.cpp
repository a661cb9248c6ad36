/*
 * Checks the hand of cards as a player meets it: the fan, hovering, refusals and picking from a
 * preview row. Tests deal cards into a real player half, move a simulated pointer over them and
 * let time pass so that poses settle. The bridge behind the half only counts what would be sent.
 * Card ids follow the order of dealing, so without removals a card's id is also its index.
 */
#include "ingame_ui/cards/card_fixture.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/input/input_controller.h"
#include "ingame_ui/units/hero_ui.h"
#include "simbridge/client/client_bridge.h"

namespace {

// Stands in for the connection to the server: it never times out and only counts the messages it
// is given.
class PickRecorder : public ClientBridge {
public:
	void Stop() override {}
	bool HasTimedOut() const override { return false; }

	int commands = 0;

protected:
	void Send(IServerMessage) override { ++commands; }
};

class HandTest : public CardViewTest {
protected:
	HandTest()
	{
		half.Init(bridge, 0, false, GameType::Training).Result();
		Step();
	}

	void Deal(int count)
	{
		constexpr std::array kNames = {"Hailstone", "Lamplighter", "FallingFlowerpot", "DoubleRedPlimp", "MotherMonsoon"};
		// The id is the size of the hand so far, so a second deal continues the numbering, while
		// the names start over. In a deal of eight, cards 5 to 7 repeat the names of 0 to 2.
		for (int index = 0; index < count; ++index)
			hand.AddCard(Build(kNames[index % kNames.size()], {}, static_cast<int>(hand.GetCards().size())));
		Wait(1s);
	}

	Cards::Card& CardAt(int index) const { return *hand.GetCards().at(index); }
	Vector2 PlaceOf(int index) const { return OnScreen(CardAt(index).Object()); }
	// Hovering lifts the graphics while the card's own object keeps its place in the fan, so the
	// distance between the two tells whether it is raised.
	bool IsRaised(int index) const { return OnScreen(*CardAt(index).graphics).y > PlaceOf(index).y + 80; }

	// Has to be declared before the half and the hand: the members are initialised in this order,
	// and the hand is taken from the half.
	std::shared_ptr<PickRecorder> bridge = std::make_shared<PickRecorder>();
	PlayerUI& half = *Templates::Instantiate("match/half").GetComponent<PlayerUI>();
	HandUI& hand = *half.handUI;
};

TEST(HandTransform, EasesAtTheSpeedOfItsDistanceAndStopsExactly)
{
	const HandTransform target = {{4, 0, 0}, Quaternion::FromEuler({0, 0, 90}), {2, 2, 2}};
	HandTransform pose = HandTransform{}.EasedTowards(target, 0.2f, 0.02f);
	// One frame of 0.02 out of 0.2 covers a tenth of the distance: 4 * 0.1 = 0.4.
	EXPECT_NEAR(pose.position.x, 0.4f, 1e-4f);

	for (int frame = 0; frame < 40; ++frame)
		pose = pose.EasedTowards(target, 0.2f, 0.02f);
	// Covering a tenth of the rest in each frame would still leave about 0.05 after 41 frames, so
	// an exact match needs the pose to be set onto its target at the end.
	EXPECT_EQ(pose.position, target.position);
	EXPECT_EQ(pose.scale, target.scale);
	EXPECT_NEAR(Angle(pose.rotation, target.rotation), 0, 0.1f);
}

TEST_F(HandTest, TheFanNarrowsItsStepsToKeepItsWidth)
{
	hand.maxCardAngle = 15;
	hand.totalHandAngle = 40;
	const auto tiltOf = [&](int index) { return Angle(CardAt(index).Object().WorldRotation(), hand.Object().WorldRotation()); };

	Deal(2);
	// Two cards stand a full step of 15 apart, half of it on each side.
	EXPECT_NEAR(tiltOf(0), 7.5f, 0.1f);

	Deal(2);
	// Four cards at 15 apart would be too wide, so the step shrinks to 40 / 4 = 10, which gives
	// tilts of 15 and 5 on each side of the middle.
	EXPECT_NEAR(tiltOf(0), 15, 0.1f);
	EXPECT_NEAR(tiltOf(2), 5, 0.1f);
	EXPECT_LT(PlaceOf(0).x, PlaceOf(1).x);
	// The outer two lie evenly about the middle of the screen at 640, so their places add up to
	// 1280.
	EXPECT_NEAR(PlaceOf(0).x + PlaceOf(3).x, 1280, 2);
}

TEST_F(HandTest, SweepingAlongAFullHandRaisesEachCardOnceAndInTurn)
{
	Deal(8);
	std::vector<int> raised;
	hand.onHoveredCard.Add([&](Cards::Card& card) { raised.push_back(card.id.value); });

	// Small steps of 6 pixels let the pointer cross every card. It ends at 1194, beyond the last
	// one, which then has to sink again.
	for (float x = 150; x < 1200; x += 6)
		player.MoveTo({x, 70});
	Wait(1s);

	EXPECT_EQ(raised, (std::vector{0, 1, 2, 3, 4, 5, 6, 7}));
	EXPECT_FALSE(IsRaised(7));
}

TEST_F(HandTest, ACardShowsItsRulesOnlyWhereTheyCanBeRead)
{
	Deal(3);
	half.cardPreviewUI->AddCard(Build("Hailstone", {}, 9));
	player.MoveTo(PlaceOf(1));
	Wait(500ms);
	const auto showsRules = [](const Cards::Card& card) { return card.descriptionText->Object().IsActive(); };
	EXPECT_FALSE(showsRules(CardAt(0)));
	EXPECT_TRUE(showsRules(CardAt(1))) << "raised";
	EXPECT_TRUE(showsRules(*half.cardPreviewUI->GetCards().front())) << "offered as a choice";
}

TEST_F(HandTest, ALockedPoseAndTheHoverLockBothKeepACardDown)
{
	Deal(3);
	InputController::SetInputLock(InputLockType::HoverCard);
	player.MoveTo(PlaceOf(1));
	Wait(500ms);
	EXPECT_FALSE(IsRaised(1));

	// The pointer need not move again.
	InputController::SetInputLock(InputLockType::None);
	Wait(500ms);
	EXPECT_TRUE(IsRaised(1));

	const HandTransform holder = HandTransform::Of(*half.playCardHolderLeft);
	// The pointer is still over the raised card, so this also shows that a locked pose wins over
	// hovering.
	CardAt(1).handSpacer->SetLockedPosition(holder);
	Wait(500ms);
	EXPECT_TRUE(Near(CardAt(1).graphics->WorldPosition(), holder.position));
}

TEST_F(HandTest, ACardThatLeavesUnderThePointerEndsItsHover)
{
	Deal(1);
	// The hand outlives this test, and goes on reporting while it is taken down.
	const auto left = std::make_shared<int>();
	hand.offHoveredCard.Add([left](Cards::Card&) { ++*left; });
	player.MoveTo(PlaceOf(0));

	// The pointer doesn't move, so the end of the hover has to come from the removal itself, and
	// exactly once.
	hand.RemoveCard(CardAt(0));
	EXPECT_EQ(*left, 1);
	EXPECT_FALSE(hand.GetCard(ObjectId(0)));
}

TEST_F(HandTest, PlayableCardsGlowAndTheOthersSayWhyNot)
{
	Deal(8);
	// Cards 2 and 7 are the same card, so gold equal to its cost makes both affordable.
	half.heroUI->AddOrUpdateVariable(VariableId::CurrentGold, CardAt(2).cardData->StartingValue(VariableId::CostToPlayCard));
	half.heroUI->AddOrUpdateVariable(VariableId::PlimpLimit, 8);
	half.availableActions.playCards = {
		{.id = ObjectId(0), .valid = true, .enoughGold = true},
		{.id = ObjectId(2), .enoughGold = true, .requiresATarget = true},
		{.id = ObjectId(3), .valid = true, .enoughGold = true},
		{.id = ObjectId(4)},
		{.id = ObjectId(7)},
	};
	hand.UpdateHand();
	const auto reasonOf = [&](int index) -> std::string {
		// Leaves the hand first, so that each card is hovered afresh and no earlier reason is
		// read.
		player.MoveTo({640, 500});
		player.MoveTo(PlaceOf(index));
		Wait(400ms);
		const QM_TextUI& text = *CardAt(index).refusalText;
		return text.Object().IsActiveInHierarchy() ? text.GetText() : "";
	};
	const LocalizationManager& texts = LocalizationManager::Instance();

	EXPECT_TRUE(CardAt(0).animator->GetBool("CardPlayable"));
	EXPECT_FALSE(CardAt(2).animator->GetBool("CardPlayable"));
	EXPECT_EQ(reasonOf(0), "");
	EXPECT_EQ(reasonOf(2), texts.GetText("Refusal.NoTarget"));
	// The records for 4 and 7 differ only in their ids. The reason differs because 7 can be paid
	// for with the hero's gold and 4 can't.
	EXPECT_EQ(reasonOf(4), texts.GetText("Refusal.NoGold"));
	EXPECT_EQ(reasonOf(7), texts.GetText("Refusal.NotNow"));
	EXPECT_FALSE(CardAt(4).animator->GetBool("CanAfford"));
	EXPECT_TRUE(CardAt(7).animator->GetBool("CanAfford"));
	SaveScreenshot("hand");
}

TEST_F(HandTest, APreviewCardIsPickedOnceAndARowStaysOnTheScreen)
{
	CardPreviewUI& row = *half.cardPreviewUI;
	for (int id = 0; id < 8; ++id)
		row.AddCard(Build("Hailstone", {}, id));
	Wait(1s);
	const Vector2 first = OnScreen(row.GetCard(ObjectId(0))->Object());
	EXPECT_GT(first.x, 70);

	// The second click lands before the first pick has been answered and must not send another
	// command.
	player.Click(first);
	player.Click(first);
	Wait(300ms);
	EXPECT_EQ(bridge->commands, 1);
	SaveScreenshot("preview");

	// It leaves for the hand from under the pointer, which does not raise it there.
	Cards::Card& picked = *row.GetCard(ObjectId(0));
	// Both steps run in one posted call, so no frame passes in which the card belongs to neither
	// row nor hand.
	FrameLoop::Post([&] {
		row.RemoveCard(picked);
		hand.AddCard(picked);
	});
	Step();
	EXPECT_FALSE(picked.handSpacer->IsHovered());
}

} // namespace
