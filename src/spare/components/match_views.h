#pragma once

#include "data/targets.h"
#include "ingame_ui/halves/player_ui.h"

class Target;

// The living monkeys, the living Plimps and the heroes of these kinds, as the owner of the first half sees them. Each comes once,
// in the order of the kinds. Any other kind has no views.
std::vector<Target*> GetTargetsOfType(const PlayerUI& own, const PlayerUI& opponent, const std::vector<TargetType>& targetTypes);

// Holds the bridge of an adventure's match.
class InGameAdventureUI : public Component {
public:
	virtual void Init(std::shared_ptr<ClientBridge> clientBridge) { bridge = std::move(clientBridge); }

	std::shared_ptr<ClientBridge> bridge;
};
