#pragma once

#include "engine/core/json_fwd.h"

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class JsonReader;
class JsonWriter;

// A three-part version that is packed into one number, so minor and revision are meant to stay below 100.
struct Version {
	explicit Version(int32_t versionCode = 0);
	Version(int32_t major, int32_t minor, int32_t revision);

	// A part that is missing or no number counts as 0.
	static Version FromVersionString(std::string_view str);

	// The first two parts as they are written: "1.10.2" gives "1.10", and "7" gives "7.0".
	static std::string GetMajorMinorVersionString(std::string_view version);

	std::string ToString(std::string_view separator = ".") const;
	std::string ToMajorMinorString(std::string_view separator = ".") const;

	std::strong_ordering operator<=>(const Version& other) const { return VersionCode <=> other.VersionCode; }
	bool operator==(const Version& other) const { return VersionCode == other.VersionCode; }
	std::strong_ordering CompareMajorMinorTo(const Version& other) const;

	int32_t VersionCode;
	int32_t Major;
	int32_t Minor;
	int32_t Revision;
};

// A version of two to four parts, as saves and services write it. A missing part is less than any: 1.0 < 1.0.0.
struct DottedVersion {
	static std::optional<DottedVersion> Parse(std::string_view text);

	std::string ToString() const;
	auto operator<=>(const DottedVersion&) const = default;

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	std::vector<int32_t> parts = {0, 0};
};
