/*
 * Turns a value, given as an address with its ValueType, into JSON or plain text and back. The
 * Serialise and Deserialize templates of the base class wrap the typed object and call Write and
 * Read here.
 */
#include "common/storage/serialisers.h"

#include "engine/core/json.h"
#include "engine/core/type_name.h"

namespace {

template <class... T>
bool IsOneOf(const ValueType& type)
{
	// Compares addresses, so it relies on ValueTypeOf giving the same object for a type each time.
	return ((&type == &ValueTypeOf<T>()) || ...);
}

} // namespace

std::string StorageManagerJsonSerialiser::Write(const Value& value) const
{
	Json json;
	// A copy, so that writing cannot alter the settings for the next value.
	JsonWriter writer = settings;
	value.type.WriteJson(value.address, json, writer);
	// An indent of -1 puts everything on one line. Invalid UTF-8 is replaced by U+FFFD instead of
	// throwing.
	return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

void StorageManagerJsonSerialiser::Read(const Value& value, std::string_view data) const
{
	JsonReader reader("stored value", JsonReader::Mode::Lenient);
	ReadJsonText(value.type, value.address, data, reader);
}

std::string StorageManagerStringSerialiser::Write(const Value& value) const
{
	// Text skips JSON, so it gets no quotes or escapes.
	if (IsOneOf<std::string>(value.type))
		return *static_cast<const std::string*>(value.address);
	return WriteJsonText(value.type, value.address);
}

void StorageManagerStringSerialiser::Read(const Value& value, std::string_view data) const
{
	if (IsOneOf<std::string>(value.type)) {
		*static_cast<std::string*>(value.address) = data;
		return;
	}

	if (!IsOneOf<int8_t, uint8_t, int32_t, uint32_t, int64_t, uint64_t, float, double>(value.type))
		throw std::invalid_argument("No method for converting a string to type: " + SimpleTypeName(value.id) + " is implemented");
	JsonReader reader("stored number");
	ReadJsonText(value.type, value.address, data, reader);
}
