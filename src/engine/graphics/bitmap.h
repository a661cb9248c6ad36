#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// A picture that cannot be read or written.
struct PictureError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// The colour is not multiplied by the alpha.
struct Pixel {
	bool operator==(const Pixel&) const = default;

	uint8_t r = 0, g = 0, b = 0, a = 0;
};

// What is left of a picture's colours: all, their brightness, or only the outline that they fill.
enum class PictureFinish : uint8_t { Plain, Grey, White };

constexpr float BrightnessOf(float red, float green, float blue)
{
	return 0.299f * red + 0.587f * green + 0.114f * blue;
}

// Pixels in memory, the top row first.
struct Bitmap {
	Bitmap() = default;
	Bitmap(int width, int height, Pixel fill = {}) : width(width), height(height), pixels(size_t(width) * height, fill) {}

	// From the bytes of a PNG or JPEG file. All three throw PictureError.
	static Bitmap Decode(std::string_view bytes);
	void SavePng(const std::string& path) const;

	// The drawing may use files beside its own or below it, if it has a path. Safe on any thread.
	static Bitmap FromSvg(std::string_view svg, const std::string& path, int width, int height);

	Pixel& At(int x, int y) { return pixels[size_t(y) * width + x]; }
	const Pixel& At(int x, int y) const { return pixels[size_t(y) * width + x]; }

	bool IsOpaque() const;
	Bitmap Halved() const;
	void Apply(PictureFinish finish);

	// Gives invisible pixels the colour of their visible neighbours, or filtering would mix black into the edges.
	void BleedEdges();

	int width = 0;
	int height = 0;
	std::vector<Pixel> pixels;
};
