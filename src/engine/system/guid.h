#pragma once

#include "engine/core/json_fwd.h"

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>

class JsonReader;
class JsonWriter;

// A 128-bit identifier; all zero by default. As a field it is its text.
struct Guid {
	static Guid NewGuid();

	// Takes either of the two texts below, in any case.
	static std::optional<Guid> Parse(std::string_view text);

	// "00112233-4455-6677-8899-aabbccddeeff"
	std::string ToString() const;

	// The same without hyphens.
	std::string ToDigits() const;

	auto operator<=>(const Guid&) const = default;

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	// In the order of the text.
	std::array<uint8_t, 16> bytes = {};
};
