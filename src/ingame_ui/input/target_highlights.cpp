/*
 * Compares the views wanted now with those lit by the last call and switches only the differences,
 * then moves the single selection mark in the same way.
 */
#include "ingame_ui/input/target_highlights.h"

#include "ingame_ui/screen/in_game_ui.h"
#include "ingame_ui/units/target.h"

void TargetHighlights::Show(std::span<const ObjectId> targets, ObjectId aimedAt)
{
	std::vector<Ref<HighlightableObject>> wanted;
	for (const ObjectId id : targets) {
		if (HighlightableObject* view = InGameUI::TryGetTarget(id))
			wanted.emplace_back(view);
	}

	for (HighlightableObject* view : highlightedObjects) {
		// The test for null passes over references that no longer lead to a view.
		if (view && std::ranges::find(wanted, view, &Ref<HighlightableObject>::Get) == wanted.end())
			view->ResetHighlight();
	}
	for (HighlightableObject* view : wanted) {
		if (!view->IsHighlighted())
			view->SetHighlight();
	}
	highlightedObjects = std::move(wanted);

	HighlightableObject* aimedView = aimedAt == ObjectId::Default ? nullptr : InGameUI::TryGetTarget(aimedAt);
	if (aimedView == selected)
		return;
	// The old mark goes before the new one comes, so two are never marked.
	if (selected)
		selected->ResetSelected();
	selected = aimedView;
	if (selected)
		selected->SetSelected();
}
