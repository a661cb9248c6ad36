// How many AI matches one core can host in real time, at 60 frames a second. Each match has a client that watches
// over TCP; the clients run on the same core and their work is counted too, so the figure errs on the low side.

#include "data/game_data.h"
#include "engine/core/frame_loop.h"
#include "local_services/host/exhibition_match.h"
#include "local_services/host/match_host.h"
#include "simbridge/client/remote_client_bridge.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int kMatches = 200;
constexpr TimeSpan kPlayTime = 90s;

// One match on the host, and the client at its first seat.
struct Table {
	Table(MatchHost& host, const ExhibitionMatch& match)
	{
		client->myPlayerInfo = match.SetupOf(0);
		session = host.OpenMatch({std::to_string(match.seed), GameInfo::Training,
			{{client->myPlayerInfo.vessaId, true}, SeatBooking::ForAI(match.SetupOf(1))},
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
		while (client->TryPopMessage())
			++count;
		return count;
	}

	std::shared_ptr<RemoteClientBridge> client = std::make_shared<RemoteClientBridge>();
	std::shared_ptr<ServerSession> session;
};

void HostMatches(benchmark::State& state)
{
	GameData::Shipped().Install();
	const std::vector<DeckSaveData> decks = StarterDecks();
	MatchHost host;
	host.Start();
	std::vector<Table> tables;
	for (int seed = 0; seed < kMatches; ++seed)
		tables.emplace_back(host, ExhibitionMatch{seed, {decks.at(seed % decks.size()), decks.at((seed + 1) % decks.size())}});

	double records = 0;
	double matchFrames = 0;
	for (auto _ : state) {
		FrameLoop::Step();
		for (const Table& table : tables) {
			records += table.TakeRecords();
			matchFrames += table.session->HasMatchStarted() && !table.session->HasMatchEnded();
		}
	}
	if (host.MatchCount() != kMatches)
		return state.SkipWithError("A match was lost");

	state.counters["records"] = records;
	state.counters["running"] = benchmark::Counter(matchFrames, benchmark::Counter::kAvgIterations);

	// Seconds of running matches for each second of the processor.
	state.counters["capacity"] = benchmark::Counter(matchFrames * ToSeconds(FrameLoop::kUsualFrame), benchmark::Counter::kIsRate);
	state.SetLabel("time is that of one frame; capacity is matches in real time");
}

} // namespace

BENCHMARK(HostMatches)->Iterations(kPlayTime / FrameLoop::kUsualFrame)->Unit(benchmark::kMillisecond);
