#pragma once

#include "data/card_enums.h"

class SceneObject;

// Tells every animator on the object and below it the integer "Rarity": 0 for a common card, up to 4.
void ShowRarity(SceneObject& object, Rarity rarity);

// What a card adds to the sound of its turning over. A common one adds nothing.
void PlayRaritySweetener(Rarity rarity);
