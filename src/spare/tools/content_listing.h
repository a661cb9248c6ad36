#pragma once

// The document that lists downloadable content. The names of the fields are its keys.

#include "engine/core/fields.h"
#include "engine/core/ordered_map.h"

struct DlcFileModel {
	std::string Key;
	std::string LastModified;
	std::string ETag;
	int32_t Size = 0;
	std::string localPath;
	std::string platform;
	std::string url;

	FIELDS(Key, LastModified, ETag, Size, localPath, platform, url)
};

struct ManifestFileModel {
	std::string hash;
	uint32_t crc = 0;

	FIELDS(hash, crc)
};

struct ManifestModel {
	OrderedMap<std::string, ManifestFileModel> bundles;

	FIELDS(bundles)
};

struct DlcVersionModel {
	std::vector<DlcFileModel> files;
	ManifestModel manifest;

	FIELDS(files, manifest)
};

struct DlcModel : DlcVersionModel {
	OrderedMap<std::string, DlcVersionModel> versions;

	FIELDS_WITH_BASE(DlcVersionModel, versions)
};

// A bundle that comes in variants is called "name.variant".
namespace AssetBundleUtilities {

inline bool IsVariantBundle(std::string_view bundleName)
{
	return bundleName.find('.') != bundleName.npos;
}

// What follows the last dot.
inline std::optional<std::string> GetVariantNameFromBundle(std::string_view bundleName)
{
	if (!IsVariantBundle(bundleName))
		return std::nullopt;
	return std::string(bundleName.substr(bundleName.rfind('.') + 1));
}

} // namespace AssetBundleUtilities
