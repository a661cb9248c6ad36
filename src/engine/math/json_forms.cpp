// The JSON forms of all mathematical types: they share their helpers, and one slow header.

#include "engine/core/fields.h"
#include "engine/core/json.h"
#include "engine/math/color.h"
#include "engine/math/curve.h"
#include "engine/math/geometry.h"

namespace {

// A lone number counts as a list of one. Empty, after a mistake, unless the count is one of those allowed.
std::vector<float> ReadNumbers(
	const Json& json, JsonReader& reader, std::initializer_list<size_t> counts, std::string_view expected)
{
	const bool allNumbers = !json.is_object() && std::all_of(json.begin(), json.end(), std::mem_fn(&Json::is_number));
	if (allNumbers && std::ranges::count(counts, json.size()) > 0)
		return {json.begin(), json.end()};
	reader.Fail("expected " + std::string(expected) + ", found " + json.dump());
	return {};
}

void WriteNumbers(const std::vector<float>& numbers, Json& json, JsonWriter& writer)
{
	writer.Write(numbers, json);
}

// Level at peaks and troughs, so that the curve never leaves the range of two neighbouring keys.
float SmoothSlope(const Curve::Key& before, const Curve::Key& key, const Curve::Key& after)
{
	const float arriving = (key.value - before.value) / (key.time - before.time);
	const float leaving = (after.value - key.value) / (after.time - key.time);
	return arriving * leaving > 0 ? 2 * arriving * leaving / (arriving + leaving) : 0;
}

} // namespace

void Vector2::ReadJson(const Json& json, JsonReader& reader)
{
	if (const auto numbers = ReadNumbers(json, reader, {1, 2}, "[x, y]"); !numbers.empty())
		*this = {numbers.front(), numbers.back()};
}

void Vector2::WriteJson(Json& json, JsonWriter& writer) const
{
	WriteNumbers({x, y}, json, writer);
}

void Vector3::ReadJson(const Json& json, JsonReader& reader)
{
	const auto numbers = ReadNumbers(json, reader, {1, 2, 3}, "[x, y, z]");
	if (numbers.size() == 1)
		*this = kOne * numbers[0];
	else if (!numbers.empty())
		*this = {numbers[0], numbers[1], numbers.size() == 3 ? numbers[2] : z};
}

void Vector3::WriteJson(Json& json, JsonWriter& writer) const
{
	WriteNumbers({x, y, z}, json, writer);
}

void Quaternion::ReadJson(const Json& json, JsonReader& reader)
{
	if (const auto angles = ReadNumbers(json, reader, {1, 3}, "an angle or three"); !angles.empty())
		*this = FromEuler(angles.size() == 1 ? Vector3{0, 0, angles[0]} : Vector3{angles[0], angles[1], angles[2]});
}

void Quaternion::WriteJson(Json& json, JsonWriter& writer) const
{
	Euler().WriteJson(json, writer);
}

void Insets::ReadJson(const Json& json, JsonReader& reader)
{
	const auto sides = ReadNumbers(json, reader, {1, 2, 4}, "[left, top, right, bottom], [horizontal, vertical] or a number");
	if (const size_t count = sides.size())
		*this = {sides[0], sides[1 % count], sides[2 % count], sides[3 % count]};
}

void Insets::WriteJson(Json& json, JsonWriter& writer) const
{
	WriteNumbers({left, top, right, bottom}, json, writer);
}

void Rect::ReadJson(const Json& json, JsonReader& reader)
{
	if (const auto numbers = ReadNumbers(json, reader, {4}, "[x, y, width, height]"); !numbers.empty())
		*this = {numbers[0], numbers[1], numbers[2], numbers[3]};
}

void Rect::WriteJson(Json& json, JsonWriter& writer) const
{
	WriteNumbers({x, y, width, height}, json, writer);
}

void Color::ReadJson(const Json& json, JsonReader& reader)
{
	if (const auto parsed = json.is_string() ? Parse(json.get_ref<const std::string&>()) : std::nullopt)
		*this = *parsed;
	else if (const auto channels = ReadNumbers(json, reader, {3, 4}, "a colour such as \"#rrggbb\""); !channels.empty())
		*this = {channels[0], channels[1], channels[2], channels.size() == 4 ? channels[3] : 1};
}

void Color::WriteJson(Json& json, JsonWriter& writer) const
{
	if (FromRgba(Rgba()) == *this)
		json = Hex();
	else
		WriteNumbers({r, g, b, a}, json, writer);
}

void Curve::ReadJson(const Json& json, JsonReader& reader)
{
	if (!json.is_array())
		return reader.Fail("expected a list of keys");

	keys.clear();
	for (const Json& entry : json) {
		const JsonReader::Step step(reader, keys.size());
		const auto numbers = ReadNumbers(entry, reader, {2, 3, 4}, "[time, value]");
		if (numbers.empty())
			return;
		if (!keys.empty() && numbers[0] <= keys.back().time)
			return reader.Fail("must come later than the key before it");
		const bool sloped = numbers.size() > 2;
		keys.push_back({numbers[0], numbers[1], sloped ? numbers[2] : 0, sloped ? numbers.back() : 0});
	}

	for (size_t at = 1; at + 1 < keys.size(); ++at) {
		if (json[at].size() == 2)
			keys[at].slopeIn = keys[at].slopeOut = SmoothSlope(keys[at - 1], keys[at], keys[at + 1]);
	}
}

void Curve::WriteJson(Json& json, JsonWriter& writer) const
{
	json = Json::array();
	for (const Key& key : keys)
		WriteNumbers({key.time, key.value, key.slopeIn, key.slopeOut}, json.emplace_back(), writer);
}
