/*
 * Brings the bundles onto the device at startup and puts them in use. The list is read and the
 * cache cleared first, because the download size is counted from the copies that remain. If
 * something is missing, the player is asked, the network awaited and the download repeated until
 * it succeeds. Mounting comes last, when the listed bundles have their folders.
 */
#include "app/bundles/bundle_loader.h"

#include "analytics/events/analytics_manager.h"
#include "app/bundles/bundle_store.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "engine/app/application.h"

namespace {

constexpr TimeSpan kPauseAfterBadList = 1s;

Task<BundleInfos> ReadListAndClearCache(const BundleStore& store, IBundleLoaderProgressReporter& reporter)
{
	// The pause stands in the loop's header because C++ forbids co_await inside a catch block. The
	// first pass runs without it.
	for (;; co_await Delay(kPauseAfterBadList)) {
		try {
			const BundleInfos infos = BundleStore::GetBundleInfos();
			co_await store.ClearBundleCache(infos);
			reporter.ClearStatusText();
			co_return infos;
		} catch (const std::exception&) {
			// Not as an exception: that would start a crash report.
			QMDebug::LogError(FullTextOf(std::current_exception()));
			reporter.TaskFailed(std::current_exception());
		}
	}
}

Task<> WaitUntilUserIsOnlineAsync(IBundleLoaderProgressReporter& reporter, std::function<bool()> isOnline)
{
	while (!isOnline())
		co_await Delay(FromSeconds(reporter.WaitingForInternet()));
	reporter.ClearStatusText();
}

Task<> DownloadDependenciesAsync(
	const BundleStore& store, const BundleInfos& infos, int64_t totalBytes, IBundleLoaderProgressReporter& reporter)
{
	// The total stays as it was at the start, so progress survives a retry: with 300 bytes in
	// total and 100 still missing, done is 200. The caller has ruled out a total of 0, which would
	// be the divisor.
	const auto showProgress = [&] {
		const int64_t done = totalBytes - store.GetDownloadSize(infos);
		reporter.SetProgress(static_cast<float>(done) / totalBytes, done, totalBytes);
	};
	for (const auto& [name, info] : infos) {
		showProgress();
		if (!store.IsCached(name, info))
			co_await store.DownloadAsync(name, info);
	}
	showProgress();
}

Task<> AskAndDownload(
	const BundleStore& store, const BundleInfos& infos, IBundleLoaderProgressReporter& reporter, std::function<bool()> isOnline)
{
	const int64_t totalBytes = store.GetDownloadSize(infos);
	if (totalBytes < 1)
		co_return;

	AnalyticsManager::FirstTimeUserExperience("content_download", {{"bytes", totalBytes}});
	reporter.SetProgressBarVisible(true);
	reporter.SetProgress(0, 0, totalBytes);
	reporter.ShowDownloadConfirmBox(true, totalBytes / kBytesInMegabyte);
	co_await reporter.WaitForDownloadConfirm();
	reporter.ShowDownloadConfirmBox(false, 0);
	co_await WaitUntilUserIsOnlineAsync(reporter, isOnline);

	for (;;) {
		// The outcome is read from the task, so a failure leads to a pause of the reporter's
		// choice and another pass. Bundles that were finished are skipped there.
		const Task<> download = DownloadDependenciesAsync(store, infos, totalBytes, reporter);
		co_await WhenAny({download});
		if (download.Succeeded())
			co_return;
		co_await Delay(FromSeconds(reporter.TaskFailed(download.Failure())));
		reporter.ClearStatusText();
	}
}

} // namespace

Task<> BundleLoader::LoadBundlesAsync(
	std::string address, IBundleLoaderProgressReporter& progressReporter, std::function<bool()> isOnline)
{
	const bool couldSleep = Application::Current().IsScreenSleepAllowed();
	Application::Current().AllowScreenSleep(false);

	const BundleStore store(std::move(address));
	const BundleInfos infos = co_await ReadListAndClearCache(store, progressReporter);
	co_await AskAndDownload(store, infos, progressReporter, isOnline);
	co_await store.Mount(infos);
	Application::Current().AllowScreenSleep(couldSleep);
}
