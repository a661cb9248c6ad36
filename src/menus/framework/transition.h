#pragma once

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

	FIELDS_WITH_BASE(Menu, transitionInDelay, transitionOutDelay)

protected:
	bool NeedsPopupHost() const override { return false; }
};
