/*
 * Finds the match effects that players may see, words them, and shows them as rows. Callers look
 * an effect up with FindShownEffect, which vouches for the art data that DescribeEffect and AddRow
 * dereference unchecked. AddRow copies its own popup as a template and fills the copy through
 * Init.
 */
#include "ingame_ui/panels/info_popup.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"
#include "engine/scene/templates.h"
#include "simbridge/model/player_info.h"

const MatchEffectData* FindShownEffect(int id)
{
	// The cast gives null both for an unknown id and for a child of another kind.
	const auto* effect = dynamic_cast<const MatchEffectData*>(AllData::Get().allChildrenData.GetChildWithId(id));
	return effect && effect->showToPlayer && effect->artData ? effect : nullptr;
}

std::vector<MatchEffectId> OnlyOwnEffects(const std::vector<MatchEffectId>& own, const std::vector<MatchEffectId>& opponents)
{
	std::vector<MatchEffectId> only = own;
	// Only the ids are compared. The order stays, and so do repeats: 3, 5, 5 against 3 leaves 5,
	// 5.
	std::erase_if(only, [&](const MatchEffectId& id) {
		return std::ranges::count(opponents, id.matchEffectId, &MatchEffectId::matchEffectId) > 0;
	});
	return only;
}

std::string DescribeEffect(const MatchEffectData& effect, const VariableMap& changes, bool isOwn)
{
	const MatchEffectArtData& art = *effect.artData;
	VariableMap variables = effect.AllVariables();
	// The match's values go in last, so they replace the effect's defaults and add what those
	// lack.
	for (const auto& [variable, value] : changes)
		variables[variable] = value;
	// Most descriptions are true of either side.
	const std::string ownKey = effect.name + ".OwnDescription";
	const std::string& key = isOwn && LocalizationManager::Instance().TryGetText(ownKey) ? ownKey : art.effectDescription;
	return CardTextConverter::ConvertDescription(
		key, variables, {.showKeywords = false, .extraParams = art.effectDescriptionExtras});
}

void InfoPopup::Init(std::string titleText, std::string descriptionText, const SpriteReference& icon, Sides sides)
{
	// The title must be tested before the next line moves it away.
	title->Object().SetActive(!titleText.empty());
	title->SetText(std::move(titleText));
	description->SetText(std::move(descriptionText));
	// Without an address the image keeps the picture it has in the template.
	if (!ResourceLoader::AddressOf(icon).empty())
		ResourceLoader::LoadSpriteFromSpriteReference(icon, image);
	if (mirrored)
		mirrored->SetActive(sides == Sides::Mirrored);
}

InfoPopup& InfoPopup::AddRow(SceneObject& parent, const MatchEffectData& effect, const VariableMap& changes, Sides sides) const
{
	InfoPopup& row = Instantiate(*this, &parent);
	const MatchEffectArtData& art = *effect.artData;
	row.Init(LocalizationManager::Instance().TryGetText(art.effectTitle).value_or(""),
		DescribeEffect(effect, changes, sides == Sides::Own), art.effectCardIcon, sides);
	row.Object().SetActive(true);
	return row;
}

REGISTER_KINDS(InfoPopup);
