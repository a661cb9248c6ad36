/*
 * Runs the poster of the daily challenge, from its state to the match or the reward behind a
 * click. UpdateUI remembers the challenge it has drawn, and OnUpdate redraws when the current id
 * differs. A click claims a waiting reward first, and without one goes to PlayDailyChallenge,
 * which draws the match and opens the lobby; claiming keeps a second click from starting either.
 */
#include "menus/modes/daily_challenge_button.h"

#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "menus/framework/menu_manager.h"
#include "menus/lobby/lobby_records.h"
#include "settings/document/sku_settings.h"
#include "settings/error_texts.h"
#include "settings/setups/daily_challenge_roll.h"
#include "user/game.h"
#include "user/wallets/daily_challenge_manager.h"
#include "user/zuv_player.h"

using TaskExtensions::RunAsync;

namespace {

constexpr const char* kRewardProduct = "DailyChallengeReward";

Task<> Tell(std::string_view titleKey, std::string_view bodyKey)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	return MenuPopups::ShowOkPopup(texts.GetText(titleKey), texts.GetText(bodyKey));
}

} // namespace

int DailyChallengeButton::GetChallengeId()
{
	return SkuSettings::Current().DailyChallenge.GetCurrentId();
}

void DailyChallengeButton::PlayDailyChallenge(int challengeId)
{
	// An inactive challenge is not rolled; that and a roll that comes back empty both end in the
	// popup, before the player's data is touched.
	const DailyChallengeSettings& settings = SkuSettings::Current().DailyChallenge;
	DailyChallengeRoll::ReportMissingEntries(settings);
	const auto roll = settings.isActive ? DailyChallengeRoll::Of(settings, challengeId) : std::nullopt;
	if (!roll)
		return RunAsync(Tell("DailyChallenge", "Modes.Daily.Closed"));

	const auto challenger = Game::Player();
	challenger->Data().seenDailyChallengeId = challengeId;

	// The main menu leads here too, past the cover of the poster.
	challenger->Data().unlockedGameModes.MarkUnlocked(GameType::DailyChallenge);
	challenger->SaveAndSync();
	const auto record = std::make_shared<DailyChallengeLobbyMenuData>(
		roll->Prepare(challenger->ID(), challenger->BuildPlayerCosmetics()).playerOne,
		GameInfo{.GameType = GameType::DailyChallenge, .DEBUG_DailyChallengeId = challengeId});
	MenuManager::Instance()->OpenMenuAsync(MenuNames::Lobby, record, {.transitional = true, .unloadCurrentScene = true});
}

void DailyChallengeButton::OnUpdate()
{
	// The first test asks whether an id is stored at all, so nothing happens before the first
	// UpdateUI. UpdateUI stores the new id, which ends the mismatch.
	if (shownChallenge && shownChallenge != GetChallengeId())
		RunAsync(UpdateUI());
}

Task<> DailyChallengeButton::UpdateUI()
{
	shownChallenge = GetChallengeId();
	const bool isActive = SkuSettings::Current().DailyChallenge.isActive;
	button->interactable = isActive;
	const bool hasLevel = UpdateLock(true);
	unavailableObject->SetActive(hasLevel && !isActive);

	const User::PlayerDailyChallengeManager& wallet = *player->PlayerDailyChallengeManager;
	// The token outranks completion, so exactly one of the three objects is on: claim with a
	// token, claimed without one once the challenge is completed, and play otherwise.
	const bool canClaim = wallet.HasDailyChallengeToken();
	const bool isDone = !canClaim && wallet.HasCompletedDailyChallenge(*shownChallenge);
	playObject->SetActive(!canClaim && !isDone);
	claimObject->SetActive(canClaim);
	claimedObject->SetActive(isDone);
	completedTick->SetActive(isDone);
	completeValueTxt->SetText(isDone ? "1/1" : "0/1");
	co_return;
}

bool DailyChallengeButton::HasNotification() const
{
	return SkuSettings::Current().DailyChallenge.isActive && CanUnlock();
}

void DailyChallengeButton::SeenNotifications()
{
	player->Data().seenChallengeTabId = GetChallengeId();
	player->Save();
}

int DailyChallengeButton::RequiredLevel() const
{
	return SkuSettings::Current().settings.dailyChallengeLevelRequirement;
}

void DailyChallengeButton::Clicked()
{
	SetGameType(GameType::DailyChallenge);
	if (!claiming.IsBusy() && !TryClaimDailyChallengeReward())
		PlayDailyChallenge(GetChallengeId());
}

bool DailyChallengeButton::TryClaimDailyChallengeReward()
{
	if (!player->PlayerDailyChallengeManager->HasDailyChallengeToken())
		return false;
	RunAsync(ClaimDailyChallenge());
	return true;
}

Task<> DailyChallengeButton::ClaimDailyChallenge()
{
	// Held to the end of the coroutine, so clicks neither claim nor play during the awaited
	// failure popup and the refresh either. An empty scope means that another claim is running.
	const BusyFlag::Scope scope = claiming.Begin();
	if (!scope)
		co_return;

	BusyFlag::Scope cover = processing->Begin();
	const VessaPurchaseResult result = co_await player->TryPurchaseProduct(kRewardProduct, 1);
	// Lifts the cover before a popup opens. The wait may have outlasted the button, hence the test
	// before its members are used.
	cover.reset();
	if (!Exists())
		co_return;

	// The rewards panel is started and not awaited, so UpdateUI follows without waiting for it to
	// close.
	if (result.success)
		RunAsync(MenuPopups::ShowRewardsPanel(result.rewards, result.sharedRewards));
	else if (result.purchaseFailedReason == VessaPurchaseFailedReason::NotEnoughFunds)
		co_await player->PlayerDailyChallengeManager->TryRefreshDailyChallenge(); // Another device has claimed it.
	else
		co_await Tell("StorePurchaseFailed", ExceptionExtension::TextKeyOf(ToString(result.purchaseFailedReason)));
	if (Exists())
		co_await UpdateUI();
}

REGISTER_KINDS(DailyChallengeButton);
