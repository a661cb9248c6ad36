/*
 * Registers the reward records and answers their look-ups: medal names, season pictures, random
 * card images and records by name. The static look-ups go through AllData::Get(), so they ignore
 * any catalogue a caller holds itself.
 */
#include "data/rewards.h"

#include "common/records/text_source.h"
#include "data/all_data.h"

#include <algorithm>
#include <fmt/core.h>

REGISTER_KINDS(CurrencyObject, MedalData, FeatArtData, FeatData, RankedSeasonArtData, RewardArtData);

namespace {

SpriteReference OfTier(const std::vector<SpriteReference>& pictures, int tier)
{
	// A tier outside the list, negative ones included, gives an empty reference instead of reading
	// past the end.
	return tier >= 0 && tier < std::ssize(pictures) ? pictures[tier] : SpriteReference();
}

} // namespace

std::string MedalData::GetMedalName() const
{
	const ILocProvider& texts = ILocProvider::Active();
	const std::string prefix = texts.FormatWithNumber(locsPrefix, prefixValue);
	// The suffix value is ignored when there is no suffix text.
	return locsSuffix.empty() ? prefix : prefix + " " + texts.FormatWithNumber(locsSuffix, suffixValue);
}

SpriteReference RankedSeasonArtData::GetIconForTier(int tier) const
{
	return OfTier(tierIcons, tier);
}

SpriteReference RankedSeasonArtData::GetBannerForTier(int tier) const
{
	return OfTier(tierBanners, tier);
}

const SpriteReference& RewardArtData::GetRandomRewardImage(std::string_view type) const
{
	// The match is exact, letter case included; anything else falls through to the common card.
	if (type == "RandomUncommonCard")
		return randomUncommonCardImage;
	if (type == "RandomRareCard")
		return randomRareCardImage;
	if (type == "RandomSuperRareCard")
		return randomSuperRareCardImage;
	return randomCommonCardImage;
}

const CurrencyObject* AllCurrencyData::GetCurrencyWithName(std::string_view name)
{
	return AllData::Get().allCurrencyData.allCurrencies.FindOrLog(name, "Info not found!: ");
}

const MedalData* AllMedalData::GetMedalWithName(std::string_view name)
{
	// An empty name returns before the search, which keeps it out of the log.
	return name.empty() ? nullptr : AllData::Get().allMedalData.allMedals.FindOrLog(name, "Medal not found!: ");
}

const RankedSeasonArtData* AllRankedSeasonArtData::GetRankedSeasonArtDataWithName(int seasonNumber) const
{
	// Season 3 is sought as "Season03". The projection reads each entry's name, so the list must
	// hold no nulls.
	const auto found = std::ranges::find(allRankedSeasonArtData, fmt::format("Season{:02}", seasonNumber), &DataAsset::name);
	return found == allRankedSeasonArtData.end() ? nullptr : *found;
}
