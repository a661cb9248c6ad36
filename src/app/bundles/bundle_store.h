#pragma once

#include "common/assets/resource_providers.h"
#include "engine/core/ordered_map.h"

// A list or a bundle that could not be fetched, or is not what it should be.
struct BundleError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

struct BundleInfo {
	// In the content that came with the game, so that a start needs the server only for what is not on the device yet.
	static constexpr const char* kFileName = "bundle_infos.json";

	// The MD5 of the bundle's bytes, in lower case.
	std::string hash;
	int64_t size = 0;

	FIELDS(Required(hash), Required(size))
};

// By the bundle's name.
using BundleInfos = OrderedMap<std::string, BundleInfo>;

// The packaged content, with downloaded bundles over it.
class ResourceProviderBundles : public ResourceProviderResources {
public:
	using ResourceProviderResources::ResourceProviderResources;

	bool UsesAssetBundles() const override { return true; }
};

// Content that comes from a server, and its copies on the device. The server has each bundle as "<name>_<hash>.bundle": a JSON
// object that gives the bytes of each file in Base64, by its path in the content. A copy is the folder "bundles/<name>/<hash>"
// among the user's temporary files.
class BundleStore {
public:
	explicit BundleStore(std::string address);

	// Both fail with BundleError, or with the error of the disk.
	static BundleInfos GetBundleInfos();
	Task<> DownloadAsync(std::string name, BundleInfo info) const;

	// Removes every copy whose hash is in no entry, and every damaged one: its files would hide those that came with the game.
	Task<> ClearBundleCache(BundleInfos infos) const;
	bool IsCached(const std::string& name, const BundleInfo& info) const;
	int64_t GetDownloadSize(const BundleInfos& infos) const;

	// From now on, assets and texts are read from these bundles first.
	Task<> Mount(const BundleInfos& infos) const;

private:
	std::string FolderOf(const std::string& name, const BundleInfo& info) const;

	const std::string address;
	const std::string cacheFolder;
};
