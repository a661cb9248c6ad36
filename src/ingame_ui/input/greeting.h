#pragma once

#include "engine/scene/ref.h"

class PlayerUI;

// The two heroes greet each other, from the left and from the right, until both have spoken. It falls silent when a half is
// destroyed.
Task<> PlayGreetingSound(Ref<PlayerUI> player, Ref<PlayerUI> opponent);

// For whoever would interrupt them: ends with the latest greeting, and at once when there was none.
Task<> HearGreetingOut();
