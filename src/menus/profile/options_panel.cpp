/*
 * Runs the options page and its three sub-panels, with at most one of these open: TurnTo closes
 * the old one and shows either the new one or the page. OpenSubPanel also activates the whole
 * panel, so a sub-panel can be reached while the panel is hidden. FollowSwitches runs on enabling
 * and on each update, and derives the buttons from the static switches, the build and the state of
 * the backup. BackupAsync therefore touches no widgets; it changes the busy flag and the tick's
 * end, which FollowSwitches reads.
 */
#include "menus/profile/options_panel.h"

#include "audio/audio.h"
#include "common/localisation/text_of.h"
#include "engine/core/global_state.h"
#include "menus/common/navigation.h"
#include "menus/common/version_line.h"
#include "menus/framework/menu_names.h"
#include "menus/startup/account_screen.h"
#include "user/game.h"
#include "user/nexus_code_manager.h"
#include "user/zuv_player.h"
#include "vessa/chosen_server.h"

namespace {

constexpr TimeSpan kTickTime = 1500ms;

const GlobalState reset([] { OptionsPanel::CanQuit = OptionsPanel::CanChangeLanguage = true; });

} // namespace

void OptionsPanel::OnCreate()
{
	Listen(closeBtn->onClick, &OptionsPanel::Hide);
	// The background goes one step back, while the close button above closes the panel from
	// wherever it is.
	Listen(closeBG->onClick, [this] { TryHide(); });
	Listen(quitBtn->onClick, &OptionsPanel::ShowQuitConfirm);
	Listen(accountBtn->onClick, &OptionsPanel::GoToAccount);
	Listen(backupBtn->onClick, &OptionsPanel::BackupAsync);
	Listen(screenSizeBtn->onClick, [this] { OpenSubPanel(*screenSizePanel); });
	Listen(languageBtn->onClick, [this] { OpenSubPanel(*languagePanel); });
	Listen(creatorSupportBtn->onClick, &OptionsPanel::ToggleNexus);
	Listen(LocalizationManager::Instance().OnLanguageChanged, &OptionsPanel::ShowVersionLine);

	for (const Ref<OptionsSubPanel>& subPanel : {screenSizePanel, languagePanel, nexusCreatorPanel}) {
		Listen(subPanel->OnReturnToOptions, [this] {
			Audio::PlayClick();
			TurnTo(nullptr);
		});
	}
}

void OptionsPanel::OnEnable()
{
	FollowSwitches();
	languageBtn->Object().SetActive(CanChangeLanguage);
	ShowVersionLine();
}

// Also when the screen is left, or the game ends, with the panel open.
void OptionsPanel::OnDisable()
{
	Audio::SaveAudioPrefs();
}

void OptionsPanel::Show()
{
	// Hide leaves the open sub-panel as it is, so without this the panel would come back on that
	// one instead of the page.
	TurnTo(nullptr);
	Object().SetActive(true);
}

void OptionsPanel::Hide()
{
	Audio::PlayClick();
	Object().SetActive(false);
}

bool OptionsPanel::TryHide()
{
	// Asked before the panel's own state, because the popup can be up while the panel is hidden.
	if (quitPopup->TryHide())
		return true;
	if (!Object().IsActive())
		return false;
	// With a sub-panel open, the first call returns to the page and the second hides the panel.
	openSubPanel ? TurnTo(nullptr) : Hide();
	return true;
}

void OptionsPanel::ToggleQuit()
{
	quitPopup->Toggle();
}

void OptionsPanel::ToggleNexus()
{
	OpenSubPanel(*nexusCreatorPanel);
}

void OptionsPanel::FollowSwitches()
{
	const QMApplication& build = QMApplication::Current();
	quitBtn->Object().SetActive(CanQuit && build.SupportsQuit && !build.IsMobile);
	accountBtn->Object().SetActive(CanQuit);
	screenSizeBtn->Object().SetActive(build.SupportsResolution);
	creatorSupportBtn->Object().SetActive(NexusCodeManager::CanSupportContentCreator());

	// Private services would keep the copy beside the original.
	backupBtn->Object().SetActive(!Vessa::HasPrivateServices());
	backupBtn->interactable = !backingUp.IsBusy();
	backupLoadingSpinner->SetActive(backingUp.IsBusy());
	// The end starts at zero, so no tick shows before a first success. A backup done at 20.0 s
	// keeps it until 21.5 s.
	backupTick->SetActive(Clock::RealTimeSpan() < backupTickEnd);
}

void OptionsPanel::ShowVersionLine()
{
	const auto player = Game::Player();
	const auto account = player ? player->GetVessaAccount() : nullptr;
	copyrightText->SetText(VersionLine(account ? std::optional(account->Info().shortCode) : std::nullopt));
}

void OptionsPanel::TurnTo(OptionsSubPanel* subPanel)
{
	if (openSubPanel)
		openSubPanel->Object().SetActive(false);
	// Tested before openSubPanel changes, since it tells which one is being left. The callback
	// runs while the old one is still recorded.
	if (openSubPanel == nexusCreatorPanel && OnNexusClosed)
		OnNexusClosed();
	openSubPanel = subPanel;
	optionsPanel->SetActive(!subPanel);
	if (subPanel)
		subPanel->Object().SetActive(true);
}

void OptionsPanel::OpenSubPanel(OptionsSubPanel& subPanel)
{
	Audio::PlayClick();
	TurnTo(&subPanel);
	// Follows TurnTo, so that a hidden panel comes up on the sub-panel without the page showing
	// first. Scrolling comes after both, since the rows are built when the sub-panel is enabled.
	Object().SetActive(true);
	subPanel.ScrollToSelected();
}

void OptionsPanel::ShowQuitConfirm()
{
	Audio::PlayClick();
	optionsPanel->SetActive(false);
	// The page was switched off above, and this callback is what brings it back.
	quitPopup->SetActive(true, /*canShowBackground=*/false, [this] { TurnTo(nullptr); });
}

void OptionsPanel::GoToAccount()
{
	Audio::PlayClick();
	GoTo(MenuNames::AccountManagement, std::make_shared<ZuvAccountManagementScreenData>());
}

Task<> OptionsPanel::BackupAsync()
{
	const auto player = Game::Player();
	const BusyFlag::Scope scope = backingUp.Begin();
	if (!player || !scope)
		co_return;

	Audio::PlayClick();
	backupTickEnd = {};
	// Both are read before saving and syncing can change them. The first lets a failure ask again
	// for a sync that was already due; the second tells a repeated failure to save from a first
	// one.
	const bool wasPending = player->IsPendingSync;
	const bool wasUnsaved = player->IsPendingSave;
	try {
		player->SaveNow();
		// Still pending means that the save did not go through, and then no sync is tried.
		if (player->IsPendingSave) {
			// A first failure is told when the game tries again, in a moment.
			if (wasUnsaved)
				MenuPopups::ShowOkPopup(TextOf("SaveFailed.Title"), TextOf("SaveFailed.Body")).IgnoreFailure();
			co_return;
		}
		co_await player->SyncNow(/*canThrowInternetException=*/true);
		backupTickEnd = Clock::RealTimeSpan() + kTickTime;
	} catch (const std::exception&) {
		if (wasPending)
			player->Sync();
		if (Exists())
			MenuPopups::ShowInternetErrorPopup(std::current_exception()).IgnoreFailure();
	}
}

REGISTER_KINDS(OptionsPanel);
