/*
 * Settles a conflict between the save on the device and the one in the cloud, and asks the player
 * only when no rule decides. HandleConflictAsync waits until the menus can show something; in a
 * match or lobby it keeps the local save if nothing would be lost, and waits on otherwise. Then
 * the cases are tried in a fixed order: a cloud save that is too new, a local save of another
 * account, progress in the cloud only, equal progress, and last the popup. The waiting loops test
 * IsOpen, so a conflict that is answered elsewhere ends them.
 */
#include "menus/startup/data_conflict.h"

#include "analytics/events/analytics_manager.h"
#include "common/localisation/localization_manager.h"
#include "engine/app/application.h"
#include "engine/core/json.h"
#include "menus/framework/menu_manager.h"
#include "menus/startup/data_conflict_popup.h"
#include "menus/startup/quit_popup.h"
#include "settings/application.h"
#include "settings/remote/update_settings.h"
#include "user/game.h"
#include "user/save/save_comparison.h"
#include "user/zuv_player.h"

namespace User::DataConflict {
namespace {

const PopupOptions kCannotBeClosed = {.canBackgroundAndEscKeyClosePopup = false};

PopupContent UpdateNotice()
{
	const auto openStore = [] {
		Application::Current().OpenUrl(UpdateSettingsManager::UpdateUrl());
		// The notice stays open behind the store, so its buttons are enabled for another press.
		// The active popup has to be a GenericPopup here, since a failed cast to a reference
		// throws.
		dynamic_cast<GenericPopup&>(*MenuPopups::ActivePopup()).ButtonsInteractable(true);
	};
	const LocalizationManager& texts = LocalizationManager::Instance();
	const PopupButton update = {.text = texts.GetText("UpdateNow"), .onClick = openStore, .closes = false};
	const PopupButton quit = {.text = texts.GetText("ExitGame"), .onClick = QuitPopup::CloseGame, .closes = false};
	// Without an address to open, the right button quits and the left one is an empty PopupButton.
	const bool canUpdate = !UpdateSettingsManager::UpdateUrl().empty();
	return {.title = texts.GetText("NewVersion"),
		.body = texts.GetText("NewerSaveFound"),
		.right = canUpdate ? update : quit,
		.left = canUpdate ? quit : PopupButton()};
}

bool IsMenuReadyToShowConflict(const MenuManager& menus)
{
	// A transition is only an obstacle once the main menu has been opened; before that, a conflict
	// can be shown during one. Loading or unloading a menu is an obstacle in both cases.
	return !(menus.IsTransitioning() && menus.HasOpenedMainMenu) && !menus.IsLoadingOrUnloadingMenu();
}

bool IsInMatchOrLobby(const MenuManager& menus)
{
	return menus.IsIngame() || menus.IsMenuOpened(MenuNames::Lobby);
}

// A save that is sound and yet cannot be read has names or a password that only a later game knows.
bool IsRemoteTooNew(const SaveConflict& conflict)
try {
	// Rethrowing lets the catch clauses sort the failure by type. A JsonError or an
	// InvalidOperationException counts as too new, any other exception does not.
	if (conflict.remoteDataError)
		std::rethrow_exception(conflict.remoteDataError);
	return conflict.remoteData && conflict.remoteData->IsFromNewerGame();
} catch (const JsonError&) {
	return true;
} catch (const Vessa::InvalidOperationException&) {
	return true;
} catch (const std::exception&) {
	return false;
}

// The cloud has something that playing on would lose.
bool WouldLoseProgress(const SaveConflict& conflict)
{
	// Without a cloud save nothing can be lost. With one, a missing local save means a loss, and
	// so does a local save that does not hold all of it.
	return conflict.remoteData && !(conflict.localData && SaveComparison::HoldsAllOf(*conflict.localData, *conflict.remoteData));
}

// Nobody would miss the other.
bool IsEnough(const std::optional<PlayerSaveData>& save, const std::optional<PlayerSaveData>& other)
{
	// This works in one direction only. To find two saves with equal progress, it has to be asked
	// both ways round.
	return save && other && SaveComparison::HoldsProgressOf(*save, *other);
}

// As after an evening on another device.
bool HasOnlyTheCloudGoneOn(const SaveConflict& conflict)
{
	// IsEnough is tested before the time stamps because it also proves that both saves are
	// present. Equal stamps do not count as newer.
	return conflict.isFirstSync && IsEnough(conflict.remoteData, conflict.localData) &&
		conflict.remoteData->timeStamp > conflict.localData->timeStamp;
}

bool IsLocalOfAnotherAccount(const SaveConflict& conflict)
{
	const auto player = Game::Player();
	// A save with an empty miscId counts as ours, so it never looks like another account's. The
	// lambda reads the player, so the line below tests for one before calling it.
	const auto isOurs = [&](const PlayerSaveData& save) { return save.miscId.empty() || save.miscId == player->ID(); };
	return player && conflict.localData && conflict.remoteData && isOurs(*conflict.remoteData) && !isOurs(*conflict.localData);
}

// A player that is unloaded withdraws its question.
bool IsOpen(const SaveConflict& conflict)
{
	return !conflict.WhenAnswered().IsDone();
}

// A popup that goes with its screen, unanswered, comes back on the next.
Task<> HandleConflictWithUi(SaveConflict conflict, Ref<MenuManager> menus)
{
	menus->IsShowingDataConflict = true;
	while (menus && IsOpen(conflict)) {
		const Task<Ref<SaveChoicePopup>> making = MenuPopups::ShowDataConflictPopup();
		// Waiting through WhenAny leaves a failure inside the task, so that Succeeded can be asked
		// and the game restarted before this ends.
		co_await WhenAny({making});
		const Ref<SaveChoicePopup> popup = making.Succeeded() ? making.Result() : nullptr;
		// Without a popup the player has no way to answer, so the game is started afresh.
		if (!popup) {
			if (menus && Game::Instance())
				Game::Instance()->RestartGameAsync();
			making.Result();
			co_return;
		}
		popup->Init(conflict);
		// The popup has the conflict from Init. This loop only waits, frame by frame, until the
		// popup is gone, and the outer one then sees whether an answer was given.
		while (popup)
			co_await NextFrame();
	}
	if (menus)
		menus->IsShowingDataConflict = false;
}

} // namespace

Task<> HandleConflictAsync(SaveConflict conflict)
{
	// Whoever played on another device may also have earned or spent something there.
	if (const auto player = Game::Player())
		player->IsPendingWallets = true;

	const Ref<MenuManager> menus = Game::Instance() ? MenuManager::Instance() : nullptr;
	for (;;) {
		// The wait comes before each check, the first included, as menus and conflict can change
		// from frame to frame.
		co_await NextFrame();
		if (!menus || !IsOpen(conflict))
			co_return;
		if (!IsMenuReadyToShowConflict(*menus))
			continue;
		if (!IsInMatchOrLobby(*menus))
			break;

		// A match is never interrupted. But where the device's save must not simply replace the cloud's, the question waits for
		// its end.
		if (!IsRemoteTooNew(conflict) && !IsLocalOfAnotherAccount(conflict) && !WouldLoseProgress(conflict))
			co_return co_await conflict.UseLocal();
	}

	// This case comes first because a cloud save that could not be read may leave nothing for the
	// comparisons below.
	if (IsRemoteTooNew(conflict)) {
		ReportIncompatibleDataVersion(
			conflict.remoteData ? conflict.remoteData->savedByGameVersion : std::nullopt, Occasion::Conflict);
		// The notice is asked again for as long as the conflict is open. The frame in between
		// keeps the loop from spinning if Ask returns at once.
		for (; menus && IsOpen(conflict); co_await NextFrame())
			co_await MenuPopups::Ask(UpdateNotice(), kCannotBeClosed);
	} else if (IsLocalOfAnotherAccount(conflict)) {
		// The cloud's save is taken before the restart. Unlike the next case, this one does
		// restart, since the local save carries another account's id.
		co_await conflict.UseRemote();
		AnalyticsManager::ChoseCloudSave(StampOf(conflict.localData), StampOf(conflict.remoteData), true);
		if (menus && Game::Player())
			Game::Instance()->RestartGameAsync();
	} else if (HasOnlyTheCloudGoneOn(conflict)) {
		co_await conflict.UseRemote();
		AnalyticsManager::ChoseCloudSave(StampOf(conflict.localData), StampOf(conflict.remoteData), true);
	} else if (IsEnough(conflict.localData, conflict.remoteData) && IsEnough(conflict.remoteData, conflict.localData)) {
		// Each save holds the progress of the other, so there is nothing to ask, and the device's
		// save stays.
		co_await conflict.UseLocal();
	} else {
		co_await HandleConflictWithUi(conflict, menus);
	}
}

Task<> ShowUpdatePopup()
{
	// The same notice without a conflict behind it, and so without the loop that brings it back.
	return MenuPopups::ShowGenericPopup(UpdateNotice(), kCannotBeClosed);
}

void ReportIncompatibleDataVersion(const std::optional<DottedVersion>& version, Occasion occasion)
{
	// A version that is not known is sent as the text "null", next to the version of the running
	// game.
	AnalyticsManager::ReportIncompatibleDataVersion(version ? version->ToString() : "null", QMApplication::VersionText(),
		occasion == Occasion::Conflict ? "conflict" : "play");
}

} // namespace User::DataConflict
