/*
 * Fills a screen of feats spread over tabs and lets the player claim the completed ones. Opening
 * shows a default tab at once and loads in the background: claimed feats and stats are refreshed
 * first, because the rows take their claimed state and their progress from them. The rows live in
 * the tabs' containers, while featList refers to them all for sorting and counting. The counts on
 * the tabs are redone after the load and after a claim.
 */
#include "menus/quests/feats.h"

#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "menus/rewards/goal_rewards.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/progress/feats_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

using TaskExtensions::RunAsync;
using User::PlayerFeatsManager;
using Categories = FeatArtData::FeatCategories;

void Feats::OnCreate()
{
	Menu::OnCreate();
	for (size_t index = 0; index < tabs.size(); ++index) {
		// A toggle also reports being switched off, and only the one switched on changes the page.
		// The index is cast to the category, so tabs has to follow the order of FeatCategories.
		Listen(tabs[index].toggle->onValueChanged, [this, index](bool isOn) {
			if (!isOn)
				return;
			Audio::PlaySelect();
			ShowFeatTab(Categories(index));
		});
	}
}

Task<> Feats::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	player = Game::PlayerWithWallets();
	if (!player)
		co_return;
	topBar->SetCurrency({AllData::Get().allCurrencyData.GetDuziviRudid()}, TopBar::MoveToStore::Yes);
	ShowFeatTab(Categories::Adventures);
	RunAsync(TrySetAllFeats());
}

void Feats::ShowFeatTab(Categories category)
{
	for (size_t index = 0; index < tabs.size(); ++index)
		tabs[index].group->SetActive(index == size_t(category));
	tooltip->Hide();
}

Task<> Feats::TrySetAllFeats()
{
	const BusyFlag::Scope scope = loadingThrobber->Begin();
	try {
		co_await SetAllFeats();
	} catch (const std::exception&) {
		if (!Exists())
			co_return;
		const std::exception_ptr failure = std::current_exception();
		QMDebug::LogError("Failed loading feats! Error: " + FullTextOf(failure));
		errorPopup->ShowFailure(failure);
	}
}

Task<> Feats::SetAllFeats()
{
	// Comes before the refresh, so that the claimed feats and the stats are read after any award
	// made here.
	if (player->Data().isPendingChangeOfPaceFeat)
		co_await player->CheckAndAwardAddedToDeckFeat();

	co_await WhenAll({PlayerFeatsManager::RefreshCache(), player->PlayerStatsManager->Refresh()});
	const PlayerFeatsManager::ClaimedFeats feats = co_await PlayerFeatsManager::GetClaimedFeats();
	// The screen may have closed during the waits, and the rows below are built into it.
	if (!Exists())
		co_return;

	for (const auto& [id, details] : SkuSettings::Current().AchievementsSettings->Achievements) {
		if (details && details->CanShowOnScreen(Orvel::AchievementDetails::kDefaultScreen))
			AddFeat(id, feats.claimed);
	}
	std::ranges::stable_sort(featList, {}, SortByCompleted);
	SortFeatsBy(featList);
	UpdatePips();
}

void Feats::AddFeat(const std::string& id, const Vessa::Texts& claimed)
{
	const FeatData* feat = AllData::Get().allFeatData.GetDataWithName(id);
	if (!feat)
		return QMDebug::LogError("No Data found for feat ID in SKU settings: " + id);

	const auto progress = SkuSettings::Current().AchievementsSettings->TryGetAchievementProgress(
		id, &player->PlayerStatsManager->CachedServerStats());
	// at() throws for a category without a tab, which ends the load in the catch of
	// TrySetAllFeats.
	auto& row = tabs.at(size_t(feat->artData->featCategory)).container->Add<FeatSelectButton>();
	row.tooltip = tooltip;
	row.Init(id, *feat->artData, *progress,
		std::ranges::count(claimed, id) > 0 ? FeatSelectButton::Claimed::Yes : FeatSelectButton::Claimed::No,
		[this](FeatSelectButton& clicked) { RunAsync(Claim(&clicked)); });
	featList.emplace_back(&row);
}

void Feats::UpdatePips()
{
	// Sized by tabs and zeroed, so a tab with nothing to claim is passed 0 and keeps no old count.
	std::array<int, std::tuple_size_v<decltype(tabs)>> ready = {};
	for (const Ref<FeatSelectButton>& row : featList)
		ready[size_t(row->category)] += row->IsReadyToClaim();
	for (size_t index = 0; index < tabs.size(); ++index)
		tabs[index].pip->ShowCount(ready[index]);
}

Task<> Feats::Claim(Ref<FeatSelectButton> row)
{
	const BusyFlag::Scope scope = loadingThrobber->Begin();
	if (!scope)
		co_return;
	Audio::PlayClick();
	co_await ClaimFeat(row, errorPopup);
	if (Exists())
		UpdatePips();
}

REGISTER_KINDS(Feats);
