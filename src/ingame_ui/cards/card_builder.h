#pragma once

#include "ingame_ui/cards/card.h"

// The one way to make the view of a card.
namespace CardBuilder {

struct Order {
	const CardData* data = nullptr;
	ObjectId id;

	// Those that differ from the data.
	VariableMap variables;

	// The owner's; they choose the template, the picture, the overlay and the back.
	std::vector<CosmeticId> cosmetics;

	// One that is only looked at has no collider.
	bool takesPointer = true;

	// Then its text also says what only a match can tell.
	bool inMatch = false;

	// The keywords among its variables stand in its text, as if it had been printed with them.
	bool printsKeywords = false;
};

// Null when the parent is gone before all parts have loaded. Fails with AssetError when one cannot be.
Task<Ref<Cards::Card>> Build(Order order, Ref<SceneObject> parent);

// Ends when the card's picture is ready at the size at which it stands there, so that its first frame has it. In the world,
// say how many pixels a unit takes.
Task<> PreparePicture(const Cards::Card& card, float pixelsPerUnit = 1);

} // namespace CardBuilder
