#pragma once

#include "ingame_ui/board/travel.h"

class Target;

// A hint that travels from one object of the board to another, to show what to drag where.
// templates/match/board/drag_hint.json is one.
class DragAnimObject : public Component {
public:
	// Takes the translations that are active now.
	void Init();

	// Destroys the hint at the end.
	Task<> TravelToTarget(Target& target);

	// In seconds: from one hint to the next, and the travel of each.
	float delayBetween = 1.2f;
	float travelTime = 1;

	FIELDS(delayBetween, travelTime)

private:
	TravelTranslations translations;
};
