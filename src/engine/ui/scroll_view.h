#pragma once

#include "engine/input/pointer.h"

// Moves a content that is larger than its viewport, by drag and wheel. The content is a child of the viewport,
// which clips it. It gives way beyond its ends and springs back, and glides on when it is let go.
class ScrollView : public Component, public DragHandler, public WheelHandler {
public:
	// (0, 0) shows the content's bottom left corner, (1, 1) its top right.
	Vector2 NormalizedPosition() const;

	// The share of the content that shows at a time.
	Vector2 VisibleShare() const;

	// These four lay the content out first, so that they can follow a change of it at once.
	void SetNormalizedPosition(Vector2 position);
	void ScrollToTop() { SetNormalizedPosition({NormalizedPosition().x, 1}); }

	// Brings a descendant of the content as near to the middle as the ends allow.
	void ScrollTo(const SceneObject& item);

	// Glides just as far as it takes to show all of it. A button that was pressed so stays under the pointer.
	void Reveal(const SceneObject& item);

	bool IsDragging() const { return dragging; }

	bool WantsDrag(const PointerEvent& event) const override;
	void OnDragBegin(const PointerEvent& event) override;
	void OnDrag(const PointerEvent& event) override;
	void OnDragEnd(const PointerEvent& event) override;
	bool CatchesPress(const PointerEvent& event) const override;
	void OnWheel(const PointerEvent& event) override;

	Ref<SceneObject> viewport;
	Ref<SceneObject> content;
	bool horizontal = false;
	bool vertical = true;
	bool inertia = true;

	// Comes to rest with one of the content's children in the middle.
	bool snap = false;

	// Units for each notch of the wheel.
	float wheelStep = 90;

	// Of the content, in units a second.
	Vector2 velocity;

	Event<> onDragBegin;
	Event<> onDragEnd;

	// With the normalized position, in each frame in which the content has moved.
	Event<Vector2> onScrolled;

	FIELDS(viewport, content, horizontal, vertical, inertia, snap, wheelStep)

protected:
	void OnLateUpdate() override;
	void OnDisable() override { Halt(); }

private:
	Vector2 Position() const { return content->localPosition.XY(); }
	void MoveTo(Vector2 position);
	Vector2 OnFreeAxes(Vector2 vector) const;
	Vector2 InViewport(Vector2 screenPoint) const;

	// The positions between which the content covers the viewport.
	Rect Travel() const;
	Vector2 Clamped(Vector2 position) const;
	Vector2 PositionCentring(const SceneObject& item) const;

	// The nearest one; with a direction, the nearest that lies that way.
	Vector2 SnapPosition(Vector2 near, Vector2 direction = {}) const;

	void Halt();
	void Glide(float seconds);
	void Coast(float seconds);

	bool dragging = false;

	// The content's position less that of the pointer, while it is dragged.
	Vector2 grip;
	Vector2 lastPosition;
	std::optional<Vector2> destination;
};

// Shows where the ScrollView above it stands, and moves it. The thumb is a child that fills it, and is hidden
// while everything fits.
class ScrollBar : public Component, public PressHandler, public DragHandler {
public:
	void OnPointerDown(const PointerEvent& event) override;
	void OnDrag(const PointerEvent& event) override;

	Ref<SceneObject> thumb;
	bool horizontal = false;

	FIELDS(thumb, horizontal)

protected:
	void OnLateUpdate() override;

private:
	int Axis() const { return horizontal ? 0 : 1; }
	ScrollView& View() const;
	float ThumbLength() const;
	float FractionAt(Vector2 screenPoint) const;

	// From the thumb's lower end to the pointer. Like all lengths here, a fraction of the bar.
	float grip = 0;
};
