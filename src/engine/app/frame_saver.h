#pragma once

#include "engine/core/clock.h"
#include "engine/graphics/draw_list.h"

// Leaves out the frames that nobody would miss, for where the processor does the drawing: at rest that is nearly all of the
// game's work. A picture like the last one is never drawn again, and one in which things only drift waits for its turn.
class FrameSaver {
public:
	// Whether the next picture has to reach the window now, which shows the other.
	bool IsDue(const DrawList& shown, const DrawList& picture, TimeSpan frameTime, bool hasFocus);

	// The player is doing something. For a moment, whatever changes shows at once.
	void Wake() { sinceInput = {}; }

	// The window has lost what it showed.
	void Forget() { showsPicture = false; }

	// How long a picture in which things only drift may wait.
	TimeSpan driftingFrame = FromSeconds(1.0 / 30);

private:
	bool showsPicture = false;
	TimeSpan sinceShown = {};
	TimeSpan sinceInput = {};
};
