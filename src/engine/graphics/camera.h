#pragma once

#include "engine/scene/scene_object.h"

// Looks along its object's +z and draws the graphics that are in no canvas. Screen points are in pixels from the
// window's bottom left corner, viewport points from (0, 0) to (1, 1); the z of both is the distance in front of
// the camera.
class Camera : public Component {
public:
	// The running cameras, in the order in which they were enabled.
	static const std::vector<Camera*>& All();

	// The first of them that is marked as main, or null.
	static Camera* Main();

	// The direction has length 1.
	Ray ScreenPointToRay(Vector2 point) const;

	Vector3 WorldToScreenPoint(Vector3 point) const;
	Vector3 WorldToViewportPoint(Vector3 point) const;
	Vector3 ScreenToWorldPoint(Vector3 point) const;
	Vector3 ViewportToWorldPoint(Vector3 point) const;

	// The viewport in pixels.
	Rect PixelRect() const;
	bool Sees(int layer) const;

	// From the world to the camera's own space, whatever its scale.
	Affine WorldToView() const;

	// From there to (x w, y w, w), where x and y are a screen point.
	Affine ViewToScreen() const;

	// From the bottom edge to the top one.
	float fieldOfView = 60;

	// The size is half the height that is seen.
	bool orthographic = false;
	float orthographicSize = 5;

	// A viewport narrower than this ratio shows more above and below, instead of less to the sides.
	float narrowestAspect = 0;

	// In fractions of the screen.
	Rect viewport = {0, 0, 1, 1};

	// Sorted together with the canvases; of equals the camera is drawn first.
	int sortOrder = 0;

	// The names of the layers that it sees; none means all.
	std::vector<std::string> layers;
	bool main = true;

	FIELDS(fieldOfView, orthographic, orthographicSize, narrowestAspect, viewport, sortOrder, layers, main)

protected:
	void OnEnable() override;
	void OnDisable() override;

private:
	// At distance 1, or at any distance when orthographic.
	float PixelsPerUnit() const;
};
