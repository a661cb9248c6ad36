#pragma once

#include "engine/core/task.h"

constexpr int64_t kBytesInMegabyte = 1 << 20;

// Where the download of the content shows how it goes.
class IBundleLoaderProgressReporter {
public:
	// Both give the seconds to wait before the next try.
	virtual float WaitingForInternet() = 0;
	virtual float TaskFailed(std::exception_ptr failure) = 0;

	virtual void ClearStatusText() = 0;
	virtual void SetProgressBarVisible(bool visible) = 0;
	virtual void SetProgress(float progress, int64_t downloadedBytes, int64_t totalBytes) = 0;
	virtual void ShowDownloadConfirmBox(bool show, int64_t sizeMb) = 0;
	virtual Task<> WaitForDownloadConfirm() = 0;

protected:
	~IBundleLoaderProgressReporter() = default;
};
