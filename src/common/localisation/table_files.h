#pragma once

// Finding, loading and reading the files of a language. The CSV form is in "common/records/text_table.h".

#include "common/assets/asset_types.h"
#include "common/assets/load_handle.h"
#include "common/records/text_table.h"

// The load of an asset that a language may well not have: a missing one is null, and no failure.
template <class T>
using LocAssetHandle = LoadHandle<std::shared_ptr<const T>>;

namespace LocalizationUtils {

bool IsXML(std::string_view text);
bool IsCSV(std::string_view address);

// Every element <T id="key">, at any depth, is an entry; tags inside it stay in the text. Throws std::runtime_error when
// the XML is malformed.
TextTable ReadAsXML(std::string_view text);
std::string SanitizeXMLString(std::string_view text);

// In whichever of the two forms the text has.
TextTable ReadTable(std::string_view text);

// An address with a folder "resources" in it names the content's file by what follows that folder, whatever its extension.
bool IsResourcesLocation(std::string_view address);
std::string ResourcesLocation(std::string_view address);

LocAssetHandle<TextAsset> LoadAssetAsync(const std::string& address);

// The files in and below the folder that are not empty, in the order of their paths.
Task<std::vector<TextAssetPtr>> LoadAllLocFilesFromFolderAsync(std::string folderAddress);

} // namespace LocalizationUtils
