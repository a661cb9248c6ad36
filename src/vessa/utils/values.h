#pragma once

// The small types that requests and replies are made of.

#include "common/text/json_forms.h"
#include "engine/core/ordered_map.h"

#include <functional>
#include <utility>

namespace Vessa {

// For where the services tell a missing text from an empty one.
using MaybeText = std::optional<std::string>;
using Texts = std::vector<std::string>;
using TextMap = OrderedMap<std::string, std::string>;

// Durations travel as whole milliseconds, cut towards zero.
constexpr int64_t ToMilliseconds(TimeSpan span)
{
	return std::chrono::duration_cast<std::chrono::milliseconds>(span).count();
}

// A TimeSpan whose JSON is its milliseconds.
struct MillisecondsSpan : TimeSpan {
	MillisecondsSpan(TimeSpan span = {}) : TimeSpan(span) {}
	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;
};

// A text that the service may also send as a number.
struct LooseText : std::string {
	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;
};

// A piece of JSON from a peer: unchangeable, cheap to copy, and null by default. What does not fit is a JsonError that names the
// place but never the value, which may be a secret.
class JsonValue {
public:
	// Objects keep their order, so filling one takes quadratic time.
	static constexpr int kMostMembers = 10'000;

	// Also refuses JSON so deep or so wide that working on it would overflow the stack or stall the game.
	static JsonValue Parse(std::string_view text, int mostMembers = kMostMembers);

	template <class T>
	static JsonValue Of(const T& value)
	{
		return Parse(ToJsonText(value));
	}

	bool IsNull() const;
	bool IsObject() const;

	// A member of an object, by its exact name or else in any case; null when it is missing, or when this is null.
	JsonValue operator[](std::string_view name) const;
	JsonValue Require(std::string_view name) const;
	JsonValue Without(std::initializer_list<std::string_view> names) const;

	// Null reads as the type's default. Unknown members are ignored.
	template <class T>
	T As() const
	{
		T value{};
		ReadInto(ValueTypeOf<T>(), &value);
		return value;
	}

	// A text as it is, another value as its JSON, and nothing for null.
	MaybeText AsText() const;
	std::string Dump() const;

	void ReadJson(const Json& source, JsonReader& reader);
	void WriteJson(Json& target, JsonWriter& writer) const;

private:
	void ReadInto(const ValueType& type, void* value) const;

	std::shared_ptr<const Json> json;
};

// One page of a longer listing.
template <class T>
struct PagedCollection {
	int32_t totalItems = 0;
	int32_t nextOffset = 0;
	int32_t pageLimit = 0;
	std::vector<T> Items;
};

} // namespace Vessa
