/*
 * Fills a unit's icon slots: KeywordIcons walks the info catalogue, hands each entry that matches
 * the unit's ids to the next free KeywordIcon, and hides the slots left over.
 */
#include "ingame_ui/units/keyword_icons.h"

#include "common/assets/resource_loader.h"
#include "data/all_data.h"
#include "ingame_ui/animation/view_variables.h"

REGISTER_KINDS(KeywordIcon, KeywordIcons);

void KeywordIcon::Init(const InfoObjectData& info, int number)
{
	// Compares addresses and remembers the new one, so the sprite is loaded only when the slot
	// changes to another info.
	if (std::exchange(shown, &info) != &info)
		ResourceLoader::LoadSpriteFromSpriteReference(info.icon, icon);
	if (!value)
		return;

	value->Object().SetActive(number != 0);
	value->SetText(std::to_string(number));
}

void KeywordIcons::Show(const std::vector<int64_t>& infoIds, const ViewVariables& variables) const
{
	size_t used = 0;
	for (const InfoObjectData* info : AllData::Get().allInfoData.allInfo) {
		const bool fits = info->showsOnPlayfield && (showsNumbered || info->displayedVariable == VariableId::UNDEFINED);
		if (fits && used < slots.size() && std::ranges::count(infoIds, info->uniqueId) > 0)
			slots[used++]->Init(*info, variables.Get(info->displayedVariable));
	}
	for (size_t slot = 0; slot < slots.size(); ++slot)
		slots[slot]->Object().SetActive(slot < used);
}
