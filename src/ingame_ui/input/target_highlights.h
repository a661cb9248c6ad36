#pragma once

#include "data/ids.h"
#include "engine/scene/ref.h"

#include <span>

class HighlightableObject;

// Lights up the views that may be aimed at, and marks the one that is.
class TargetHighlights {
public:
	// Only what differs from the last call changes. Ids without a view are passed over.
	void Show(std::span<const ObjectId> targets, ObjectId aimedAt = {});

private:
	std::vector<Ref<HighlightableObject>> highlightedObjects;
	Ref<HighlightableObject> selected;
};
