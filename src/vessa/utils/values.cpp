#include "vessa/utils/values.h"

#include "common/basics/strings.h"
#include "common/text/unicode.h"
#include "engine/core/json.h"

#include <algorithm>

namespace Vessa {
namespace {

constexpr size_t kDeepest = 64;

void RefuseOversized(std::string_view text, int mostMembers)
{
	std::vector<int> membersByDepth = {0};
	bool inText = false;
	for (size_t at = 0; at < text.size(); ++at) {
		const char letter = text[at];
		if (letter == '"')
			inText = !inText;
		else if (inText)
			at += letter == '\\';
		else if (letter == '{' || letter == '[')
			membersByDepth.push_back(0);
		else if ((letter == '}' || letter == ']') && membersByDepth.size() > 1)
			membersByDepth.pop_back();
		else if (letter == ':')
			++membersByDepth.back();

		if (membersByDepth.size() > kDeepest || membersByDepth.back() > mostMembers)
			throw JsonError("The JSON is nested too deeply, or has too many members");
	}
}

// A reader's mistake is "place: complaint", and the complaint may quote the value.
std::string PlaceOf(const std::string& mistake)
{
	const size_t end = mistake.find(": ");
	return end == mistake.npos || mistake.find('"') < end ? "its value" : mistake.substr(0, end);
}

} // namespace

void MillisecondsSpan::ReadJson(const Json& json, JsonReader& reader)
{
	constexpr int64_t kLongest = ToMilliseconds(TimeSpan::max());
	int64_t milliseconds = 0;
	reader.Read(json, milliseconds);
	*this = TimeSpan(std::chrono::milliseconds(std::clamp(milliseconds, -kLongest, kLongest)));
}

void MillisecondsSpan::WriteJson(Json& json, JsonWriter&) const
{
	json = ToMilliseconds(*this);
}

void LooseText::ReadJson(const Json& json, JsonReader& reader)
{
	if (json.is_number())
		assign(json.dump());
	else
		reader.Read<std::string>(json, *this);
}

void LooseText::WriteJson(Json& json, JsonWriter& writer) const
{
	writer.Write<std::string>(*this, json);
}

JsonValue JsonValue::Parse(std::string_view text, int mostMembers)
{
	RefuseOversized(text, mostMembers);
	JsonValue value;
	try {
		value.json = std::make_shared<Json>(Json::parse(text));
	} catch (const Json::parse_error& error) {
		throw JsonError(fmt::format("The text is no JSON from byte {} on", error.byte));
	} catch (const Json::exception&) {
		throw JsonError("The JSON holds a number that is out of range");
	}
	return value;
}

bool JsonValue::IsNull() const
{
	return !json || json->is_null();
}

bool JsonValue::IsObject() const
{
	return json && json->is_object();
}

JsonValue JsonValue::operator[](std::string_view name) const
{
	if (IsNull())
		return {};
	if (!IsObject())
		throw JsonError(fmt::format("Expected an object with \"{}\", found {}", name, json->type_name()));

	const auto& members = json->get_ref<const Json::object_t&>();
	auto found = std::ranges::find_if(members, [&](const auto& member) { return member.first == name; });
	if (found == members.end())
		found = std::ranges::find_if(members, [&](const auto& member) { return Unicode::EqualsIgnoreCase(member.first, name); });

	JsonValue member;
	if (found != members.end())
		member.json = {json, &found->second};
	return member;
}

JsonValue JsonValue::Require(std::string_view name) const
{
	JsonValue member = (*this)[name];
	if (member.IsNull())
		throw JsonError(fmt::format("\"{}\" is missing", name));
	return member;
}

JsonValue JsonValue::Without(std::initializer_list<std::string_view> names) const
{
	if (!IsObject())
		return *this;
	auto rest = std::make_shared<Json>(*json);
	for (const std::string_view name : names)
		rest->erase(std::string(name));
	JsonValue value;
	value.json = std::move(rest);
	return value;
}

MaybeText JsonValue::AsText() const
{
	if (IsNull())
		return std::nullopt;
	return json->is_string() ? json->get<std::string>() : Dump();
}

std::string JsonValue::Dump() const
{
	return ToJsonText(*this);
}

void JsonValue::ReadJson(const Json& source, JsonReader&)
{
	json = std::make_shared<Json>(source);
}

void JsonValue::WriteJson(Json& target, JsonWriter&) const
{
	target = json ? *json : Json();
}

void JsonValue::ReadInto(const ValueType& type, void* value) const
{
	if (IsNull())
		return;
	JsonReader reader({}, JsonReader::Mode::Lenient);
	type.ReadJson(value, *json, reader);
	if (!reader.errors.empty())
		throw JsonError("The JSON has the wrong shape at " + PlaceOf(reader.errors.front()));
}

} // namespace Vessa
