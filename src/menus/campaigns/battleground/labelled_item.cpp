/*
 * Brings items and potions into one form, RunItem, and fills a row from it. Both Of overloads send
 * their description through Describe, so Init need not know which kind it shows.
 */
#include "menus/campaigns/battleground/labelled_item.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/text_of.h"
#include "data/card_text_converter.h"
#include "data/match_records.h"

REGISTER_KINDS(LabelledItem);

namespace {

std::string Describe(const std::string& key, const VariableMap& variables, const std::vector<std::string>& extras)
{
	// A record without a description gets an empty text, and the converter is not asked.
	if (key.empty())
		return "";
	return CardTextConverter::ConvertDescription(key, variables, {.showKeywords = false, .extraParams = extras});
}

} // namespace

RunItem RunItem::Of(const MatchEffectData& item)
{
	// The record must have its artData, which is dereferenced unchecked.
	const MatchEffectArtData& art = *item.artData;
	return {.id = item.uniqueId,
		.titleKey = art.effectTitle,
		.description = Describe(art.effectDescription, item.AllVariables(), art.effectDescriptionExtras),
		.icon = art.effectCardIcon};
}

RunItem RunItem::Of(const ConsumableData& potion)
{
	const ConsumableArtData& art = *potion.artData;
	return {.id = potion.uniqueId,
		.titleKey = art.consumableTitle,
		.description = Describe(art.consumableDescription, potion.AllVariables(), art.consumableDescriptionExtras),
		.icon = art.consumableIcon};
}

void LabelledItem::Init(const RunItem& item)
{
	// The title is still a key and is looked up here, whereas Of has already made the description
	// final.
	title->SetText(TextOf(item.titleKey));
	description->SetText(item.description);
	ResourceLoader::LoadSpriteFromSpriteReference(item.icon, icon.Get());
}
