#pragma once

#include "vessa/endpoints/endpoint.h"
#include "vessa/models/lobby.h"
#include "vessa/models/messages.h"

namespace Vessa {

struct SquadMatchmakingParameters {
	static SquadMatchmakingParameters ForVersion(const MaybeText& version);

	JsonValue metadata;
	JsonValue additionalData;
	MaybeText countryCode;

	FIELDS(metadata, additionalData, countryCode)
};

// Players who play together. The service calls them a party.
struct SquadModel {
	struct SquadSwarmMessageModel : PubSubMessageModel {
		// Takes the type, and the game server to join, out of the message's data.
		void AfterRead(JsonReader& reader);

		MaybeText squadMessageType;
		std::optional<SwarmModel> Swarm;
	};

	std::string ID;
	std::string hostID;
	SquadMatchmakingParameters matchmakingParameters;
	std::string squadStatus;
	std::string squadType;
	Texts memberIDs;
	std::string matchID;
	std::string relayUuid;
	std::optional<RelayModel> relay;
	OrderedMap<std::string, int32_t> playerSlots;
	std::vector<SquadSwarmMessageModel> events;

	FIELDS(Named("partyID", ID), Named("host", hostID), matchmakingParameters, Named("partyStatus", squadStatus),
		Named("partyType", squadType), Named("players", memberIDs), matchID, Named("relayUUID", relayUuid), relay, playerSlots,
		events)
};

struct SquadOutcome {
	bool success = false;
	std::string reason;

	FIELDS(success, reason)
};

struct Squad_Create : EndpointBase {
	Task<SquadModel> Call(const SquadMatchmakingParameters& parameters) const;
};

// A refusal is a SquadException.
struct Squad_Join : EndpointBase {
	Task<SquadModel> Call(const std::string& squadID) const;
};

struct Squad_Kick : EndpointBase {
	Task<SquadOutcome> Call(const std::string& squadID, const std::string& kickVessaID) const;
};

struct Squad_Leave : EndpointBase {
	Task<SquadOutcome> Call() const;
};

struct Squad_Matchmaking : EndpointBase {
	Task<bool> Call(const Texts& matchmakingVersions, const std::string& gameMode, const Texts& preferredSwarms) const;
};

// Follows the player's squad. The service holds a poll open until the squad differs from the state that the key stands for.
class Squad_Poll : public EndpointBase {
public:
	static constexpr TimeSpan kDefaultLongPollTimeout = 90s;

	// Nothing while the player is in none.
	using Squad = std::optional<SquadModel>;
	using PollAction = std::function<void(const Squad&)>;

	struct Response {
		Squad squad;
		MaybeText updateKey;
		bool joinedSquad = false;

		FIELDS(Named("party", squad), updateKey, Named("joinedParty", joinedSquad))
	};

	// Polls and reports every change, until it is cancelled or destroyed.
	class Poller {
	public:
		Poller(const Squad_Poll& endpoint, PollAction pollAction);
		Poller(const Poller&) = delete;
		~Poller() { Cancel(); }

		void Cancel() { stop.Cancel(); }

	private:
		CancellationSource stop;
	};

	explicit Squad_Poll(const EndpointBase& endpoint) : EndpointBase(endpoint) {}

	Task<Response> CallBasic(const MaybeText& updateKey) const;
	Task<Squad> CallImmediate() const;

	// Waits for a change since the last Call.
	Task<Squad> Call() const;

	// Replaces the poller that the endpoint keeps.
	void StartPolling(PollAction pollAction) { poller = GetPoller(std::move(pollAction)); }
	void StopPolling() { poller = nullptr; }
	std::unique_ptr<Poller> GetPoller(PollAction pollAction) const
	{
		return std::make_unique<Poller>(*this, std::move(pollAction));
	}

	TimeSpan LongPollTimeout() const { return state->longPollTimeout; }
	void SetLongPollTimeout(TimeSpan timeout) { state->longPollTimeout = timeout; }

private:
	// Shared with the polls under way, which may outlive the endpoint.
	struct State {
		TimeSpan longPollTimeout = kDefaultLongPollTimeout;
		MaybeText updateKey;
	};

	static Task<> PollUntilStopped(
		EndpointBase endpoint, std::shared_ptr<State> state, PollAction pollAction, CancellationToken stop);

	std::shared_ptr<State> state = std::make_shared<State>();
	std::unique_ptr<Poller> poller;
};

} // namespace Vessa
