#pragma once

#include "engine/ui/layout.h"

// A component that sets rectangles in every frame. All widths are settled before any height, because a text's
// height depends on its width; and on each axis parents come before their children.
class LayoutRule : public Component {
public:
	virtual void Apply(int axis) = 0;

protected:
	void OnEnable() override;
	void OnDisable() override;
};

// Places its object's active children, in sibling order.
class LayoutGroup : public LayoutRule, public ContentSize {
public:
	float PreferredWidth() const override { return ContentLength(0) + padding.Total().x; }
	float PreferredHeight(float) const override { return ContentLength(1) + padding.Total().y; }

	// Whether the child's size on that axis is the group's to decide.
	virtual bool Sizes(const SceneObject& child, int axis) const = 0;

	Insets padding;

	// Where the children go when there is room to spare.
	Anchors align;

	FIELDS(padding, align)

protected:
	virtual float ContentLength(int axis) const = 0;

	std::vector<SceneObject*> Members() const;

	// Inside the padding.
	float Room(int axis) const;

	// How far from the left or the top something of that length begins.
	float AlignedStart(float length, int axis) const;
	void Place(SceneObject& child, int axis, float start, float length) const;
};

// Children one after the other, each with its own size unless it grows or is stretched.
class LineLayout : public LayoutGroup {
public:
	void Apply(int axis) override;
	bool Sizes(const SceneObject& child, int axis) const override;

	float spacing = 0;

	// Gives every child the full height of a row, or the full width of a column.
	bool stretch = false;

	FIELDS_WITH_BASE(LayoutGroup, spacing, stretch)

protected:
	explicit LineLayout(int mainAxis) : mainAxis(mainAxis) {}

	float ContentLength(int axis) const override;

private:
	void PlaceAlong();
	void PlaceAcross(int axis);

	const int mainAxis;
};

// From left to right.
class Row : public LineLayout {
public:
	Row() : LineLayout(0) {}
};

// From top to bottom.
class Column : public LineLayout {
public:
	Column() : LineLayout(1) {}
};

// Equal cells, filled row by row.
class Grid : public LayoutGroup {
public:
	void Apply(int axis) override;
	bool Sizes(const SceneObject&, int) const override { return true; }

	Vector2 cellSize = {100, 100};
	Vector2 spacing;

	// With neither, there are as many columns as fit. With rows alone, the cells fill column by column.
	int columns = 0;
	int rows = 0;

	FIELDS_WITH_BASE(LayoutGroup, cellSize, spacing, columns, rows)

protected:
	float ContentLength(int axis) const override;

private:
	int FillAxis() const { return rows > 0 && columns <= 0 ? 1 : 0; }
	int CellsPerLine() const;
};

// How a child differs from the others in its group.
class LayoutItem : public Component {
public:
	// Above zero, its length along a row or column is this share of what the others leave.
	float grow = 0;

	// The group leaves it alone.
	bool ignore = false;

	FIELDS(grow, ignore)
};

// Sizes its object to the text or the group on it.
class FitContent : public LayoutRule {
public:
	void Apply(int axis) override;

	// None on an axis that is not fitted.
	std::optional<float> FittedLength(int axis) const;

	bool width = false;
	bool height = false;
	Vector2 minSize;

	// Zero is no limit.
	Vector2 maxSize;

	FIELDS(width, height, minSize, maxSize)
};

// Makes its object as large as fits into the parent at a fixed shape.
class AspectFit : public LayoutRule {
public:
	void Apply(int axis) override;

	// Width over height.
	float ratio = 1;

	// As small as covers the parent, instead.
	bool cover = false;

	FIELDS(ratio, cover)
};
