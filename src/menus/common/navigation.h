#pragma once

#include "menus/framework/menu.h"

// Whether the transition screen covers a change of screens.
enum class Cover { No, Yes };

// For a screen without a scene it tells the player so, and is false.
bool IsOpenYet(const std::string& sceneName);

// Opens a screen in the place of the present one, as a button does. Back returns to the present one.
void GoTo(std::string sceneName, MenuDataPtr data = nullptr, Cover cover = Cover::No);
