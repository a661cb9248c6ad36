#pragma once

#include "local_services/host/match_host.h"
#include "local_services/host/remote_server_bridge.h"
#include "simbridge/client/remote_client_bridge.h"
#include "support/match/scripted_client.h"
#include "support/match/small_decks.h"
#include "support/match/wire_peer.h"
#include "support/server_log.h"

#include <list>

inline JoinMatchMessage JoinAs(std::string vessaId, std::string matchId = "match")
{
	const auto [major, minor, buildNumber] = MatchVersion::OfThisProgram();
	return {major, minor, buildNumber, "Somebody", std::move(vessaId), std::move(matchId)};
}

// A host with one private match, booked for ada and bo.
struct Host : testing::Test, SmallDecks {
	using PlayerInfo = SimBridge::PlayerInfo;
	using Client = ScriptedClient<RemoteClientBridge>;

	Host() { host.Start(); }

	std::shared_ptr<ServerSession> Book(std::string matchId)
	{
		return sessions.emplace_back(host.OpenMatch({std::move(matchId), GameInfo::PrivateMatch, {{"ada"}, {"bo"}}}));
	}

	PlayerInfo MakeSetup(std::string vessaId) const { return {.vessaId = std::move(vessaId), .mapId = -1, .deck = deck}; }

	// Asks for the seat, but sends no set-up yet.
	Client& Connect(std::string vessaId, std::string matchId)
	{
		Client& client = clients.emplace_back();
		client.bridge->myPlayerInfo = MakeSetup(std::move(vessaId));
		Finish(client.bridge->ConnectToServer("127.0.0.1", std::move(matchId), host.Port(), GameInfo::PrivateMatch));
		return client;
	}

	Client& Join(std::string vessaId, std::string matchId = "match")
	{
		Client& client = Connect(std::move(vessaId), std::move(matchId));
		client.bridge->SendPlayerInfo(client.bridge->myPlayerInfo);
		return client;
	}

	// Takes ada's seat by hand and lets her meet bo. From her first ping on, all stay unanswered.
	WirePeer MeetByHand(PlayerInfo setup)
	{
		WirePeer peer(host.Port());
		peer.Send({JoinAs("ada"), PlayerInfoMessage{std::move(setup)}});
		Join("bo");
		PollUntil([&] { return peer.Read() > 0; });
		silentSeat = session->playerBridges[0].get();
		return peer;
	}

	// The same, but answers the first and starts the match.
	WirePeer BeginByHand(PlayerInfo setup)
	{
		WirePeer peer = MeetByHand(std::move(setup));
		peer.Send({PongMessage{std::get<PingMessage>(peer.received.at(0).message).id}, PlayerReadyMessage{}});
		EXPECT_TRUE(PollUntil([&] { return session->HasMatchStarted(); }));
		return peer;
	}

	bool AwaitsAPongThatWillCome() const
	{
		return std::ranges::any_of(sessions, [this](const auto& open) {
			return open->playerBridges.Any([this](const auto& seat) {
				const auto* remote = dynamic_cast<const RemoteServerBridge*>(seat.get());
				return remote && remote != silentSeat && remote->IsAwaitingPong();
			});
		});
	}

	// Lets time pass, but never faster than the network can answer a ping.
	bool RunUntil(const std::function<bool()>& condition, TimeSpan limit = 2min)
	{
		for (const TimeSpan end = Clock::RealTimeSpan() + limit; !condition();) {
			if (Clock::RealTimeSpan() >= end)
				return false;
			FrameLoop::Step(50ms);
			PollUntil([this] { return !AwaitsAPongThatWillCome(); });
			for (Client& client : clients)
				client.Update();
		}
		return true;
	}

	void RunFor(TimeSpan time)
	{
		RunUntil([] { return false; }, time);
	}

	template <class Record>
	bool RunUntilSeen(const Client& client, TimeSpan limit = 2min)
	{
		return RunUntil([&] { return client.Last<Record>(); }, limit);
	}

	void ExpectWinsByDisconnect(const Client& client)
	{
		ASSERT_TRUE(RunUntilSeen<EndMatchRewardsEvent>(client));
		EXPECT_EQ(static_cast<int>(client.Last<EndMatchEvent>()->endMatchWinner), client.bridge->GetClientPlayerNumber());
		EXPECT_TRUE(client.Last<EndMatchEvent>()->wasDisconnect);
		EXPECT_FALSE(client.bridge->HasTimedOut());
	}

	void ExpectServesAnotherMatch()
	{
		Book("next");
		Join("ada", "next");
		EXPECT_TRUE(RunUntilSeen<StartTurnEvent>(Join("bo", "next")));
	}

	DeckSaveData deck = Person("").deck;
	ServerLog log;
	MatchHost host;
	std::vector<std::shared_ptr<ServerSession>> sessions;
	std::shared_ptr<ServerSession> session = Book("match");
	std::list<Client> clients;
	const ServerBridge* silentSeat = nullptr;
};
