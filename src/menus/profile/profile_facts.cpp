/*
 * Derives what the profile shows from a player's managers, and keeps nothing between calls.
 * TopHero chooses among ListedHeroes, so both agree on which heroes count, apart from a fixed
 * fallback.
 */
#include "menus/profile/profile_facts.h"

#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "settings/document/events.h"
#include "user/wallets/medal_manager.h"
#include "user/wallets/ownership_managers.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

std::vector<HeroId> ListedHeroes(const ZuvPlayer& player)
{
	std::vector<HeroId> heroes;
	for (const HeroId id : User::PlayerHeroManager::kAllHeroIds) {
		// An id without data is left out. Callers rely on this: the statistics tab dereferences
		// the data of each listed hero without asking.
		const HeroData* hero = AllData::Get().allHeroesData.GetHero(id);
		if (hero && hero->availableToPlayer && player.IsHeroUnlocked(id))
			heroes.push_back(id);
	}
	return heroes;
}

int64_t StatTotal(const ZuvPlayer& player, StatType type)
{
	// A total of zero counts as none kept, and the entries are summed instead: counts of 3 and 4
	// for this type give 7.
	if (const int64_t total = player.PlayerStatsManager->GetCachedStat(type))
		return total;
	int64_t sum = 0;
	for (const IStatWrapper& stat : player.PlayerStatsManager->StatWrappers())
		sum += stat.id.type == type ? stat.count : 0;
	return sum;
}

HeroId TopHero(const ZuvPlayer& player)
{
	const auto wins = [&](HeroId hero) { return player.PlayerStatsManager->GetHeroCachedStat(StatType::WinGameWithHero, hero); };
	const std::vector<HeroId> heroes = ListedHeroes(player);
	// Yields the end for an empty list, hence the test before the dereference. Wins of 2, 5 and 5
	// choose the second hero; if nobody has won, Harrow is returned.
	const auto best = std::ranges::max_element(heroes, {}, wins);
	return best != heroes.end() && wins(*best) > 0 ? *best : HeroId::Harrow;
}

// Only a hero with a long name needs a short one.
std::string HeroShortName(HeroId hero)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	const auto shortName = texts.TryGetText(ToString(hero) + ".ShortName");
	return shortName ? *shortName : texts.GetText(ToString(hero) + ".Name");
}

std::vector<ShownMedal> MedalsOf(const ZuvPlayer& player)
{
	const User::PlayerMedalManager& wallet = *player.PlayerMedalManager;
	std::vector<ShownMedal> medals;

	// Not only up to the present season: the numbers go round, and what was won stays won.
	for (int season = 1; season <= RankedSeasonMetadata::kSeasonsInCycle; ++season) {
		// A season whose medal is not found is skipped. A paragon tier of 0 gives the number 1,
		// and -1 gives 0, which is not shown.
		if (const MedalData* medal =
				AllMedalData::GetMedalWithName(wallet.TryGetHighestMedalForRankedSeason(season).value_or("")))
			medals.push_back({medal, std::max(wallet.GetHighestRankedSeasonParagonTier(season) + 1, 0)});
	}
	// The limit is set so high that none is cut off. A medal won once gets no number, one won
	// three times gets 3.
	for (const auto [id, count] : wallet.GetTopXBossMedals(INT32_MAX))
		medals.push_back({AllData::Get().allMedalData.GetMedalFromID(id), count > 1 ? count : 0});
	return medals;
}
