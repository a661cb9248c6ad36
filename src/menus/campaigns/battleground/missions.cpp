/*
 * Lists the feats meant for this screen and lets the player claim finished ones. OnCreate sets the
 * lock and starts SetAllFeats, which refreshes stats and claims, adds a row for each fitting feat
 * and ends in UpdatePips. A click on a row runs Claim, which sorts and counts again afterwards.
 * The busy cover is shared by loading and claiming.
 */
#include "menus/campaigns/battleground/missions.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "menus/rewards/goal_rewards.h"
#include "orvel/endpoints.h"
#include "settings/document/sku_settings.h"
#include "settings/error_texts.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

REGISTER_KINDS(LancersMissions);

using TaskExtensions::RunAsync;
using User::PlayerFeatsManager;

namespace {

constexpr const char* kScreen = "LancersBattleground";

} // namespace

void LancersMissions::OnCreate()
{
	missionBtn->Object().SetActive(SkuSettings::Current().AchievementsSettings->IsEnabled);
	Listen(missionBtn->onClick, &LancersMissions::Toggle);
	Listen(closeButton->onClick, &LancersMissions::Toggle);
	Listen(backgroundButton->onClick, &LancersMissions::Toggle);
	player = Game::PlayerWithWallets();
	// Without a player nothing is loaded and the list stays empty.
	if (!player)
		return;
	// The lock is more than a picture: Claim reads its state to decide whether a claim may go
	// ahead.
	lockPanel->SetActive(!player->PlayerAdventureManager->HasPurchasedAdventure(CampaignId::LancersBattleground));
	RunAsync(SetAllFeats());
}

void LancersMissions::Toggle()
{
	Audio::PlayClick();
	missionPanel->SetActive(!missionPanel->IsActive());
	// Toggle serves the opening and both closing buttons, but only an opening is reported.
	if (missionPanel->IsActive())
		AnalyticsManager::OpenPopup(missionPanel->name, Object().GetScene()->name);
}

// What the last run has fetched serves where a request fails.
Task<> LancersMissions::SetAllFeats()
{
	const BusyFlag::Scope scope = busy->Begin();
	// An award still pending from an earlier win is tried before the refresh, so that the lists
	// fetched below can include it.
	if (player->Data().isPendingNoAdditivesNecessaryFeat)
		co_await player->CheckAndAwardNoAdditivesNecessaryTask();
	const Task<bool> stats = player->PlayerStatsManager->TryRefreshAllStats();
	const Task<> claims = PlayerFeatsManager::TryRefreshCache();
	co_await stats;
	co_await claims;
	const auto claimed = co_await PlayerFeatsManager::GetClaimedFeats();
	// The screen may have closed during the requests, and then there are no rows to fill.
	if (!Exists())
		co_return;

	missionContainer->Clear();
	const Orvel::AchievementsSettings& feats = *SkuSettings::Current().AchievementsSettings;
	for (const auto& [id, details] : feats.Achievements) {
		// Entries without details, or meant for other screens, are passed over.
		if (!details || !details->CanShowOnScreen(kScreen))
			continue;
		const auto progress = feats.TryGetAchievementProgress(id, &player->PlayerStatsManager->CachedServerStats());
		const bool isClaimed = std::ranges::count(claimed.claimed, id) > 0;
		// A feat whose progress cannot be told gets no row at all, rather than one showing zero.
		if (progress)
			AddFeat(id, *progress, isClaimed ? FeatSelectButton::Claimed::Yes : FeatSelectButton::Claimed::No);
	}
	UpdatePips();
}

void LancersMissions::AddFeat(
	const std::string& id, const Orvel::AchievementProgress& progress, FeatSelectButton::Claimed claimed)
{
	// The settings may name a feat that the content lacks. It is logged and left out, and the
	// others still appear.
	const FeatData* feat = AllData::Get().allFeatData.GetDataWithName(id);
	if (!feat || !feat->artData)
		return QMDebug::LogError("No Data found for feat ID in SKU settings: " + id);
	FeatSelectButton& row = *missionList.emplace_back(missionContainer->Add<FeatSelectButton>());
	row.Init(id, *feat->artData, progress, claimed, [this](FeatSelectButton& clicked) { RunAsync(Claim(clicked)); });
}

void LancersMissions::UpdatePips()
{
	// Being stable, this sort keeps feats with an equal key in the order they had. The pip then
	// counts only those ready to be claimed, so this has to run again after each claim.
	std::ranges::stable_sort(missionList, {}, SortByCompleted);
	SortFeatsBy(missionList);
	notification->ShowCount(std::ranges::count_if(missionList, [](const auto& feat) { return feat->IsReadyToClaim(); }));
}

Task<> LancersMissions::Claim(Ref<FeatSelectButton> feat)
{
	Audio::PlayClick();
	const BusyFlag::Scope scope = busy->Begin();
	// Stops a claim while another task holds the cover or while the adventure is not owned.
	if (!scope || lockPanel->IsActive())
		co_return;
	co_await ClaimFeat(feat, errorPopup);
	if (Exists())
		UpdatePips();
}
