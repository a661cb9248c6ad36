/*
 * Turns a message from a seat's client into a call on that seat's player. Relay first decides
 * whether the player may act on it now, then visits it with Commands, whose Run overloads define
 * what counts as a command. The result tells only that, not whether anything ran.
 */
#include "simbridge/server/server_bridge.h"

#include "simulation/match/match_simulator.h"
#include "simulation/objects/hero.h"

namespace {

// What each command asks of the player.
struct Commands {
	void Run(const PlayerConfirmMapMessage& map) { player->PlayerConfirmMap(map.vetoMap, map.activeMapIndex); }
	void Run(const PlayerReadyMessage&) { player->PlayerReady(); }
	void Run(const PlayerMulliganCardMessage& swap) { player->PlayerMulliganCard(swap.cardObjectId); }
	void Run(const PlayerConfirmHandMessage&) { player->PlayerConfirmHand(); }
	void Run(const PlayerPlayCardMessage& play)
	{
		player->PlayerPlayCard(play.cardObjectId, play.placeholderId, play.targetId, play.playFieldIndex);
	}
	void Run(const PlayerAttackWithMonkeyMessage& hit) { player->PlayerAttackWithMonkey(hit.monkeyUniqueId, hit.targetId); }
	void Run(const PlayerUseHeroAbilityMessage& use) { player->PlayerUseHeroAbility(use.targetId, use.abilityIndex); }
	void Run(const PlayerUseConsumableMessage& use) { player->PlayerUseConsumable(use.consumableId, use.targetId); }
	void Run(const PlayerPickCardMessage& pick) { player->PlayerPickPreviewCard(pick.cardObjectId); }
	void Run(const PlayerPickTargetMessage& pick) { player->PlayerPickTargets(pick.objectId); }
	void Run(const PlayerSendNewTargetMessage& pick) { player->SendNewTargetPicked(pick.objectId); }
	void Run(const PlayerToggleAutoAttackMessage& toggle)
	{
		player->hero->SetValue(VariableId::IsAutoAttacking, toggle.condition);
	}
	void Run(const PlayerProgressTurnMessage&) { player->PlayerProgressTurn(); }
	void Run(const PlayerEndTurnMessage&) { player->PlayerEndTurn(); }
	void Run(const PlayerFakeEndTurnMessage&) { player->PlayerFakeEndTurn(); }
	void Run(const PlayerTransitionReadyMessage& turn) { player->PlayerTransitionReady(turn.currentRound, turn.currentPlayer); }
	void Run(const HoveredOverCardMessage& hover) { player->HoveredOverCard(hover.cardObjectId); }
	void Run(const PlayerPlayEmoteMessage& emote) { player->PlayEmote(emote.emoteId, emote.audioId, emote.voiceId); }
	void Run(const PlayerConcedeMessage&) { player->PlayerConcede(); }

	template <class Message>
	bool operator()(const Message& message)
	{
		// Settled at compile time for each message type: one that no Run overload accepts gives
		// false, so a new command needs its overload above.
		if constexpr (requires { Run(message); }) {
			if (player)
				Run(message);
			return true;
		}
		return false;
	}

	Simulation::Player* player;
};

// The commands that Relay lets through up to and including the Loading state.
bool IsForPreparing(const IServerMessage& command)
{
	return std::holds_alternative<PlayerConfirmMapMessage>(command) || std::holds_alternative<PlayerReadyMessage>(command) ||
		std::holds_alternative<PlayerConcedeMessage>(command);
}

} // namespace

Task<LatencyPackage> ServerBridge::GetLatency(bool)
{
	// Zero passes for an answer in the session, which takes only negative values for silence, but
	// IsVald wants more than zero, so it is not reported as a latency.
	return TaskFromResult(LatencyPackage{.id = 1, .received = true, .latencySeconds = 0});
}

bool ServerBridge::Relay(const IServerMessage& command)
{
	// The null test must come first, as the state is read through the player. During Loading a
	// ready message runs, while an attack is visited with a null player: nothing happens, yet the
	// result is true.
	const bool isTimely = player && (player->sim.matchState > MatchSimulator::MatchState::Loading || IsForPreparing(command));
	return std::visit(Commands{isTimely ? player : nullptr}, command);
}

void ServerBridge::LoadTutorialState(GameState gameState)
{
	if (player)
		player->sim.LoadTutorialState(std::move(gameState));
}

int ServerBridge::PlayerIndex() const
{
	return player ? player->playerIndex : ISimEvent::SendToAllPlayersId;
}
