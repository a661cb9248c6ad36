#pragma once

#include "simbridge/model/available_actions.h"

// The abilities that the player has pressed and the match has not answered yet. Over a slow line that takes a while, and whoever
// presses again must not use one twice. Whatever is aimed at a target is aimed anew each time, so a second use is meant.
class SentUses {
public:
	void Add(int ability) { uses.push_back({ability}); }
	bool Has(int ability) const { return std::ranges::count(uses, ability, &Use::ability) > 0; }

	// A refused one is on offer again at once, any other with the next legal actions.
	void Refuse(int ability);
	void Accept(int ability);
	void DropAccepted();
	void Clear() { uses.clear(); }

	// The actions without those that were used.
	AvailableActions Without(AvailableActions actions) const;

private:
	struct Use {
		int ability;
		bool isAccepted = false;
	};

	std::vector<Use> uses;
};
