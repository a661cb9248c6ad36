/*
 * Draws each segment of the spline as a row of quads textured with its sprite. Draw picks the
 * segments that have a picture, and DrawSegment lays pairs of vertices along the curve, then fills
 * them with a texture of fitting scale.
 */
#include "engine/graphics/strip.h"

#include "engine/graphics/painter.h"
#include "engine/graphics/texture_cache.h"

REGISTER_KINDS(Strip);

namespace {

constexpr int kStepsInASegment = 6;

// The direction is taken over a short way, since a tangent may be zero.
constexpr float kShortWay = 0.01f;

} // namespace

void Strip::Draw(Painter& painter, const Rect&)
{
	for (size_t segment = 0; segment + 1 < spline.points.size(); ++segment) {
		// A negative index turns into a huge one here and so fails the comparison too.
		if (const auto index = size_t(spline.points[segment].spriteIndex); index < sprites.size() && sprites[index].GetPicture())
			DrawSegment(painter, segment, sprites[index]);
	}
}

void Strip::DrawSegment(Painter& painter, size_t segment, const Sprite& sprite) const
{
	const Spline::Point &from = spline.points[segment], &to = spline.points[segment + 1];
	if (!painter.projection.IsInFront(from.position) || !painter.projection.IsInFront(to.position))
		return;

	const Picture& picture = *sprite.GetPicture();
	const Rect region = sprite.Region();
	const float pixelsAcross = width * painter.projection.StepAt(from.position, Vector3::kRight).Length();
	for (int step = 0; step <= kStepsInASegment; ++step) {
		const float along = float(step) / kStepsInASegment;
		// At the ends it looks inwards alone, from 0 to 0.01 and from 0.99 to 1, so it never
		// leaves the segment.
		const Vector3 way = spline.PositionAt(segment, along + kShortWay * (step < kStepsInASegment)) -
			spline.PositionAt(segment, along - kShortWay * (step > 0));
		const Vector3 sideways = WithZ(Vector2{-way.y, way.x}.Normalized() * (width / 2 * Lerp(from.height, to.height, along)));
		const auto addEdge = [&](Vector3 offset, float down) {
			const Vector2 uv = region.PointAt({along, down});
			return painter.AddVertex(painter.projection(spline.PositionAt(segment, along) + offset), painter.Ink(color),
				{InsideTexture(uv.x / picture.Size().x), InsideTexture(uv.y / picture.Size().y)});
		};
		// Each step adds two vertices, so the same edge of the step before is two numbers back.
		// The order of these calls matters.
		const int left = addEdge(sideways, 0), right = addEdge(sideways * -1, 1);
		if (step > 0)
			painter.AddQuad(right - 2, right, left, left - 2);
	}
	// A band 60 pixels across, showing a region 30 units high, asks for scale 2.
	painter.Fill(painter.pictures.Get(picture, pixelsAcross / region.height));
}
