#pragma once

#include "common/assets/asset_manifest.h"
#include "engine/core/task.h"

// A store of assets: which there are, and when each can be had.
class IResourceProvider {
public:
	explicit IResourceProvider(AssetManifest manifest) : manifest(std::move(manifest)) {}
	virtual ~IResourceProvider() = default;

	virtual bool UsesAssetBundles() const = 0;

	// Ends when what the address, label or name stands for can be read.
	virtual Task<> Fetch(const std::string& address) const = 0;

	const AssetManifest manifest;
};

// The content that came with the game. Every load is done when its handle is returned.
class ResourceProviderResources : public IResourceProvider {
public:
	using IResourceProvider::IResourceProvider;

	bool UsesAssetBundles() const override { return false; }
	Task<> Fetch(const std::string&) const override { return {}; }
};

// Answers some frames later, as a store of downloaded content would. Code that forgets to wait, or whose object is gone
// when the answer comes, shows its faults only here, so tests should use it.
class ResourceProviderCatalog : public IResourceProvider {
public:
	using IResourceProvider::IResourceProvider;

	bool UsesAssetBundles() const override { return true; }
	Task<> Fetch(const std::string& address) const override;

	int usualFrames = 3;

	// For the addresses that take another number of frames.
	std::map<std::string, int> framesByAddress;
};
