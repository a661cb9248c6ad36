#pragma once

#include "engine/input/pointer.h"

#include <deque>

class Text;

// Lets the text of its first child run past for ever, from right to left. That child's pivot is at its left edge.
class ScrollingText : public Component {
public:
	void SetText(std::string text);

	// In thirties of units a second.
	float ScrollSpeed = 2;
	int maxClones = 15;

	FIELDS(ScrollSpeed, maxClones)

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	void CreateClones();

	// From left to right.
	std::deque<Ref<Text>> copies;
	float preferredTextWidth = 0;

	// What was given before its creation.
	std::string textToSet;
};
