#pragma once

#include "engine/core/fields.h"

#include <map>

struct Resource {
	// In the content.
	std::string path;
	std::vector<std::string> labels;

	FIELDS(Required(path), labels)
};

// Says which file stands behind each address.
struct AssetManifest {
	// Every file is an asset: its address is its path, and its labels are the folders that it lies in ("texts",
	// "texts/en"). The files under atlases/ are also atlases, by their bare names. The entries of a file
	// assetManifest.json, if the folder has one, are laid over these. Throws JsonError when that file has mistakes.
	static AssetManifest OfFolder(const std::string& folder);

	// "name" for "folder/name.json". Throws AssetError for any other path.
	static std::string NameInFolder(std::string_view path, std::string_view folder);

	// Null when there is none. With a folder, "name" also finds "folder/name.json".
	const Resource* Find(const std::string& address, std::string_view folder = {}) const;

	// Both throw AssetError when there is none.
	const std::string& ResourcePathForAddress(const std::string& address, std::string_view folder = {}) const;
	const std::string& AtlasPath(const std::string& atlasName) const;

	// In the order of their addresses.
	std::vector<std::string> ResourcePathsForLabel(std::string_view label) const;

	std::map<std::string, Resource> assets;
	std::map<std::string, Resource> atlases;

	FIELDS(assets, atlases)
};
