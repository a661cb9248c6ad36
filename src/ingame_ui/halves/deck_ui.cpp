/*
 * Puts the card back's picture on a deck pile and triggers its draw animation; the corner's own
 * class adds only its button field here.
 */
#include "ingame_ui/halves/deck_ui.h"

#include "common/assets/resource_loader.h"
#include "data/art.h"
#include "engine/animation/animator.h"
#include "engine/graphics/image.h"
#include "ingame_ui/animation/collider_button.h"

REGISTER_KINDS(DeckUI, PlayerDeckUI);

FIELDS_OF(DeckUI, Component, Optional(animator), deckBackImage, showCardBack)

void DeckUI::SetStartingData(std::span<const CosmeticId> activeCosmetics)
{
	if (!showCardBack)
		return;

	// The very picture of the cards that come off it.
	const TextureReference back = CardArtData::GetCosmeticCardBackTexture(activeCosmetics);
	ResourceLoader::LoadSpriteFromSpriteReference(SpriteReference(back.AssetGUID), deckBackImage);
}

void DeckUI::DrawCard()
{
	// The animator is an optional field, so a pile without one skips the motion.
	if (animator)
		animator->SetTrigger("DrawCard");
}

FIELDS_OF(PlayerDeckUI, Component, deckButton)
