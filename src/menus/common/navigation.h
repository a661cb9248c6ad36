#pragma once

#include "menus/framework/menu.h"

// Whether the transition screen covers a change of screens.
enum class Cover { No, Yes };

// Opens a screen in the place of the present one, as a button does. Back returns to the present one.
void GoTo(std::string sceneName, MenuDataPtr data = nullptr, Cover cover = Cover::No);
