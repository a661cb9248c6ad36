/*
 * Works out from the save whether a place on the map is locked, playable or completed, and shows
 * that through the icon and the animator. Init first waits for a chest's contents, then settles
 * the state and the toggle; from then on a toggle that goes on hands a Selection to the menu's
 * callback. The queries read the save afresh, while `unlocked` and `rewards` are remembered for
 * the next selection.
 */
#include "menus/campaigns/lunet/step_views.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/localisation/text_of.h"
#include "settings/remote/bank_data.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

REGISTER_KINDS(LunetCampaignStep, LunetChoiceStep);

namespace {

const CampaignStepData* StepBefore(const CampaignStepData& step)
{
	return dynamic_cast<const ILunetStep&>(step).previousStep;
}

bool IsCompleted(const CampaignStepData& step)
{
	return Game::Player()->HasCompletedCampaignStep(CampaignId::LunetTheAmazing, step.campaignStepId);
}

bool IsClaimed(const CampaignStepData& step)
{
	return Game::Player()->HasClaimedAdventureReward(CampaignId::LunetTheAmazing, step.campaignStepId);
}

// Without its contents a chest can still be claimed, and the way goes on behind it.
Task<BankItem::Rewards> RewardsOf(const CampaignStepData* chest)
{
	try {
		co_return co_await BankData::GetProductReward(chest->bankId);
	} catch (const std::exception& error) {
		QM_VERBOSE(QMDebug::LogWarning(fmt::format("What is in {} is not known: {}", chest->name, error.what())));
		co_return {};
	}
}

} // namespace

Task<> LunetCampaignStep::Init(bool current, std::function<void(const Selection&)> onClick)
{
	title->SetText(TextOf(step->stepName));
	if (IsChest()) {
		rewards = co_await RewardsOf(step);
		// The component may be gone after the wait, so no member is touched before this check.
		if (!Exists())
			co_return;
	}

	stepSelect = std::move(onClick);
	unlocked = GetStepUnlocked() && GetPreviousCompleted();
	// A claimed step stays completed even where the run may not go, but a match that was won shows
	// as locked once its branch is closed.
	const bool isCompleted = IsClaimed(*step) || (unlocked && GetStepCompleted());
	ShowState(isCompleted ? StepState::Completed : unlocked ? StepState::Playable : StepState::Locked);

	// During the first Init a click made while a chest was loading found no callback, so a toggle
	// that is already on is selected directly.
	if (toggle->IsOn() && current)
		ToggleSelected(true);
	else
		toggle->SetIsOn(current);
}

bool LunetCampaignStep::GetIsCurrentStep() const
{
	// The last step stays current after its completion, or a finished run would have no current
	// step.
	return GetPreviousCompleted() && GetStepUnlocked() && (!GetStepCompleted() || Place().GetLastStep());
}

bool LunetCampaignStep::GetPreviousCompleted() const
{
	const CampaignStepData* previous = Place().previousStep;
	// The order matters: GetChestCompleted dereferences the previous step, so it is asked only
	// when there is one.
	return !previous || IsCompleted(*previous) || GetChestCompleted();
}

bool LunetCampaignStep::GetChestCompleted() const
{
	const CampaignStepData& previous = *Place().previousStep;
	const CampaignStepData* beforeIt = StepBefore(previous);
	return beforeIt ? IsClaimed(previous) && IsCompleted(*beforeIt) : IsChest();
}

bool LunetCampaignStep::GetStepUnlocked() const
{
	const LunetCampaignPath path = Place().path;
	// Steps outside the branches need neither a choice nor a purchase.
	if (path == LunetCampaignPath::None)
		return true;
	const int chosenPath = Game::Player()->Data().lunetSaveData.chosenPath;
	// Until a path is chosen no branch counts as the other one, so all of them pass this test.
	const bool isOtherBranch = chosenPath != int(LunetCampaignPath::None) && chosenPath != int(path);
	return !isOtherBranch && GetCampaignOwned();
}

bool LunetCampaignStep::GetStepCompleted() const
{
	return IsCompleted(*step) || IsClaimed(*step);
}

bool LunetCampaignStep::GetCampaignOwned() const
{
	const bool isBought = campaign->campaignId == CampaignId::LunetTheAmazing &&
		Game::Player()->PlayerAdventureManager->HasPurchasedAdventure(CampaignId::LunetTheAmazing);
	return isBought || Place().free;
}

void LunetCampaignStep::ChestUnlocked(CampaignStepId stepId)
{
	if (!GetStepUnlocked())
		return;
	const CampaignStepData* previous = Place().previousStep;
	// With a match, a chest and a second match in a row, claiming the chest makes the second match
	// playable and the chest itself completed. A follower that is already completed keeps its
	// state.
	const bool opens = previous && previous->campaignStepId == stepId && !GetStepCompleted();
	if (!opens && stepId != step->campaignStepId)
		return;
	unlocked = true;
	ShowState(opens ? StepState::Playable : StepState::Completed);
}

void LunetCampaignStep::ShowState(StepState state)
{
	const auto* chest = dynamic_cast<const CampaignRewardStepData*>(step);
	const bool isOpen = chest && state == StepState::Completed;
	ResourceLoader::LoadSpriteFromSpriteReference(isOpen ? chest->claimedIcon : step->icon, icon.Get());
	animator->SetInt("StepState", int(state));
}

void LunetCampaignStep::ToggleSelected(bool value)
{
	// A toggle that goes off, or one that changes before Init has set the callback, selects
	// nothing.
	if (!value || !stepSelect)
		return;
	Audio::PlaySelect();
	stepSelect({campaign->campaignId, step->campaignStepId, unlocked, GetCampaignOwned(), rewards});
}
