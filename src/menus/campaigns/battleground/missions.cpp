#include "menus/campaigns/battleground/missions.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "menus/framework/menu_popups.h"
#include "orvel/endpoints.h"
#include "settings/document/sku_settings.h"
#include "settings/error_texts.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

REGISTER_KINDS(LancersMissions);

using TaskExtensions::RunAsync;

namespace {

constexpr const char* kScreen = "LancersBattleground";

} // namespace

void LancersMissions::OnCreate()
{
	Listen(missionBtn->onClick, &LancersMissions::Toggle);
	Listen(closeButton->onClick, &LancersMissions::Toggle);
	Listen(backgroundButton->onClick, &LancersMissions::Toggle);
	player = Game::PlayerWithWallets();
	if (!player)
		return;
	lockPanel->SetActive(!player->PlayerAdventureManager->HasPurchasedAdventure(CampaignId::LancersBattleground));
	RunAsync(SetAllFeats(), TaskExceptionHandling::LogError);
}

void LancersMissions::Toggle()
{
	Audio::PlayClick();
	missionPanel->SetActive(!missionPanel->IsActive());
	if (missionPanel->IsActive())
		AnalyticsManager::OpenPopup(missionPanel->name, Object().GetScene()->name);
}

bool LancersMissions::TryHide()
{
	if (!missionPanel->IsActive())
		return false;
	Toggle();
	return true;
}

Task<> LancersMissions::SetAllFeats()
{
	if (player->Data().isPendingNoAdditivesNecessaryFeat)
		co_await player->CheckAndAwardNoAdditivesNecessaryTask();
	const Task<> stats = player->PlayerStatsManager->RefreshAllStats();
	const Task<> claims = User::PlayerFeatsManager::RefreshCache();
	co_await stats;
	co_await claims;
	const auto claimed = co_await User::PlayerFeatsManager::GetClaimedFeats();
	if (!Exists())
		co_return;

	missionContainer->Clear();
	const Orvel::AchievementsSettings& feats = *SkuSettings::Current().AchievementsSettings;
	for (const auto& [id, details] : feats.Achievements) {
		if (!details || !details->CanShowOnScreen(kScreen))
			continue;
		const auto progress = feats.TryGetAchievementProgress(id, &player->PlayerStatsManager->CachedServerStats());
		const bool isClaimed = std::ranges::count(claimed.claimed, id) > 0;
		if (progress)
			AddFeat(id, *progress, isClaimed ? FeatSelectButton::Claimed::Yes : FeatSelectButton::Claimed::No);
	}
	UpdatePips();
}

void LancersMissions::AddFeat(
	const std::string& id, const Orvel::AchievementProgress& progress, FeatSelectButton::Claimed claimed)
{
	const FeatData* feat = AllData::Get().allFeatData.GetDataWithName(id);
	if (!feat || !feat->artData)
		return QMDebug::LogError("No Data found for feat ID in SKU settings: " + id);
	missionContainer->Add<FeatSelectButton>().Init(id, *feat->artData, progress, claimed,
		[this](FeatSelectButton& row) { RunAsync(ClaimFeatAsync(row), TaskExceptionHandling::LogError); });
}

void LancersMissions::UpdatePips()
{
	std::vector<FeatSelectButton*> feats;
	for (const Ref<SceneObject>& row : missionContainer->Rows())
		feats.push_back(row->GetComponent<FeatSelectButton>());
	notification->ShowCount(std::ranges::count_if(feats, &FeatSelectButton::IsReadyToClaim));
	std::ranges::stable_sort(feats, {}, [](const FeatSelectButton* feat) {
		return std::pair(feat->IsClaimed(), feat->GetProgressInverseNormalized());
	});
	for (FeatSelectButton* feat : feats)
		feat->Object().SetAsLastSibling();
}

Task<> LancersMissions::ClaimFeatAsync(Ref<FeatSelectButton> feat)
{
	Audio::PlayClick();
	if (lockPanel->IsActive())
		co_return;
	const BusyFlag::Scope scope = busy->Begin();
	if (!scope)
		co_return;
	const std::string id = feat->featId;
	Orvel::ClaimAchievementResponse reply;
	try {
		reply = co_await Orvel::ACHIEVEMENTS_Claim(*player, id);
	} catch (const std::exception&) {
		if (!Exists())
			co_return;
		QMDebug::LogErrorFormat("Failed claiming feat! Error: {0}", GetTypeAndMessage(std::current_exception()));
		errorPopup->SetupResult(TextOf("DEZ.Error"), ExceptionExtension::GetLocalizedErrorMessage(std::current_exception()));
		co_return;
	}

	// The service has paid, so the wallets take it even when the player has left the screen meanwhile.
	if (reply.Success()) {
		player->UpdateWalletCaches(*reply.NewBalances);
		if (const Vessa::Wallet* claims = reply.NewBalances->Find("ClaimedAchievements"))
			player->Data().featsCache.UpdateCache(*claims);
		for (const auto& [wallet, items] : *reply.Rewards) {
			for (const auto& [item, amount] : items)
				AnalyticsManager::GainReward(id, wallet, item, static_cast<int>(amount));
		}
		AnalyticsManager::CompleteFeat(id);
	}
	if (!Exists())
		co_return;
	if (reply.Success()) {
		RunAsync(MenuPopups::ShowRewardsPanel(*reply.Rewards, reply.ShardedRewards.value_or(Vessa::Wallets())),
			TaskExceptionHandling::Throw);
		if (feat)
			feat->SetClaimed();
	}
	UpdatePips();
}
