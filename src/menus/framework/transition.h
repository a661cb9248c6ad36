#pragma once

#include "engine/text/text.h"
#include "menus/framework/menu.h"

// The screen that covers a change of screens. Its Animator brings it in by itself, and takes it away at "Exit".
class Transition : public Menu {
public:
	Task<> TransitionIn();
	Task<> TransitionOut();
	bool HasCustomEscKey() override { return true; }

	// In seconds of real time.
	float transitionInDelay = 0;
	float transitionOutDelay = 0;

	Ref<Text> message;

	FIELDS_WITH_BASE(Menu, transitionInDelay, transitionOutDelay, message)

protected:
	bool NeedsPopupHost() const override { return false; }
};
