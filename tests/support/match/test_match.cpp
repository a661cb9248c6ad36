/*
 * Sets up the state of a match piece by piece and gives commands in a player's name. The Place and
 * Give methods look a record up in the match's own store, make the object with its overrides, and
 * then hand it to the field, hero, parent or hand that will hold it. The commands go through the
 * same Player methods for either side, and return the rules' verdict. An object belongs to the
 * simulation, so the references returned here are good for as long as the match.
 */
#include "support/match/test_match.h"

using namespace Simulation;

const GameData& BareRecords()
{
	// Parsed at the first call and then shared by the matches of the whole run, which is why it is
	// handed out as const.
	static const GameData records(R"({
		"@BareHero": {
			"kind": "Hero",
			"availableToPlayer": true,
			"variables": {
				"CurrentHealth": 30, "MaxHealth": 30, "CurrentShield": 0, "CurrentGold": 0, "CurrentPlimptonium": 0,
				"MonkeyLimit": 5, "MonkeyCount": 0, "PlimpLimit": 8, "PlimpCount": 0,
				"MaxHandSize": 8, "CurrentHandCount": 0, "CurrentDeckCount": 0, "MulliganMax": 2,
				"CurrentMonkeyGraveyardCount": 0, "CurrentPlimpGraveyardCount": 0, "CurrentPowersGraveyardCount": 0,
				"TurnTime": 60, "ShortTurnTime": 15
			}
		},
		"Harrow": {"extends": "@BareHero"},
		"Pyralis": {"extends": "@BareHero"},

		"Puffling": {
			"kind": "PlimpCard",
			"variables": {"CardPlayCharges": 1, "CostToPlayCard": 1, "CurrentHealth": 2, "MaxHealth": 2, "CurrentDelay": 0}
		},
		"Lookout": {
			"kind": "MonkeyCard",
			"variables": {"CardPlayCharges": 1, "CostToPlayCard": 2, "BasicDamage": 1, "CurrentAmmo": 1, "MaxAmmo": 1}
		},
		"PinPrick": {"kind": "PowerCard", "variables": {"CardPlayCharges": 1, "CostToPlayCard": 1}},

		"Quay": {"kind": "Map", "uniqueId": 0},
		"Rooftops": {"kind": "Map", "uniqueId": 1},
		"Backstage": {"kind": "Map", "uniqueId": 2, "availableToPlayer": false}
	})");
	return records;
}

namespace {

// Creates the object for the side's player, with any further constructor arguments after the
// player, and then fills it from its record. It is not in play yet: the caller must still add it
// to a field or hero.
template <class Object, class Data, class... Args>
Object& Make(TestMatch& match, int side, std::string_view name, const VariableMap& variables, Args... args)
{
	Object& object = match.sim.Create<Object>(match.Side(side), args...);
	object.SetData(match.data.store.Get<Data>(name), variables);
	return object;
}

// The overrides are set before the event fires, so listeners see the final values. At that moment
// the card lies in no hand or deck; the callers put it there afterwards.
Card& MakeCard(TestMatch& match, int side, std::string_view name, const VariableMap& variables)
{
	Card& card = match.Side(side).CreateCard(match.data.store.Get<CardData>(name));
	SetVariables(card, variables);
	match.sim.onCardCreatedActions.Fire(card);
	return card;
}

} // namespace

TestMatch::TestMatch(std::string_view records, MatchOptions options, const GameData& below)
	: MatchRecords{GameData(records, below)}, HeadlessMatch(std::move(options))
{}

Monkey& TestMatch::PlaceMonkey(int side, std::string_view name, int slot, const VariableMap& variables)
{
	Monkey& monkey = Make<Monkey, MonkeyCardData>(*this, side, name, variables, Cosmetics());
	FieldOf(side).AddMonkeyAt(slot, monkey);
	return monkey;
}

Plimp& TestMatch::PlacePlimp(int side, std::string_view name, const VariableMap& variables)
{
	Plimp& plimp = Make<Plimp, PlimpCardData>(*this, side, name, variables, Cosmetics());
	// There is no screen to name the plimp, so it gets the same placeholder that Play uses.
	FieldOf(side).AddPlimp(plimp, 0, kPlaceholderId);
	return plimp;
}

Trap& TestMatch::PlaceTrap(int side, std::string_view name, int position, const VariableMap& variables)
{
	Trap& trap = Make<Trap, TrapData>(*this, side, name, variables);
	FieldOf(side).AddTrap(trap, position);
	return trap;
}

Consumable& TestMatch::GiveConsumable(int side, std::string_view name, const VariableMap& variables)
{
	Consumable& consumable = Make<Consumable, ConsumableData>(*this, side, name, variables);
	HeroOf(side).AddConsumable(consumable);
	return consumable;
}

VictoryCondition& TestMatch::GiveVictoryCondition(int side, std::string_view name, const VariableMap& variables)
{
	VictoryCondition& condition = Make<VictoryCondition, VictoryConditionData>(*this, side, name, variables);
	// The overrides are passed on a second time here, after Make has already set them on the
	// object.
	HeroOf(side).AddVictoryCondition(condition, variables);
	return condition;
}

// The parent makes the child itself, so this does not go through Make, and the creation event has
// to be fired by hand.
ChildObject& TestMatch::GiveChild(VariableObject& parent, std::string_view name, const VariableMap& variables)
{
	ChildObject& child = parent.AttachChild(data.store.Get<ChildObjectData>(name), variables);
	sim.onChildCreatedActions.Fire(child);
	return child;
}

Card& TestMatch::GiveCard(int side, std::string_view name, const VariableMap& variables)
{
	Card& card = MakeCard(*this, side, name, variables);
	Side(side).hand->AddCard(card);
	return card;
}

// Goes in at position 0, with the record's values unchanged.
Card& TestMatch::PutOnDeck(int side, std::string_view name)
{
	Card& card = MakeCard(*this, side, name, {});
	Side(side).deck->InsertCard(card, 0);
	return card;
}

void TestMatch::AddTriggers(TriggeredObject& owner, std::string_view triggers)
{
	owner.AddCustomTriggers(Parse<TriggerList>(triggers));
}

int TestMatch::AddStatus(VariableObject& carrier, std::string_view status)
{
	// Parse keeps the shared pointer in the match, so the status data outlasts this call. The
	// carrier is passed as the second argument too, so that no other object is involved.
	return carrier.AddStatus(*Parse<std::shared_ptr<const StatusData>>(status), carrier);
}

// The command comes from the card's owner, even when it is the other side's turn; a test can thus
// check that the rules refuse it. Without a target, IdOrNone supplies the id that means none.
bool TestMatch::Play(Card& card, const SimulationObject* target, int position)
{
	return card.player.PlayerPlayCard(card.id, kPlaceholderId, IdOrNone(target), position);
}

bool TestMatch::Attack(Monkey& monkey, const SimulationObject& target)
{
	return monkey.player.PlayerAttackWithMonkey(monkey.id, target.id);
}

bool TestMatch::UseAbility(Hero& hero, int abilityIndex, const SimulationObject* target)
{
	return hero.player.PlayerUseHeroAbility(IdOrNone(target), abilityIndex);
}

bool TestMatch::Use(Consumable& consumable, const SimulationObject* target)
{
	return consumable.player.PlayerUseConsumable(consumable.id, IdOrNone(target));
}

// Keeps the order in which the targets are given. Unlike the optional targets above, none of these
// may be null, since their ids are read directly. An empty list is sent as an empty pick.
bool TestMatch::Pick(int side, std::initializer_list<const SimulationObject*> targets)
{
	std::vector<ObjectId> ids;
	for (const SimulationObject* target : targets)
		ids.push_back(target->id);
	return Side(side).PlayerPickTargets(ids);
}
