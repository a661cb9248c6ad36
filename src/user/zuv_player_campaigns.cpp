/*
 * Keeps the progress of campaigns in the save and checks claimed rewards against what the bank has
 * paid. GetAdventureSave finds the record of a campaign, and the queries read it directly. Changes
 * to one campaign go through ChangeCampaign, which marks the save for writing and syncing.
 * TakeBackUnpaidClaims works on all campaigns and the daily rewards at once, and relies on wallets
 * that have just been read.
 */
#include "analytics/events/analytics_manager.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "settings/document/sku_settings.h"
#include "settings/game_time.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

namespace {

// Stops the placeholder ids early, before GetAdventureSave would log an error for NoCampaign.
bool NamesAStep(CampaignId campaign, CampaignStepId step)
{
	return campaign != CampaignId::NoCampaign && step != CampaignStepId::NoCampaignStep;
}

} // namespace

// The pointer leads into Data(), so don't keep it across a wait. A campaign that is to have
// progress needs its own case here.
AdventureSaveData* ZuvPlayer::GetAdventureSave(CampaignId campaign) const
{
	PlayerSaveData& data = Data();
	switch (campaign) {
	case CampaignId::LunetTheAmazing:
		return &data.lunetSaveData;
	case CampaignId::LunetPrologue:
		return &data.lunetPrologueSaveData;
	case CampaignId::TrainingCampaign:
		return &data.trainingSaveData;
	case CampaignId::TutorialCampaign:
		return &data.tutorialSaveData;
	case CampaignId::LancersBattleground:
		return &data.lancersBattlegroundSaveData;
	case CampaignId::Campaign1:
		return &data.starterCampaign1SaveData;
	case CampaignId::Campaign2:
		return &data.starterCampaign2SaveData;
	case CampaignId::Campaign3:
		return &data.starterCampaign3SaveData;
	case CampaignId::Campaign4:
		return &data.starterCampaign4SaveData;
	default:
		QMDebug::LogErrorFormat("Error Finding Campaign Save Data, id : {}) Name case not found", ToString(campaign));
		return nullptr;
	}
}

void ZuvPlayer::ChangeCampaign(CampaignId campaign, const std::function<void(AdventureSaveData&)>& change)
{
	// Without a record the change is not run and nothing is marked.
	if (AdventureSaveData* record = GetAdventureSave(campaign)) {
		change(*record);
		SaveAndSync();
	}
}

void ZuvPlayer::BeginCampaignStep(CampaignId campaign, CampaignStepId step)
{
	if (NamesAStep(campaign, step))
		ChangeCampaign(campaign, [step](AdventureSaveData& record) { record.BeginStep(step); });
}

void ZuvPlayer::CompleteCampaignStep(CampaignId campaign, CampaignStepId step)
{
	// Sent at each call for this step, also when the record has it as completed already.
	if (campaign == CampaignId::Campaign1 && step == CampaignStepId::StarterCampaign1_Step1)
		AnalyticsManager::FirstTimeUserExperience("tutorial_1_victory_continue");
	if (NamesAStep(campaign, step))
		ChangeCampaign(campaign, [step](AdventureSaveData& record) { record.CompleteStep(step); });
}

void ZuvPlayer::ClaimRewardStep(CampaignId campaign, CampaignStepId step)
{
	if (NamesAStep(campaign, step))
		ChangeCampaign(campaign, [step](AdventureSaveData& record) { record.ClaimReward(step); });
}

void ZuvPlayer::TakeBackUnpaidClaims()
{
	const User::PlayerAdventureManager& bank = *PlayerAdventureManager;
	// Old copies would make paid rewards look unpaid, and they would be offered twice.
	if (IsPendingWallets || !bank.TellsWhatWasPaid())
		return;
	for (const CampaignData* campaign : AllData::Get().allCampaignData.allCampaigns) {
		AdventureSaveData* record = GetAdventureSave(campaign->campaignId);
		for (const CampaignStepData* step : campaign->campaignSteps) {
			// A step without a bank id cannot be checked, so its claim stands. The key is the
			// step's name, as in HasClaimedAdventureReward.
			if (record && !step->bankId.empty() && !bank.Paid(step->bankId))
				record->claimedRewards.erase(ToString(step->campaignStepId));
		}
		const auto* battleground = dynamic_cast<const CampaignLancersBattlegroundData*>(campaign);
		for (const PlayableDeckData* deck : battleground ? battleground->playableDecks : std::vector<const PlayableDeckData*>()) {
			if (!bank.Paid(WalletKeys::kBattlegroundRewardPrefix + deck->rewardBankId))
				Data().lancersBattlegroundSaveData.claimedWonDecks.erase(deck->uniqueId);
		}
	}

	// Here the wallet's number is compared as a day: if the save says 100 and the bank 99, the
	// claim is dropped, and if both say 100 it stands.
	if (Data().lastDailyAdWatch > bank.Paid(WalletKeys::kDailyAdReward))
		Data().lastDailyAdWatch = 0;
	const auto& calendar = SkuSettings::Current().DailyRewards;
	DailyRewardSaveData& gifts = Data().dailyRewardSaveData;
	// Applies when the save takes today's gift for claimed but the bank's last day is earlier. The
	// index goes back by one, say from 5 to 4, and the other fields return to their defaults.
	if (calendar && !gifts.IsDailyRewardReadyToClaim() &&
		bank.Paid(WalletKeys::kDailyReward) < ZuvTimeUtil::GetTodaysDayCount(calendar->DailyUtcOffset))
		gifts = {.dailyRewardIndex = gifts.dailyRewardIndex - 1};
	// Marked even if nothing was taken back.
	SaveAndSync();
	TaskExtensions::RunAsync(User::PlayerFeatsManager::TryRefreshCache());
}

void ZuvPlayer::ClearCompletedCampaignSteps(CampaignId campaign)
{
	// Claimed rewards stay as they are.
	ChangeCampaign(campaign, [](AdventureSaveData& record) { record.completedSteps.clear(); });
}

void ZuvPlayer::ClearCompletedCampaignRewardSteps(CampaignId campaign)
{
	ChangeCampaign(campaign, [](AdventureSaveData& record) { record.claimedRewards.clear(); });
}

bool ZuvPlayer::HasCompletedCampaignStep(CampaignId campaign, CampaignStepId step) const
{
	const AdventureSaveData* record = GetAdventureSave(campaign);
	return record && record->completedSteps.contains(ToString(step));
}

bool ZuvPlayer::HasClaimedAdventureReward(CampaignId campaign, CampaignStepId step) const
{
	const AdventureSaveData* record = GetAdventureSave(campaign);
	return record && record->claimedRewards.contains(ToString(step));
}

// Gives a copy, which stays good when a sync replaces the save. It is empty for a campaign without
// a record.
StepNames ZuvPlayer::GetCompletedSteps(CampaignId campaign) const
{
	const AdventureSaveData* record = GetAdventureSave(campaign);
	return record ? record->completedSteps : StepNames();
}
