#pragma once

#include "data/storm_sets.h"
#include "engine/core/task.h"
#include "simbridge/events/match_flow_events.h"
#include "simbridge/model/player_info.h"
#include "simulation/forward.h"

#include <map>

// How many of each item an account owns, by the name of the item's id.
using Wallet = std::map<std::string, int64_t, std::less<>>;

struct PlayerWalletsResult {
	Wallet cardsWallet;
	Wallet herosWallet;
	Wallet cosmeticsWallet;
};

// The rewards of a match that grants none.
inline const std::array<EndGameXp, 2> kEmptyEndGameXps = {};

// A card of which a deck holds more copies than its player owns.
struct MissingCopies {
	CardId cardId = {};
	int inDeck = 0;
	int64_t owned = 0;
};

// Whose set-up is being checked, as reports name it.
struct SetupContext {
	std::string vessaId;
	GameInfo gameInfo;
	std::string matchId;
};

// A combination of cards that would have gone on for ever, had the rules not moved on.
struct EscapedLoop {
	enum class Kind { EscapedInfiniteRunMonkeyAutoAttackLoop, EscapedInfinitePerformPlimpAttackLoop };

	Kind kind;
	const Simulation::Monkey& monkey;
	const VariableObject& target;
	int attackingSide;
	int limit;
};

// All that a match needs from the program around it. As it stands it serves a match on a player's own
// device: the engine's clocks, default settings, no reports and no rewards. It must outlive its matches.
class MatchServices {
public:
	virtual ~MatchServices() = default;

	// Seconds since the start, without and with the time scale.
	virtual double RealTime() const { return Clock::RealTime(); }
	virtual double GameTime() const { return Clock::Time(); }

	// Seeds the generator of one side's AI, which is no part of the match's own sequence.
	virtual int NextAISeed();

	// Only a dedicated server tests what a player owns, and reports set-ups that ask for too much.
	virtual bool IsDedicatedServer() const { return false; }
	virtual bool EnforcesValidDecks() const { return false; }
	virtual bool IsOnNaughtyList(std::string_view /*vessaId*/) const { return false; }

	// The storm ids that the active ranked season and the active storm event ask for; empty for none.
	virtual std::string RankedSeasonStormId() const { return {}; }
	virtual std::string EventStormId() const { return {}; }

	// Null when the settings hold none.
	virtual const StormSets* GetStormSets() const { return nullptr; }

	// One attempt at the wallets "Cards", "Heroes" and "Cosmetics". One that the reply lacks stays empty.
	virtual Task<PlayerWalletsResult> RequestWallets(std::string vessaId);

	virtual void DeckValidationFailed(const SetupContext&, const std::string& /*reason*/) {}
	virtual void DeckCountValidationFailed(const SetupContext&, const std::vector<MissingCopies>&, bool /*enforced*/) {}
	virtual void SetupTrimmed(const SetupContext&, const SetupRemoval&) {}
	virtual void LoopEscaped(const EscapedLoop&) {}

	// A rule of the owner would have repeated its actions for ever, and was stopped before this pass.
	virtual void EscapedInfiniteLoop(const VariableObject& /*owner*/, int /*iterationCount*/) {}

	// Called for each side before it has a hero. Trackers subscribe to the bus; MatchSimulator::Create can keep them.
	virtual void TrackProgress(Simulation::Player&) {}

	// What each side earned. The match waits ten seconds at most.
	virtual Task<std::array<EndGameXp, 2>> TryGiveXpAndStats(MatchSimulator& sim, EndMatchWinner winner);
};
