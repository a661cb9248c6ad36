#pragma once

#include "engine/core/listening_time.h"
#include "engine/core/task.h"
#include "simbridge/protocol/messages.h"
#include "simulation/forward.h"

struct GameState;

// One probe of a seat's latency.
struct LatencyPackage {
	static constexpr TimeSpan kTimeout = 3s;

	bool IsVald() const { return received && latencySeconds > 0; }
	bool HasTimedOut() const { return Clock::ListeningTimeSpan() - listeningSince > kTimeout; }

	int id = 0;
	double sentAtSeconds = 0;
	TimeSpan listeningSince = Clock::ListeningTimeSpan();
	bool received = false;

	// Negative until it is measured.
	float latencySeconds = -1;
};

// The host's end of one seat: carries the session's messages to the seat's client, and that client's commands
// to its player in the rules. As it stands it is a seat that is always there and answers at once.
class ServerBridge : public KeptByTasks {
public:
	// Why a seat is finished.
	enum class Parting { MatchOver, TimedOut, MatchLost };

	virtual ~ServerBridge() = default;

	virtual void Send(IServerMessage message) = 0;
	virtual void Stop(Parting parting) = 0;

	void EnqueueSimEventMessage(SimEventPtr simEvent) { Send(SimEventMessage{std::move(simEvent)}); }

	// In seconds; -1 turns a countdown off.
	void OnTurnTimeChanged(float turnTime) { Send(TurnTimeMessage{turnTime}); }
	void OnMapTimeChanged(float mapTime) { Send(MapTimeMessage{mapTime}); }
	void OnMulliganTimeChanged(float mulliganTime) { Send(MulliganTimeMessage{mulliganTime}); }
	void OnTotalGameTimeChanged(float totalGameTime) { Send(TotalGameTimeMessage{totalGameTime}); }

	// With canIgnoreTimeout, a probe that stays unanswered does not count against the seat.
	virtual Task<LatencyPackage> GetLatency(bool canIgnoreTimeout);
	virtual bool HasTimedOut() const { return false; }
	virtual bool CanSendData() const { return true; }

	// Runs a player's command within the call, and judges no number in it: that is the rules' business. Does nothing while the
	// seat has no player, and until both sides have loaded only what leads there: the opponent would have to read the rest.
	// False for a message that is no command.
	bool Relay(const IServerMessage& command);

	// Has the match start from a stored board. Does nothing while the seat has no player.
	void LoadTutorialState(GameState gameState);

	// ISimEvent::SendToAllPlayersId while the seat has no player.
	int PlayerIndex() const;

	// Set by the session for as long as the match runs.
	Simulation::Player* player = nullptr;

	// How many probes in a row have met silence, of those that count: nothing at all has come from the seat since.
	int silentProbes = 0;
};

// The seat of an AI, which plays inside the rules and needs to hear nothing.
class EmptyAIBridge final : public ServerBridge {
public:
	void Send(IServerMessage) override {}
	void Stop(Parting) override {}
};
