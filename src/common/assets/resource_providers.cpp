/*
 * Delays the catalog's answers by whole frames; an address without an entry in framesByAddress
 * waits usualFrames, and a count of 0 does not wait.
 */
#include "common/assets/resource_providers.h"

namespace {

Task<> WaitFrames(int frames)
{
	for (int frame = 0; frame < frames; ++frame)
		co_await NextFrame();
}

} // namespace

Task<> ResourceProviderCatalog::Fetch(const std::string& address) const
{
	const auto special = framesByAddress.find(address);
	return WaitFrames(special == framesByAddress.end() ? usualFrames : special->second);
}
