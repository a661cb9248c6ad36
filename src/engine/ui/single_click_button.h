#pragma once

#include "engine/ui/widget.h"

// A Button that lets the later clicks of a double click pass. It is for what must act once, and for what the first click may
// have brought under the pointer: the dimmer of a popup, or the next row of a list.
class SingleClickButton : public Button {
public:
	void OnClick(const PointerEvent& event) override;
};

// A Button whose quick clicks count, such as one that takes away a copy. Only the first is ignored where something else has just
// been: the row before it, or a popup.
class RowButton : public Button {
public:
	void OnClick(const PointerEvent& event) override;
};
