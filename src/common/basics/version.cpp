/*
 * Turns version texts and packed numbers into comparable values and back. Version reads leniently,
 * with 0 for what it cannot parse, and compares by its packed code; DottedVersion refuses
 * malformed text and compares part by part. ReadJson reports such text through the reader and
 * keeps the old value.
 */
#include "common/basics/version.h"

#include "common/basics/strings.h"
#include "engine/core/fields.h"

#include <fmt/ranges.h>

// 11002 gives 1, 10 and 2.
Version::Version(int32_t versionCode) : Version(versionCode / 10000, versionCode % 10000 / 100, versionCode % 100) {}

Version::Version(int32_t major, int32_t minor, int32_t revision)
	: VersionCode(static_cast<int32_t>(major * int64_t{10000} + minor * int64_t{100} + revision)), Major(major), Minor(minor),
	  Revision(revision)
{}

Version Version::FromVersionString(std::string_view str)
{
	auto parts = Strings::Split(str, '.', 3);
	parts.resize(3);
	const auto number = [&](int index) { return Strings::Parse<int32_t>(parts[index]).value_or(0); };
	return {number(0), number(1), number(2)};
}

std::string Version::GetMajorMinorVersionString(std::string_view version)
{
	auto parts = Strings::Split(version, '.');
	parts.resize(2, "0");
	return Strings::Join(parts, ".");
}

std::string Version::ToString(std::string_view separator) const
{
	return fmt::format("{}{}{}", ToMajorMinorString(separator), separator, Revision);
}

std::string Version::ToMajorMinorString(std::string_view separator) const
{
	return fmt::format("{}{}{}", Major, separator, Minor);
}

std::strong_ordering Version::CompareMajorMinorTo(const Version& other) const
{
	// Compares the parts and not the code, where 1.100.0 and 2.0.0 are both 20000.
	return std::pair(Major, Minor) <=> std::pair(other.Major, other.Minor);
}

std::optional<DottedVersion> DottedVersion::Parse(std::string_view text)
{
	std::vector<int32_t> numbers;
	for (const std::string& part : Strings::Split(text, '.')) {
		// -1 stands for a malformed part, so a negative one is refused by the same test.
		numbers.push_back(Strings::Parse<int32_t>(part).value_or(-1));
		if (numbers.back() < 0)
			return std::nullopt;
	}
	if (numbers.size() < 2 || numbers.size() > 4)
		return std::nullopt;
	return DottedVersion{std::move(numbers)};
}

std::string DottedVersion::ToString() const
{
	return fmt::to_string(fmt::join(parts, "."));
}

void DottedVersion::ReadJson(const Json& json, JsonReader& reader)
{
	std::string text = ToString();
	reader.Read(json, text);
	if (const auto version = Parse(text))
		*this = *version;
	else
		reader.Fail("'" + text + "' is no version");
}

void DottedVersion::WriteJson(Json& json, JsonWriter& writer) const
{
	writer.Write(ToString(), json);
}
