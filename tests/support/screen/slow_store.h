#pragma once

#include "common/assets/resource_loader.h"

// Makes every load take frames. List it as a fixture's first base, so that it comes before the services start.
struct SlowStore {
	SlowStore() { ResourceLoader::InitializeAsync(std::make_unique<ResourceProviderCatalog>(ResourceLoader::LoadAssetManifest())); }
};
