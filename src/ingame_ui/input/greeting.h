#pragma once

#include "engine/scene/ref.h"

class PlayerUI;

// The two heroes greet each other, from the left and from the right. It falls silent when a half is destroyed.
Task<> PlayGreetingSound(Ref<PlayerUI> player, Ref<PlayerUI> opponent);
