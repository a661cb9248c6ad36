/*
 * Fills one player's side of the lobby with a name, an avatar, and either a hero card or a flat
 * portrait. Show decides between the two and passes the second case to ShowPortrait. ShowRank is a
 * separate step that must follow Show, because Show hides the rank again.
 */
#include "menus/lobby/lobby_side.h"

#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "menus/rewards/hero_displays.h"
#include "settings/document/events.h"

using ResourceLoader::LoadSpriteFromSpriteReference;

namespace {

// Whoever wears a portrait has that face. The hero stands in for an avatar that has no picture.
SpriteReference AvatarOf(std::vector<CosmeticId> cosmetics, const HeroData* hero)
{
	if (const auto* portrait = AllData::Get().allCosmeticData.First<PortraitCosmeticObject>(cosmetics))
		return portrait->spriteSmall;
	// The list is this function's own copy, so the added id does not reach the crew.
	cosmetics.push_back(CosmeticId::AvatarBaseScout);
	if (const auto* avatar = AllData::Get().allCosmeticData.First<AvatarCosmeticObject>(cosmetics);
		avatar && avatar->largeIcon.RuntimeKeyIsValid())
		return avatar->largeIcon;
	return hero ? hero->heroArtData->heroPortrait : SpriteReference();
}

// A stage beyond the pictures takes the last.
SpriteReference PictureOfStage(const std::vector<SpriteReference>& pictures, int stage)
{
	// With three pictures, stage 5 gives index 2 and stage -1 gives 0. The empty list is sorted
	// out first, since clamp needs an upper bound that is not below the lower.
	return pictures.empty() ? SpriteReference() : pictures[std::clamp<int>(stage, 0, std::ssize(pictures) - 1)];
}

} // namespace

void LobbySide::Show(const Crew& crew)
{
	playerName->SetText(crew.name);
	rankInfo->SetActive(false);

	const HeroData* hero = AllData::Get().allHeroesData.GetHero(crew.hero);
	LoadSpriteFromSpriteReference(AvatarOf(crew.cosmetics, hero), avatar);

	// A boss with a stage gets the portrait even if its hero has a card.
	const bool hasCard = hero && !crew.bossStage && hero->heroArtData->heroCardTemplate.RuntimeKeyIsValid();
	// The old card goes first, so that a second Show does not stack cards.
	heroCardContainer->DestroyChildren();
	heroIconContainer->SetActive(!hasCard);
	if (!hasCard)
		return ShowPortrait(hero, crew);
	const auto edition = crew.hasMasterCard ? HeroCard::Edition::Master : HeroCard::Edition::Plain;
	TaskExtensions::RunAsync(HeroCard::Build(*hero, edition, heroCardContainer));
}

void LobbySide::ShowPortrait(const HeroData* hero, const Crew& crew)
{
	const AllCosmeticData& cosmetics = AllData::Get().allCosmeticData;
	const auto* boss = hero && crew.bossStage ? dynamic_cast<const BossArtData*>(hero->heroArtData) : nullptr;
	if (const auto* portrait = cosmetics.First<PortraitCosmeticObject>(crew.cosmetics)) {
		LoadSpriteFromSpriteReference(portrait->spriteLarge, heroIcon);
	} else if (boss) {
		LoadSpriteFromSpriteReference(PictureOfStage(boss->stageLargePortrait, *crew.bossStage), heroIcon);
		// This replaces the avatar that Show has already asked for.
		LoadSpriteFromSpriteReference(PictureOfStage(boss->stagePortrait, *crew.bossStage), avatar);
	} else if (hero) {
		LoadSpriteFromSpriteReference(hero->heroArtData->heroLargePortrait, heroIcon);
	}

	const auto* overlay = cosmetics.First<OverlayCosmeticObject>(crew.cosmetics);
	heroOverlayIcon->Object().SetActive(overlay != nullptr);
	if (overlay)
		LoadSpriteFromSpriteReference(overlay->spriteLarge, heroOverlayIcon);
}

void LobbySide::ShowRank(const RankedSeasonEvent& season, int tier, int points)
{
	// A tier with CompletionRewards shows its own number; otherwise inner tier 2 shows as 3. An
	// unknown tier leaves the rank hidden by Show.
	const Orvel::RankedSeasonTierSettings* settings = season.GetTierSettings(tier);
	if (!settings)
		return;

	// The tier that cannot be completed counts its inner ones.
	rankText->SetText(std::to_string(settings->CompletionRewards ? tier : settings->GetInnerTier(points).tier + 1));
	if (const auto* art = AllData::Get().allRankedSeasonArtData.GetRankedSeasonArtDataWithName(season.metadata.SeasonNumber()))
		LoadSpriteFromSpriteReference(art->GetIconForTier(tier), rankIcon);
	rankInfo->SetActive(true);
}

REGISTER_KINDS(LobbySide);
