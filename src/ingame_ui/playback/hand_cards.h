#pragma once

#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/input/client_ui.h"

// For records that do not say whose card they mean. Null when neither hand holds it.
inline Cards::Card* FindInHands(const InGameUI& screen, ObjectId id)
{
	Cards::Card* own = screen.clientUI->handUI->GetCard(id);
	return own ? own : screen.opponentUI->handUI->GetCard(id);
}
