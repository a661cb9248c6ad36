#pragma once

#include "engine/graphics/image.h"
#include "menus/framework/menu.h"
#include "menus/startup/bundle_progress.h"

// The first screen of every start: a status line, the download of the content, and the request to update.
class InitialLoadingUI : public Menu, public IBundleLoaderProgressReporter {
public:
	// An empty message brings the usual text back. Any other comes with a way to quit.
	void ShowError(const std::string& errorMessage);

	// Leaves only the update and the way to quit.
	void ShowForceUpdate();

	// Ends when the player has dismissed it.
	Task<bool> ShowSoftUpdate();

	float WaitingForInternet() override;
	float TaskFailed(std::exception_ptr failure) override;
	void ClearStatusText() override;
	void SetProgressBarVisible(bool visible) override { progressBar->SetActive(visible); }
	void SetProgress(float progress, int64_t downloadedBytes, int64_t totalBytes) override;
	void ShowDownloadConfirmBox(bool show, int64_t sizeMb) override;
	Task<> WaitForDownloadConfirm() override { return downloadClicked.GetTask(); }

	bool HasCustomEscKey() override;

	Ref<Text> subText;
	Ref<SceneObject> progressBar;
	Ref<Image> progressImage;
	Ref<SceneObject> downloadConfirmObj;
	Ref<Button> downloadConfirmBtn;
	Ref<Text> downloadDescTxt;
	Ref<SceneObject> forceUpdatePanel;
	Ref<Text> forceUpdateDescTxt;
	Ref<Button> forceUpdateDismissBtn;
	Ref<Button> forceUpdateNowBtn;
	Ref<Button> forceUpdateInfoBtn;
	Ref<Button> quitBtn;

	FIELDS_WITH_BASE(Menu, subText, progressBar, progressImage, downloadConfirmObj, downloadConfirmBtn, downloadDescTxt,
		forceUpdatePanel, forceUpdateDescTxt, forceUpdateDismissBtn, forceUpdateNowBtn, forceUpdateInfoBtn, quitBtn)

protected:
	void OnCreate() override;
	void OnStart() override;
	bool NeedsPopupHost() const override { return false; }

private:
	void ShowUpdatePanel(bool canDismiss);
	void DismissUpdate();
	void DownloadConfirmClicked();

	TaskCompletionSource<bool> downloadClicked;
	TaskCompletionSource<bool> updateDismissed;
};
