/*
 * Takes a loaded player through the session claim, notices and starter packs, and then opens the
 * tutorial or the main menu. PreparePlayer runs its steps one after another, and OpenFirstScreen
 * is meant to follow it. The waits go through WhileGameRuns, here or in a helper, so that a
 * restart of the game ends the sequence with TaskCancelled instead of letting it carry on under
 * another game. The retry loops for the session and the packs have no limit of their own and rely
 * on this to stop.
 */
#include "menus/startup/play_sequence.h"

#include "analytics/attribution/attribution_manager.h"
#include "analytics/events/analytics_manager.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "menus/startup/first_tutorial.h"
#include "settings/document/sku_settings.h"
#include "settings/error_texts.h"
#include "user/game.h"
#include "user/name_cache.h"
#include "user/removed_accounts.h"
#include "user/zuv_player.h"

namespace {

constexpr TimeSpan kBetweenSessionChecks = 3s;
constexpr TimeSpan kBetweenPurchases = 2s;

constexpr CosmeticId kFirstEmotes[] = {CosmeticId::EmoteGoodGame, CosmeticId::EmoteNicePlay, CosmeticId::EmoteGoodLuck,
	CosmeticId::EmoteThanks, CosmeticId::EmoteThinking, CosmeticId::EmoteWaiting, CosmeticId::EmoteRNG,
	CosmeticId::EmoteWhatHappened};

void Introduce(ZuvPlayer& player)
{
	if (const auto name = player.DisplayName())
		PlayerNameCache::UpdateCacheForId(player.ID(), *name);
	AnalyticsManager::LoadPlayer(
		{.id = player.ID(), .sessionId = player.GetVessaAccount()->SessionID(), .isChildAccount = player.IsChildAccount()});
	Game::Instance()->LoadAdHandler(player.ID());
	AttributionManager::SetPlayerId(player.ID());
	player.SetPlaySessionConflictAction(MenuPopups::ShowSingleSessionConflictAsync);
}

Task<> TellOfLostSave(std::shared_ptr<ZuvPlayer> player)
{
	// When both flags are set, the cloud's text is the one shown.
	if (!player->HasLostSave() && !player->HasLostSaveInCloud())
		return {};
	return MenuPopups::ShowOkPopup(
		TextOf("SaveLost.Title"), TextOf(player->HasLostSaveInCloud() ? "SaveLost.CloudBody" : "SaveLost.Body"));
}

// Whoever comes back may have changed their mind.
Task<> OfferToKeepAccount(std::shared_ptr<ZuvPlayer> player)
{
	// This may drop the note, and the question below is put only while the account is still noted.
	co_await RemovedAccounts::ForgetIfTakenBack(player);
	if (!RemovedAccounts::IsNoted(player->ID()))
		co_return;
	// The button's callback holds its own share, so the flag stays valid even if the callback
	// outlasts this coroutine. It is read once the popup has ended, and the left button leaves it
	// false.
	const auto keeps = std::make_shared<bool>(false);
	co_await MenuPopups::Ask({.title = TextOf("DEZ.AccountRemovalRequested"),
		.body = TextOf("DEZ.AccountRemovalInfo"),
		.right = {TextOf("DEZ.CancelAccountRemoval"), [keeps] { *keeps = true; }},
		.left = {TextOf("OK"), [] {}}});
	if (!*keeps)
		co_return;
	// A refusal throws before the note is removed, so the question comes up again at the next
	// attempt.
	if (!co_await player->GetVessaAccount()->user_CancelDelete.Call())
		throw std::runtime_error("The account's removal was not taken back");
	RemovedAccounts::Note(player->ID(), std::nullopt);
}

Task<> ClaimPlaySession(std::shared_ptr<ZuvPlayer> player)
{
	for (;;) {
		const Task<bool> claim = player->IsSingleSession();
		co_await WhileGameRuns(claim);
		if (claim.Result())
			co_return;
		// The next check waits for both the popup and the delay. A popup closed after 1s still
		// means 3s between checks, and one closed after 10s means 10s.
		co_await WhileGameRuns(WhenAll({MenuPopups::ShowSingleSessionConflict(), Delay(kBetweenSessionChecks)}));
	}
}

std::string WhyNoStarterPack(VessaPurchaseFailedReason reason)
{
	using enum VessaPurchaseFailedReason;
	const LocalizationManager& texts = LocalizationManager::Instance();
	switch (reason) {
	case InternetException:
	case InvalidResponseException:
	case NetworkException:
	case ApiUnavailableException:
	case ApiDisabledException:
		// The reason's own name leads to the text's key. These cases get a line of their own above
		// the general one, and the rest get the general line alone.
		return texts.GetText(ExceptionExtension::TextKeyOf(ToString(reason))) + '\n' + texts.GetText("Cover.NoStarterPack");
	default:
		return texts.GetText("Cover.NoStarterPack");
	}
}

// A pack that the account has already counts as bought.
Task<> BuyStarterPack(std::shared_ptr<ZuvPlayer> player, std::string productId)
{
	// The delay stands in the loop's step, so the first try is made at once and each later one 2s
	// after a failure. The reason for that failure stays on the cover meanwhile.
	for (;; co_await WhileGameRuns(Delay(kBetweenPurchases))) {
		const Task<VessaPurchaseResult> purchase = player->TryPurchaseProduct(productId, 1);
		co_await WhileGameRuns(purchase);
		const VessaPurchaseResult result = purchase.Result();
		if (result.success || result.purchaseFailedReason == VessaPurchaseFailedReason::AppMaximumPurchaseLimit)
			break;
		MenuManager::Instance()->SetTransitionMessage(WhyNoStarterPack(result.purchaseFailedReason));
	}
	// Takes away the reason that a failed try may have left.
	MenuManager::Instance()->SetTransitionMessage("");
}

Task<> SaveAndSyncNow(ZuvPlayer& player)
{
	player.SaveNow();
	return WhileGameRuns(player.SyncNow(false));
}

// Each flag is set after its pack is bought, then saved and synced before the next pack, so a run
// that stops between the two goes on with the second and does not give the starter deck again. If
// a run stops after a purchase but before the save, the next one may be told of the purchase
// limit, which BuyStarterPack takes as bought.
Task<> BuyStarterPacks(std::shared_ptr<ZuvPlayer> player)
{
	if (!player->Data().hasPurchasedInitialPack) {
		co_await BuyStarterPack(player, "InitialPack");
		player->Data().hasPurchasedInitialPack = true;
		player->GiveHarrowStarterDeck();
		co_await SaveAndSyncNow(*player);
	}
	if (!player->Data().hasPurchasedAdventurePack) {
		co_await BuyStarterPack(player, "AdventurePack");
		player->Data().hasPurchasedAdventurePack = true;
		co_await SaveAndSyncNow(*player);
	}
}

void SelectFirstEmotes(ZuvPlayer& player)
{
	PlayerSaveData& save = player.Data();
	// The mark set below makes this a one-time gift: a player who later clears every emote does
	// not get these back.
	if (save.seenEmotes.seenEmotePanel || !save.selectedEmotes.empty())
		return;
	for (const CosmeticId emote : kFirstEmotes)
		save.AddSelectedEmote(emote);
	save.seenEmotes.seenEmotePanel = true;
	player.SaveAndSync();
}

// Notes the tutorial as seen. Whoever has gone on to other matches is not sent back to it.
bool EntersTutorial(ZuvPlayer& player)
{
	PlayerSaveData& save = player.Data();
	// A group that is already set is kept, even if the setting has changed since.
	if (!save.tutorialGroup)
		save.SetupTutorialGroup(static_cast<PlayerSaveData::TutorialGroup>(SkuSettings::Current().settings.forcedTutorialGroup));
	if (save.GetCurrentTutorialStage() != PlayerSaveData::TutorialStage::PLAYING_LEVEL_X)
		return false;
	// The exchange returns the old value, so the save goes out only the first time.
	if (!std::exchange(save.hasSeenTutorial, true))
		player.SaveAndSync();
	// By now the tutorial is noted as seen, even for a player whose last match sends them to the
	// main menu.
	const GameType last = save.lastPlayedGames.GetLastGamePlayed([](const auto&) { return true; }).gameType;
	return last == GameType::None || last == GameType::Tutorial;
}

Task<> WaitUntilScreensCanOpen()
{
	const Ref<MenuManager> menus = MenuManager::Instance();
	// A manager that is gone also ends the wait, which would otherwise stay open for good.
	return WhileGameRuns(TaskExtensions::WaitUntil(
		[menus] { return !menus || (!menus->IsLoadingOrUnloadingMenu() && !menus->IsShowingDataConflict); }));
}

} // namespace

// Remembers the game before the wait and compares after it. If there was none, or another has
// taken its place, it throws TaskCancelled and drops the task's outcome, which is why a failure is
// marked as ignored beforehand. Otherwise Result passes the task's own failure on. The check comes
// only once the task has ended: a restart does not cut the wait short.
Task<> WhileGameRuns(Task<> task)
{
	const Ref<Game> game = Game::Instance();
	task.IgnoreFailure();
	co_await WhenAny({task});
	if (!game || game != Game::Instance())
		throw TaskCancelled();
	task.Result();
}

// The arguments are taken by value because they must survive the wait before the opening.
Task<> OpenWhenPossible(std::string sceneName, MenuDataPtr data, OpenOptions options)
{
	co_await WaitUntilScreensCanOpen();
	co_await MenuManager::Instance()->OpenMenu(std::move(sceneName), std::move(data), std::move(options));
}

Task<> PreparePlayer(std::shared_ptr<ZuvPlayer> player)
{
	Introduce(*player);
	// Introduce has to come first, since it sets what happens on a session conflict.
	co_await ClaimPlaySession(player);
	co_await WhileGameRuns(TellOfLostSave(player));
	co_await WhileGameRuns(OfferToKeepAccount(player));
	player->Setup();
	co_await BuyStarterPacks(player);
	// Read after the purchases, so the caches reflect what those left behind.
	co_await WhileGameRuns(player->RefreshWalletCaches());
	player->TakeBackUnpaidClaims();

	player->Data().hasWonLastGame = false;
	AnalyticsManager::StartSession();
	AnalyticsManager::DeviceModel();
	SelectFirstEmotes(*player);
}

Task<> OpenFirstScreen(std::shared_ptr<ZuvPlayer> player, Ref<Menu> title)
{
	co_await WaitUntilScreensCanOpen();
	MenuManager& menus = *MenuManager::Instance();
	const StarterCampaignLevelStepData* firstStep = FirstTutorialStep();
	// EntersTutorial must stand on the left: it also sets the group and notes the tutorial as
	// seen, which a missing first step would otherwise skip.
	if (!EntersTutorial(*player) || !firstStep) {
		co_await menus.OpenMenu(MenuNames::MainMenu, nullptr, {.showTransition = true, .unloadCurrentScene = true});
		co_return;
	}

	// The title lies below the history now, where an opening would not unload it.
	const auto closeTitle = [title] {
		if (title)
			TaskExtensions::RunAsync(title->Close());
	};
	const bool hasBegun = !player->Data().tutorialSaveData.completedSteps.empty();
	// The history is laid from the bottom up, as if the player had walked here: main menu, game
	// modes, and for one who has completed no step the campaign too, with the lobby opened on top.
	menus.AddHistory(MenuNames::MainMenu, false);
	menus.AddHistory(MenuNames::GameModes, false, std::make_shared<GameModesMenuData>(GameType::Tutorial));
	if (hasBegun) {
		co_await menus.OpenMenu(MenuNames::TutorialCampaign, nullptr, {.showTransition = true, .onComplete = closeTitle});
		co_return;
	}
	menus.AddHistory(MenuNames::TutorialCampaign, false);
	co_await menus.OpenMenu(MenuNames::Lobby, FirstTutorialMatch(*firstStep, player->ID(), player->Data().selectedAvatarId),
		{.showTransition = true, .transitional = true, .onComplete = closeTitle});
}
