/*
 * Keeps downloaded bundles as folders on the device and lays them over the packaged content. The
 * list gives name, hash and size, and name and hash together give the folder, so a new hash makes
 * a bundle count as missing. A download is checked, unpacked beside its final place and then moved
 * there. Clearing compares the copies with their checksums, after which the existence of a folder
 * is enough to call a bundle cached. Mounting expects the folders of all listed bundles.
 */
#include "app/bundles/bundle_store.h"

#include "common/assets/resource_loader.h"
#include "common/basics/strings.h"
#include "common/localisation/localization_manager.h"
#include "engine/core/paths.h"
#include "engine/net/web.h"
#include "engine/system/crypto.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "engine/system/workers.h"

#include <filesystem>

namespace {

constexpr TimeSpan kBundleTimeout = 10min;

// Names come from a server, and become names of files.
bool IsPlainName(std::string_view name)
{
	// The letter is unsigned because std::isalnum is undefined for negative values.
	const auto isPlain = [](unsigned char letter) {
		return std::isalnum(letter) || std::string_view("-_. ").find(letter) != std::string_view::npos;
	};
	// The ban on a leading dot shuts out "..", and also the name of the checksum file. Slashes are
	// not plain, so a path must be split before its parts are tested.
	return !name.empty() && !name.starts_with('.') && std::ranges::all_of(name, isPlain);
}

// Lies in each copy. No file of a bundle can have this name.
constexpr const char* kChecksumFile = ".checksums";

// One line for each file of the copy.
std::string ChecksumsOf(const std::string& folder)
{
	std::string lines;
	for (const std::string& file : Files::ListFiles(folder, true)) {
		// The checksum file does not exist yet when Unpack calls this, but does when IsSound calls
		// it. Leaving it out makes both texts equal for an unchanged copy, while a changed, added
		// or lost file makes them differ.
		if (file != kChecksumFile)
			lines += ToHex(Crypto::Md5(Files::Read(Files::Join(folder, file)))) + ' ' + file + '\n';
	}
	return lines;
}

bool IsSound(const std::string& folder)
try {
	return AsText(Files::Read(Files::Join(folder, kChecksumFile))) == ChecksumsOf(folder);
} catch (const std::system_error&) {
	return false;
}

// The folder appears whole or not at all.
void Unpack(const std::string& bundle, const BundleInfo& info, const std::string& folder)
{
	if (ToHex(Crypto::Md5(AsBytes(bundle))) != info.hash)
		throw BundleError("The bundle " + info.hash + " arrived damaged");

	// What an interrupted attempt left here is deleted first, or its files would get into the new
	// checksums. ClearFolder also takes such a folder for a copy with an unlisted hash.
	const std::string unfinished = folder + ".part";
	Files::DeleteWithContents(unfinished);
	Files::CreateFolder(unfinished);
	for (const auto& [path, text] : FromJsonText<OrderedMap<std::string, std::string>>(bundle, JsonReader(info.hash))) {
		const std::optional<Bytes> bytes = FromBase64(text);
		// Tested before anything is written for this entry: "icons/a.png" passes as two plain
		// parts, "../a.png" fails at its first.
		if (!bytes || !std::ranges::all_of(Strings::Split(path, '/'), IsPlainName))
			throw BundleError("The bundle " + info.hash + " holds a file that cannot be unpacked");
		const std::filesystem::path file = Files::Join(unfinished, path);
		Files::CreateFolder(file.parent_path());
		Files::Write(file, *bytes);
	}
	Files::Write(Files::Join(unfinished, kChecksumFile), AsBytes(ChecksumsOf(unfinished)));
	// Must stay the last step, since IsCached looks for nothing but this folder.
	Files::Move(unfinished, folder);
}

void ClearFolder(const std::string& cacheFolder, const BundleInfos& infos)
{
	for (const std::string& name : Files::ListFolders(cacheFolder)) {
		const std::string versions = Files::Join(cacheFolder, name);
		for (const std::string& hash : Files::ListFolders(versions)) {
			const std::string copy = Files::Join(versions, hash);
			// The name does not count here. The costly check, which reads the whole copy, is left
			// to those with a listed hash.
			const bool isListed = std::ranges::any_of(infos, [&](const auto& entry) { return entry.second.hash == hash; });
			if (!isListed || !IsSound(copy))
				Files::DeleteWithContents(copy);
		}
	}
}

} // namespace

BundleStore::BundleStore(std::string address)
	: address(std::move(address)), cacheFolder(Files::Join(UserFolders::Temporary(), "bundles"))
{}

BundleInfos BundleStore::GetBundleInfos()
{
	const std::string text = ReadWholeFile(ContentPath(BundleInfo::kFileName));
	const auto infos = FromJsonText<BundleInfos>(text, JsonReader(BundleInfo::kFileName));
	for (const auto& [name, info] : infos) {
		// Name and hash become folders, so both must be plain. Sizes run from 1 to 2147483647, so
		// an entry that is missing always adds to the download size.
		if (!IsPlainName(name) || !IsPlainName(info.hash) || info.size < 1 || info.size > std::numeric_limits<int32_t>::max())
			throw BundleError("The list has a bundle with an unusable name, hash or size");
	}
	return infos;
}

Task<> BundleStore::DownloadAsync(std::string name, BundleInfo info) const
{
	const std::string folder = FolderOf(name, info);
	const std::string url = address + "/" + Web::EscapeUrl(name + "_" + info.hash + ".bundle");
	WebResponse response = co_await Web::Send({.url = url, .timeout = kBundleTimeout});
	if (!response.IsSuccess())
		throw BundleError("DownloadDependenciesAsync failed");
	// The work gets its own copies of info and folder, and takes over the body instead of copying
	// a large text.
	co_await FileWorker().Run([bundle = std::move(response.body), info, folder] { Unpack(bundle, info, folder); });
}

Task<> BundleStore::ClearBundleCache(BundleInfos infos) const
{
	return FileWorker().Run([folder = cacheFolder, infos = std::move(infos)] { ClearFolder(folder, infos); });
}

bool BundleStore::IsCached(const std::string& name, const BundleInfo& info) const
{
	return Files::FolderExists(FolderOf(name, info));
}

// Counts what is still missing: with bundles of 40 and 60 bytes and the first one cached, the
// result is 60. The loader asks again during a download to learn how much is left.
int64_t BundleStore::GetDownloadSize(const BundleInfos& infos) const
{
	int64_t size = 0;
	for (const auto& [name, info] : infos)
		size += IsCached(name, info) ? 0 : info.size;
	return size;
}

Task<> BundleStore::Mount(const BundleInfos& infos) const
{
	AssetManifest manifest = ResourceLoader::Manifest();
	for (const auto& [name, info] : infos) {
		const std::string folder = FolderOf(name, info);
		AssetManifest added = AssetManifest::OfFolder(folder);
		manifest.assets.merge(added.assets);
		manifest.atlases.merge(added.atlases);
		LayOverContent(folder);
		Scenes::AddContentFolder(folder);
	}
	// The folders are laid over the content before this and before the texts load, so that both
	// find what the bundles bring.
	co_await ResourceLoader::InitializeAsync(std::make_unique<ResourceProviderBundles>(std::move(manifest)));

	// The loading screen had to have some before.
	LocalizationManager::Instance().Initialise();
	co_await LocalizationManager::Instance().LoadAsync();
}

std::string BundleStore::FolderOf(const std::string& name, const BundleInfo& info) const
{
	return Files::Join(cacheFolder, name + "/" + info.hash);
}
