#pragma once

// What all families of behaviour share: finding the party that a record names, reading its variables,
// and asking lists of conditions and calculators.

#include "data/variables.h"
#include "simulation/behaviours/content_error.h"
#include "simulation/behaviours/parameter_package.h"
#include "simulation/objects/hero.h"
#include "simulation/player/player.h"

// Player is the owner's side.
NAMED_ENUM(PlaySpaceCheckType, int32_t, PlayerMonkeys, PlayerPlimps, OpponentMonkeys, OpponentPlimps);

// Whether "actual <comparison> conditionValue" holds. Negative numbers are never odd.
inline bool ValueConditionMet(ValueCondition comparison, int conditionValue, int actual)
{
	using enum ValueCondition;
	// For a smaller, an equal and a greater number. The rules compare all the time, and a table needs no jumps.
	static constexpr std::array<std::array<bool, 3>, 6> kAnswers = [] {
		std::array<std::array<bool, 3>, 6> answers = {};
		answers[static_cast<size_t>(LessThan)] = {true, false, false};
		answers[static_cast<size_t>(GreaterThan)] = {false, false, true};
		answers[static_cast<size_t>(LessThanOrEqual)] = {true, true, false};
		answers[static_cast<size_t>(GreaterThanOrEqual)] = {false, true, true};
		answers[static_cast<size_t>(EqualTo)] = {false, true, false};
		answers[static_cast<size_t>(NotEqualTo)] = {true, false, true};
		return answers;
	}();
	const auto row = static_cast<size_t>(comparison);
	if (row < kAnswers.size())
		return kAnswers[row][1 + (actual > conditionValue) - (actual < conditionValue)];
	return (comparison == IsEven || comparison == IsOdd) && actual % 2 == (comparison == IsOdd);
}

// The party that a record names, or null when there is none.
VariableObject* FindVariableObject(
	VariableOwner party, VariableObject& owner, VariableObject* target, const ActionParameterPackage& parameters = {});

[[noreturn]] void ThrowNoSuchParty(VariableOwner party);

// The same where it has to exist. Throws ContentError.
inline VariableObject& GetVariableObject(
	VariableOwner party, VariableObject& owner, VariableObject* target, const ActionParameterPackage& parameters = {})
{
	// Most rules are about one of these three.
	if (party == VariableOwner::Owner)
		return owner;
	if (party == VariableOwner::Target && target)
		return *target;
	if (party == VariableOwner::OwnerHero && owner.player.hero)
		return *owner.player.hero;
	if (VariableObject* object = FindVariableObject(party, owner, target, parameters))
		return *object;
	ThrowNoSuchParty(party);
}

// Null for anything but a child object.
VariableObject* ParentOf(const VariableObject& object);

// The named variable with statuses applied; 0 when the object does not hold it. Throws ContentError when the
// record names none.
inline int ValueOf(const VariableObject& object, const VariableNameObject* variable)
{
	return object.GetInt(Need(variable, "a variable").variableId);
}

// The same from the party that the record names, where Target is the event's target.
inline int ValueOf(
	VariableOwner party, const VariableNameObject* variable, VariableObject& owner, const ActionParameterPackage& parameters)
{
	return ValueOf(GetVariableObject(party, owner, parameters.target, parameters), variable);
}

// A word that an expression may use, and its value as one side sees the board.
struct BoardKeyword {
	const char* name;
	int (*valueFor)(const Simulation::Player& player);
};

// How many monkeys and Plimps each side has, and may have: those of the words that the expression uses.
std::vector<BoardKeyword> BoardKeywordsIn(std::string_view expression);

// The most that any of them goes by.
Condition::Basis BasisOf(const ConditionList& conditions);

inline Condition::Basis BasisOf(VariableOwner party)
{
	using enum VariableOwner;
	const bool isKnown = party == Owner || party == OwnerHero || party == OwnerOpponentHero;
	return isKnown ? Condition::Basis::Match : Condition::Basis::Event;
}

// Asks in order and stops at the first that fails. A wrong record is reported, and fails.
// Inline, because the legal actions ask this about every target of every card, and mostly of an empty list.
bool AllConditionsMet(const auto& conditions, VariableObject& owner, const ActionParameterPackage& parameters)
{
	for (const auto& condition : conditions) {
		if (!SkipIfWrong(owner, [&] { return condition->ConditionMet(owner, parameters); }))
			return false;
	}
	return true;
}

// The product of the calculators' factors, 1 for none. One factor below 0 keeps it there, whatever the others are. A wrong record
// is reported, and gives 0.
float Weigh(const CalculatorList& calculators, Simulation::Player& player, Simulation::Player& opponent, VariableObject& owner,
	VariableObject* target, int index = 0);
