/*
 * Drives a headless application for tests, one frame at a time. The loaders end in a frame, and
 * LoadInterface wraps its nodes in a canvas and goes on through LoadObjects. Pictures are separate
 * from frames: Capture fills the one bitmap that later pixel reads use.
 */
#include "support/display/fixture.h"

#include <filesystem>
#include <fmt/format.h>

namespace {

ApplicationOptions Headless(ApplicationOptions options)
{
	options.headless = true;
	return options;
}

} // namespace

// Headless is forced here, whatever the test's own options say.
DisplayTest::DisplayTest(ApplicationOptions options) : application(Headless(std::move(options))) {}

Scene& DisplayTest::LoadScene(std::string_view name)
{
	Scene& scene = Scenes::Load(name);
	Step();
	return scene;
}

Scene& DisplayTest::LoadObjects(std::string_view jsonNodes)
{
	Scene& scene = Scenes::LoadText("Test", fmt::format(R"({{"objects": [{}]}})", jsonNodes));
	Step();
	return scene;
}

Scene& DisplayTest::LoadInterface(std::string_view jsonNodes)
{
	return LoadObjects(fmt::format(R"({{"name": "canvas", "layer": "UI", "Canvas": {{}}, "children": [{}]}})", jsonNodes));
}

void DisplayTest::Step(int frames)
{
	for (int i = 0; i < frames; ++i)
		application.RunFrame();
}

void DisplayTest::Resize(int width, int height)
{
	application.Resize({width, height});
	Step();
}

const Bitmap& DisplayTest::Capture()
{
	// The reference is to the member, so the next capture overwrites what a caller still holds.
	return captured = application.Screenshot();
}

void DisplayTest::SaveScreenshot(std::string_view name)
{
	Capture();
	if (const char* folder = std::getenv("ZUV_SCREENSHOTS")) {
		std::filesystem::create_directories(folder);
		captured.SavePng(fmt::format("{}/{}.png", folder, name));
	}
}

testing::AssertionResult LooksLike(Pixel pixel, uint32_t rgb, int tolerance)
{
	// For 0x336699 the shifts 16, 8 and 0 give 0x33, 0x66 and 0x99. The cast to int lets the
	// difference go below zero.
	const auto near = [&](int channel, int shift) { return std::abs(channel - int(rgb >> shift & 0xff)) <= tolerance; };
	return testing::AssertionResult(near(pixel.r, 16) && near(pixel.g, 8) && near(pixel.b, 0))
		<< fmt::format("the pixel is #{:02x}{:02x}{:02x}", pixel.r, pixel.g, pixel.b);
}
