/*
 * Shows messages, lesson texts and drag hints in a running match and checks how presses, side
 * panels, a concession and grabbed cards act on them. The messages come from a small set of test
 * data added to the shipped data. Messages run through the event queue, so the screen is not idle
 * until the last one has been tapped away: a tap first completes a text that is still rolling, and
 * the next one goes on.
 */
#include "data/all_data.h"
#include "data/card_id.h"
#include "data/game_data.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/panels/message_display.h"
#include "ingame_ui/panels/tutorial_guide.h"
#include "ingame_ui/units/hero_ui.h"
#include "simbridge/events/all_events.h"
#include "support/game/sent_events.h"
#include "support/screen/match_screen_test.h"

namespace {

constexpr int kGreeting = 9001, kAnswer = 9002, kBlank = 9003;

class MessagesTest : public MatchScreenTest {
protected:
	// The body runs after the members are built, so the match starts with the test messages
	// already in place.
	MessagesTest() { StartMatch(); }
	// Closes the screen before the member data is destroyed, so no message outlives the data it
	// came from.
	~MessagesTest() override { CloseScreen(); }

	static std::string ShownTitle() { return Find<Text>("messageGroups/titleText").GetText(); }
	void Tap() { player.Click({640, 60}); }

	// The unique ids must match the constants above. The blank message has neither title nor
	// description, for the case of an empty lesson.
	const GameData data{R"({
		"Greeting": {"kind": "Message", "uniqueId": 9001, "position": "TopLeftTitle", "messageTitleKey": "Harrow.Name",
			"messageDiscriptionKey": "Harrow.Description", "leftActorIcon": "pictures/heroes/Harrow/figure.svg"},
		"Answer": {"kind": "Message", "uniqueId": 9002, "position": "BottomRightTitle", "messageTitleKey": "Pyralis.Name",
			"messageDiscriptionKey": "Pyralis.Description", "rightActorIcon": "pictures/heroes/Pyralis/figure.svg"},
		"Blank": {"kind": "Message", "uniqueId": 9003}
	})",
		GameData::Shipped()};
};

} // namespace

TEST_F(MessagesTest, APressCompletesTheTextAndTheNextGoesOn)
{
	player.MoveTo({640, 400});
	// The button goes down before the message appears and stays down, so this press belongs to the
	// game and not to the message.
	player.Press();
	Queue(ShowMessageEvent{{kGreeting, kAnswer}});
	Wait(3s);
	SaveScreenshot("message");
	EXPECT_TRUE(InputController::IsInputLocked(InputLockType::InGameUI));
	player.Release();
	Step();
	// The lock ends with the old press while the message stays where it was.
	EXPECT_FALSE(InputController::IsInputLocked(InputLockType::InGameUI));
	EXPECT_EQ(ShownTitle(), "Harrow") << "the press that was held does not count";

	// Pressed and released within one frame.
	InputFeed::Press();
	InputFeed::Release();
	Step(2);
	EXPECT_EQ(ShownTitle(), "Pyralis");

	// The first tap only completes the text, so the message is still up and the screen busy. The
	// second tap closes it.
	Tap();
	SaveScreenshot("answer");
	EXPECT_FALSE(Find<TextRoller>("messageGroups/descriptionText").textStarted);
	EXPECT_FALSE(Ui().IsIdle());
	Tap();
	WaitUntilIdle();
	EXPECT_FALSE(Ui().messageObject->Object().IsActive());
}

TEST_F(MessagesTest, APressOnASidePanelBelongsToIt)
{
	Queue(ShowMessageEvent{{kGreeting, kAnswer}});
	// Long enough for the text to finish, so a single press that leaked through from a panel would
	// already bring up the next title.
	Wait(10s);
	for (const char* button : {"optionsButton", "optionsPanel/music", "optionsPanel/closeButton"}) {
		Click(button);
		Wait(500ms);
		EXPECT_EQ(ShownTitle(), "Harrow") << button;
		SaveScreenshot("options_over_message");
	}
	Tap();
	EXPECT_EQ(ShownTitle(), "Pyralis");
	// The second message has just begun to roll, so it takes one tap to complete it and another to
	// close it.
	Tap();
	Tap();
	WaitUntilIdle();
}

TEST_F(MessagesTest, NobodyKeepsThePlayerAfterAConcession)
{
	Queue(ShowMessageEvent{{kGreeting, kAnswer}});
	// A second event waits in the queue, so closing only the message on show would bring up
	// another after the concession.
	Queue(ShowMessageEvent{{kAnswer}});
	Wait(2s);
	for (const char* button : {"optionsButton", "concedeBtn", "rightButton"}) {
		Click(button);
		Wait(500ms);
	}
	WaitUntil([this] { return Ui().HasEnded(); }, 10s);
	EXPECT_FALSE(Ui().messageObject->Object().IsActive());
}

// By the screen, because the rules may run on another machine.
TEST_F(MessagesTest, EachThatIsShownIsReported)
{
	// Has to exist before the first message is shown in order to hear of it.
	const SentEvents sent;
	Play(UpdateTutorialTextEvent{kGreeting});
	Queue(ShowMessageEvent{{AllData::Get().allMessageData.allMessages.Find("Tutorial_PlimpAttack")->uniqueId, kAnswer}});
	// Two frames without a tap: both messages of the event are reported, although the player has
	// not gone on to the second.
	Step(2);

	std::string shown;
	for (const AnalyticsColumns& report : sent.Named("PopupSummoned"))
		shown += *report.Find("message") + " ";
	EXPECT_EQ(shown, "Greeting Tutorial_PlimpAttack Answer ");
	EXPECT_EQ(sent.CountOf("ftue_tutorial_1_turn_end"), 1u);
}

TEST_F(MessagesTest, NoMessagesLockNothing)
{
	const LogCapture log;
	// An event without messages has nothing the player could tap away, so a lock taken for it
	// would stay. It leaves one line in the log instead.
	Play(ShowMessageEvent{});
	EXPECT_EQ(log.Count("message data"), 1);
	EXPECT_FALSE(InputController::IsInputLocked(InputLockType::InGameUI));
}

TEST_F(MessagesTest, HoldingTheAwaitedCardChangesTheLesson)
{
	const TutorialGuide& guide = *Ui().tutorial;
	// Raises the grab signal directly, with no card in the pointer, and returns the lesson text
	// that follows from it.
	const auto grab = [&](CardId card) {
		Ui().clientUI->onGrabbedCard(card);
		return guide.tutorialInfoText->GetText();
	};
	Play(UpdateTutorialTextEvent{kGreeting});
	Play(TutorialMessageMarkersEvent{.messageId = kAnswer, .cardId = CardId::PinkPlimp});
	// Another card leaves the lesson as it is, the awaited one switches it to the marked message,
	// and letting go brings the first text back.
	EXPECT_EQ(grab(CardId::RedPlimp), "Harrow");
	EXPECT_EQ(grab(CardId::PinkPlimp), "Pyralis");
	Ui().clientUI->onReleasedCard();
	EXPECT_EQ(guide.tutorialInfoText->GetText(), "Harrow");

	// Without the markers even the card that was awaited changes nothing, and an empty lesson
	// hides its panel.
	Play(TutorialRemoveMessageMarkersEvent{});
	Play(UpdateTutorialTextEvent{kBlank});
	EXPECT_EQ(grab(CardId::PinkPlimp), "");
	EXPECT_TRUE(guide.tutorialInfo->GetBool("Hide"));
}

TEST_F(MessagesTest, DragHintsComeUntilTheyAreHidden)
{
	const ObjectId from = Ui().clientUI->heroUI->GetId(), to = Ui().opponentUI->heroUI->GetId();
	// A reference to the container's own list, so the later checks see hints come and go.
	const auto& hints = Ui().tutorial->dragAnimContainer->Children();
	// Nothing on the screen has the id 5000, so there is no end point and no hint.
	Play(ShowDragAnimationEvent{from, ObjectId(5000)});
	EXPECT_TRUE(hints.empty());

	Play(UpdateTutorialTextEvent{kGreeting});
	Play(ShowDragAnimationEvent{from, to});
	// Just past one interval, by 0.3 seconds, so one hint is there and a second is not yet due.
	Wait(FromSeconds(Ui().tutorial->dragAnimTemplate->delayBetween + 0.3));
	SaveScreenshot("drag_hint");
	EXPECT_EQ(hints.size(), 1u);

	Play(HideDragAnimationEvent{from});
	// Another whole interval must pass without a new hint, which shows that the repetition has
	// stopped as well.
	Wait(FromSeconds(Ui().tutorial->dragAnimTemplate->delayBetween));
	EXPECT_TRUE(hints.empty());
}
