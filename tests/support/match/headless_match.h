#pragma once

#include "simbridge/events/all_events.h"
#include "simulation/match.h"
#include "support/match/fake_match_services.h"

// The set-up of a person who plays the hero with those cards, or with twenty Pufflings, on the first map.
SimBridge::PlayerInfo SetupOf(std::string vessaId, HeroId hero, OrderedMap<CardId, int> cards);
SimBridge::PlayerInfo SetupOf(std::string vessaId, HeroId hero);

struct MatchOptions {
	// How far the constructor takes the match.
	enum class Stage { Constructed, MapOffered, Mulligan, FirstTurn };

	ZuvCollection<SimBridge::PlayerInfo> setups = {SetupOf("ada", HeroId::Harrow), SetupOf("bo", HeroId::Pyralis)};

	// Training accepts any deck, but strips effects and consumables; a battleground Adventure keeps them.
	GameInfo gameInfo = {.GameType = GameType::Training};

	// With this seed and a fixed map, side 0 begins.
	int seed = 1;

	// Given to both heroes before the map is offered, whatever the game type allows.
	VariableMap heroVariables;
	FakeMatchServices services;
	Stage stage = Stage::FirstTurn;
	bool recordsEvents = true;
};

// A match on the installed game data, without session or screens. It answers for both screens where a
// test asks it to, and records all that the rules send.
class HeadlessMatch {
public:
	explicit HeadlessMatch(MatchOptions options = {});

	Simulation::Player& Side(int side) const { return sim.GetPlayer(side); }
	Hero& HeroOf(int side) const { return *Side(side).hero; }
	PlayField& FieldOf(int side) const { return *Side(side).playField; }
	const AvailableActions& ActionsOf(int side) const { return *Side(side).availableActions; }

	// Reports both screens ready, if the turn is waiting for them.
	void AcknowledgeHandOver();

	// Ends the current turn and starts the other side's.
	void PassTurn();

	// One frame of that length, on the match's timers and on its clock.
	void Tick(float seconds);

	// The records of one kind, oldest first.
	template <SimEventRecord T>
	std::vector<T> Events() const
	{
		std::vector<T> records;
		for (const SimEventPtr& event : events) {
			if (const T* record = event->As<T>())
				records.push_back(*record);
		}
		return records;
	}

	template <SimEventRecord T>
	int Count() const
	{
		return static_cast<int>(std::ranges::count(events, T::kType, &ISimEvent::Type));
	}

	// The kinds of the records, as in "StartTurn Delay EndTurn". It leaves out changes of variables and
	// legal actions, which would drown the rest.
	std::string Trace() const;

	// Every record with its recipient, as it would travel.
	Bytes EventBytes() const;

	// Forgets the records and the log so far.
	void Clear();

	FakeMatchServices services;
	std::vector<SimEventPtr> events;

	// Refusals are here, as "[PlayerPlayCard] It's not your turn!".
	std::vector<std::string> log;
	MatchSimulator sim;

	// Whether a line of the log is the refusal of a move that no card prevented.
	static bool IsRefusal(std::string_view line)
	{
		return line.starts_with('[') && line.find("cancelled") == line.npos && !line.ends_with("Action Denied");
	}

private:
	void RunUpTo(MatchOptions::Stage stage, const VariableMap& heroVariables);
};

// Gives the object these values, as its base values too, also where it lacks the variable. Nobody is told.
void SetVariables(VariableObject& object, const VariableMap& values);
