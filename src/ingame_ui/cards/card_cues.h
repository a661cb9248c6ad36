#pragma once

// How a card sounds and moves when it is handled, be it the player's or the opponent's.

#include "ingame_ui/cards/card.h"

namespace CardCues {

void PlaySelectSound(const Cards::Card& card);
void PlayCastSounds(const Cards::Card& card);

// Locks a played card flat on the board, just above the point, turned by so many degrees.
void LayDown(Cards::Card& card, Vector3 boardPosition, float turn = 0);

// Draws it so many queues later, and so over others.
void BringForward(const Cards::Card& card, int queues);

// How much larger the layout in use shows a card that is raised or held.
float RaisedScale();

} // namespace CardCues
