/*
 * Paints a season's heading and a rank's emblem from localised texts and the season's art. Both
 * widgets take all they show from the arguments of Show and keep no state of their own, so they
 * can be shown again with another season or rank.
 */
#include "menus/ranked/season_widgets.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "settings/document/sku_settings.h"

#include <fmt/format.h>

const RankedSeasonArtData* ArtOf(const RankedSeasonEvent& season)
{
	return AllData::Get().allRankedSeasonArtData.GetRankedSeasonArtDataWithName(season.metadata.SeasonNumber());
}

void SeasonHeading::Show(const RankedSeasonEvent& season)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	const int number = season.metadata.SeasonNumber();
	seasonIndexText->SetText(texts.Format("SeasonX", number));
	// The key is built from the number: season 4 looks up "Season4Title".
	seasonTitle->SetText(texts.GetText(fmt::format("Season{}Title", number)));
}

void RankEmblem::Show(const RankedSeasonEvent& season, const Rank& rank)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	tierText->SetText(texts.GetText(rank.IsParagon() ? "Paragon" : "Tier"));
	tierReachedText->SetText(texts.FormatInt(rank.Number()));
	// For a season without art the texts still change, and the images stay as they were.
	if (const RankedSeasonArtData* art = ArtOf(season)) {
		ResourceLoader::LoadSpriteFromSpriteReference(art->GetIconForTier(rank.tier), tierIcon.Get());
		ResourceLoader::LoadSpriteFromSpriteReference(art->GetBannerForTier(rank.tier), tierBanner.Get());
	}
}

REGISTER_KINDS(SeasonHeading, RankEmblem);
