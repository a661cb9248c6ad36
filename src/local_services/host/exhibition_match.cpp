/*
 * Plays whole matches from a seed and reports them as a transcript or a short result. Each way of
 * playing sets up a server with two seats, starts it and steps frames of a fixed length until the
 * session has ended. Audience collects the events that each client hears and waits for the rewards
 * that follow the end; a match without clients has a Referee note the end instead. Over TCP, the
 * match time stands still while the network catches up.
 */
#include "local_services/host/exhibition_match.h"

#include "engine/core/frame_loop.h"
#include "local_services/host/match_host.h"
#include "simbridge/client/remote_client_bridge.h"
#include "simbridge/server/single_player_server.h"
#include "simulation/match/match_simulator.h"

#include <fmt/core.h>

namespace {

constexpr TimeSpan kFrame = 250ms;
// Ten hours come to 144,000 frames of 250 ms.
constexpr TimeSpan kLongestMatch = 10h;
constexpr auto kLongestWaitOnTheWall = 2min;

// Steps frames in which no time passes, so that the network's speed leaves no trace in the match.
template <class Condition>
void PollUntil(Condition condition)
{
	// The limit uses the steady clock because the frames stepped here carry no time. A limit in
	// match time would not come closer while waiting.
	const auto limit = std::chrono::steady_clock::now() + kLongestWaitOnTheWall;
	while (!condition()) {
		if (std::chrono::steady_clock::now() > limit)
			throw std::runtime_error("The match stopped answering");
		FrameLoop::Step({});
	}
}

bool HasRewards(const std::vector<SimEventPtr>& records)
{
	return std::ranges::count(records, SimEventType::EndMatchRewards, &ISimEvent::Type) > 0;
}

// The rules put another deck in the place of one that is not valid, which would falsify every figure.
void RequireOwnDecks(const ExhibitionMatch& match, const ServerSession& session)
{
	for (int seat = 0; seat < kSides; ++seat) {
		if (session.playerInfos[seat]->deck.Cards != match.setups[seat].deck.Cards)
			throw std::runtime_error(fmt::format("The deck '{}' is not valid", match.setups[seat].deck.deckName));
	}
}

// The pause is for whatever must happen between two frames while no time passes.
template <class Pause>
void PlayToTheEnd(const ExhibitionMatch& match, const ServerSession& session, Pause pause)
{
	// A shutdown ends this wait as well, so that a server that fails to start does not hold it for
	// the full two minutes.
	PollUntil([&] { return session.HasMatchStarted() || session.IsShutdown(); });
	RequireOwnDecks(match, session);
	const TimeSpan limit = Clock::RealTimeSpan() + kLongestMatch;
	while (!session.HasMatchEnded()) {
		if (session.IsShutdown() || Clock::RealTimeSpan() > limit)
			throw std::runtime_error(fmt::format("The match of seed {} did not reach its end", match.seed));
		FrameLoop::Step(kFrame);
		pause();
	}
}

// Two clients of either kind, and what they hear.
template <class Client>
class Audience {
public:
	// The handlers keep a pointer to this object, so it must stay in place while its clients can
	// still receive events. The match is kept by reference and must outlive it too.
	explicit Audience(const ExhibitionMatch& match) : match(match)
	{
		for (int seat = 0; seat < kSides; ++seat) {
			clients[seat] = std::make_shared<Client>();
			clients[seat]->myPlayerInfo = match.setups[seat];
			clients[seat]->OnSimEventReceived.Add(
				[this, seat](const SimEventPtr& event) { heard.records[seat].push_back(event); });
		}
	}

	template <class Pause>
	MatchTranscript WatchToTheEnd(const ServerSession& session, Pause pause)
	{
		PlayToTheEnd(match, session, pause);
		// The session can end before both clients have heard their rewards. Without this wait, a
		// transcript could lack its last events.
		PollUntil([this] { return heard.records.All(HasRewards); });
		// Moves the transcript out, so an audience can watch only one match.
		return std::move(heard);
	}

	ZuvCollection<std::shared_ptr<Client>> clients;

private:
	const ExhibitionMatch& match;
	MatchTranscript heard;
};

// Hears the end, which is all that a match without clients tells.
class Referee final : public SeededServices {
public:
	using SeededServices::SeededServices;

	void MatchEnded(const EndMatchEvent& end) override { result = end; }

	EndMatchEvent result;
};

} // namespace

const EndMatchEvent& MatchTranscript::End() const
{
	// Either seat hears the match, so one is enough to look through. Turns and Rounds read the
	// same seat, as counting both would double the turns.
	for (const SimEventPtr& event : records[0]) {
		if (const auto* end = event->As<EndMatchEvent>())
			return *end;
	}
	throw std::logic_error("The transcript has no end");
}

int MatchTranscript::Turns() const
{
	return static_cast<int>(std::ranges::count(records[0], SimEventType::StartTurn, &ISimEvent::Type));
}

int MatchTranscript::Rounds() const
{
	// The last turn that was heard decides. Without any turn the result is 0.
	int rounds = 0;
	for (const SimEventPtr& event : records[0]) {
		if (const auto* turn = event->As<StartTurnEvent>())
			rounds = turn->currentRound;
	}
	return rounds;
}

// FNV-1a.
uint64_t MatchTranscript::Hash() const
{
	// All events of seat 0 are written before those of seat 1, so the hash depends on their order
	// and on which seat heard them.
	BinaryWriter writer;
	for (const auto& seat : records) {
		for (const SimEventPtr& event : seat)
			event->Serialize(writer);
	}
	uint64_t hash = 0xcbf29ce484222325;
	// The byte is mixed in before the multiplication, which is what sets FNV-1a apart from FNV-1.
	// The product wraps at 64 bits, as unsigned arithmetic allows.
	for (const uint8_t byte : writer.bytes)
		hash = (hash ^ byte) * 0x100000001b3;
	return hash;
}

ExhibitionMatch::ExhibitionMatch(int seed, const ZuvCollection<DeckSaveData>& decks) : seed(seed), game(GameType::FakeRankedDuel)
{
	for (int seat = 0; seat < kSides; ++seat) {
		setups[seat] = {.vessaId = fmt::format("Player{}", seat + 1),
			.mapId = SimBridge::PlayerInfo::kDrawnMap,
			.deck = decks[seat],
			.isAIControlled = true};
	}
}

ExhibitionMatch::ExhibitionMatch(int seed, GameInfo game, SimBridge::PlayerInfo person, SimBridge::PlayerInfo opponent)
	: seed(seed), game(std::move(game)), setups(std::move(person), std::move(opponent))
{
	// The person's seat gets a fixed name and is played by the AI. The opponent is taken as given.
	setups[0].vessaId = "Player1";
	setups[0].isAIControlled = true;
}

int CountWins(int matches, const std::function<ExhibitionMatch(int seed)>& matchOf)
{
	int wins = 0;
	// Seeds run from 1, so 3 matches use 1, 2 and 3, and the same call repeats the same seeds. End
	// returns a reference into a temporary transcript, which lives until the end of this
	// statement.
	for (int seed = 1; seed <= matches; ++seed)
		wins += matchOf(seed).PlayInProcess().End().endMatchWinner == EndMatchWinner::Player0;
	return wins;
}

MatchTranscript ExhibitionMatch::PlayInProcess() const
{
	// Declared before the server and so destroyed after it, since the clients given to the server
	// report to this audience.
	Audience<LocalClientBridge> audience(*this);
	SinglePlayerServer server(game, std::make_shared<SeededServices>(seed));
	for (const auto& client : audience.clients)
		server.AddPlayer(client->myPlayerInfo, client);
	server.Start();
	return audience.WatchToTheEnd(*server.serverSession, [] {});
}

ExhibitionResult ExhibitionMatch::PlayUnwatched() const
{
	const auto referee = std::make_shared<Referee>(seed);
	SinglePlayerServer server(game, referee);
	for (const SimBridge::PlayerInfo& setup : setups)
		server.AddAIPlayer(setup);
	server.Start();
	PlayToTheEnd(*this, *server.serverSession, [] {});
	// With no client there are no turn events to count, so the round is read from the simulator
	// while the server still exists.
	return {referee->result.endMatchWinner, referee->result.wasDeckOut, server.serverSession->matchSimulator->currentRound};
}

MatchTranscript ExhibitionMatch::PlayOverTcp() const
{
	Audience<RemoteClientBridge> audience(*this);
	MatchHost host;
	const auto seatFor = [this](int seat) { return SeatBooking{.vessaId = setups[seat].vessaId, .isAIControlled = true}; };
	const auto session = host.OpenMatch({"exhibition", game, {seatFor(0), seatFor(1)}, std::make_shared<SeededServices>(seed)});
	host.Start();

	// The clients connect one at a time: the second starts only when the first is through and has
	// sent its player info.
	for (const auto& client : audience.clients) {
		const Task<> connecting = client->ConnectToServer("127.0.0.1", session->matchId, host.Port(), session->gameInfo);
		PollUntil([&] { return connecting.IsDone(); });
		connecting.Result();
		client->SendPlayerInfo(client->myPlayerInfo);
	}
	// After each frame the match waits until the host expects no more pongs. Otherwise frames
	// would run ahead of the network, and its speed would show in the match.
	return audience.WatchToTheEnd(*session, [&] { PollUntil([&] { return !host.IsAwaitingPongs(); }); });
}
