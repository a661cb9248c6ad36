#pragma once

#include "engine/input/input.h"
#include "engine/math/geometry.h"
#include "engine/scene/component.h"

// A component that also derives from this can hold the keyboard focus.
class KeyboardHandler {
public:
	virtual void OnFocus() {}
	virtual void OnBlur() {}

	// Also for the repeats of a held key.
	virtual void OnKey(Key) {}
	virtual void OnText(const std::string&) {}

	// What an input method is making a text of, with the caret after so many of its code points. OnText brings the result.
	// The handler may end it by itself, as when the pointer is pressed elsewhere.
	virtual void OnComposition(const std::string&, int) {}
	virtual bool IsComposing() const { return false; }

	// Where the next letter will stand, in pixels of the screen. An input method shows its candidates beside it.
	virtual Rect TypingArea() const { return {}; }

protected:
	~KeyboardHandler() = default;
};

// At most one component hears what is typed. It loses the focus when it stops running, or when the pointer is
// pressed elsewhere. Input::WasPressed answers whoever has the focus.
namespace Focus {

Component* Holder();
KeyboardHandler* Handler();
void Give(Component* component);

} // namespace Focus
