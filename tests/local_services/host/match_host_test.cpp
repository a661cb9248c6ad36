#include "local_services/host/exhibition_match.h"
#include "local_services/host/host_fixture.h"
#include "support/hex.h"

using enum ServerMessageType;

namespace {

// A record of nearly the largest size, for ada alone.
const SimEventPtr kLargeRecord = MakeSimEvent(PlayerStartPickingTargets{.availableTargets = std::vector<ObjectId>(8000)});

} // namespace

TEST_F(Host, TwoClientsPlayARealMatchThatAThirdCannotDisturb)
{
	GameData::Shipped().Install();
	deck = StarterDecks().at(0);
	Client& bo = Join("bo");
	Client& ada = Join("ada");
	ada.plays = bo.plays = true;
	ASSERT_TRUE(RunUntilSeen<EndTurnEvent>(ada));
	EXPECT_EQ(bo.bridge->GetClientPlayerNumber(), 1);

	WirePeer third(host.Port());
	third.Send({JoinAs("ada"), PlayerInfoMessage{MakeSetup("ada")}, PlayerConcedeMessage{}});
	EXPECT_EQ(third.LastWords(), ServerFull);
	EXPECT_EQ(third.received.size(), 1u);

	ASSERT_TRUE(RunUntil([&] { return session->HasMatchEnded(); }, 2h));
	for (const Client& client : clients) {
		ASSERT_TRUE(RunUntilSeen<EndMatchRewardsEvent>(client));
		EXPECT_NE(client.Last<OpponentPlayCardEvent>(), nullptr);
		EXPECT_EQ(client.Last<EndMatchEvent>()->hasConceded, client.Last<EndMatchEvent>()->wasDeckOut);
	}
	EXPECT_EQ(log.Count("[ERROR]"), 0);

	clients.clear();
	EXPECT_TRUE(RunUntil([&] { return host.MatchCount() == 0; }));
}

TEST_F(Host, RefusesWhoeverHasNoSeat)
{
	JoinMatchMessage older = JoinAs("ada");
	--older.buildNumber;
	const std::pair<IServerMessage, ServerMessageType> cases[] = {
		{older, VersionMismatch},
		{JoinAs("ada", "no such match"), ServerFull},
		{JoinAs("eve"), ServerFull},
		{PlayerInfoMessage{MakeSetup("ada")}, ServerFull},
	};
	for (const auto& [firstWords, refusal] : cases) {
		WirePeer peer(host.Port());
		peer.Send({firstWords});
		EXPECT_EQ(peer.LastWords(), refusal);
	}
	EXPECT_FALSE(session->HasPlayerJoined());
}

TEST_F(Host, TakesAccountAndAIFlagFromTheSeatAndDropsUnknownCosmetics)
{
	PlayerInfo forged = MakeSetup(PlayerInfo::kAiVessaId);
	forged.isAIControlled = true;
	forged.activeCosmetics = {CosmeticId{0x1BFF}, CosmeticId{1000}};
	const WirePeer peer = BeginByHand(forged);
	EXPECT_EQ(session->matchSimulator->playerInfos[0].vessaId, "ada");
	EXPECT_FALSE(session->matchSimulator->localMatch);
	EXPECT_TRUE(session->playerInfos[0]->activeCosmetics.empty());
}

TEST_F(Host, ASeatLeftBeforeTheStartIsFreeAgain)
{
	Join("ada");
	ASSERT_TRUE(PollUntil([&] { return session->playerInfos[0].has_value(); }));
	clients.clear();
	ASSERT_TRUE(PollUntil([&] { return !session->HasPlayerJoined(); }));

	Join("bo");
	EXPECT_TRUE(RunUntilSeen<StartTurnEvent>(Join("ada")));
}

TEST_F(Host, ACutConnectionLosesTheMatchAndCannotComeBack)
{
	Client& ada = Join("ada");
	Client& bo = Join("bo");
	ASSERT_TRUE(RunUntilSeen<StartTurnEvent>(bo));
	ada.bridge->Stop();
	ExpectWinsByDisconnect(bo);

	WirePeer again(host.Port());
	again.Send({JoinAs("ada")});
	EXPECT_EQ(again.LastWords(), PlayerDisconnected);
	ExpectServesAnotherMatch();
}

TEST_F(Host, AClientThatFallsSilentInHalfAFrameTimesOut)
{
	WirePeer ada = BeginByHand(MakeSetup("ada"));
	const Bytes concession = ada.Framed({PlayerConcedeMessage{}});
	ada.socket->Send(std::span(concession).first(6));
	RunFor(14s);
	EXPECT_FALSE(silentSeat->HasTimedOut());

	ExpectWinsByDisconnect(clients.back());
	EXPECT_EQ(ada.LastWords(), Timeout);
}

TEST_F(Host, WhoeverSendsCommandsIsThereAlsoWhenTheAnswersAreLate)
{
	WirePeer ada = BeginByHand(MakeSetup("ada"));
	for (int command = 0; command < 3; ++command) {
		RunFor(12s);
		ada.Send({HoveredOverCardMessage{}});
	}
	EXPECT_FALSE(silentSeat->HasTimedOut());
}

TEST_F(Host, ALineThatStandsStillForElevenSecondsIsForgivenAlsoAtTheStart)
{
	WirePeer ada = MeetByHand(MakeSetup("ada"));
	size_t answered = 0;
	const auto answer = [&] {
		for (ada.Read(); answered < ada.received.size(); ++answered) {
			if (const auto* ping = std::get_if<PingMessage>(&ada.received[answered].message))
				ada.Send({PongMessage{ping->id}});
		}
	};
	RunFor(11s);
	EXPECT_FALSE(session->HasMatchStarted() || clients.back().bridge->HasTimedOut());
	EXPECT_TRUE(RunUntil([&] { return answer(), session->HasMatchStarted(); }, 5s));

	for (int outage = 0; outage < 3; ++outage) {
		RunFor(11s);
		RunUntil([&] { return answer(), false; }, 5s);
	}
	EXPECT_FALSE(silentSeat->HasTimedOut() || clients.back().bridge->HasTimedOut());
}

TEST_F(Host, WhoeverAnswersOnlyLateKeepsNobodyWaitingAtTheStart)
{
	WirePeer ada = MeetByHand(MakeSetup("ada"));
	std::optional<int> unanswered;
	size_t seen = 0;
	const auto answerLate = [&] {
		for (ada.Read(); seen < ada.received.size(); ++seen) {
			const auto* ping = std::get_if<PingMessage>(&ada.received[seen].message);
			if (ping && unanswered)
				ada.Send({PongMessage{*unanswered}});
			if (ping)
				unanswered = ping->id;
		}
	};
	EXPECT_TRUE(RunUntil([&] { return answerLate(), session->IsShutdown(); }, 17s));
}

TEST_F(Host, WhoeverPlaysTheAIMayStopTheGameForAMinute)
{
	const auto lone = sessions.emplace_back(
		host.OpenMatch({"alone", GameInfo::FakeRankedDuel, {{"ada"}, SeatBooking::ForAI(MakeSetup("ai"))}}));
	WirePeer ada(host.Port());
	ada.Send({JoinAs("ada", "alone"), PlayerInfoMessage{MakeSetup("ada")}});
	PollUntil([&] { return ada.Read() > 0; });
	ada.Send({PongMessage{std::get<PingMessage>(ada.received.at(0).message).id}, PlayerReadyMessage{}});
	ASSERT_TRUE(PollUntil([&] { return lone->HasMatchStarted(); }));
	silentSeat = lone->playerBridges[0].get();

	RunFor(50s);
	EXPECT_FALSE(silentSeat->HasTimedOut());
	RunFor(30s);
	EXPECT_EQ(ada.LastWords(), Timeout);
}

TEST_F(Host, ASeatThatNeverAnswersAtTheStartEndsTheMatchForTheOther)
{
	WirePeer ada(host.Port());
	ada.Send({JoinAs("ada"), PlayerInfoMessage{MakeSetup("ada")}});
	bool told = false;
	Join("bo").bridge->OnDisconnect.Add([&] { told = true; });
	PollUntil([&] { return session->HasBothPlayerInfos(); });
	silentSeat = session->playerBridges[0].get();

	EXPECT_TRUE(RunUntil([&] { return told; }));
	EXPECT_FALSE(session->HasMatchStarted());
	EXPECT_EQ(host.MatchCount(), 0u);
}

TEST_F(Host, NobodyWaitsForEver)
{
	WirePeer halfJoined(host.Port());
	const Bytes join = halfJoined.Framed({JoinAs("bo")});
	halfJoined.socket->Send(std::span(join).first(join.size() - 1));
	WirePeer alone(host.Port());
	alone.Send({JoinAs("ada"), PlayerInfoMessage{MakeSetup("ada")}});
	PollUntil([&] { return session->HasPlayerJoined(); });

	StepFor(MatchHost::kJoinTimeout + 1s, 1s);
	EXPECT_EQ(halfJoined.LastWords(), Timeout);
	StepFor(session->services->serverSettings.maxStartWaitTimePrivateMatch, 1s);
	EXPECT_EQ(alone.LastWords(), Timeout);
}

TEST_F(Host, ASlowReaderLosesNothing)
{
	constexpr int kRecords = 60;
	Client& ada = Join("ada");
	ASSERT_TRUE(RunUntilSeen<StartTurnEvent>(Join("bo")));
	for (int count = 0; count < kRecords; ++count)
		session->SendSimEventToPlayers(kLargeRecord);

	EXPECT_TRUE(RunUntil([&] { return std::ranges::count(ada.seen, kLargeRecord->Type(), &ISimEvent::Type) == kRecords; }));
	EXPECT_FALSE(session->playerBridges[0]->HasTimedOut());
	EXPECT_EQ(log.Count("[ERROR]"), 0);
}

TEST_F(Host, AClientThatStopsReadingIsDroppedBeforeItFillsTheMemory)
{
	const WirePeer ada = BeginByHand(MakeSetup("ada"));
	for (int sent = 0; sent < 10'000 && !silentSeat->HasTimedOut(); ++sent) {
		session->SendSimEventToPlayers(kLargeRecord);
		FrameLoop::Step({});
	}
	EXPECT_EQ(log.Count("does not read"), 1);
	ExpectWinsByDisconnect(clients.back());
}

TEST_F(Host, AClientThatKeepsSendingDamageIsDropped)
{
	WirePeer ada = BeginByHand(MakeSetup("ada"));
	for (int count = 0; count <= RemoteServerBridge::kDamageTolerated; ++count) {
		ada.socket->Send(FromHex("99"));
		ada.Send({PongMessage{}});
	}
	EXPECT_EQ(ada.LastWords(), PlayerDisconnected);
	ExpectWinsByDisconnect(clients.back());
}

TEST_F(Host, AFailureInTheRulesEndsOnlyThatMatch)
{
	Join("ada");
	ASSERT_TRUE(RunUntilSeen<StartTurnEvent>(Join("bo")));
	int told = 0;
	for (Client& client : clients)
		client.bridge->OnDisconnect.Add([&] { ++told; });

	session->matchSimulator->onPreTurnEndActions.Add({}, [](auto&&...) { throw std::runtime_error("Bad card"); });
	for (Client& client : clients)
		client.bridge->EndTurn();
	EXPECT_TRUE(RunUntil([&] { return told == 2; }));
	EXPECT_EQ(log.Count("Bad card"), 1);
	ExpectServesAnotherMatch();
}

TEST(Exhibition, ASeedGivesTheSameMatchInProcessOverTcpAndUnwatched)
{
	GameData::Shipped().Install();
	const ZuvCollection decks(StarterDecks().at(0), StarterDecks().at(1));
	const MatchTranscript first = ExhibitionMatch{7, decks}.PlayInProcess();
	EXPECT_GT(first.Turns(), 2);
	EXPECT_EQ(ExhibitionMatch(7, decks).PlayOverTcp().Hash(), first.Hash());
	EXPECT_NE(ExhibitionMatch(8, decks).PlayInProcess().Hash(), first.Hash());

	const ExhibitionResult unwatched = ExhibitionMatch(7, decks).PlayUnwatched();
	EXPECT_EQ(unwatched, ExhibitionResult(first.End().endMatchWinner, first.End().wasDeckOut, first.Rounds()));
}
