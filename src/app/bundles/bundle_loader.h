#pragma once

#include "engine/system/device.h"
#include "menus/startup/bundle_progress.h"

namespace BundleLoader {

// Ends when all bundles that the build lists are on the device and in use. The server at the address is asked only for those that
// are missing, after the player has agreed, and again without limit. The reporter must outlive the task.
Task<> LoadBundlesAsync(std::string address, IBundleLoaderProgressReporter& progressReporter,
	std::function<bool()> isOnline = Device::IsNetworkReachable);

} // namespace BundleLoader
