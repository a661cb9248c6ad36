#pragma once

#include "data/ids.h"
#include "simulation/forward.h"

#include <span>
#include <vector>

// One thing that the AI could do next. The subject is the card or the monkey.
struct AIMove {
	enum class Kind { PlayCard, AttackWithMonkey, SelectPreviewCard, SelectTargets, UseHeroAbility };

	bool operator==(const AIMove&) const = default;

	Kind kind;
	ObjectId subject = ObjectId::Default;
	ObjectId target = ObjectId::Default;
	int abilityIndex = 0;
};

struct WeightedObject {
	AIMove move;
	float weight = 0;
};

// Every move that the player's legal actions offer, but for the excluded ones. Consumables are never weighed.
std::vector<WeightedObject> WeighMoves(Simulation::Player& player, bool withCards, std::span<const AIMove> excluded);

// The slot for the card's monkey; on a full board, that of the monkey to give up.
int ChooseMonkeyIndex(Simulation::Card& card);
