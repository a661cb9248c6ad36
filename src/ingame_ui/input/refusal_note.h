#pragma once

#include "engine/text/text.h"
#include "ingame_ui/input/refusals.h"

// Says for a moment, at the pointer, why what was pressed cannot be used. Its object fills a canvas.
class RefusalNote : public Component {
public:
	static constexpr float kAbovePointer = 56;

	// For a consumable, whose description stands above it.
	static constexpr float kAboveDescription = 165;

	// A sheet is a text that the pointer has brought up, and that it must not cover.
	void Show(Refusal refusal, float height = kAbovePointer, const SceneObject* sheet = nullptr);

	Ref<SceneObject> note;
	Ref<Text> reason;

	FIELDS(note, reason)

private:
	Task<> RiseAndFade(Vector3 start);

	int notesShown = 0;
};
