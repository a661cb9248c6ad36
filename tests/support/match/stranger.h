/*
 * Plays one side of a match over a raw connection, to find out how the match takes messages that
 * come at the wrong time. MischiefToTry lists the misbehaviours, and a Stranger carries out one of
 * them from a chosen phase on. Its constructor joins the match; after that, Update must run once a
 * frame. Update answers what has arrived, which also moves the phase forward, and then adds the
 * mischief if that phase has been reached.
 */
#pragma once

#include "simbridge/client/client_bridge.h"
#include "simbridge/events/all_events.h"
#include "support/match/wire_peer.h"
#include "vessa/models/lobby.h"

// How far a match has come.
NAMED_ENUM(Phase, uint8_t, Map, Loading, OpeningHand, Turns);

// What a client says where it does not belong. Without messages it falls silent, but for its pongs.
struct Mischief {
	std::string name;
	std::vector<IServerMessage> messages;
	// Sends the whole list three times in each frame, instead of once in the whole match.
	bool goesOn = false;
	bool hangsUp = false;
};

// One for each kind.
inline std::vector<Mischief> AllMessages()
{
	// One id stands in for cards, monkeys, targets and consumables alike, whether or not the match
	// has such an object.
	const ObjectId some{7};
	return {{"Hover", {HoveredOverCardMessage{some}}}, {"Emote", {PlayerPlayEmoteMessage{1, 1, 1}}},
		{"AutoAttack", {PlayerToggleAutoAttackMessage{true}}}, {"Accept", {PlayerConfirmMapMessage{false, 1}}},
		{"Veto", {PlayerConfirmMapMessage{true, 1}}}, {"Ready", {PlayerReadyMessage{}}},
		{"Mulligan", {PlayerMulliganCardMessage{some}}}, {"ConfirmHand", {PlayerConfirmHandMessage{}}},
		{"PlayCard", {PlayerPlayCardMessage{some, 1, some, 0}}}, {"Attack", {PlayerAttackWithMonkeyMessage{some, some}}},
		{"Ability", {PlayerUseHeroAbilityMessage{some, 0}}}, {"Consumable", {PlayerUseConsumableMessage{some, some}}},
		{"PickCard", {PlayerPickCardMessage{some}}}, {"PickTarget", {PlayerPickTargetMessage{{some}}}},
		{"SendTarget", {PlayerSendNewTargetMessage{{some}}}}, {"Progress", {PlayerProgressTurnMessage{}}},
		{"EndTurn", {PlayerEndTurnMessage{}}}, {"FakeEndTurn", {PlayerFakeEndTurnMessage{}}},
		{"Transition", {PlayerTransitionReadyMessage{1, 0}}}, {"Pong", {PongMessage{7}}}};
}

// All that a stranger may try, the messages together or each alone, once and over and over.
inline std::vector<Mischief> MischiefToTry(bool eachAlone)
{
	// With eachAlone this makes 43 entries: the 20 messages, the same 20 over and over, and three
	// more at the end. Without it there are 5, since the 20 are first packed into one.
	std::vector<Mischief> tried = AllMessages();
	if (!eachAlone) {
		Mischief together{"Everything"};
		for (const Mischief& single : tried)
			together.messages.push_back(single.messages[0]);
		tried = {together};
	}
	// Goes through a copy, because push_back may move the elements of the vector it adds to.
	for (Mischief mischief : std::vector(tried)) {
		mischief.name += "OverAndOver";
		mischief.goesOn = true;
		tried.push_back(mischief);
	}
	tried.push_back({"Concede", {PlayerConcedeMessage{}}});
	// Its empty list of messages is what makes Stranger stop answering.
	tried.push_back({"Silence"});
	tried.push_back({.name = "HangUp", .hangsUp = true});
	return tried;
}

// The far end of a match, worked by hand. It plays along, but for its mischief.
class Stranger {
public:
	Stranger(const Vessa::LobbyModel& lobby, const SimBridge::PlayerInfo& setup, Phase begins, Mischief mischief)
		: peer(lobby.RelayInfo->port), begins(begins), mischief(std::move(mischief))
	{
		const auto [major, minor, buildNumber] = MatchVersion::OfThisProgram();
		peer.Send({JoinMatchMessage{major, minor, buildNumber, "Stranger", setup.vessaId, lobby.id, GameInfo::RankedSeason},
			PlayerInfoMessage{setup}});
	}

	// Once in a frame.
	void Update()
	{
		// Received messages are kept, so handled remembers across frames where to go on. Pings are
		// answered here and not in Answer, so that even a silent stranger stays connected.
		for (peer.Read(); handled < peer.received.size(); ++handled) {
			if (const auto* ping = std::get_if<PingMessage>(&peer.received[handled].message))
				peer.Send({PongMessage{ping->id}});
			else if (const auto* record = std::get_if<SimEventMessage>(&peer.received[handled].message))
				Answer(*record->simEvent);
		}
		if (!HasBegun())
			return;
		// The exchange gives 1 the first time and 0 from then on, so a mischief that does not go
		// on is sent in one frame alone.
		for (int count = mischief.goesOn ? kFlood : std::exchange(left, 0); count > 0; --count) {
			for (const IServerMessage& message : mischief.messages)
				peer.Send({message});
		}
		if (mischief.hangsUp)
			peer.socket->Close();
	}

private:
	static constexpr int kFlood = 3;

	// Relies on the enumerators standing in the order of play. Before the first event that sets a
	// phase there is none, and nothing has begun, not even for Phase::Map.
	bool HasBegun() const { return phase && *phase >= begins; }

	// The phase is set before the check for silence, so a silent stranger already leaves the event
	// that opens its phase unanswered. One with messages goes on playing properly besides sending
	// them.
	void Answer(const ISimEvent& event)
	{
		if (event.As<WaitingForMapConfirmationEvent>())
			phase = Phase::Map;
		else if (event.As<MoveToInGameEvent>())
			phase = Phase::Loading;
		else if (event.As<WaitingForHandConfirmationEvent>())
			phase = Phase::OpeningHand;
		else if (event.As<StartTurnEvent>())
			phase = Phase::Turns;
		if (HasBegun() && mischief.messages.empty())
			return;

		if (const auto* offer = event.As<WaitingForMapConfirmationEvent>())
			peer.Send({PlayerConfirmMapMessage{false, offer->mapId}});
		else if (event.As<MoveToInGameEvent>())
			peer.Send({PlayerReadyMessage{}});
		else if (event.As<WaitingForHandConfirmationEvent>())
			peer.Send({PlayerConfirmHandMessage{}});
		else if (const auto* turn = event.As<StartTurnEvent>())
			lastTurn = {turn->currentRound, turn->playerNumber};
		else if (event.As<PingEndTurnEvent>())
			peer.Send({lastTurn});
		else if (const auto* update = event.As<UpdateActionsEvent>(); update && update->availableActions.isActivePlayer)
			peer.Send({PlayerEndTurnMessage{}});
	}

	WirePeer peer;
	const Phase begins;
	const Mischief mischief;
	size_t handled = 0;
	std::optional<Phase> phase;
	// The turn last announced by a StartTurnEvent, sent back when a PingEndTurnEvent asks for it.
	PlayerTransitionReadyMessage lastTurn;
	int left = 1;
};
