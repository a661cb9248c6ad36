#pragma once

#include "simbridge/model/available_actions.h"

// A consumable or, by its number, an ability.
struct Usable {
	ObjectId id;
	int ability = 0;

	bool operator==(const Usable&) const = default;
};

// What the player has used and the match has not answered yet. Over a slow line that takes a while, and whoever presses again
// must not use it twice. A monkey's shot is aimed anew each time, so a second one is meant.
class SentUses {
public:
	void Add(Usable used) { uses.push_back({used}); }
	bool Has(Usable usable) const { return std::ranges::count(uses, usable, &Use::used) > 0; }

	// A refused one is on offer again at once, any other with the next legal actions.
	void Refuse(Usable used);
	void Accept(Usable used);
	void DropAccepted();
	void Clear() { uses.clear(); }

	// The actions without those that were used.
	AvailableActions Without(AvailableActions actions) const;

private:
	struct Use {
		Usable used;
		bool isAccepted = false;
	};

	std::vector<Use> uses;
};
