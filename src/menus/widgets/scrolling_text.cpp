/*
 * Moves a row of equal copies of one text to the left each frame, and puts the leftmost back at
 * the right end once it has run out. A new text drops the clones and builds the row anew, since
 * its preferred width sets the distance between copies.
 */
#include "menus/widgets/scrolling_text.h"

#include "engine/scene/templates.h"
#include "engine/text/text.h"

REGISTER_KINDS(ScrollingText);

namespace {

constexpr float kUnitsPerSpeed = 30;

float& LeftOf(const Text& copy)
{
	return copy.Object().localPosition.x;
}

} // namespace

void ScrollingText::OnCreate()
{
	copies = {Object().Children().at(0)->GetComponent<Text>()};
	if (!textToSet.empty())
		copies.front()->SetText(std::move(textToSet));
	CreateClones();
}

void ScrollingText::SetText(std::string text)
{
	if (copies.empty()) {
		textToSet = std::move(text);
		return;
	}

	for (; copies.size() > 1; copies.pop_back())
		copies.back()->Object().Destroy();
	copies.front()->SetText(std::move(text));
	CreateClones();
}

// Enough to cover the rectangle while the first copy runs out of it.
void ScrollingText::CreateClones()
{
	preferredTextWidth = copies.front()->PreferredWidth();
	int clones = 0;
	// At least one clone is made, whatever maxClones says. With a text 100 wide in a rectangle of
	// 250, it stops at three clones, as 300 is the first width beyond 250.
	do {
		Text& clone = Instantiate(*copies.front(), &Object());
		LeftOf(clone) = LeftOf(*copies.back()) + preferredTextWidth;
		copies.push_back(clone);
	} while (++clones < maxClones && preferredTextWidth * static_cast<float>(clones) <= Object().Size().x);
}

void ScrollingText::OnUpdate()
{
	for (const Ref<Text>& copy : copies)
		LeftOf(*copy) -= ScrollSpeed * kUnitsPerSpeed * Clock::DeltaTime();
	if (LeftOf(*copies.front()) + preferredTextWidth > 0)
		return;

	LeftOf(*copies.front()) = LeftOf(*copies.back()) + preferredTextWidth;
	copies.push_back(copies.front());
	copies.pop_front();
}
