#pragma once

#include "common/records/cosmetic_id.h"
#include "engine/scene/scene_object.h"

#include <span>

class Animator;
class ColliderButton;
class Image;

// The pile of a player's deck.
class DeckUI : public Component {
public:
	// Shows the card back among the cosmetics.
	void SetStartingData(std::span<const CosmeticId> activeCosmetics);
	void DrawCard();

	Ref<Animator> animator;
	Ref<Image> deckBackImage;
	bool showCardBack = true;

	FieldView Fields() const override;
};

// The corner with the pile and the gold. The hero keeps its numbers up to date.
class PlayerDeckUI : public Component {
public:
	Ref<ColliderButton> deckButton;

	FieldView Fields() const override;
};
