/*
 * Builds the chart of lessons from the campaign's data and the player's progress, claims rewards
 * that are still due, and leads on to matches, neighbouring campaigns or the farewell. Opening the
 * menu starts one InitStep for each lesson without waiting for it and keeps the tasks in `claims`.
 * A step that is completed but unclaimed goes through ClaimStepReward, where the busy flag admits
 * one claim at a time. ShowEndAfterClaims waits for all those tasks, and mustWinAgain then decides
 * whether the farewell may appear.
 */
#include "menus/campaigns/starter_campaign.h"

#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_manager.h"
#include "menus/rewards/lesson_rewards.h"
#include "menus/startup/first_tutorial.h"
#include "settings/error_texts.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/wallets/reward_group.h"
#include "user/zuv_player.h"

namespace {

const CampaignData* FindCampaign(CampaignId id)
{
	return AllData::Get().allCampaignData.GetCampaignById(id);
}

void OpenNeighbour(CampaignId id)
{
	if (const CampaignData* neighbour = FindCampaign(id))
		GoTo(neighbour->name);
}

void ForgetCampaigns()
{
	for (const CampaignId id : kStarterCampaigns) {
		if (const CampaignData* left = FindCampaign(id))
			MenuManager::Instance()->RemoveHistory(left->name);
	}
}

} // namespace

void StarterCampaign::OnCreate()
{
	Menu::OnCreate();
	Listen(prevBtn->onClick, [this] { OpenNeighbour(prevId); });
	Listen(nextBtn->onClick, [this] { OpenNeighbour(nextId); });
	// An arrow is on show only where its id leads to a campaign in the data.
	prevBtn->Object().SetActive(FindCampaign(prevId) != nullptr);
	nextBtn->Object().SetActive(FindCampaign(nextId) != nullptr);
	if (endCampaignBtn)
		Listen(endCampaignBtn->onClick, [this] {
			Audio::PlayClick();
			LeaveCampaign();
		});
}

Task<> StarterCampaign::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(std::move(openData));
	player = Game::PlayerWithWallets();
	campaign = FindCampaign(campaignId);
	// InitSteps and what it calls dereference both, so without either the chart is not built.
	if (player && campaign)
		InitSteps();
}

bool StarterCampaign::HasCustomEscKey()
{
	// An open farewell takes the key for itself and is merely hidden; otherwise the key does what
	// it does in other menus.
	if (!endOfCampaignPopup || !endOfCampaignPopup->IsActive())
		return PressEscapeButton();
	endOfCampaignPopup->SetActive(false);
	return true;
}

Task<> StarterCampaign::Close()
{
	// Whoever came past the game modes would otherwise be led back and forth between the two screens.
	MenuManager::Instance()->OpenMenuAsync(MenuNames::GameModes, std::make_shared<GameModesMenuData>(GameType::Tutorial),
		{.unloadCurrentScene = true, .onComplete = ForgetCampaigns});
	return {};
}

void StarterCampaign::InitSteps()
{
	stepContainer->Clear();
	claims.clear();
	// A campaign without a predecessor is open from the start.
	bool unlocked = prevId == CampaignId::NoCampaign || IsPreviousCampaignComplete();
	int stage = 0;
	for (const CampaignStepData* step : campaign->campaignSteps) {
		StarterCampaignStep& tile = stepContainer->Add<StarterCampaignStep>();
		tile.tooltip = tooltip;
		claims.push_back(TaskExtensions::Await(InitStep(&tile, ++stage, *step, unlocked), TaskExceptionHandling::LogWarning));
		// If lessons 1 and 2 are complete and 3 is not, tiles 1 to 3 are open and 4 onwards are
		// locked. One gap closes everything behind it, even lessons that were completed.
		unlocked = unlocked && tile.GetCompleted();
	}
	if (CampaignCompleted())
		EndOfCampaign();
}

Task<> StarterCampaign::InitStep(Ref<StarterCampaignStep> tile, int stage, const CampaignStepData& step, bool unlocked)
{
	co_await tile->Init(
		stage, campaignId, step, unlocked, [this](const CampaignStepData& chosen) { PlaySinglePlayerLevel(chosen); });
	// The tile is looked at again after the wait, as the chart may have been rebuilt meanwhile.
	// `rewards` is null for a lesson that pays nothing, which therefore never reaches the bank.
	if (tile && tile->rewards && tile->GetCompleted() && !player->HasClaimedAdventureReward(campaignId, step.campaignStepId))
		co_await ClaimStepReward(tile, step);
	// The player's record has the last word, also for a tile whose claim was skipped because
	// another one was running.
	if (tile)
		tile->SetClaimed(player->HasClaimedAdventureReward(campaignId, step.campaignStepId));
}

bool StarterCampaign::IsPreviousCampaignComplete() const
{
	const CampaignData* previous = FindCampaign(prevId);
	// A previous campaign of five steps needs five completed ones. Without data for it the answer
	// is no.
	return previous && player->GetCompletedSteps(prevId).size() >= previous->campaignSteps.size();
}

// True only while the last step's reward is unclaimed, so the farewell belongs to the visit that
// claims it and does not return on later ones.
bool StarterCampaign::CampaignCompleted() const
{
	return player->GetCompletedSteps(campaignId).size() >= campaign->campaignSteps.size() &&
		!player->HasClaimedAdventureReward(campaignId, campaign->campaignSteps.back()->campaignStepId);
}

void StarterCampaign::PlaySinglePlayerLevel(const CampaignStepData& step)
{
	const auto* lesson = campaign->GetCampaignStepData<StarterCampaignLevelStepData>(step.campaignStepId);
	// A step that is not a lesson has no match to open.
	if (!lesson)
		return;
	MenuManager::Instance()->OpenMenuAsync(MenuNames::Lobby,
		LessonMatch(campaignId, *lesson, player->ID(), player->Data().selectedAvatarId),
		{.transitional = true, .unloadCurrentScene = true});
}

// While one reward is being claimed, another waits for the next visit.
Task<> StarterCampaign::ClaimStepReward(Ref<StarterCampaignStep> tile, const CampaignStepData& step)
{
	BusyFlag::Scope scope = processing->Begin();
	if (!scope)
		co_return;
	co_await player->PlayerAdventureManager->TryRefreshAdventures();
	// The refresh may have brought in a claim that the local record lacked, so the record is asked
	// again before anything is claimed.
	if (!Exists() || player->HasClaimedAdventureReward(campaignId, step.campaignStepId))
		co_return;

	const VessaPurchaseResult result = co_await ClaimLessonReward(player, campaignId, step);
	// Given back before the rewards are shown. Otherwise the flag would stay taken until the
	// player has put them away, and other claims would be turned down for all that time.
	scope.reset();
	if (!Exists())
		co_return;

	// It is seen again as soon as the rewards fade.
	if (tile)
		tile->SetClaimed(result.success);

	// The bank sells it only to who has won on a game server, and the lesson may have fallen back on this process.
	const LocalizationManager& texts = LocalizationManager::Instance();
	mustWinAgain = result.purchaseFailedReason == VessaPurchaseFailedReason::PurchaseItemNotFound;
	const std::string reason =
		mustWinAgain ? "ClaimFailed.NotHosted" : ExceptionExtension::TextKeyOf(ToString(result.purchaseFailedReason));
	// Waiting for the panel keeps this task in `claims` unfinished, which holds the farewell back
	// until the rewards are put away.
	if (result.success)
		co_await MenuPopups::ShowRewardsPanel(result.rewards, result.sharedRewards);
	else
		purchaseFailed->SetupResult(texts.GetText("ClaimFailed"), texts.GetText(reason));
}

void StarterCampaign::EndOfCampaign()
{
	if (endOfCampaignPopup)
		TaskExtensions::RunAsync(ShowEndAfterClaims());
}

Task<> StarterCampaign::ShowEndAfterClaims()
{
	// Lessons without a reward are among these tasks too and end once their tile is filled.
	co_await WhenAll(claims);
	const auto show = [this] { endOfCampaignPopup->SetActive(true); };
	if (!Exists() || mustWinAgain)
		co_return;
	// The farewell would cover the message about a failed claim, so it waits for that to be
	// closed.
	if (purchaseFailed->Object().IsActive())
		purchaseFailed->closed = show;
	else
		show();
}

void Campaign1::EndOfCampaign()
{
	StarterCampaign::EndOfCampaign();
	const CampaignData* next = FindCampaign(nextId);
	// The next campaign is pointed out only as long as its first step has not been completed.
	const bool isNew = next && !next->campaignSteps.empty() &&
		!player->HasCompletedCampaignStep(nextId, next->campaignSteps.front()->campaignStepId);
	nextGlow->SetActive(isNew);
	nextLabel->SetActive(isNew);
}

void Campaign1::LeaveCampaign()
{
	GoTo(MenuNames::MainMenu, nullptr, Cover::Yes);
}

Task<> Campaign2::OnOpen(MenuDataPtr openData)
{
	co_await StarterCampaign::OnOpen(std::move(openData));
	// The base may have returned without a player, so that is tested first. The last test keeps
	// later visits from marking and saving the same unlock again.
	if (!player || !IsPreviousCampaignComplete() || player->Data().unlockedGameModes.HasUnlockedGame(campaignId))
		co_return;
	player->Data().unlockedGameModes.MarkUnlocked(campaignId);
	player->SaveAndSync();
}

void Campaign2::GoToDuels()
{
	GoTo(MenuNames::GameModes, std::make_shared<GameModesMenuData>(GameType::FakeRankedDuel), Cover::Yes);
}

REGISTER_KINDS(StarterCampaign, Campaign1, Campaign2);
