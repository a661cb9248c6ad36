/*
 * Gives placeholders their ids and indices, and moves each one towards its boardPosition every
 * frame. The play field sets that position, usually from GetBoardIndex, which follows the
 * connected unit once there is one.
 */
#include "ingame_ui/board/placeholder.h"

#include "common/assets/resource_loader.h"
#include "data/art.h"
#include "engine/core/global_state.h"
#include "engine/graphics/image.h"
#include "ingame_ui/board/travel.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"

REGISTER_KINDS(MonkeyPlaceholder, PlimpPlaceholder);

namespace {

int nextPlaceholderId = 0;
const GlobalState state([] { nextPlaceholderId = 0; });

} // namespace

FIELDS_OF(Placeholder, AnimatedObject, container, card)

int Placeholder::GetPlaceholderId()
{
	return nextPlaceholderId++;
}

void Placeholder::SetBoardIndex(int index)
{
	// The play field sets the index of waiting track placeholders every frame, so the trigger must
	// fire only on a real change.
	if (std::exchange(boardIndex, index) != index)
		Trigger("PlaceHolderPositionChanged");
}

void Placeholder::SetActive(bool active)
{
	container->SetActive(active);
}

Task<> Placeholder::SetCardBack(std::vector<CosmeticId> cosmetics)
{
	const SpriteReference cardBack(CardArtData::GetCosmeticCardBackTexture(cosmetics).AssetGUID);
	return ResourceLoader::LoadSpriteFromSpriteReferenceAsync(cardBack, card);
}

void Placeholder::OnUpdate()
{
	SetBool("Connected", IsConnected());
	HurryTowards(Object(), boardPosition);
}

int MonkeyPlaceholder::GetBoardIndex() const
{
	// The unit's slot and offset replace the placeholder's own, so the card heads for where the
	// monkey stands now.
	return connectedMonkey ? connectedMonkey->boardIndex + connectedMonkey->offset : boardIndex + offset;
}

int PlimpPlaceholder::GetBoardIndex() const
{
	return connectedPlimp ? connectedPlimp->boardIndex : boardIndex;
}
