/*
 * Finds localisation files through the resource loader and turns their content into tables of keys
 * and texts. Addresses inside a resources folder are cut down to the path below it, without
 * extension, while others are used as they stand. Folders are loaded by label and single files
 * through the manifest. The content's first bytes, not the file's name, decide whether ReadTable
 * parses it as XML or CSV.
 */
#include "common/localisation/table_files.h"

#include "common/assets/resource_loader.h"
#include "common/basics/strings.h"
#include "common/text/unicode.h"

#include <algorithm>
#include <filesystem>
#include <pugixml.hpp>
#include <sstream>

namespace {

constexpr std::string_view kResourcesFolder = "/resources/";

std::string InnerMarkup(pugi::xml_node element)
{
	std::ostringstream markup;
	// Keeps inner tags as part of the text: an entry holding Press <b>A</b> gives just that. Raw
	// format adds no indents or line breaks.
	for (const pugi::xml_node child : element.children())
		child.print(markup, "", pugi::format_raw | pugi::format_no_escapes);
	return markup.str();
}

// Nothing when there is no such folder. Only ASCII is lowered, so that positions stay.
std::optional<std::string_view> AfterResourcesFolder(std::string_view address)
{
	std::string lowered(address);
	std::ranges::transform(lowered, lowered.begin(), [](unsigned char letter) { return std::tolower(letter); });
	// The last such folder counts, in any letter case. The result is a view into the address in
	// its own case, so it must not outlive it.
	const size_t found = lowered.rfind(kResourcesFolder);
	return found == lowered.npos ? std::nullopt : std::optional(address.substr(found + kResourcesFolder.size()));
}

std::string WithoutExtension(std::string_view path)
{
	return std::filesystem::path(path).replace_extension();
}

// Empty when the loader has no such asset.
std::string LoaderAddressOf(const std::string& address)
{
	const AssetManifest& manifest = ResourceLoader::Manifest();
	// Outside a resources folder the address must match the manifest exactly, extension included.
	if (!LocalizationUtils::IsResourcesLocation(address))
		return manifest.Find(address) ? address : "";

	const std::string location = LocalizationUtils::ResourcesLocation(address);
	for (const auto& [known, resource] : manifest.assets) {
		// The prefix test is the cheap one; the second keeps "texts/en" from matching
		// "texts/english.csv". The first match in the manifest's order wins.
		if (known.starts_with(location) && WithoutExtension(known) == location)
			return known;
	}
	return {};
}

} // namespace

namespace LocalizationUtils {

bool IsXML(std::string_view text)
{
	// The declaration must stand at the very first byte, so even a leading space makes ReadTable
	// treat the text as CSV.
	return text.starts_with("<?xml");
}

bool IsCSV(std::string_view address)
{
	return Unicode::ToLower(address).ends_with(".csv");
}

TextTable ReadAsXML(std::string_view text)
{
	pugi::xml_document document;

	// A space between two tags is part of the text.
	const auto parsed = document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata);
	// Callers that read several files rely on this being a runtime_error, which they catch and
	// log.
	if (!parsed)
		throw std::runtime_error(std::string(parsed.description()) + " at byte " + std::to_string(parsed.offset));

	TextTable table;
	pugi::xpath_node_set entries = document.select_nodes("//T");
	// XPath results need not be in order; sorting makes entries reach the table in document order.
	entries.sort();
	for (const pugi::xpath_node& entry : entries) {
		const pugi::xml_node element = entry.node();
		TryAddLocEntry(table, SanitizeXMLString(element.attribute("id").value()), SanitizeXMLString(InnerMarkup(element)));
	}
	return table;
}

std::string SanitizeXMLString(std::string_view text)
{
	// The ampersand goes first, so text escaped twice is undone too: "&amp;lt;" becomes "&lt;" and
	// then "<".
	return Strings::Replace(Strings::Replace(Strings::Replace(text, "&amp;", "&"), "&lt;", "<"), "&gt;", ">");
}

TextTable ReadTable(std::string_view text)
{
	return IsXML(text) ? ReadAsXML(text) : ReadAsCSV(text);
}

bool IsResourcesLocation(std::string_view address)
{
	return AfterResourcesFolder(address).has_value();
}

std::string ResourcesLocation(std::string_view address)
{
	const auto path = AfterResourcesFolder(address);
	// "Assets/Resources/Texts/en.csv" gives "Texts/en". An address outside such a folder keeps its
	// extension.
	return path ? WithoutExtension(*path) : std::string(address);
}

LocAssetHandle<TextAsset> LoadAssetAsync(const std::string& address)
{
	return ResourceLoader::LoadAsync<TextAssetPtr>(LoaderAddressOf(address));
}

Task<std::vector<TextAssetPtr>> LoadAllLocFilesFromFolderAsync(std::string folderAddress)
{
	auto files = co_await ResourceLoader::LoadByLabelAsync<TextAssetPtr>(ResourcesLocation(folderAddress));
	// A folder with nothing but empty files thus counts as no folder, and the caller goes on to
	// try a single file.
	std::erase_if(files, [](const TextAssetPtr& file) { return file->text.empty(); });
	co_return files;
}

} // namespace LocalizationUtils
