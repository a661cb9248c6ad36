/*
 * Seats a remote client at each AI match of a host, for benchmarks that count the watching too.
 * Building a table steps frames until its client is connected; from then on, TakeRecords has to be
 * called regularly to empty the client's queue.
 */
#pragma once

#include "engine/core/frame_loop.h"
#include "local_services/host/exhibition_match.h"
#include "local_services/host/match_host.h"
#include "simbridge/client/remote_client_bridge.h"

// One match on the host, and the client at its first seat.
struct Table {
	Table(MatchHost& host, const ExhibitionMatch& match)
	{
		client->myPlayerInfo = match.setups[0];
		session = host.OpenMatch({std::to_string(match.seed), GameInfo::Training,
			{{client->myPlayerInfo.vessaId, true}, SeatBooking::ForAI(match.setups[1])},
			std::make_shared<SeededServices>(match.seed)});

		const Task<> connecting = client->ConnectToServer("127.0.0.1", session->matchId, host.Port(), session->gameInfo);
		while (!connecting.IsDone())
			FrameLoop::Step({});
		connecting.Result();
		client->SendPlayerInfo(client->myPlayerInfo);
	}

	int TakeRecords() const
	{
		int count = 0;
		// Messages are dropped once counted.
		while (client->TryPopMessage())
			++count;
		return count;
	}

	std::shared_ptr<RemoteClientBridge> client = std::make_shared<RemoteClientBridge>();
	std::shared_ptr<ServerSession> session;
};

inline std::vector<Table> OpenTables(MatchHost& host, int count)
{
	const std::vector<DeckSaveData> decks = StarterDecks();
	std::vector<Table> tables;
	// Neighbouring decks meet, and the last meets the first: of 4 decks, seed 3 takes 3 and 0.
	for (int seed = 0; seed < count; ++seed)
		tables.emplace_back(host, ExhibitionMatch{seed, {decks.at(seed % decks.size()), decks.at((seed + 1) % decks.size())}});
	return tables;
}
