#pragma once

#include "engine/scene/scene_object.h"

// A component that knows how large its object would like to be, as a text does.
class ContentSize {
public:
	virtual float PreferredWidth() const = 0;

	// When the object is that wide.
	virtual float PreferredHeight(float width) const = 0;

protected:
	~ContentSize() = default;
};

namespace Layout {

// Arranges all active objects. Runs in every frame before drawing, once the canvases have their sizes.
void Update();

// Arranges one tree now, for code that needs the result before the frame is drawn.
void Arrange(SceneObject& root);

} // namespace Layout
