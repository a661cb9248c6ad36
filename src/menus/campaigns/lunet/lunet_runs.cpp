// What happens on Lunet's map: matches, chests and new runs.

#include "audio/audio.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "menus/campaigns/lunet/lunet_the_amazing.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_manager.h"
#include "menus/lobby/lobby_records.h"
#include "menus/modes/deck_select.h"
#include "simbridge/model/premade_setups.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

namespace {

constexpr CampaignId kCampaign = CampaignId::LunetTheAmazing;

// Those that the list has already are left out.
void AddEffects(std::vector<MatchEffectId>& effects, const std::vector<MatchEffectId>& more)
{
	// The test runs against the growing list, so doubles within the second list go too: {4} with
	// {7, 7, 4} becomes {4, 7}.
	for (const MatchEffectId& effect : more) {
		if (std::ranges::count(effects, effect.matchEffectId, &MatchEffectId::matchEffectId) == 0)
			effects.push_back(effect);
	}
}

void OpenLobby(SimBridge::PlayerInfo playerInfo, const GameInfo& gameInfo)
{
	MenuManager::Instance()->OpenMenuAsync(MenuNames::Lobby,
		std::make_shared<AdventureLobbyMenuData>(std::move(playerInfo), gameInfo),
		{.transitional = true, .unloadCurrentScene = true});
}

} // namespace

// Matches.

const CampaignLunetStepData& LunetTheAmazing::SelectedMatch() const
{
	// Only for matches: the result is dereferenced untested, so activeStepId must name a match
	// step. ShowInfo turns to the chest's tab before it would get here.
	return *campaign->GetCampaignStepData<CampaignLunetStepData>(activeStepId);
}

std::vector<MatchEffectId> LunetTheAmazing::RunEffectsOf(const CampaignLunetStepData& step) const
{
	std::vector<MatchEffectId> effects = player->Data().lunetSaveData.GetAdventureActiveEffects();
	// A step takes at most activePickedCards of the run's effects, the first ones: of five held, a
	// step with 3 uses three; of two held, both. A negative number counts as 0, as it would turn
	// into a huge size otherwise.
	effects.resize(std::min<size_t>(effects.size(), std::max(step.activePickedCards, 0)));
	return effects;
}

bool LunetTheAmazing::WantsAnotherEffect(const CampaignLunetStepData& step) const
{
	// The signed size keeps a negative activePickedCards from asking for a card. Two effects for a
	// step with 3 ask for another, three do not.
	return std::ssize(RunEffectsOf(step)) < step.activePickedCards;
}

std::vector<MatchEffectId> LunetTheAmazing::GetExtraPlayerActiveEffects() const
{
	const bool isMirrored = player->Data().lunetSaveData.mirrorModeEnabled;
	// The run's effects go to the opponent in any case; mirror mode gives them to the player as
	// well.
	std::vector<MatchEffectId> effects = isMirrored ? RunEffectsOf(SelectedMatch()) : std::vector<MatchEffectId>();
	AddEffects(effects, GetPlayerEffects(SelectedMatch()));
	return effects;
}

std::vector<MatchEffectId> LunetTheAmazing::GetExtraOpponentActiveEffects() const
{
	return RunEffectsOf(SelectedMatch());
}

void LunetTheAmazing::PlayClicked()
{
	Audio::PlayClick();
	// The flag stays set through dialogue and card choice, so further clicks on Play do nothing.
	// HasCustomEscKey clears it when the player backs out.
	if (std::exchange(loadingSinglePlayerLevel, true))
		return;
	const CampaignLunetStepData& step = SelectedMatch();
	if (step.talkingHeadDialogue)
		talkingHeads->StartDialogue(step.talkingHeadDialogue->uniqueId);
	else
		EndTalking();
}

void LunetTheAmazing::EndTalking()
{
	// Also reached from PlayClicked when there is no dialogue. If the player picked the last card
	// needed and left before the match, the saved pick is found here and the match starts without
	// another offer.
	if (!WantsAnotherEffect(SelectedMatch()))
		return StartMatch();
	adventureEffect->Object().SetActive(true);
	adventureEffect->ShowEffectCards(kCampaign, activeStepId);
}

void LunetTheAmazing::StartMatch()
{
	PlaySinglePlayerLevel(kCampaign, activeStepId, GetExtraPlayerActiveEffects(), GetExtraOpponentActiveEffects());
}

void LunetTheAmazing::PlaySinglePlayerLevel(CampaignId campaignId, CampaignStepId stepId,
	const std::vector<MatchEffectId>& extraPlayerEffects, const std::vector<MatchEffectId>& extraOpponentEffects)
{
	const CampaignData* record = AllData::Get().allCampaignData.GetCampaignById(campaignId);
	const auto& step = *record->GetCampaignStepData<CampaignLevelStepData>(stepId);
	std::vector<MatchEffectId> playerEffects = GetPlayerEffects(step);
	std::vector<MatchEffectId> opponentEffects = GetOpponentEffects(step);
	// The extra player effects may hold the step's own already, which AddEffects leaves out.
	AddEffects(playerEffects, extraPlayerEffects);
	AddEffects(opponentEffects, extraOpponentEffects);

	// Runs once a deck is chosen, after this function has returned. The lists and ids are
	// therefore copies, while step refers to the campaign's record, which has to stay in place
	// until then.
	const auto onDeckSelected = [=, &step](const DeckSaveData& deck) {
		SimBridge::PlayerInfo playerInfo = PlayerWithDeck(deck);
		playerInfo.matchEffectIds = playerEffects;
		playerInfo.opponentMatchEffectIds = opponentEffects;
		playerInfo.mapId = step.mapId();
		OpenLobby(std::move(playerInfo), GameInfo(GameType::Adventure, campaignId, stepId));
	};
	GoTo(MenuNames::DeckSelect, std::make_shared<DeckSelect::DeckSelectMenuData>(onDeckSelected, GameType::Adventure));
}

// Chests.

Task<> LunetTheAmazing::ClaimStepRewardAsync()
{
	BusyFlag::Scope scope = claiming->Begin();
	// While one claim is under way, a second click gets no scope and ends here.
	if (!scope)
		co_return;
	Audio::PlayClick();
	// Holding the player here keeps the object alive when the menu closes during an await, so that
	// a paid chest can still be recorded.
	const std::shared_ptr<ZuvPlayer> claimer = player;
	const auto& chest = *campaign->GetCampaignStepData<CampaignLunetRewardStepData>(activeStepId);
	co_await claimer->PlayerAdventureManager->TryRefreshAdventures();
	const bool isFree = std::ranges::count(campaign->prologueSteps, &chest) > 0;
	// Chests of the prologue need no purchase. The others are checked after the refresh, so that
	// it can bring in a purchase first.
	if (!Exists() || (!isFree && !claimer->PlayerAdventureManager->HasPurchasedAdventure(kCampaign)))
		co_return;
	// A chest that is claimed already is only shown as such, and the bank is not asked.
	if (claimer->HasClaimedAdventureReward(kCampaign, chest.campaignStepId))
		co_return Claimed(chest);

	const VessaPurchaseResult result = co_await claimer->TryClaimProduct(chest.bankId);

	// The bank has paid, whether the player is still here or not.
	if (result.success)
		claimer->ClaimRewardStep(kCampaign, chest.campaignStepId);
	if (!Exists())
		co_return;
	// The claim stops being busy here, before the rewards panel or the failure popup is shown.
	scope.reset();
	if (result.success)
		Claimed(chest);

	// May run from the popup after this coroutine has ended, so what it needs of the result and
	// the chest is copied. The last chest of a completed run opens the end panel, another claimed
	// chest moves the barge on, and a failed claim changes nothing.
	const auto goOn = [this, isClaimed = result.success, isOver = chest.lastStep] {
		if (isClaimed && isOver && runCompleted)
			adventureCompletePanel->SetActive(true);
		else if (isClaimed)
			SailOn();
	};
	if (!result.success) {
		purchaseFailed->closed = goOn;
		purchaseFailed->ShowFailure(result.purchaseFailedReason);
		co_return;
	}
	co_await MenuPopups::ShowRewardsPanel(result.rewards, result.sharedRewards);
	if (Exists())
		goOn();
}

void LunetTheAmazing::Claimed(const CampaignLunetRewardStepData& chest)
{
	for (const Ref<LunetCampaignStep>& step : steps) {
		if (step->IsChest() || step->FollowsAChest())
			step->ChestUnlocked(chest.campaignStepId);
	}
	rewardClaim->Object().SetActive(false);
	ShowClaimed(chest, true);
	// Claiming the prologue's chest brings up the mirror toggle and the reset button at once.
	CheckPrologueCompleted();
}

// Runs.

void LunetTheAmazing::MirrorToggled(bool enabled)
{
	player->Data().lunetSaveData.mirrorModeEnabled = enabled;
	player->Save();
}

// The pointer belongs to the list of steps; null means that no chest is waiting.
const LunetCampaignStep* LunetTheAmazing::WaitingChest() const
{
	for (const Ref<LunetCampaignStep>& step : steps) {
		if (step->IsChest() && step->GetIsCurrentStep() && !step->GetStepCompleted() && step->GetCampaignOwned())
			return step.Get();
	}
	return nullptr;
}

// A chest that this run has earned would be locked again, so it is opened first.
Task<> LunetTheAmazing::ResetAdventure()
{
	Audio::PlayClick();
	resetConfirmPanel->SetActive(false);
	if (const LunetCampaignStep* chest = WaitingChest()) {
		// ClaimStepRewardAsync takes its chest from activeStepId, whatever the player had
		// selected.
		activeStepId = chest->step->campaignStepId;
		co_await ClaimStepRewardAsync();
		// A chest that still waits was not claimed, so the reset is dropped and the run goes on.
		if (!Exists() || WaitingChest())
			co_return;
	}
	// runCompleted has to be read before SailOn, which works it out anew for the fresh run.
	player->Data().lunetSaveData.Reset(runCompleted);
	SailOn();
	adventureCompletePanel->SetActive(false);
}

void LunetTheAmazing::TogglePanel(SceneObject& panel)
{
	Audio::PlayClick();
	panel.SetActive(!panel.IsActive());
}
