/*
 * Fills a name plate in two steps: Init hides it, and SetStartingValues writes the name and brings
 * it up. The player's kind extends both by calling the base version first, picks a face from the
 * cosmetics, and keeps a rank badge that is hidden until SetSeasonData finds a picture for it.
 */
#include "ingame_ui/halves/name_ui.h"

#include "data/all_data.h"
#include "engine/text/text.h"
#include "ingame_ui/panels/show_picture.h"

REGISTER_KINDS(NameUI, BossNameUI, PlayerNameUI);

FIELDS_OF(NameUI, Component, heroName, heroNameContainer)

void NameUI::Init()
{
	// With markup off, tags typed into a name show as plain characters.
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

	// Whoever wears a portrait has that face, whatever the avatar.
	SpriteReference face;
	const AllCosmeticData& cosmetics = AllData::Get().allCosmeticData;
	if (const auto* portrait = cosmetics.First<PortraitCosmeticObject>(activeCosmetics))
		face = portrait->spriteSmall;
	else if (const auto* avatar = cosmetics.First<AvatarCosmeticObject>(activeCosmetics))
		face = avatar->largeIcon;
	ShowPicture(*avatarImage, face);
}

void PlayerNameUI::SetSeasonData(int seasonNumber, int tier, int innerTier)
{
	const RankedSeasonArtData* season = AllData::Get().allRankedSeasonArtData.GetRankedSeasonArtDataWithName(seasonNumber);
	const SpriteReference icon = season ? season->GetIconForTier(tier) : SpriteReference();
	// Set on each call, so a badge from an earlier call goes away when the new tier has no
	// picture.
	rankedTierObject->SetActive(icon.RuntimeKeyIsValid());
	if (!icon.RuntimeKeyIsValid())
		return;

	ResourceLoader::LoadSpriteFromSpriteReference(icon, rankedTierImage);
	// An inner tier above 0 wins: tier 5 with inner tier 2 shows 2, with inner tier 0 it shows 5.
	rankedTierText->SetText(std::to_string(innerTier > 0 ? innerTier : tier));
}
