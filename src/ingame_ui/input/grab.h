#pragma once

#include "data/ids.h"
#include "ingame_ui/input/refusals.h"

#include <span>

// Something that the pointer holds: a card, a monkey, an ability or a consumable. There is one at a time. It begins with
// its constructor, and ends in one command or goes back to where it was. Its view and its legal action may vanish in
// any frame, so it keeps hold of neither.
class Grab {
public:
	virtual ~Grab() = default;

	// Asked before anything else in every frame; those that follow count on the answer.
	virtual bool MayGoOn() const = 0;

	// What it may be aimed at.
	virtual std::span<const ObjectId> Targets() const = 0;

	virtual void Follow() = 0;

	// The press has ended. Returns whether that sent a command.
	virtual bool TryUse() = 0;

	// Puts it back unused.
	virtual void Return() = 0;

	// What to do instead, when letting go of it was not the way to use it.
	virtual std::optional<Refusal> Advice() const { return std::nullopt; }

	// Whether it has left its place, so that more than a tap is meant.
	bool IsDragging() const { return dragging; }

	// The legal target under the pointer, or Default.
	ObjectId AimedAt() const { return aimedAt; }

protected:
	bool dragging = false;
	ObjectId aimedAt;
};
