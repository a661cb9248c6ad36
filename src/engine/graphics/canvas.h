#pragma once

#include "engine/graphics/graphic.h"

// The root of an interface. It sizes and scales its object to cover the screen, so that below it the world is the
// window in pixels. A canvas inside another one only lifts its objects to another order, free of any clipping.
class Canvas : public Component {
public:
	// Every graphic that takes the pointer at a point of the window, foremost first.
	static std::vector<Graphic*> GraphicsAt(Vector2 screenPoint);

	// The outermost canvas around this one, or this one.
	Canvas& RootCanvas();

	// Pixels for each unit.
	float ScaleFactor();

	// This much always fits. A screen of another shape shows more to the sides, or above and below.
	Vector2 referenceSize = {1280, 720};

	// Canvases and cameras with a higher order are drawn later. An inner canvas counts from the one around it.
	int sortOrder = 0;

	// Covers only the screen's safe area.
	bool keepToSafeArea = false;

	FIELDS(referenceSize, sortOrder, keepToSafeArea)

protected:
	void OnEnable() override { FitScreen(); }
	void OnUpdate() override { FitScreen(); }

private:
	Rect Area() const;
	void FitScreen();
};
