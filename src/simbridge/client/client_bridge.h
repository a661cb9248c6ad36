#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "simbridge/protocol/messages.h"

#include <deque>

// A client and a match server speak to each other only when all three numbers agree.
struct MatchVersion {
	static MatchVersion OfThisProgram();

	int major = 0;
	int minor = 0;
	int buildNumber = 0;

	auto operator<=>(const MatchVersion&) const = default;
};

// What a client bridge needs from the program around it. As it stands it serves one without accounts and texts.
class ClientServices {
public:
	virtual ~ClientServices() = default;

	virtual std::string GetText(const std::string& locsKey) const { return locsKey; }
	virtual Task<std::string> GetAppropriateDisplayName(std::string accountId) { co_return accountId; }

	// The player who is signed in.
	std::string vessaId;
	std::string displayName;

	MatchVersion version = MatchVersion::OfThisProgram();
};

// How the server's end was lost. When a silent one is heard again, the match goes on. One that breaks the match off lets it count
// for nobody.
enum class ServerLoss { None, Silence, Cut, BrokenOff };

// The connection notice, once the opponent's name is known.
struct ConnectionNotice : ConnectionEstablishedMessage {
	std::string opponentName;
};

// The client's end of one match: who plays, the timers, the records that wait to be shown, and the player's
// commands. The two kinds of bridge differ only in how messages travel. Own one with a shared_ptr.
class ClientBridge : public KeptByTasks {
public:
	// Without a sign of life for longer than this, a remote server is lost.
	static constexpr TimeSpan pingTimeout = 10s;

	explicit ClientBridge(std::shared_ptr<ClientServices> services = std::make_shared<ClientServices>());
	virtual ~ClientBridge() = default;

	// Ends the bridge's use: later commands reach nobody.
	virtual void Stop() = 0;

	// Whether the server's end is lost, perhaps only for a moment. The screens ask every frame.
	virtual bool HasTimedOut() const = 0;

	// What is known of that. A cut connection shows at once.
	virtual ServerLoss LossOfServer() const { return HasTimedOut() ? ServerLoss::BrokenOff : ServerLoss::None; }

	// The player's commands. The rules answer with records, also when they refuse.

	void ConfirmMap(bool vetoMap, int mapIndex) { Send(PlayerConfirmMapMessage{vetoMap, mapIndex}); }
	void IAmReady() { Send(PlayerReadyMessage{}); }
	void MulliganCard(ObjectId cardObjectId) { Send(PlayerMulliganCardMessage{cardObjectId}); }
	void ConfirmHand() { Send(PlayerConfirmHandMessage{}); }
	void PlayCard(ObjectId cardObjectId, int placeholderId, ObjectId targetId, int playFieldIndex);
	void AttackWithMonkey(ObjectId sourceId, ObjectId targetId) { Send(PlayerAttackWithMonkeyMessage{sourceId, targetId}); }
	void UseHeroAbility(ObjectId targetId, int abilityIndex) { Send(PlayerUseHeroAbilityMessage{targetId, abilityIndex}); }
	void UseConsumable(ObjectId consumableId, ObjectId targetId) { Send(PlayerUseConsumableMessage{consumableId, targetId}); }
	void PickCard(ObjectId cardObjectId) { Send(PlayerPickCardMessage{cardObjectId}); }
	void PickTarget(std::vector<ObjectId> objectIds) { Send(PlayerPickTargetMessage{std::move(objectIds)}); }
	void SendNewTargetPicked(std::vector<ObjectId> objectIds) { Send(PlayerSendNewTargetMessage{std::move(objectIds)}); }
	void ToggleMonkeyAutoAttack(bool condition) { Send(PlayerToggleAutoAttackMessage{condition}); }
	void ProgressTurn() { Send(PlayerProgressTurnMessage{}); }
	void EndTurn() { Send(PlayerEndTurnMessage{}); }
	void FakeEndTurn() { Send(PlayerFakeEndTurnMessage{}); }
	void PlayerTransitionReady(int round, int player) { Send(PlayerTransitionReadyMessage{round, player}); }
	void HoveredOverCard(ObjectId cardObjectId) { Send(HoveredOverCardMessage{cardObjectId}); }
	void PlayEmote(int emoteId, int audioId, int voiceId) { Send(PlayerPlayEmoteMessage{emoteId, audioId, voiceId}); }
	void Concede() { Send(PlayerConcedeMessage{}); }

	// Who plays, as the connection notice said.

	const std::string& GetMatchId() const { return notice.matchId; }
	int GetClientPlayerNumber() const { return notice.clientPlayerNumber; }
	int GetOpponentPlayerNumber() const { return 1 - GetClientPlayerNumber(); }
	bool IsClientPlayer(int playerNumber) const { return playerNumber == GetClientPlayerNumber(); }
	const std::string& GetPlayerVessaId(int playerNumber) const;
	const std::string& GetPlayerName(int playerNumber) const;

	// Seconds left, or -1 for a timer that is off. They run on between the server's reports.

	float GetTurnTime() const { return turnTime.CountedDown(); }
	float GetMapTime() const { return mapTime.CountedDown(); }
	float GetMulliganTime() const { return mulliganTime.CountedDown(); }
	float GetTotalGameTime() const { return totalGameTime.CountedUp(); }

	// The next record to show; null when none waits.
	SimEventPtr TryPopMessage();

	// Whether the end of the match is among those that wait.
	bool IsEndWaiting() const;

	// Acts on one message of the server. Throws std::logic_error for a kind that is not meant for a client.
	virtual void HandleMessage(const IServerMessage& message);

	void TurnTimeChanged(float seconds) { turnTime.Set(seconds); }
	void MapTimeChanged(float seconds) { mapTime.Set(seconds); }
	void MulliganTimeChanged(float seconds) { mulliganTime.Set(seconds); }
	void TotalGameTimeChanged(float seconds) { totalGameTime.Set(seconds); }

	// A critical record overtakes all others, and a concession drops all that was still to be shown.
	void ReceiveNewEventMessage(SimEventPtr simEvent);

	SimBridge::PlayerInfo myPlayerInfo;
	Event<const ConnectionNotice&> OnConnectionEstablished;

	// Every record in the order in which the rules made it, which the queue does not keep. Only for watching:
	// in one process the rules are still at work, and must not be given a command.
	Event<const SimEventPtr&> OnSimEventReceived;

protected:
	virtual void Send(IServerMessage command) = 0;

	const std::shared_ptr<ClientServices> services;

	// The real time of the server's last sign of life.
	std::optional<TimeSpan> lastUpdatedPing;

private:
	// A timer's value as the server last gave it.
	struct TimerReading {
		void Set(float value);
		float CountedDown() const;
		float CountedUp() const;

		float seconds = 0;
		double arrival = 0;
	};

	Task<> ConnectionEstablishedAsync(ConnectionEstablishedMessage message);
	Task<std::string> ResolveOpponentName();
	Task<std::string> TryGetPlayerName(std::string accountId);

	ConnectionNotice notice;
	std::deque<SimEventPtr> simEventQueue;
	TimerReading turnTime;
	TimerReading mapTime;
	TimerReading mulliganTime;
	TimerReading totalGameTime;
};
