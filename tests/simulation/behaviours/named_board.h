#pragma once

#include "simulation/behaviours/trigger.h"
#include "support/match/test_match.h"
#include "support/support.h"

#include <map>

// A match whose objects have names, so that a table can say in words what it expects. It starts with "hero" and
// "foeHero" alone. Three kinds exist for tests only:
//
//     {"kind": "Probe", "label": "a"}                  an action that notes its label and calls its reaction
//     "Never"                                          a condition that fails, and remembers what it was asked
//     {"kind": "ScoreBy", "variable": "MaxHealth"}     a calculator that gives the target's variable
class NamedBoard : public TestMatch {
public:
	using Reaction = std::function<void(GameAction&, const ActionParameterPackage&)>;

	NamedBoard();

	template <class T>
	T& Name(std::string name, T& object)
	{
		objects[std::move(name)] = &object;
		return object;
	}

	// Null for "-".
	TriggeredObject* Find(std::string_view name) const;
	TriggeredObject& operator[](std::string_view name) const { return *objects.at(std::string(name)); }

	std::string NameOf(const VariableObject* object) const;
	std::string NamesOf(std::span<VariableObject* const> targets) const;

	// "(target, from)", with the details as a third member when there are any.
	std::string Describe(const ActionParameterPackage& parameters) const;

	// Notes are joined by spaces. Taking them also forgets them.
	void Note(std::string_view text);
	std::string TakeNotes() { return std::exchange(notes, {}); }

	// What a probe does instead of noting its label.
	std::map<std::string, Reaction> reactions;
	std::string lastRefused;

private:
	std::map<std::string, TriggeredObject*> objects;
	std::string notes;
};
