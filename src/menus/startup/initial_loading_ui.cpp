/*
 * Drives the loading screen's status line, update panel and download box. The two questions it
 * puts to the player, a suggested update and a download, each rest on a completion source: showing
 * the question puts in a fresh one, the button completes it, and the caller awaits its task. The
 * status line and the quit button are shared: an error shows the button, ClearStatusText hides it,
 * and an update that cannot be dismissed shows it again.
 */
#include "menus/startup/initial_loading_ui.h"

#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "engine/app/application.h"
#include "menus/startup/quit_popup.h"
#include "settings/application.h"
#include "settings/remote/update_settings.h"

namespace {

constexpr float kSecondsBetweenTries = 5;

LocalizationManager& Locs()
{
	return LocalizationManager::Instance();
}

void OpenPage(const std::string& url)
{
	Audio::PlayClick();
	Application::Current().OpenUrl(url);
}

// Not every build has both pages.
void ShowIfLeadsAnywhere(const Button& button, const std::string& url)
{
	button.Object().SetActive(!url.empty());
}

} // namespace

void InitialLoadingUI::OnCreate()
{
	Menu::OnCreate();
	forceUpdatePanel->SetActive(false);
	Listen(downloadConfirmBtn->onClick, &InitialLoadingUI::DownloadConfirmClicked);
	Listen(forceUpdateDismissBtn->onClick, &InitialLoadingUI::DismissUpdate);
	Listen(forceUpdateNowBtn->onClick, [] { OpenPage(UpdateSettingsManager::UpdateUrl()); });
	Listen(forceUpdateInfoBtn->onClick, [] { OpenPage(UpdateSettingsManager::InfoUrl()); });
	Listen(quitBtn->onClick, QuitPopup::CloseGame);
}

void InitialLoadingUI::OnStart()
{
	ClearStatusText();
	SetProgressBarVisible(false);
}

bool InitialLoadingUI::HasCustomEscKey()
{
	// The key closes the game on Android alone, but true is returned on every platform.
	if (QMApplication::Current().IsAndroid)
		QuitPopup::CloseGame();
	return true;
}

// The status line.

void InitialLoadingUI::ShowError(const std::string& errorMessage)
{
	if (errorMessage.empty())
		return ClearStatusText();
	subText->SetText(errorMessage);
	quitBtn->Object().SetActive(true);
}

void InitialLoadingUI::ClearStatusText()
{
	subText->SetText(Locs().GetText("Loading"));
	quitBtn->Object().SetActive(false);
}

// Updates.

void InitialLoadingUI::ShowForceUpdate()
{
	ShowUpdatePanel(false);
}

Task<bool> InitialLoadingUI::ShowSoftUpdate()
{
	// The new source has to be in place before the panel shows, or a dismissal from an earlier
	// time would answer this one at once.
	updateDismissed = {};
	ShowUpdatePanel(true);
	return updateDismissed.GetTask();
}

void InitialLoadingUI::ShowUpdatePanel(bool canDismiss)
{
	forceUpdateDismissBtn->Object().SetActive(canDismiss);
	ShowIfLeadsAnywhere(*forceUpdateNowBtn, UpdateSettingsManager::UpdateUrl());
	ShowIfLeadsAnywhere(*forceUpdateInfoBtn, UpdateSettingsManager::InfoUrl());
	// Hides the button's parent when none of its children is active. The two calls above decide
	// that for the link buttons, so they must run first.
	SceneObject& buttons = *forceUpdateNowBtn->Object().Parent();
	buttons.SetActive(std::ranges::any_of(buttons.Children(), &SceneObject::IsActive));
	// There is one way out at a time: dismissing a suggested update, or quitting at a required
	// one.
	quitBtn->Object().SetActive(!canDismiss);
	forceUpdatePanel->SetActive(true);
	forceUpdateDescTxt->SetText(Locs().GetText(canDismiss ? "Update.Suggested" : "Update.Required"));
	subText->SetText("");
}

void InitialLoadingUI::DismissUpdate()
{
	Audio::PlayClick();
	forceUpdatePanel->SetActive(false);
	ClearStatusText();
	// This comes last, so that whoever waits goes on with the panel hidden and the usual text
	// back.
	updateDismissed.SetResult(true);
}

// The download.

float InitialLoadingUI::WaitingForInternet()
{
	ShowError(Locs().GetText("Download.WaitForConnection"));
	return kSecondsBetweenTries;
}

// The failure itself is not looked at: the player reads the same text whatever went wrong.
float InitialLoadingUI::TaskFailed(std::exception_ptr)
{
	ShowError(Locs().GetText("Download.Failed"));
	return kSecondsBetweenTries;
}

void InitialLoadingUI::SetProgress(float progress, int64_t downloadedBytes, int64_t totalBytes)
{
	subText->SetText(StringFormat(
		"{0} ({1}/{2}MB)", Locs().FormatPercent(progress), downloadedBytes / kBytesInMegabyte, totalBytes / kBytesInMegabyte));
	// Only the bar is clamped here. A progress of 1.02 fills it exactly, while the text above gets
	// the value as it came.
	progressImage->fillAmount = std::clamp(progress, 0.0f, 1.0f);
}

void InitialLoadingUI::ShowDownloadConfirmBox(bool show, int64_t sizeMb)
{
	downloadConfirmObj->SetActive(show);
	if (!show)
		return;
	downloadDescTxt->SetText(Locs().Format("Download.Description", sizeMb));
	// A click on an earlier box must not confirm this one. WaitForDownloadConfirm has to be called
	// after this, since before it would hand out the old source's task.
	downloadClicked = {};
}

// The click only completes the task. The box stays until ShowDownloadConfirmBox is called with
// false.
void InitialLoadingUI::DownloadConfirmClicked()
{
	Audio::PlayClick();
	downloadClicked.SetResult(true);
}

REGISTER_KINDS(InitialLoadingUI);
