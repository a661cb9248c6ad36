/*
 * Fills the posters that lead to campaigns. Init looks up the campaign's record and hides the
 * poster without it; UpdateUI then decides how it is locked. For the adventures SetStats, which
 * the subclasses replace to count progress their own way, also settles through ShowCompletion
 * whether the player has begun, and the prerequisite lock and the new mark depend on that.
 */
#include "menus/modes/campaign_buttons.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "menus/common/navigation.h"
#include "settings/document/sku_settings.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

namespace {

// Feats that name this screen are the battleground's missions.
constexpr const char* kMissionsScreen = "LancersBattleground";

void ShowCount(QM_TextUI& text, SceneObject& tick, size_t done, size_t total)
{
	text.SetText(fmt::format("{}/{}", done, total));
	tick.SetActive(done >= total);
}

} // namespace

void CampaignGameModeButton::Init(std::function<void(GameType)> setGameType)
{
	GameModeButton::Init(std::move(setGameType));
	campaign = AllData::Get().allCampaignData.GetCampaignById(campaignId);
	Object().SetActive(campaign != nullptr);
	// The pointer stays null here, which is what UpdateUI of the adventures tests before it reads
	// the record.
	if (!campaign)
		return;
	const LocalizationManager& texts = LocalizationManager::Instance();
	title->SetText(texts.GetText(campaign->titleLocs));
	blurb->SetText(campaign->descriptionLocs.empty() ? "" : texts.GetText(campaign->descriptionLocs));
	campaignIcon->Object().SetActive(campaign->largeIcon.RuntimeKeyIsValid());
	ResourceLoader::LoadSpriteFromSpriteReference(campaign->largeIcon, campaignIcon.Get());
}

Task<> CampaignGameModeButton::UpdateUI()
{
	ShowOpen();
	co_return;
}

void CampaignGameModeButton::Clicked()
{
	SetGameType(gameType);
	GoTo(campaign->name);
}

Task<> AdventureGameModeButton::UpdateUI()
{
	if (!campaign)
		co_return;
	const int requiredLevel = SkuSettings::Current().settings.adventureLevelRequirement;
	if (player->IsLevelUnlocked(requiredLevel)) {
		MarkSeen(gameType);
		// Must come before the prerequisite lock, because it sets hasBegun.
		SetStats();
		UpdatePrerequisiteLock();
	} else {
		Object().SetAsLastSibling();
		ShowLevelLocked(requiredLevel);
	}
	newObject->SetActive(GetLock() != Lock::Locked && !hasBegun && IsNew(gameType));
}

void AdventureGameModeButton::UpdatePrerequisiteLock()
{
	// Counts against the whole prerequisite: with 10 steps in it, 9 done keep the poster locked,
	// and 10 make it unlockable, or open once this campaign has begun or was unlocked before. A
	// prerequisite without a record skips both branches and opens it.
	const CampaignData* before = AllData::Get().allCampaignData.GetCampaignById(unlockPrerequisite);
	if (before && player->GetCompletedSteps(unlockPrerequisite).size() < before->campaignSteps.size()) {
		// A campaign may have words of its own for this.
		const LocalizationManager& texts = LocalizationManager::Instance();
		// Built from the prerequisite and not from this campaign, so posters that wait for the
		// same one share the words.
		const auto ownWords = texts.TryGetText("Complete" + ToString(unlockPrerequisite));
		ShowLocked(ownWords ? *ownWords : texts.Format("Modes.CompleteFirst", texts.GetText(before->titleLocs)));
	} else if (before && !hasBegun && !player->Data().unlockedGameModes.HasUnlockedGame(campaignId)) {
		ShowUnlockable();
	} else {
		ShowOpen();
	}
}

void AdventureGameModeButton::MarkUnlocked()
{
	player->Data().unlockedGameModes.MarkUnlocked(campaignId);
}

void AdventureGameModeButton::SetStats()
{
	ShowCompletion(player->GetCompletedSteps(campaignId).size(), campaign->campaignSteps.size());
}

void AdventureGameModeButton::ShowCompletion(size_t done, size_t total)
{
	hasBegun = done > 0;
	ShowCount(*completionRateTxt, *completionTick, done, total);
}

void LunetAdventureGameModeButton::SetStats()
{
	ShowCompletion(player->Data().lunetSaveData.totalCompletedSteps.size(), campaign->campaignSteps.size());
}

void LBAdventureGameModeButton::SetStats()
{
	// The cast to a reference throws std::bad_cast if the campaign's record is of another kind.
	const auto& battleground = dynamic_cast<const CampaignLancersBattlegroundData&>(*campaign);
	ShowCompletion(player->Data().lancersBattlegroundSaveData.claimedWonDecks.size(), battleground.playableDecks.size());

	const Orvel::AchievementsSettings& feats = *SkuSettings::Current().AchievementsSettings;
	size_t done = 0;
	size_t missions = 0;
	for (const auto& [id, details] : feats.Achievements) {
		// Entries without details, or not meant for this screen, count on neither side. With 4
		// missions left, of which 2 have reached their required score and 1 has no progress, the
		// text is 2/4.
		if (!details || !details->CanShowOnScreen(kMissionsScreen))
			continue;
		++missions;
		const auto progress = feats.TryGetAchievementProgress(id, &player->PlayerStatsManager->CachedServerStats());
		if (progress && progress->CurrentScore >= progress->RequiredScore)
			++done;
	}
	ShowCount(*missionStatTxt, *missionsCompletePip, done, missions);
}

REGISTER_KINDS(CampaignGameModeButton, AdventureGameModeButton, LunetAdventureGameModeButton, LBAdventureGameModeButton);
