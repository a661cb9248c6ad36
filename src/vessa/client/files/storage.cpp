/*
 * Stores a save's single copy in memory or in the preferences, and decodes the Base64 of the
 * preferences and of the cloud's form.
 */
#include "vessa/client/files/storage.h"

#include "common/text/format.h"
#include "engine/system/crypto.h"
#include "engine/system/preferences.h"

namespace Vessa::Client {

void MemoryStreamStorage::Write(const Bytes& copy)
{
	// The buffer is set before the event, so a listener that reads the storage already finds the
	// new copy.
	buffer = copy;
	SaveEvent(buffer);
}

bool PreferenceStorage::ReadFirstSound(const Reader& reader)
{
	return Preferences::HasKey(Name) && reader(Name, DecodeBase64(Preferences::GetString(Name), Name));
}

void PreferenceStorage::Write(const Bytes& copy)
{
	Preferences::SetString(Name, ToBase64(copy));
	// The exception keeps FileBase::WriteCopy from taking over a header whose copy was not stored.
	if (!Preferences::Save())
		throw std::system_error(std::make_error_code(std::errc::io_error), "Cannot store the preference " + Name);
}

void PreferenceStorage::Wipe()
{
	Preferences::DeleteKey(Name);
}

Bytes DecodeBase64(std::string_view text, std::string_view what)
{
	auto bytes = FromBase64(text);
	if (!bytes)
		throw FormatException(std::string(what) + " is not valid Base64");
	return std::move(*bytes);
}

} // namespace Vessa::Client
