/*
 * Wires four buttons to their screens and works out the badge on each. UpdatePips hides the quest
 * and feat badges, sets at once those that need no waiting, then waits for the quests and the
 * claimed feats and fills in the rest, asking after each wait whether the component still exists.
 * RefreshState is separate and opens or closes buttons by settings and maintenance. Messages about
 * balances and replaced quests bring badges up to date between calls.
 */
#include "menus/common/shortcuts.h"

#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_names.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/progress/quests_manager.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/ownership_managers.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

int CountQuestsToAttend(
	const Orvel::ActiveQuests& quests, const Orvel::Wallet& stats, const Orvel::QuestSettings& settings, DateTime now)
{
	return int(std::ranges::count_if(User::QuestDisplayDetails::ParseActiveQuests(quests), [&](const auto& row) {
		// A complete quest counts while it is unclaimed, and after that only while it can be
		// rerolled. Of three complete ones, the first unclaimed, the second claimed with a reroll
		// left and the third claimed without one, two are counted.
		const Orvel::ActiveQuest& quest = row.ActiveQuest;
		return quest.GetActiveQuestStatus(&stats, quests, settings, now, row.Period()).IsCompleted &&
			(!quest.HasClaimedRewards || quest.CanReroll(quests, now, row.Period(), settings));
	}));
}

int CountClaimableFeats(const Orvel::AchievementsSettings& settings, const Orvel::Wallet& stats, const Orvel::Texts& claimed)
{
	int count = 0;
	for (const auto& [id, details] : settings.Achievements) {
		const auto progress =
			details && details->CanShowOnScreen("default") ? settings.TryGetAchievementProgress(id, &stats) : std::nullopt;
		// Feats with null details or hidden from the screen end here too, before the record check,
		// and so are not logged.
		if (!progress)
			continue;
		if (!AllData::Get().allFeatData.GetDataWithName(id))
			QMDebug::LogError("No Data found for feat ID in SKU settings: " + id);
		else if (progress->CurrentScore >= progress->RequiredScore && std::ranges::count(claimed, id) == 0)
			++count;
	}
	return count;
}

bool AreQuestsOpen()
{
	return !SkuSettings::IsServerUnderMaintenance() && SkuSettings::Current().QuestSettings->IsEnabled;
}

void Shortcuts::OnCreate()
{
	const auto lead = [this](Button& button, const char* sceneName) {
		// Captured by value, because the click comes after this function and its locals have gone.
		Listen(button.onClick, [=] {
			Audio::PlayClick();
			GoTo(sceneName);
		});
	};
	lead(*questsBtn, MenuNames::Quests);
	lead(*storeBtn, MenuNames::Store);
	lead(*featsBtn, MenuNames::Feats);

	// The collection notes in its record what is open, for the way back from a further screen.
	Listen(cardCollectionBtn->onClick, [] {
		Audio::PlayClick();
		GoTo(MenuNames::CardCollection, std::make_shared<CardCollectionMenuData>(), Cover::Yes);
	});

	// A gift or a daily reward may bring packs while the screen stands.
	Messaging<User::PlayerCurrencyManager::CurrencyBalanceChanged>::Register(
		{this, [this](const std::string&, int32_t, int32_t) { ShowCardPacks(); }});

	// The main menu replaces what was claimed the day before.
	Messaging<User::PlayerQuestsManager::QuestReplaced>::Register({this, [this] { UpdatePipsAsync(FeatsCache::Trust); }});
}

void Shortcuts::RefreshState()
{
	const bool open = !SkuSettings::IsServerUnderMaintenance();
	// The store and the feats stay in view but take no clicks, while the quests button disappears.
	storeBtn->interactable = open;
	featsBtn->interactable = open && SkuSettings::Current().AchievementsSettings->IsEnabled;
	questsBtn->Object().SetActive(AreQuestsOpen());
}

void Shortcuts::UpdatePipsAsync(FeatsCache feats)
{
	TaskExtensions::RunAsync(UpdatePips(feats));
}

void Shortcuts::ShowCardPacks()
{
	if (const auto player = Game::Player())
		cardCollectionPip->ShowCount(player->PlayerCurrencyManager->GetTotalCardPacks());
}

Task<> Shortcuts::UpdatePips(FeatsCache feats)
{
	const auto player = Game::Player();
	if (!player)
		co_return;
	questsPip->Hide();
	featsPip->Hide();
	ShowCardPacks();

	// A further copy is no new card.
	if (cardCollectionGlow)
		cardCollectionGlow->SetActive(std::ranges::any_of(player->PlayerCardManager->GetAllCardCounts(),
			[&](const auto& owned) { return !player->Data().seenCards.HasSeen(owned.first, std::min(owned.second, 1)); }));
	const auto& store = SkuSettings::Current().DailyStore;
	// The day number takes the store's own UTC offset, and the badge shows while it differs from
	// the one last seen.
	storePip->Object().SetActive(store && store->IsEnabled &&
		player->Data().lastSeenDailyStoreDay != ZuvTimeUtil::GetTodaysDayCount(store->DailyUtcOffset));

	// A copy, so that quests and feats are counted against the same stats even if the cache
	// changes during the waits.
	const Orvel::Wallet stats = player->PlayerStatsManager->CachedServerStats();
	const auto quests = co_await player->QuestsManager->GetQuests();
	if (!Exists())
		co_return;
	// Without quests the badge stays hidden, as it was set above.
	if (quests)
		questsPip->ShowCount(
			CountQuestsToAttend(*quests, stats, *SkuSettings::Current().QuestSettings, ZuvTimeUtil::OnlineTime()));

	if (feats == FeatsCache::Refresh)
		co_await User::PlayerFeatsManager::TryRefreshCache();
	if (!Exists())
		co_return;
	const auto claimed = co_await User::PlayerFeatsManager::GetClaimedFeats();
	if (!Exists())
		co_return;
	const int claimable = CountClaimableFeats(*SkuSettings::Current().AchievementsSettings, stats, claimed.claimed);
	featsPip->ShowCount(claimable);
	if (featsGlow)
		featsGlow->SetActive(claimable > 0);
}

REGISTER_KINDS(Shortcuts);
