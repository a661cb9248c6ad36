#pragma once

#include "engine/math/vector.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Channels from 0 to 1, not premultiplied. In JSON "#rgb", "#rrggbb", "#rrggbbaa" or [r, g, b, a].
struct Color {
	static const Color kWhite, kBlack;

	static constexpr Color FromRgba(uint32_t rgba)
	{
		return {(rgba >> 24) / 255.f, (rgba >> 16 & 0xff) / 255.f, (rgba >> 8 & 0xff) / 255.f, (rgba & 0xff) / 255.f};
	}

	// A '#' and three, four, six or eight hexadecimal digits.
	static std::optional<Color> Parse(std::string_view text);

	uint32_t Rgba() const;

	// "#rrggbbaa"
	std::string Hex() const;

	constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
	constexpr Color operator+(Color other) const { return {r + other.r, g + other.g, b + other.b, a + other.a}; }
	constexpr Color operator*(Color other) const { return {r * other.r, g * other.g, b * other.b, a * other.a}; }
	constexpr Color operator*(float factor) const { return {r * factor, g * factor, b * factor, a * factor}; }
	constexpr bool operator==(const Color&) const = default;

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	float r = 1;
	float g = 1;
	float b = 1;
	float a = 1;
};

inline constexpr Color Color::kWhite = {1, 1, 1, 1};
inline constexpr Color Color::kBlack = {0, 0, 0, 1};
