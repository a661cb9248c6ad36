#pragma once

// What sets an animator's parameter whenever one of its clips raises {"event": "StateEntered"}.

#include "ingame_ui/animation/animation_events.h"

namespace Garvelle {

// Picks a variation by weight. After each one other than 0, the default, that is played for a while.
class RandomStateBehaviour : public AnimationEventReceiver {
public:
	struct WeightedState {
		int state = 0;
		double Ratio = 1;

		FIELDS(state, Named("weight", Ratio))
	};

	std::string paramName = "Idle";

	// Tells every animator below it too.
	bool affectChildren = false;
	int minDefaultPlays = 1;
	std::vector<WeightedState> probabilities;

	FIELDS(paramName, affectChildren, minDefaultPlays, probabilities)

protected:
	void OnAnimationEvent(const AnimationEvent& event) override;

private:
	int defaultCounter = 0;
};

} // namespace Garvelle
