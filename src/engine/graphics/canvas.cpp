/*
 * Scales the outermost canvas to its screen area, while canvases inside take their scale from it.
 */
#include "engine/graphics/canvas.h"

#include "engine/graphics/screen.h"
#include "engine/graphics/sheets.h"

REGISTER_KINDS(Canvas, ClipRect, DrawGroup);

std::vector<Graphic*> Canvas::GraphicsAt(Vector2 screenPoint)
{
	return HitInterface(screenPoint);
}

Canvas& Canvas::RootCanvas()
{
	const SceneObject* parent = Object().Parent();
	Canvas* outer = parent ? parent->FindAbove<Canvas>() : nullptr;
	return outer ? outer->RootCanvas() : *this;
}

float Canvas::ScaleFactor()
{
	const Canvas& root = RootCanvas();
	// The smaller ratio lets both sides fit: 1920 by 1440 over 1280 by 720 gives min(1.5, 2) =
	// 1.5.
	return std::min(root.Area().width / root.referenceSize.x, root.Area().height / root.referenceSize.y);
}

Rect Canvas::Area() const
{
	return keepToSafeArea ? Screen::SafeArea() : Rect::Between({}, Screen::Size());
}

void Canvas::FitScreen()
{
	// An empty area could make the scale zero, and the size is divided by it below.
	if (&RootCanvas() != this || Area().IsEmpty())
		return;
	SceneObject& root = Object();
	root.rect = {.sizeDelta = Area().Size() / ScaleFactor()};
	root.localScale = Vector3::kOne * ScaleFactor();
	root.localPosition = WithZ(Area().Center());
}
