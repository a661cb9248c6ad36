/*
 * Creates, joins and leaves squads, and follows the changes of the player's own squad by long
 * polling. A poll carries the update key of the last reply, and the new key from the answer goes
 * into the next poll. Call keeps that key in the shared State, whereas a Poller's loop keeps its
 * own, so the two do not use up each other's changes. CallImmediate sends no key and leaves the
 * kept one alone.
 */
#include "vessa/endpoints/squad.h"

#include "engine/core/log.h"

namespace Vessa {

SquadMatchmakingParameters SquadMatchmakingParameters::ForVersion(const MaybeText& version)
{
	// The version "7" gives {"MM_VERSION": "7"}; without a version the metadata is an empty map
	// and the key is absent.
	return {.metadata = JsonValue::Of(version ? TextMap{{"MM_VERSION", *version}} : TextMap())};
}

void SquadModel::SquadSwarmMessageModel::AfterRead(JsonReader& reader)
{
	PubSubMessageModel::AfterRead(reader);
	squadMessageType = MessageData["type"].AsText();
	// The type is taken out for messages of every kind. The swarm below leaves the data only when
	// it is valid and has been stored in Swarm; otherwise it stays in MessageData.
	MessageData = MessageData.Without({"type"});
	if (squadMessageType != "joinSwarm")
		return;
	if (auto swarm = MessageData["swarm"].As<std::optional<SwarmModel>>(); swarm && swarm->isValid) {
		Swarm = std::move(swarm);
		MessageData = MessageData.Without({"swarm"});
	}
}

Task<SquadModel> Squad_Create::Call(const SquadMatchmakingParameters& parameters) const
{
	return SendFor<SquadModel>("/fl/party/create", {{"partyType", "normal"}, {"matchmakingParameters", parameters}}, "party");
}

Task<SquadModel> Squad_Join::Call(const std::string& squadID) const
{
	static constexpr const char* kPath = "/fl/party/join";
	return Send<SquadModel>(kPath, {{"partyID", squadID}}, [](const JsonValue& reply) {
		// The outcome is checked before "party" is required, so a refusal surfaces as a
		// SquadException with its reason and not as an error about a lacking party.
		if (const auto outcome = reply.As<SquadOutcome>(); !outcome.success)
			throw SquadException(kPath, outcome.reason);
		return reply.Require("party").As<SquadModel>();
	});
}

Task<SquadOutcome> Squad_Kick::Call(const std::string& squadID, const std::string& kickVessaID) const
{
	return Send<SquadOutcome>("/fl/party/kick", {{"partyID", squadID}, {"qmapiID", kickVessaID}});
}

Task<SquadOutcome> Squad_Leave::Call() const
{
	return Send<SquadOutcome>("/fl/party/leave");
}

Task<bool> Squad_Matchmaking::Call(
	const Texts& matchmakingVersions, const std::string& gameMode, const Texts& preferredSwarms) const
{
	return Send<bool>("/fl/party/matchmaking",
		{{"mmv", matchmakingVersions}, {"gameMode", gameMode}, {"preferredSwarm", preferredSwarms}}, "success");
}

Squad_Poll::Poller::Poller(const Squad_Poll& endpoint, PollAction pollAction)
{
	if (pollAction)
		PollUntilStopped(endpoint, endpoint.state, std::move(pollAction), stop.Token());
}

Task<Squad_Poll::Response> Squad_Poll::CallBasic(const MaybeText& updateKey) const
{
	const auto receive = [](const JsonValue& reply) {
		auto response = reply.As<Response>();
		// The flag decides whether there is a squad: one that comes along with joinedSquad false
		// is dropped, so callers can rely on the optional alone.
		if (!response.joinedSquad)
			response.squad.reset();
		return response;
	};
	return Send<Response>("/fl/party/poll", {{"updateKey", updateKey.value_or("")}}, receive, LongPollTimeout());
}

Task<Squad_Poll::Squad> Squad_Poll::CallImmediate() const
{
	co_return (co_await CallBasic(std::nullopt)).squad;
}

Task<Squad_Poll::Squad> Squad_Poll::Call() const
{
	// The local copy of the shared pointer keeps the state alive through the wait, even if the
	// endpoint is destroyed meanwhile.
	const auto kept = state;
	const Response response = co_await CallBasic(kept->updateKey);
	kept->updateKey = response.updateKey;
	co_return response.squad;
}

Task<> Squad_Poll::PollUntilStopped(
	EndpointBase endpoint, std::shared_ptr<State> state, PollAction pollAction, CancellationToken stop)
{
	Squad_Poll poll(endpoint);
	poll.state = std::move(state);
	MaybeText updateKey;
	while (!stop.IsCancellationRequested()) {
		// This pause holds if the poll or the action throws: with the default timeout of 90
		// seconds it is 45 seconds. A success clears it, and the next poll follows after a frame.
		TimeSpan pause = poll.LongPollTimeout() / 2;
		try {
			const Response response = co_await poll.CallBasic(updateKey);
			// The exchange stores the new key and yields the old one, so an answer with an
			// unchanged key is not reported. The key is stored before the action runs, so an
			// action that throws does not get the same change again. The second look at stop
			// covers a cancel during the wait.
			if (std::exchange(updateKey, response.updateKey) != response.updateKey && !stop.IsCancellationRequested())
				pollAction(response.squad);
			pause = {};
		} catch (const InternetException&) {
		} catch (...) {
			EngineLog::Error("Polling the squad failed: " + MessageOf(std::current_exception()));
		}
		co_await Delay(pause);
		co_await NextFrame();
	}
}

} // namespace Vessa
