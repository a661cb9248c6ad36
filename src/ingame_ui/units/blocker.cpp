/*
 * Registers both kinds of blocker and sets one up from its data, loading a figure only when the
 * data has art.
 */
#include "ingame_ui/units/blocker.h"

#include "common/assets/resource_loader.h"
#include "ingame_ui/halves/player_ui.h"

using MonkeyBlocker = InGameUI::MonkeyBlocker;
using PlimpBlocker = InGameUI::PlimpBlocker;
REGISTER_KINDS(MonkeyBlocker, PlimpBlocker);

void InGameUI::Blocker::Init(PlayerUI& player, ObjectId objectId, const BlockerData& blockerData)
{
	id = objectId;
	playerId = player.playerId;
	// Only the address is kept, so the data must outlive the blocker.
	data = &blockerData;
	Init();
	if (data->artData)
		ResourceLoader::LoadSpriteFromSpriteReference(data->artData->figure, figure);
}
