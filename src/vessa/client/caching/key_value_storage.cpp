/*
 * Keeps bytes under text keys in two ways: as raw files in one folder, or as Base64 text in the
 * preferences. Both report a missing key as nothing, which differs from an empty value.
 */
#include "vessa/client/caching/key_value_storage.h"

#include "engine/system/crypto.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "vessa/client/files/storage.h"

#include <algorithm>

namespace Vessa::Client {

MaybeText FileKeyValueStorage::Load(const std::string& key)
{
	const std::string path = PathOf(key);
	return Files::FileExists(path) ? MaybeText(AsText(Files::Read(path))) : std::nullopt;
}

void FileKeyValueStorage::Save(const std::string& key, std::string_view value)
{
	// The constructor does not create the folder, so each save sees to it.
	Files::CreateFolder(folder);
	Files::Write(PathOf(key), AsBytes(value));
}

std::string FileKeyValueStorage::PathOf(std::string key) const
{
	if (key.empty() || key == "." || key == "..")
		throw std::invalid_argument("'" + key + "' cannot be the name of a file");

	// What any platform forbids, so that a key has the same file everywhere.
	const auto isForbidden = [](uint8_t letter) { return letter < ' ' || std::strchr(R"(/\:*?"<>|)", letter); };
	// "a/b:c" becomes "a_b_c". The test takes its letter as uint8_t, so UTF-8 bytes above 127 do
	// not count as control characters.
	std::ranges::replace_if(key, isForbidden, '_');
	return Files::Join(folder, key);
}

MaybeText PreferenceKeyValueStorage::Load(const std::string& key)
{
	// Padded Base64 has a length divisible by four; these seven letters cannot be mistaken for it.
	constexpr const char* kNothing = "NOTHING";
	const std::string text = Preferences::GetString(key, kNothing);
	return text == kNothing ? std::nullopt : MaybeText(AsText(DecodeBase64(text, key)));
}

void PreferenceKeyValueStorage::Save(const std::string& key, std::string_view value)
{
	Preferences::SetString(key, ToBase64(AsBytes(value)));
	Preferences::Save();
}

} // namespace Vessa::Client
