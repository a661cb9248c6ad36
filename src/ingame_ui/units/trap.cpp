/*
 * Sets up a trap's view from its data and art, and ends it in one of two ways: Killed makes it
 * vanish, while Expired retires its effects and marks it as killed.
 */
#include "ingame_ui/units/trap.h"

using Trap = InGameUI::Trap;
REGISTER_KINDS(Trap);

void Trap::Init(PlayerUI& owner, ObjectId objectId, const TrapData& data, bool flip)
{
	if (!data.trapArtData)
		throw std::invalid_argument("The trap " + data.name + " has no art");

	trapData = &data;
	artData = data.trapArtData;
	InitUnit(owner, objectId, data, artData->figure, effects, flip);
}

Task<> Trap::UpdateData(const TrapData& data)
{
	trapData = &data;
	variables.Reset(data.AllVariables());
	return UpdateDisplay();
}

Task<> Trap::Killed()
{
	Vanish();
	return {};
}

Task<> Trap::Expired()
{
	RetireEffects();
	killed = true;
	return {};
}
