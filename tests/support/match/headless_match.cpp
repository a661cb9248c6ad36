/*
 * Runs a whole match simulation without screens and plays the part of both clients. The
 * constructor wires the simulator to the event and log lists, then RunUpTo walks the opening steps
 * in order and stops at the requested stage. After that a test acts through the players, PassTurn
 * and Tick, and reads the outcome from the lists, Trace or EventBytes.
 */
#include "support/match/headless_match.h"

#include "data/card_id.h"
#include "data/match_records.h"

SimBridge::PlayerInfo SetupOf(std::string vessaId, HeroId hero, OrderedMap<CardId, int> cards)
{
	SimBridge::PlayerInfo setup{.vessaId = std::move(vessaId)};
	setup.deck.heroId = hero;
	setup.deck.Cards = std::move(cards);
	return setup;
}

SimBridge::PlayerInfo SetupOf(std::string vessaId, HeroId hero)
{
	return SetupOf(std::move(vessaId), hero, {{CardId::Puffling, 20}});
}

void SetVariables(VariableObject& object, const VariableMap& values)
{
	object.SetVariables(values, values);
}

// The simulator gets the member services, not the option, so that Tick and the test reach the ones
// in use. Services, events and log are declared before sim, so they exist when its callbacks first
// run.
HeadlessMatch::HeadlessMatch(MatchOptions options)
	: services(std::move(options.services)),
	  sim(
		  "test-match", std::move(options.setups), options.seed, options.gameInfo, services,
		  [this, records = options.recordsEvents](const SimEventPtr& event) {
			  if (records)
				  events.push_back(event);
		  },
		  [this](std::string_view line) { log.emplace_back(line); })
{
	RunUpTo(options.stage, options.heroVariables);
}

void HeadlessMatch::RunUpTo(MatchOptions::Stage stage, const VariableMap& heroVariables)
{
	if (stage == MatchOptions::Stage::Constructed)
		return;
	sim.ValidateAndInitializePlayers().Result();
	// The heroes must be initialised before they can take values, and they have them before the
	// map is set up.
	for (Simulation::Player* player : sim.players)
		SetVariables(*player->hero, heroVariables);
	sim.SetupMap();

	if (stage == MatchOptions::Stage::MapOffered)
		return;
	for (Simulation::Player* player : sim.players) {
		// Needs the active map, so SetupMap has to come first.
		player->PlayerConfirmMap(false, sim.activeMap->uniqueId);
		player->PlayerReady();
	}

	if (stage == MatchOptions::Stage::Mulligan)
		return;
	for (Simulation::Player* player : sim.players)
		player->PlayerConfirmHand();
}

void HeadlessMatch::AcknowledgeHandOver()
{
	if (!sim.IsSwitchPending())
		return;
	// Read once before the loop, as the first player's answer could move the match on and the
	// second must name the same turn.
	const int round = sim.currentRound;
	const int turn = sim.playerTurn;
	for (Simulation::Player* player : sim.players)
		player->PlayerTransitionReady(round, turn);
}

void HeadlessMatch::PassTurn()
{
	sim.GetCurrentPlayer().PlayerEndTurn();
	AcknowledgeHandOver();
}

void HeadlessMatch::Tick(float seconds)
{
	// The clock moves first, so timers that fire in Process see the new time.
	services.now += seconds;
	sim.Process(seconds);
}

std::string HeadlessMatch::Trace() const
{
	std::string trace;
	for (const SimEventPtr& event : events) {
		const std::string kind = ToString(event->Type());
		// Matches by suffix, so "TargetVariableChanged" is left out as well.
		if (!kind.ends_with("VariableChanged") && !event->As<UpdateActionsEvent>())
			trace += (trace.empty() ? "" : " ") + kind;
	}
	return trace;
}

Bytes HeadlessMatch::EventBytes() const
{
	BinaryWriter writer;
	for (const SimEventPtr& event : events) {
		// The recipient comes first, so two streams differ even if only the addressee does.
		writer.Write<int8_t>(static_cast<int8_t>(event->SendToPlayerId()));
		event->Serialize(writer);
	}
	return std::move(writer.bytes);
}

void HeadlessMatch::Clear()
{
	events.clear();
	log.clear();
}
