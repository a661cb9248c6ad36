#pragma once

#include "support/match/headless_match.h"

#include <map>
#include <set>

// Knows what must hold between any two commands, whatever the cards do. It also follows the event records
// as a screen would, and compares that picture with the match. So it must see them all: never Clear the match.
class MatchWatcher {
public:
	explicit MatchWatcher(const HeadlessMatch& match) : match(match) {}
	virtual ~MatchWatcher() = default;

	// What is wrong now, one line for each fault; empty when all is well.
	std::string Faults();

protected:
	// Sees each event record once, in order.
	virtual void Follow(const ISimEvent& event);
	void Report(std::string_view fault) { (faults += fault) += '\n'; }

	const HeadlessMatch& match;

private:
	// One side as the records have shown it.
	struct Picture {
		std::set<ObjectId> hand;
		std::set<ObjectId> plimps;
		std::map<ObjectId, int> monkeySlots;
		bool isPicking = false;
		int inputLock = 1;
	};

	void FollowBoard(const ISimEvent& event);
	void FollowValues(const ISimEvent& event);
	void CheckMonkeys(const Simulation::Player& player);
	void CheckPlimps(const Simulation::Player& player);
	void CheckCards(const Simulation::Player& player);
	void CheckChoices(const Simulation::Player& player);
	void CheckValues(const auto& objects);
	void CheckCounter(const Simulation::Player& player, VariableId counter, size_t actual);
	void CheckRegistry();
	void Expect(bool holds, std::string_view fault, const VariableObject* about = nullptr);

	size_t followed = 0;
	ZuvCollection<Picture> pictures;

	// What each object shows in place of its record's values.
	std::map<ObjectId, VariableMap> shownValues;
	int endings = 0;
	std::string faults;
};

// Plays random legal commands until the match is over, and returns the first faults with the command that
// led to them. A refused command is a fault, and so is a match that still takes commands after its end.
std::string PlayRandomlyAndWatch(HeadlessMatch& match, int seed, MatchWatcher&& watcher);
