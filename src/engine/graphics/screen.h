#pragma once

#include "engine/math/geometry.h"

#include <string>
#include <vector>

struct PixelSize {
	bool operator==(const PixelSize&) const = default;

	int width = 0;
	int height = 0;
};

// What is drawn on, in pixels. It has a size with or without a window.
namespace Screen {

constexpr PixelSize kUsualSize = {1280, 720};

int Width();
int Height();
Vector2 Size();

// The part that no notch or rounded corner hides.
Rect SafeArea();

// For the application, which follows the window, and for tests.
void SetSize(PixelSize size, Insets unsafe = {});

} // namespace Screen

// The desktop's clipboard while a window is open, otherwise one of the program's own.
namespace Clipboard {

std::string Get();
void Set(const std::string& text);

} // namespace Clipboard
