/*
 * Fills in what views of a quest have in common: description, icon, countdown and reward tiles.
 * ShowQuest keeps the quest and its period for the accessors, works out the status from the
 * player's cached stats and returns it, without touching the progress slider.
 */
#include "menus/common/quest_line.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "menus/common/currency_widgets.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

using namespace Orvel;

DateTime EndOfPeriod(const ActiveQuests& quests, QuestPeriod period)
{
	constexpr TimeSpan kDay = 24h;
	// Counted from the stored start, not from midnight: daily quests that began at 09:00 end at
	// 09:00 the next day.
	return period == QuestPeriod::Daily ? quests.DailyQuestStartTime + kDay : quests.WeeklyQuestStartTime + 7 * kDay;
}

std::string QuestLine::GetDisplayCountdown(TimeSpan left)
{
	// Whole days only: 47 hours give 1 and the singular word, 23 hours give 0 and the time alone.
	const int64_t days = left / 24h;
	const std::string time = ZuvTimeUtil::FormatTimeHHMMSS(left);
	return days < 1 ? time
					: fmt::format("{} {}\n{}", days, LocalizationManager::Instance().GetText(days == 1 ? "day" : "days"), time);
}

ActiveQuestStatus QuestLine::ShowQuest(const ActiveQuests& activeQuests, const ActiveQuest& shown, QuestPeriod period)
{
	quest = shown;
	questPeriod = period;

	description->SetText(LocalizationManager::Instance().GetText(shown.Id + ".Description"));
	if (const auto* art = dynamic_cast<const QuestArtData*>(AllData::Get().allArtData.allArtData.Find(shown.Id)))
		ResourceLoader::LoadSpriteFromSpriteReference(art->questIcon, icon.Get());
	refreshTimer->Start(EndOfPeriod(activeQuests, period), [](TimeSpan left) {
		std::string line = GetDisplayCountdown(left);
		std::ranges::replace(line, '\n', ' ');
		return line;
	});

	const auto player = Game::Player();
	const ActiveQuestStatus status =
		shown.GetActiveQuestStatus(player ? &player->PlayerStatsManager->CachedServerStats() : nullptr, activeQuests,
			*SkuSettings::Current().QuestSettings, ZuvTimeUtil::OnlineTime(), period);
	// The same line can be given another quest, whose rewards must not join the old tiles.
	rewardContainer->Clear();
	for (const auto& [name, amount] : status.Rewards) {
		if (const CurrencyObject* currency = AllData::Get().allCurrencyData.GetCurrencyFromName(name)) {
			auto& tile = rewardContainer->Add<CurrencyUI>();
			tile.Init(amount, *currency, DescribeCurrency(tooltip, tile.Object(), *currency));
		}
	}
	return status;
}
