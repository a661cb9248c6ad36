/*
 * Shows the ended seasons one popup after another and notes those with nothing left to claim.
 */
#include "menus/common/ended_seasons.h"

#include "menus/framework/menu_popups.h"
#include "settings/document/sku_settings.h"
#include "user/wallets/rank_season_manager.h"
#include "user/zuv_player.h"

Task<std::vector<std::string>> ShowEndedSeasons(std::shared_ptr<ZuvPlayer> player, Ref<Component> screen)
{
	const User::PlayerRankSeasonManager& standing = *player->PlayerRankSeasonManager;
	std::vector<std::string> dealtWith;
	for (const auto& season : SkuSettings::GetEndedEvents<RankedSeasonEvent>()) {
		if (player->Data().rankedCache.hasSeenEndedEvents.contains(season->id))
			continue;
		if (standing.IsCacheForEvent(*season))
			co_await MenuPopups::ShowRankedSeasonEnded(season);
		// The screen may go while the popup is open, and that season is then neither returned nor
		// noted as seen.
		if (!screen)
			break;
		dealtWith.push_back(season->id);
		// Saves only when the id is new.
		if (!standing.HasRewardsToClaim(*season) && player->Data().rankedCache.hasSeenEndedEvents.insert(season->id))
			player->SaveAndSync();
	}
	co_return dealtWith;
}
