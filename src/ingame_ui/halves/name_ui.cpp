#include "ingame_ui/halves/name_ui.h"

#include "common/assets/resource_loader.h"
#include "data/all_data.h"
#include "engine/graphics/image.h"
#include "engine/text/text.h"

REGISTER_KINDS(NameUI, BossNameUI, PlayerNameUI);

FIELDS_OF(NameUI, Component, heroName, heroNameContainer)

void NameUI::Init()
{
	heroName->richText = false;
	heroNameContainer->SetActive(false);
}

void NameUI::SetStartingValues(const std::string& playerName, std::span<const CosmeticId>)
{
	heroName->SetText(playerName);
	heroNameContainer->SetActive(true);
}

FIELDS_OF(PlayerNameUI, NameUI, avatarImage, rankedTierObject, rankedTierImage, rankedTierText)

void PlayerNameUI::Init()
{
	NameUI::Init();
	rankedTierObject->SetActive(false);
}

void PlayerNameUI::SetStartingValues(const std::string& playerName, std::span<const CosmeticId> activeCosmetics)
{
	NameUI::SetStartingValues(playerName, activeCosmetics);
	for (const CosmeticId id : activeCosmetics) {
		const AvatarCosmeticObject* avatar = AllData::Get().allCosmeticData.GetAvatarFromId(id);
		if (!avatar || !avatar->largeIcon.RuntimeKeyIsValid())
			continue;
		avatarImage->Object().SetActive(true);
		ResourceLoader::LoadSpriteFromSpriteReference(avatar->largeIcon, avatarImage);
	}
}

void PlayerNameUI::SetSeasonData(int seasonNumber, int tier, int innerTier)
{
	const RankedSeasonArtData* season = AllData::Get().allRankedSeasonArtData.GetRankedSeasonArtDataWithName(seasonNumber);
	const SpriteReference icon = season ? season->GetIconForTier(tier) : SpriteReference();
	rankedTierObject->SetActive(icon.RuntimeKeyIsValid());
	if (!icon.RuntimeKeyIsValid())
		return;

	ResourceLoader::LoadSpriteFromSpriteReference(icon, rankedTierImage);
	rankedTierText->SetText(std::to_string(innerTier > 0 ? innerTier : tier));
}
