/*
 * Keeps one JSON object in memory, read from the file at the first access and written back only by
 * Save. Changes stay in memory and mark the store as changed, which Save checks first and clears
 * after a successful write. Reload drops the store, so that the next access reads the file again.
 */
#include "engine/system/preferences.h"

#include "engine/core/global_state.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"

namespace Preferences {
namespace {

struct Store {
	Json values;
	bool changed = false;
	// Set when reading the file, or setting a damaged one aside, has thrown; Save then refuses to
	// write over it.
	bool fileUnread = false;
};

std::optional<Store> store;
const GlobalState reset(Reload, GlobalState::Stage::Foundation);

std::string FilePath()
{
	return Files::Join(UserFolders::Persistent(), "preferences.json");
}

Store& Loaded()
{
	if (store)
		return *store;

	// Set first: a listener of the log may ask for a preference.
	store = Store{Json::object()};
	const std::string path = FilePath();
	try {
		const std::optional<Bytes> bytes = Files::ReadIfThere(path);
		if (!bytes)
			return *store;
		// With false, broken text gives a discarded value instead of an exception. That is no
		// object, so it ends in the same branch as sound JSON such as [1].
		if (Json values = Json::parse(*bytes, nullptr, false); values.is_object()) {
			store->values = std::move(values);
		} else {
			EngineLog::Error(path + " is damaged; the preferences start empty");
			Files::Replace(path, path + ".damaged");
		}
	} catch (const std::system_error& error) {
		store->fileUnread = true;
		EngineLog::Error(error.what());
	}
	return *store;
}

template <class T>
T Get(const std::string& key, const T& defaultValue, bool (Json::*hasType)() const)
{
	const Json& values = Loaded().values;
	const auto value = values.find(key);
	// The types are strict: a stored integer 3 gives GetFloat its default.
	return value != values.end() && ((*value).*hasType)() ? value->get<T>() : defaultValue;
}

void Set(const std::string& key, Json value)
{
	Json& stored = Loaded().values[key];
	// JSON numbers compare by value, so 1 equals 1.0. The second test catches that change of type,
	// which decides whether GetInt or GetFloat finds the value. A new key starts as null and so
	// counts as changed.
	store->changed |= stored != value || stored.is_number_float() != value.is_number_float();
	stored = std::move(value);
}

} // namespace

bool HasKey(const std::string& key)
{
	return Loaded().values.contains(key);
}

int32_t GetInt(const std::string& key, int32_t defaultValue)
{
	return Get(key, defaultValue, &Json::is_number_integer);
}

float GetFloat(const std::string& key, float defaultValue)
{
	return Get(key, defaultValue, &Json::is_number_float);
}

std::string GetString(const std::string& key, const std::string& defaultValue)
{
	return Get(key, defaultValue, &Json::is_string);
}

void SetInt(const std::string& key, int32_t value)
{
	Set(key, value);
}

void SetFloat(const std::string& key, float value)
{
	Set(key, value);
}

void SetString(const std::string& key, const std::string& value)
{
	Set(key, value);
}

void DeleteKey(const std::string& key)
{
	if (Loaded().values.erase(key) > 0)
		store->changed = true;
}

bool Save()
{
	if (!store || !store->changed)
		return true;
	if (store->fileUnread) {
		EngineLog::ErrorOnce("The preferences are not saved in this run, because their file could not be read");
		return false;
	}

	try {
		// Text that is not valid UTF-8 gets replacement characters; otherwise dump would throw an
		// exception that the catch below does not take.
		Files::Write(FilePath(), AsBytes(store->values.dump(1, '\t', false, Json::error_handler_t::replace)));
	} catch (const std::system_error& error) {
		EngineLog::Error(std::string("The preferences were not saved. ") + error.what());
		return false;
	}
	store->changed = false;
	return true;
}

void Reload()
{
	store.reset();
}

} // namespace Preferences
