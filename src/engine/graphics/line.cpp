#include "engine/graphics/line.h"

#include "engine/graphics/painter.h"
#include "engine/graphics/texture_cache.h"

REGISTER_KINDS(Line);

namespace {

// At a sharper bend the band gets thinner rather than growing a spike.
constexpr float kLongestMitre = 2;

// A point of the band on the screen.
struct Joint {
	Vector2 position;
	float halfWidth;
	float distance;
};

std::vector<Joint> Project(const Projection& projection, const std::vector<Vector3>& points, float width)
{
	std::vector<Joint> joints;
	float distance = 0;
	for (size_t i = 0; i < points.size(); ++i) {
		const Vector3 point = points[i];
		distance += i > 0 ? Distance(points[i - 1], point) : 0;
		if (!projection.IsInFront(point) || (!joints.empty() && joints.back().position == projection(point)))
			continue;

		// Three perpendicular steps, seen from anywhere, have squares that add up to twice that of one seen whole.
		float squares = 0;
		for (const Vector3 axis : {Vector3::kRight, Vector3::kUp, Vector3::kForward})
			squares += std::pow(projection.StepAt(point, axis).Length(), 2.f);
		joints.push_back({projection(point), width / 2 * std::sqrt(squares / 2), distance});
	}
	return joints;
}

// Towards the left edge, and as long as it takes to keep the width through a bend.
Vector2 SidewaysAt(const std::vector<Joint>& joints, size_t index)
{
	const auto directionTo = [&](size_t end) { return (joints[end].position - joints[end - 1].position).Normalized(); };
	const Vector2 along = (directionTo(std::max<size_t>(index, 1)) + directionTo(std::min(index + 1, joints.size() - 1))) / 2;
	return Vector2{-along.y, along.x}.Normalized() * std::min(1 / along.Length(), kLongestMitre);
}

} // namespace

void Line::Draw(Painter& painter, const Rect&)
{
	const std::vector<Joint> joints = Project(painter.projection, points, width);
	const Sprite& shown = dashed ? dash : sprite;
	const Picture* picture = shown.GetPicture();
	if (joints.size() < 2 || width <= 0 || (shown && !picture))
		return;

	const Rect region = shown.Region();
	const Vector2 size = picture ? picture->Size() : Vector2{1, 1};
	const float widest = std::ranges::max(joints, {}, &Joint::halfWidth).halfWidth * 2;

	// Four vertices across: each edge fades out over one pixel.
	constexpr int kAcross = 4;
	for (size_t i = 0; i < joints.size(); ++i) {
		const float along = joints[i].distance / joints.back().distance;
		const Color tint = Lerp(color, endColor.value_or(color), along);
		const Vector2 sideways = SidewaysAt(joints, i);
		const bool begins = i == 0 || (dashed && i % 2 == 0);
		for (int step = 0; step < kAcross; ++step) {
			const bool left = step < kAcross / 2, outer = step == 0 || step == kAcross - 1;
			const float reach = std::max(joints[i].halfWidth + (outer ? 0.5f : -0.5f), 0.f);
			const Vector2 uv = region.PointAt({dashed ? float(i % 2) : along, left ? 0.f : 1.f});
			const int vertex = painter.AddVertex(joints[i].position + sideways * (left ? reach : -reach),
				painter.Ink(outer ? tint.WithAlpha(0) : tint), {InsideTexture(uv.x / size.x), InsideTexture(uv.y / size.y)});
			if (!begins && step > 0)
				painter.AddQuad(vertex, vertex - 1, vertex - 1 - kAcross, vertex - kAcross);
		}
	}
	picture ? painter.Fill(painter.pictures.Get(*picture, widest / region.height)) : painter.Fill(Brush());
}
