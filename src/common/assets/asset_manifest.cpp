/*
 * Builds a table from addresses to files and answers lookups in it. OfFolder merges two sources,
 * an optional manifest file and the list of files in the folder; the lookups then read the maps
 * without changing them. Pointers and references that they hand out point into the manifest, so
 * they last no longer than its entries.
 */
#include "common/assets/asset_manifest.h"

#include "common/assets/load_handle.h"
#include "common/collections/list_extensions.h"
#include "engine/core/paths.h"
#include "engine/system/files.h"

namespace {

constexpr std::string_view kManifestFile = "assetManifest.json";
constexpr std::string_view kAtlasFolder = "atlases/";
constexpr std::string_view kJson = ".json";

std::vector<std::string> FoldersAbove(const std::string& path)
{
	// For "texts/en/menu.json" this gives "texts" and "texts/en"; a file at the top gets no
	// labels.
	std::vector<std::string> folders;
	for (size_t slash = path.find('/'); slash != path.npos; slash = path.find('/', slash + 1))
		folders.push_back(path.substr(0, slash));
	return folders;
}

} // namespace

AssetManifest AssetManifest::OfFolder(const std::string& folder)
{
	AssetManifest manifest;
	if (const std::string file = Files::Join(folder, kManifestFile); Files::FileExists(file))
		manifest = FromJsonText<AssetManifest>(ReadWholeFile(file), JsonReader(file));

	for (const std::string& path : Files::ListFiles(folder, true)) {
		// emplace leaves an existing key alone, so entries read from the manifest file win over
		// those made here. Reading that file second would replace the whole manifest.
		manifest.assets.emplace(path, Resource{path, FoldersAbove(path)});
		if (path.starts_with(kAtlasFolder) && path.ends_with(kJson))
			manifest.atlases.emplace(NameInFolder(path, "atlases"), Resource{path});
	}
	return manifest;
}

std::string AssetManifest::NameInFolder(std::string_view path, std::string_view folder)
{
	if (!path.starts_with(std::string(folder) + "/") || !path.ends_with(kJson))
		throw AssetError(std::string(path) + " is not one of the " + std::string(folder));
	// From "atlases/ui.json" this cuts 8 characters in front and 5 behind, which leaves "ui".
	path.remove_prefix(folder.size() + 1);
	path.remove_suffix(kJson.size());
	return std::string(path);
}

const Resource* AssetManifest::Find(const std::string& address, std::string_view folder) const
{
	auto found = assets.find(address);
	// An exact address goes first, so the folder form is tried only when that fails.
	if (found == assets.end() && !folder.empty())
		found = assets.find(std::string(folder) + "/" + address + std::string(kJson));
	return found == assets.end() ? nullptr : &found->second;
}

const std::string& AssetManifest::ResourcePathForAddress(const std::string& address, std::string_view folder) const
{
	if (const Resource* resource = Find(address, folder))
		return resource->path;
	throw AssetError("No asset with the address " + address + " was found");
}

const std::string& AssetManifest::AtlasPath(const std::string& atlasName) const
{
	if (const auto found = atlases.find(atlasName); found != atlases.end())
		return found->second.path;
	throw AssetError("No atlas with the name " + atlasName + " was found");
}

std::vector<std::string> AssetManifest::ResourcePathsForLabel(std::string_view label) const
{
	std::vector<std::string> paths;
	for (const auto& [address, resource] : assets) {
		if (Contains(resource.labels, std::string(label)))
			paths.push_back(resource.path);
	}
	return paths;
}
