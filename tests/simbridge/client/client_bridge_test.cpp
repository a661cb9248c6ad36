/*
 * Hands messages straight to a local client bridge, with no network between, and checks what comes
 * out: the order of queued events, the clocks that run on between reports, and the name announced
 * for the opponent. Time passes where a test steps frames by hand. The name tests share a fixture
 * whose look-up stays pending until the test settles it, so they can look at the bridge before,
 * during and after the wait.
 */
#include "data/game_data.h"
#include "simbridge/events/all_events.h"
#include "simbridge/server/local_bridges.h"
#include "support/support.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// All events go in before the first is popped, so the result shows the queue's own order and not
// that of arrival.
std::vector<SimEventType> QueueAfter(std::initializer_list<SimEventPtr> events)
{
	LocalClientBridge bridge;
	for (const SimEventPtr& event : events)
		bridge.ReceiveNewEventMessage(event);
	std::vector<SimEventType> types;
	while (const SimEventPtr event = bridge.TryPopMessage())
		types.push_back(event->Type());
	return types;
}

struct FakeNames : ClientServices {
	// The brackets tell a translated key apart from a name that was looked up.
	std::string GetText(const std::string& locsKey) const override { return "<" + locsKey + ">"; }
	Task<std::string> GetAppropriateDisplayName(std::string) override { return lookUp.GetTask(); }

	// While this is unset the look-up stays pending, which is how a time-out is brought about.
	TaskCompletionSource<std::string> lookUp;
};

struct OpponentName : testing::Test {
	OpponentName()
	{
		bridge->OnConnectionEstablished.Add([this](const ConnectionNotice& notice) { announced.push_back(notice.opponentName); });
	}

	void Meet(std::string opponent, std::vector<CosmeticId> cosmetics = {})
	{
		bridge->HandleMessage(ConnectionEstablishedMessage{true, "match", 1, opponent, HeroId::Harrow, cosmetics});
	}

	const GameData data{R"({
		"NameDeckhand": {"kind": "NameCosmeticObject", "titleLocs": "Deckhand"},
		"HarrowArt": {"kind": "HeroArtData", "heroName": "Captain"},
		"Harrow": {"kind": "Hero", "heroArtData": "HarrowArt"}
	})"};
	std::shared_ptr<FakeNames> names = std::make_shared<FakeNames>();
	// Must stay below names, as members are built in the order they are declared and this one
	// takes names.
	std::shared_ptr<ClientBridge> bridge = std::make_shared<LocalClientBridge>(names);
	std::vector<std::string> announced;
};

} // namespace

TEST(EventQueue, CriticalRecordsOvertakeAndAConcessionClearsTheWay)
{
	using enum SimEventType;
	const SimEventPtr plain = MakeSimEvent(DelayEvent{});
	const SimEventPtr rewards = MakeSimEvent(EndMatchRewardsEvent{});
	const SimEventPtr conceded = MakeSimEvent(EndMatchEvent{.hasConceded = true});

	// A critical event goes to the very front, so of two the later comes out first: the emote
	// overtakes the hover, which had overtaken the delay.
	EXPECT_THAT(QueueAfter({plain, MakeSimEvent(HoveredOverCardEvent{}), MakeSimEvent(PlayEmoteEvent{.isCritical = true})}),
		ElementsAre(PlayEmote, HoveredOverCard, Delay));
	// A concession drops the waiting delays but keeps the rewards, which then follow the end of
	// the match. Without a concession the end waits its turn, as the last case shows.
	EXPECT_THAT(QueueAfter({plain, rewards, plain, conceded}), ElementsAre(EndMatch, EndMatchRewards));
	EXPECT_THAT(QueueAfter({plain, conceded}), ElementsAre(EndMatch));
	EXPECT_THAT(QueueAfter({plain, MakeSimEvent(EndMatchEvent{})}), ElementsAre(Delay, EndMatch));
}

TEST(ClientTimers, RunOnInRealTimeBetweenReports)
{
	LocalClientBridge bridge;
	EXPECT_EQ(bridge.GetTurnTime(), 0);

	// Stopped game time must not stop these clocks. After 40 real seconds the turn has 50 - 40 =
	// 10 left, the map time ends at 0 instead of -10, the reported -7 reads as -1, and the total
	// counts up to 45.
	Clock::SetTimeScale(0);
	bridge.HandleMessage(TurnTimeMessage{50});
	bridge.HandleMessage(MapTimeMessage{30});
	bridge.HandleMessage(MulliganTimeMessage{-7});
	bridge.HandleMessage(TotalGameTimeMessage{5});
	FrameLoop::Step(40s);
	EXPECT_EQ(bridge.GetTurnTime(), 10);
	EXPECT_EQ(bridge.GetMapTime(), 0);
	EXPECT_EQ(bridge.GetMulliganTime(), -1);
	EXPECT_EQ(bridge.GetTotalGameTime(), 45);

	// NaN compares false with any number, so this also fails if NaN is handed through.
	for (const float wild : {INFINITY, NAN}) {
		bridge.HandleMessage(MulliganTimeMessage{wild});
		EXPECT_LE(bridge.GetMulliganTime(), 1e6f) << "cannot be shown in whole seconds";
	}
}

TEST_F(OpponentName, ComesFromACosmeticOrTheAIsHeroAtOnce)
{
	// The name cosmetic is found behind an avatar. Without cosmetics the name comes from the
	// hero's art. No frame is stepped, so both must be announced within the call.
	Meet(SimBridge::PlayerInfo::kAiVessaId, {CosmeticId::AvatarBaseScout, CosmeticId::NameDeckhand});
	Meet(SimBridge::PlayerInfo::kAiVessaId);
	EXPECT_THAT(announced, ElementsAre("<Deckhand>", "<Captain>"));
}

TEST_F(OpponentName, OfAPersonIsLookedUp)
{
	names->displayName = "Ada";
	Meet("bo");
	EXPECT_EQ(bridge->GetPlayerName(0), "Player");
	EXPECT_EQ(bridge->GetPlayerVessaId(0), "bo");

	names->lookUp.SetResult("Bo");
	StepFrames(1);
	EXPECT_THAT(announced, ElementsAre("Bo"));
	EXPECT_EQ(bridge->GetPlayerName(0), "Bo");
	EXPECT_EQ(bridge->GetPlayerName(1), "Ada");
}

TEST_F(OpponentName, IsTheHerosAfterATimeOutOrAnyFailure)
{
	const LogCapture log;
	Meet("bo");
	// 4.9 seconds are too few and 5.1 enough, which puts the limit at about five seconds.
	StepFor(4900ms);
	EXPECT_THAT(announced, ElementsAre());
	StepFor(200ms);

	// A failed look-up ends in the same fallback as the time-out, and the log tells the two apart.
	names->lookUp.SetFailure(std::make_exception_ptr(std::logic_error("Broken")));
	Meet("bo");
	StepFrames(1);
	EXPECT_THAT(announced, ElementsAre("<Harrow.Name>", "<Harrow.Name>"));
	EXPECT_THAT(log.Messages(LogSeverity::Error),
		ElementsAre("Failed downloading player names! Timed out...", "Failed downloading player names! Broken"));
}
