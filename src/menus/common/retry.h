#pragma once

#include "engine/scene/component.h"

// Makes a request, and after each failure lets the player choose whether to make it again. True when it has succeeded and the
// screen is still there.
Task<bool> RequestUntilGivenUp(Ref<Component> screen, std::function<Task<>()> request);
