#pragma once

#include "engine/app/script.h"
#include "engine/scene/templates.h"
#include "support/support.h"

// A headless application at 1280 x 720. Points are in pixels from the bottom left corner. Nothing is drawn until
// a test asks for pixels, so frames are cheap.
class DisplayTest : public testing::Test {
protected:
	explicit DisplayTest(ApplicationOptions options = {});

	// Each runs one frame, so that everything is started and laid out.
	Scene& LoadScene(std::string_view name);
	Scene& LoadObjects(std::string_view jsonNodes);

	// The nodes, separated by commas, become the children of a canvas.
	Scene& LoadInterface(std::string_view jsonNodes);

	void Step(int frames = 1);
	void Wait(TimeSpan time) { player.Wait(time); }
	void Resize(int width, int height);

	// An active object, as ScriptedPlayer::Find names it, or its component. Both throw when there is none.
	static SceneObject& Find(std::string_view path) { return ScriptedPlayer::Find(path); }
	template <class T>
	static T& Find(std::string_view path)
	{
		return *Ref<T>(Find(path).GetComponent<T>());
	}

	static Vector2 PositionOf(std::string_view path) { return ScriptedPlayer::PositionOf(Find(path)); }
	void Hover(std::string_view path) { player.MoveTo(PositionOf(path)); }
	void Click(std::string_view path) { player.Click(PositionOf(path)); }

	// Draws the screen anew; PixelAt and the like then read that picture.
	const Bitmap& Capture();
	Pixel PixelAt(int x, int y) const { return captured.At(x, captured.height - 1 - y); }

	// Draws the screen into <name>.png in the folder that ZUV_SCREENSHOTS names. Without it, only draws.
	void SaveScreenshot(std::string_view name);

	Application application;
	ScriptedPlayer player{application};

private:
	Bitmap captured;
};

// Whether every channel is within the tolerance of 0xRRGGBB.
testing::AssertionResult LooksLike(Pixel pixel, uint32_t rgb, int tolerance = 4);
