#pragma once

// Everything that a client and a match server say to each other. A message is a plain struct with its code
// and the list of its payload's fields. It carries a sequence number unless it says otherwise.

#include "simbridge/events/sim_event.h"
#include "simbridge/model/player_info.h"

#include <variant>

// Peers rely on the numbers.
NAMED_ENUM(ServerMessageType, uint8_t, Unknown, LatencyMonitoringSession, Ping, Pong, Timeout, SendPlayerInfo,
	ConnectionEstablished, PlayerReady, TurnTime, MapTime, MulliganTime, TotalTime, SimEvent, PlayerEndTurn, PlayerFakeEndTurn,
	PlayerProgressTurn, PlayerTransitionReady, PlayerToggleAutoAttack, PlayerConcede, PlayerPlayCard, PlayerPickCard,
	PlayerPickTarget, PlayerSendNewTarget, PlayerPlayEmote, PlayerAttackWithMonkey, PlayerUseHeroAbility, PlayerUseConsumable,
	PlayerDisconnected, VersionMismatch, ServerFull, HoveredOverCard, PlayerReloadMonkey, PlayerConfirmHand, PlayerMulliganCard,
	PlayerConfirmMap, BuildInfo, EmptyMessage = 255);

// --- Joining, and keeping the connection alive.

// The client's first words; the only frame that no separator follows.
struct JoinMatchMessage {
	int majorVersion = 0;
	int minorVersion = 0;
	int buildNumber = 0;
	std::string playerName;
	std::string playerVessaId;
	std::string matchId;
	GameInfo gameInfo;

	static constexpr auto kType = ServerMessageType::BuildInfo;
	FIELDS(majorVersion, minorVersion, buildNumber, playerName, playerVessaId, matchId, gameInfo)
};

// The client's set-up, right after the join.
struct PlayerInfoMessage {
	SimBridge::PlayerInfo playerInfo;

	static constexpr auto kType = ServerMessageType::SendPlayerInfo;
	FIELDS(playerInfo)
};

// The connection notice: the client's seat, and who sits opposite.
struct ConnectionEstablishedMessage {
	bool bothPlayersConnected = false;
	std::string matchId;
	int clientPlayerNumber = 0;
	std::string opponentVessaId;
	HeroId opponentHero = {};
	std::vector<CosmeticId> opponentCosmetics;

	static constexpr auto kType = ServerMessageType::ConnectionEstablished;
	FIELDS(bothPlayersConnected, matchId, AsPlayer(clientPlayerNumber), opponentVessaId, opponentHero, opponentCosmetics)
};

// The server's sign of life.
struct PingMessage {
	int id = 0;

	static constexpr auto kType = ServerMessageType::Ping;
	static constexpr bool kUnsequenced = true;
	FIELDS(id)
};

// The client's answer to the ping with this id.
struct PongMessage {
	int id = 0;

	static constexpr auto kType = ServerMessageType::Pong;
	static constexpr bool kUnsequenced = true;
	FIELDS(id)
};

// Nobody sends this any more. One that arrives is read and never valid.
struct LatencyMonitoringSessionMessage {
	int pingPongCount = 0;
	int checksum = 0;

	static constexpr auto kType = ServerMessageType::LatencyMonitoringSession;
	static constexpr bool kUnsequenced = true;
	FIELDS(pingPongCount, checksum)
};

// The separator between frames.
struct EmptyMessage {
	static constexpr auto kType = ServerMessageType::EmptyMessage;
	static constexpr bool kUnsequenced = true;
};

// --- The server's last words on a connection.

// The server has waited too long.
struct TimeoutMessage {
	static constexpr auto kType = ServerMessageType::Timeout;
	static constexpr bool kUnsequenced = true;
};

// The client's version is not the server's.
struct VersionMismatchMessage {
	int serverMajorVersion = 0;
	int serverMinorVersion = 0;
	int serverBuildNumber = 0;

	static constexpr auto kType = ServerMessageType::VersionMismatch;
	static constexpr bool kUnsequenced = true;
	FIELDS(serverMajorVersion, serverMinorVersion, serverBuildNumber)
};

// There is no seat for this client.
struct ServerFullMessage {
	static constexpr auto kType = ServerMessageType::ServerFull;
	static constexpr bool kUnsequenced = true;
};

// The match cannot go on, because a player was lost.
struct PlayerDisconnectedMessage {
	static constexpr auto kType = ServerMessageType::PlayerDisconnected;
};

// --- The match as the server tells it. Times are in seconds, and -1 turns a countdown off.

struct TurnTimeMessage {
	float turnTime = 0;

	static constexpr auto kType = ServerMessageType::TurnTime;
	FIELDS(turnTime)
};

struct MapTimeMessage {
	float mapTime = 0;

	static constexpr auto kType = ServerMessageType::MapTime;
	FIELDS(mapTime)
};

struct MulliganTimeMessage {
	float mulliganTime = 0;

	static constexpr auto kType = ServerMessageType::MulliganTime;
	FIELDS(mulliganTime)
};

struct TotalGameTimeMessage {
	float totalGameTime = 0;

	static constexpr auto kType = ServerMessageType::TotalTime;
	FIELDS(totalGameTime)
};

struct SimEventMessage {
	SimEventPtr simEvent;

	static constexpr auto kType = ServerMessageType::SimEvent;
	FIELDS(AsSimEvent(simEvent))
};

// --- A player's commands. The rules judge every number in them.

struct PlayerConfirmMapMessage {
	bool vetoMap = false;
	int activeMapIndex = 0;

	static constexpr auto kType = ServerMessageType::PlayerConfirmMap;
	FIELDS(vetoMap, AsInt16(activeMapIndex))
};

struct PlayerReadyMessage {
	static constexpr auto kType = ServerMessageType::PlayerReady;
};

struct PlayerMulliganCardMessage {
	ObjectId cardObjectId;

	static constexpr auto kType = ServerMessageType::PlayerMulliganCard;
	FIELDS(cardObjectId)
};

struct PlayerConfirmHandMessage {
	static constexpr auto kType = ServerMessageType::PlayerConfirmHand;
};

struct PlayerPlayCardMessage {
	ObjectId cardObjectId;
	int placeholderId = 0;
	ObjectId targetId;
	int playFieldIndex = -1;

	static constexpr auto kType = ServerMessageType::PlayerPlayCard;
	FIELDS(cardObjectId, placeholderId, targetId, playFieldIndex)
};

struct PlayerPickCardMessage {
	ObjectId cardObjectId;

	static constexpr auto kType = ServerMessageType::PlayerPickCard;
	FIELDS(cardObjectId)
};

struct PlayerPickTargetMessage {
	std::vector<ObjectId> objectId;

	static constexpr auto kType = ServerMessageType::PlayerPickTarget;
	FIELDS(objectId)
};

struct PlayerSendNewTargetMessage {
	std::vector<ObjectId> objectId;

	static constexpr auto kType = ServerMessageType::PlayerSendNewTarget;
	FIELDS(objectId)
};

struct PlayerAttackWithMonkeyMessage {
	ObjectId monkeyUniqueId;
	ObjectId targetId;

	static constexpr auto kType = ServerMessageType::PlayerAttackWithMonkey;
	FIELDS(monkeyUniqueId, targetId)
};

struct PlayerUseHeroAbilityMessage {
	ObjectId targetId;
	int abilityIndex = 0;

	static constexpr auto kType = ServerMessageType::PlayerUseHeroAbility;
	FIELDS(targetId, AsInt16(abilityIndex))
};

struct PlayerUseConsumableMessage {
	ObjectId consumableId;
	ObjectId targetId;

	static constexpr auto kType = ServerMessageType::PlayerUseConsumable;
	FIELDS(consumableId, targetId)
};

struct PlayerToggleAutoAttackMessage {
	bool condition = false;

	static constexpr auto kType = ServerMessageType::PlayerToggleAutoAttack;
	FIELDS(condition)
};

struct PlayerProgressTurnMessage {
	static constexpr auto kType = ServerMessageType::PlayerProgressTurn;
};

struct PlayerEndTurnMessage {
	static constexpr auto kType = ServerMessageType::PlayerEndTurn;
};

struct PlayerFakeEndTurnMessage {
	static constexpr auto kType = ServerMessageType::PlayerFakeEndTurn;
};

struct PlayerTransitionReadyMessage {
	int currentRound = 0;
	int currentPlayer = 0;

	static constexpr auto kType = ServerMessageType::PlayerTransitionReady;
	FIELDS(AsInt16(currentRound), AsInt16(currentPlayer))
};

struct PlayerConcedeMessage {
	static constexpr auto kType = ServerMessageType::PlayerConcede;
};

struct PlayerPlayEmoteMessage {
	int emoteId = 0;
	int audioId = -1;
	int voiceId = -1;

	static constexpr auto kType = ServerMessageType::PlayerPlayEmote;
	static constexpr bool kUnsequenced = true;
	FIELDS(AsInt16(emoteId), AsInt16(audioId), AsInt16(voiceId))
};

struct HoveredOverCardMessage {
	ObjectId cardObjectId;

	static constexpr auto kType = ServerMessageType::HoveredOverCard;
	static constexpr bool kUnsequenced = true;
	FIELDS(cardObjectId)
};

// Its code is taken, but no client sends it and no server acts on it.
struct PlayerReloadMonkeyMessage {
	ObjectId monkeyUniqueId;

	static constexpr auto kType = ServerMessageType::PlayerReloadMonkey;
	FIELDS(monkeyUniqueId)
};

// A message of any kind. A new one needs a code in ServerMessageType and a place in this list.
using IServerMessage = std::variant<EmptyMessage, JoinMatchMessage, PlayerInfoMessage, ConnectionEstablishedMessage, PingMessage,
	PongMessage, LatencyMonitoringSessionMessage, TimeoutMessage, VersionMismatchMessage, ServerFullMessage,
	PlayerDisconnectedMessage, TurnTimeMessage, MapTimeMessage, MulliganTimeMessage, TotalGameTimeMessage, SimEventMessage,
	PlayerConfirmMapMessage, PlayerReadyMessage, PlayerMulliganCardMessage, PlayerConfirmHandMessage, PlayerPlayCardMessage,
	PlayerPickCardMessage, PlayerPickTargetMessage, PlayerSendNewTargetMessage, PlayerAttackWithMonkeyMessage,
	PlayerUseHeroAbilityMessage, PlayerUseConsumableMessage, PlayerToggleAutoAttackMessage, PlayerProgressTurnMessage,
	PlayerEndTurnMessage, PlayerFakeEndTurnMessage, PlayerTransitionReadyMessage, PlayerConcedeMessage, PlayerPlayEmoteMessage,
	HoveredOverCardMessage, PlayerReloadMonkeyMessage>;

// The highest code below the separator's.
constexpr int kServerMessageTypeMaxValue = std::variant_size_v<IServerMessage> - 1;

ServerMessageType TypeOf(const IServerMessage& message);

// The name of the message's struct, for logs.
std::string TypeNameOf(const IServerMessage& message);

// False also for a code that no message has.
bool UseSequentialMessageId(ServerMessageType type);

void WritePayload(BinaryWriter& writer, const IServerMessage& message);

// Throws BinaryError for a code that no message has, and for a payload that cannot be read.
IServerMessage ReadPayload(ServerMessageType type, BinaryReader& reader);
