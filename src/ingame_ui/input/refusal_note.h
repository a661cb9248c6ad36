#pragma once

#include "engine/text/text.h"
#include "ingame_ui/input/refusals.h"

// Says for a moment, above the pointer, why what was pressed cannot be used. Its object fills a canvas.
class RefusalNote : public Component {
public:
	void Show(Refusal refusal);

	Ref<SceneObject> note;
	Ref<Text> reason;

	FIELDS(note, reason)

private:
	Task<> RiseAndFade(Vector3 start);

	int notesShown = 0;
};
