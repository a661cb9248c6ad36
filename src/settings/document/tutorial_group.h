#pragma once

#include "engine/core/enum.h"

// Whether a new player must finish the tutorial before anything else. RANDOM leaves it to chance.
NAMED_ENUM(TutorialGroup, int32_t, RANDOM, LOCKED_TUTORIAL, FLEXIBLE_TUTORIAL);
