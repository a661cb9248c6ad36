/*
 * Computes lengths and places on one axis per call, for the children of groups and for objects
 * that follow their content or their parent. A group gathers its active children, adds up what
 * they take, turns that and the alignment into a start, and writes size and local position into
 * each child. Nothing is remembered between calls except what stands in the scene objects, so the
 * pass for heights builds on widths that the pass before it has written.
 */
#include "engine/ui/layout_rules.h"

REGISTER_KINDS(Row, Column, Grid, LayoutItem, FitContent, AspectFit);

namespace {

bool IsIgnored(const SceneObject& child)
{
	const auto* item = child.GetComponent<LayoutItem>();
	return item && item->ignore;
}

float GrowthOf(const SceneObject& child)
{
	const auto* item = child.GetComponent<LayoutItem>();
	return item ? std::max(item->grow, 0.f) : 0;
}

std::optional<float> FittedLengthOf(const SceneObject& object, int axis)
{
	const auto* fit = object.GetComponent<FitContent>();
	return fit && fit->IsEnabled() ? fit->FittedLength(axis) : std::nullopt;
}

// Asks the child's own fit before reading its size: parents are applied first, so the size that
// stands there may still be that of the last frame.
float OwnLength(const SceneObject& object, int axis)
{
	return FittedLengthOf(object, axis).value_or(object.Size()[axis]);
}

void SetLength(SceneObject& object, int axis, float length)
{
	Vector2 size = object.Size();
	size[axis] = length;
	object.SetSize(size);
}

bool IsSizedByGroup(const SceneObject& object, int axis)
{
	const auto* group = object.Parent() ? object.Parent()->GetComponent<LayoutGroup>() : nullptr;
	return group && group->IsEnabled() && !IsIgnored(object) && group->Sizes(object, axis);
}

float Gaps(size_t count, float spacing)
{
	return count > 1 ? (count - 1) * spacing : 0;
}

} // namespace

std::vector<SceneObject*> LayoutGroup::Members() const
{
	std::vector<SceneObject*> members = Object().Children();
	std::erase_if(members, [](const SceneObject* child) { return !child->IsActive() || IsIgnored(*child); });
	return members;
}

float LayoutGroup::Room(int axis) const
{
	return std::max((Object().Size() - padding.Total())[axis], 0.f);
}

float LayoutGroup::AlignedStart(float length, int axis) const
{
	// Counted from the left but from the top, so the vertical share is turned round. With a room
	// of 200, a length of 120 and a middle of 0.5 the start is 40; a length beyond the room makes
	// it zero or negative.
	return (Room(axis) - length) * (axis == 0 ? align.Middle().x : 1 - align.Middle().y);
}

void LayoutGroup::Place(SceneObject& child, int axis, float start, float length) const
{
	const Rect whole = Object().LocalRect();
	const Rect inner = whole.Inset(padding);
	// Y points up while the start counts downwards: an inner top of 100, a start of 10 and a
	// length of 30 put the lower edge at 60.
	const float low = axis == 0 ? inner.x + start : inner.Max().y - start - length;
	SetLength(child, axis, length);
	// A local position is that of the pivot, measured from the child's anchor point in the whole
	// rectangle, not the padded one.
	child.localPosition[axis] = low + length * child.rect.pivot[axis] - child.rect.AnchorPoint(whole)[axis];
}

bool LineLayout::Sizes(const SceneObject& child, int axis) const
{
	return axis == mainAxis ? GrowthOf(child) > 0 : stretch;
}

float LineLayout::ContentLength(int axis) const
{
	const auto members = Members();
	float length = axis == mainAxis ? Gaps(members.size(), spacing) : 0;
	for (const SceneObject* child : members) {
		// Growing children add nothing along the line, as they live on what is left; across it the
		// longest child counts.
		if (axis != mainAxis)
			length = std::max(length, OwnLength(*child, axis));
		else if (GrowthOf(*child) == 0)
			length += OwnLength(*child, axis);
	}
	return length;
}

void LineLayout::Apply(int axis)
{
	if (axis == mainAxis)
		PlaceAlong();
	else
		PlaceAcross(axis);
}

void LineLayout::PlaceAlong()
{
	const auto members = Members();
	float shares = 0;
	for (const SceneObject* child : members)
		shares += GrowthOf(*child);
	const float taken = ContentLength(mainAxis);
	// With a room of 300, 80 taken, and growths of 1 and 3, the 220 left over become 55 and 165.
	// Where nothing is left, growing children shrink to zero.
	const float shared = shares > 0 ? std::max(Room(mainAxis) - taken, 0.f) : 0;

	float start = AlignedStart(taken + shared, mainAxis);
	for (SceneObject* child : members) {
		const float growth = GrowthOf(*child);
		const float length = growth > 0 ? shared * growth / shares : OwnLength(*child, mainAxis);
		Place(*child, mainAxis, start, length);
		start += length + spacing;
	}
}

void LineLayout::PlaceAcross(int axis)
{
	for (SceneObject* child : Members()) {
		const float length = stretch ? Room(axis) : OwnLength(*child, axis);
		Place(*child, axis, AlignedStart(length, axis), length);
	}
}

int Grid::CellsPerLine() const
{
	if (columns > 0 || rows > 0)
		return columns > 0 ? columns : rows;

	// A width that was fitted to the cells must hold them again, whatever the rounding.
	constexpr float kSlack = 0.01f;
	// The last cell has no gap after it, so one spacing is added to the room: 320 with cells of
	// 100 and gaps of 10 gives 330 / 110, three cells. At least one is returned because callers
	// divide by it.
	return std::max(static_cast<int>((Room(0) + spacing.x + kSlack) / std::max(cellSize.x + spacing.x, 1.f)), 1);
}

float Grid::ContentLength(int axis) const
{
	const int perLine = CellsPerLine();
	// Rounds up, so that seven members at three a line make three lines. Along the fill axis a
	// full line is counted even if fewer members are there.
	const int cells = axis == FillAxis() ? perLine : (static_cast<int>(Members().size()) + perLine - 1) / perLine;
	return cells * cellSize[axis] + Gaps(cells, spacing[axis]);
}

void Grid::Apply(int axis)
{
	const int perLine = CellsPerLine();
	const float start = AlignedStart(ContentLength(axis), axis);
	int index = 0;
	for (SceneObject* child : Members()) {
		const int cell = axis == FillAxis() ? index % perLine : index / perLine;
		Place(*child, axis, start + cell * (cellSize + spacing)[axis], cellSize[axis]);
		++index;
	}
}

std::optional<float> FitContent::FittedLength(int axis) const
{
	const auto* content = (axis == 0 ? width : height) ? Object().GetComponent<ContentSize>() : nullptr;
	if (!content)
		return std::nullopt;
	const float preferred = axis == 0 ? content->PreferredWidth() : content->PreferredHeight(Object().Size().x);
	// The minimum is applied last and wins over a smaller maximum: a preferred 500 with a maximum
	// of 300 and a minimum of 350 gives 350.
	return std::max(maxSize[axis] > 0 ? std::min(preferred, maxSize[axis]) : preferred, minSize[axis]);
}

void FitContent::Apply(int axis)
{
	// Otherwise group and fit would overwrite each other's length in every round.
	if (IsSizedByGroup(Object(), axis))
		return;
	if (const auto length = FittedLength(axis))
		SetLength(Object(), axis, *length);
}

// Sets both lengths on either axis. A parent of 400 by 300 and a ratio of 2 give 400 by 200, or
// 600 by 300 to cover.
void AspectFit::Apply(int)
{
	if (!Object().Parent() || ratio <= 0)
		return;
	const Vector2 room = Object().Parent()->Size();
	const float width = cover ? std::max(room.x, room.y * ratio) : std::min(room.x, room.y * ratio);
	Object().SetSize({width, width / ratio});
}
