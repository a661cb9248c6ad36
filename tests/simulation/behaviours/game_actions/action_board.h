#pragma once

// A match without base rules whose board is written as text, for tables of what one action does:
//
//     "hero: Harrow(CurrentGold=3); their row: Puffling(target CurrentHealth=1) Hailstone; slots: Lookout@2(owner)"
//
// The zones are hero, effects and goals (both on the hero), row, slots, traps, blocked row, blocked slots, hand, deck (top
// first) and graveyard; "their" means side 1. Parentheses hold the values that differ from the record or were changed since,
// +Children, and the roles owner, target and from. Unless one is named, the owner is side 0's hero. The records are in
// action_board.cpp.

#include "simulation/behaviours/game_action.h"
#include "support/match/test_match.h"
#include "support/support.h"

class ActionBoard : public TestMatch {
public:
	explicit ActionBoard(std::string_view board = "");

	// Builds the action for the owner and attaches it, as a trigger would.
	GameAction& Attach(std::string_view action);

	// The zones that are no longer as the board was written, in the same notation.
	std::string Changes() const;

	// What happened since the last call, in order: the records that side 0 is sent with their plain fields ("Delay 250"),
	// except changes of variables, and some events of the bus, in lower case. Then come errors and "draws 2", if any.
	std::vector<std::string> TakeHappenings();

	VariableObject* owner;
	ActionParameterPackage parameters;

private:
	void Put(int side, const std::string& zone, const std::string& name, int place, const std::string& details);
	VariableObject* Create(int side, const std::string& zone, const std::string& name, int place, const VariableMap& values);
	OrderedMap<std::string, std::string> Zones() const;
	void ListenToBus();
	void NoteRecords();
	int TakeDraws();

	LogCapture errors;
	OrderedMap<std::string, std::string> written;
	OrderedMap<ObjectId, std::string> names;
	std::vector<std::string> happenings;
	size_t notedRecords = 0;
	Random randomBefore{0};
};

struct ActionCase {
	const char* before;
	const char* action;

	// As Changes gives it.
	const char* after;

	// The beginning of each happening, with commas between them, and "refused" last if the action says false.
	const char* happenings;
	ActionParameterMetaData metaData = {};
};

// Performs each action once, on a board of its own.
void ExpectCases(std::initializer_list<ActionCase> cases);

// Compares with the notation of ActionCase.
void ExpectHappenings(const std::vector<std::string>& actual, const std::string& expected);
