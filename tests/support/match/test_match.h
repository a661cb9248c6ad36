#pragma once

// A match in its first turn, side 0 to move, on records that the test gives:
//
//     TestMatch match(R"({"Hailstone": {"kind": "PlimpCard", "variables": {"CurrentHealth": 3}}})");
//     auto& plimp = match.PlacePlimp(1, "Hailstone", {{VariableId::CurrentArmor, 1}});
//     match.AddTriggers(match.HeroOf(0), R"([{"kind": "TurnEndTrigger", "actions": [...]}])");
//     match.PassTurn();
//     EXPECT_EQ(match.Count<DiedEvent>(), 1);
//
// A card's record must be named after a CardId.

#include "data/game_data.h"
#include "support/match/headless_match.h"

// Records without a single trigger, so that nothing happens but what a test adds: the heroes Harrow and
// Pyralis with 30 health, the Plimp Puffling, the monkey Lookout, the power PinPrick, and three maps.
const GameData& BareRecords();

// A base class, so that the records are there before the match and outlast it.
struct MatchRecords {
	const GameData data;
};

class TestMatch : public MatchRecords, public HeadlessMatch {
public:
	// The records lie on top of those below; pass GameData::Shipped() to play with the real cards and rules.
	explicit TestMatch(std::string_view records = "{}", MatchOptions options = {}, const GameData& below = BareRecords());
	explicit TestMatch(MatchOptions options) : TestMatch("{}", std::move(options)) {}

	// These put a new object into play, as a rule would: the bus hears of it. The variables override the record's.
	Simulation::Monkey& PlaceMonkey(int side, std::string_view name, int slot = -1, const VariableMap& variables = {});
	Simulation::Plimp& PlacePlimp(int side, std::string_view name, const VariableMap& variables = {});
	Simulation::Trap& PlaceTrap(int side, std::string_view name, int position, const VariableMap& variables = {});
	Consumable& GiveConsumable(int side, std::string_view name, const VariableMap& variables = {});
	Simulation::VictoryCondition& GiveVictoryCondition(int side, std::string_view name, const VariableMap& variables = {});
	ChildObject& GiveChild(VariableObject& parent, std::string_view name, const VariableMap& variables = {});

	// Into the hand, whatever its limit.
	Simulation::Card& GiveCard(int side, std::string_view name, const VariableMap& variables = {});
	Simulation::Card& PutOnDeck(int side, std::string_view name);

	// From JSON, which may name the match's records.
	void AddTriggers(TriggeredObject& owner, std::string_view triggers);
	int AddStatus(VariableObject& carrier, std::string_view status);

	// The commands, given by the object's own side. Each returns whether it was accepted.
	bool Play(Simulation::Card& card, const SimulationObject* target = nullptr, int position = 0);
	bool Attack(Simulation::Monkey& monkey, const SimulationObject& target);
	bool UseAbility(Hero& hero, int abilityIndex, const SimulationObject* target = nullptr);
	bool Use(Consumable& consumable, const SimulationObject* target = nullptr);
	bool Pick(int side, std::initializer_list<const SimulationObject*> targets);

	// Reads a value that the match keeps alive: Parse<GameActionList>("[...]").
	template <class T>
	const T& Parse(std::string_view json)
	{
		return sim.Create<T>(data.store.Parse<T>(json));
	}

	// What Play tells the rules that the screen showed.
	static constexpr int kPlaceholderId = 77;
};
