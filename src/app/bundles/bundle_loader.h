#pragma once

#include "engine/system/device.h"
#include "menus/startup/bundle_progress.h"

namespace BundleLoader {

// Ends when all bundles that the server at the address lists are on the device and in use. It asks the player before it
// downloads, and tries again without limit. The reporter must outlive the task.
Task<> LoadBundlesAsync(std::string address, IBundleLoaderProgressReporter& progressReporter,
	std::function<bool()> isOnline = Device::IsNetworkReachable);

} // namespace BundleLoader
