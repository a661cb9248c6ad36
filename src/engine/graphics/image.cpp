#include "engine/graphics/image.h"

#include "engine/graphics/shapes.h"

REGISTER_KINDS(Image);

void Image::Draw(Painter& painter, const Rect& rect)
{
	const Rect shown = ShownRect(rect);
	if (fillAmount >= 1)
		return DrawWhole(painter, shown);
	if (fillAmount <= 0)
		return;

	const Painter::ClipScope scope(painter);
	if (fill != ImageFill::Radial) {
		painter.KeepBeyond(
			shown.PointAt({fillAmount, fillAmount}), fill == ImageFill::Horizontal ? Vector2{-1, 0} : Vector2{0, -1});
		return DrawWhole(painter, shown);
	}

	// Cuts leave only convex pieces, so more than half a turn is the right half and then the rest.
	if (fillAmount > 0.5f) {
		const Painter::ClipScope rightHalf(painter);
		painter.KeepBeyond(shown.Center(), {1, 0});
		DrawWhole(painter, shown);
	}
	const float angle = fillAmount * 360 * kRadiansPerDegree;
	painter.KeepBeyond(shown.Center(), {fillAmount > 0.5f ? -1.f : 1.f, 0});
	painter.KeepBeyond(shown.Center(), {-std::cos(angle), std::sin(angle)});
	DrawWhole(painter, shown);
}

bool Image::Covers(const Rect& rect, Vector2 point) const
{
	const Picture* picture = hitAlpha > 0 ? sprite.GetPicture() : nullptr;
	if (!picture)
		return true;
	const Rect shown = ShownRect(rect);
	const Vector2 inPicture =
		sprite.Region().PointAt({(point.x - shown.x) / shown.width, (shown.Max().y - point.y) / shown.height});
	return shown.Contains(point) &&
		picture->AlphaAt({inPicture.x / picture->Size().x, inPicture.y / picture->Size().y}) >= hitAlpha;
}

Rect Image::ShownRect(const Rect& rect) const
{
	if (!keepAspect || sprite.Region().IsEmpty())
		return rect;
	const Vector2 natural = sprite.Region().Size();
	const Vector2 half = natural * std::min(rect.width / natural.x, rect.height / natural.y) / 2;
	return Rect::Between(rect.Center() - half, rect.Center() + half);
}

void Image::DrawWhole(Painter& painter, const Rect& shown) const
{
	// The bottom fades together with the top, so that fading the colour fades all of the image.
	const Color bottom = bottomColor ? bottomColor->WithAlpha(bottomColor->a * color.a) : color;
	const Tint tint = {color, bottom, additive ? Blend::Add : Blend::Mix};
	if (color.a <= 0 && (sprite || outlineWidth <= 0))
		return;
	if (!sprite)
		return DrawBox(painter, shown, tint, {cornerRadius, outlineWidth, outlineColor, softness});
	DrawSprite(painter, shown, tint, sprite, border, cornerRadius);
	if (additive)
		return;

	// A vertex can only darken a picture, so grey and white are pictures of their own, laid over it.
	const float alpha = painter.alpha;
	for (const auto& [finish, share] :
		{std::pair(PictureFinish::Grey, painter.shading.grey), {PictureFinish::White, painter.shading.flash}}) {
		if (share <= 0)
			continue;
		painter.finish = finish;
		painter.alpha = alpha * share;
		DrawSprite(painter, shown, tint, sprite, border, cornerRadius);
	}
	painter.finish = PictureFinish::Plain;
	painter.alpha = alpha;
}
