#pragma once

#include "engine/core/task.h"
#include "engine/graphics/bitmap.h"
#include "engine/math/vector.h"

#include <memory>

// An SVG drawing or a PNG or JPEG picture, which gives its pixels at the scale that is asked for.
class Picture {
public:
	struct Raster {
		float scale;
		PictureFinish finish;
		Bitmap bitmap;
	};

	// A file in the content; all who load one path share the picture. Throws when it is missing or unreadable.
	static std::shared_ptr<const Picture> Load(const std::string& path);

	// From PNG or JPEG bytes. All three throw PictureError.
	static std::shared_ptr<const Picture> FromBytes(std::string_view bytes);
	static std::shared_ptr<const Picture> FromSvg(std::string svg, std::string file = {});
	static std::shared_ptr<const Picture> FromBitmap(Bitmap bitmap);

	// In the picture's own units.
	Vector2 Size() const { return size; }

	// The scale, in pixels for each unit, that Rasterise really gives when asked for this one.
	float AvailableScale(float wanted) const;
	Bitmap Rasterise(float scale, PictureFinish finish = {}) const;

	// Rasterises on a worker, for the renderer to take when it next shows the picture. A loader may call it ahead of
	// time. One size is made at a time: while that lasts, or waits to be taken, another call only gives its task.
	Task<> Prepare(float scale, PictureFinish finish = {}) const;

	// Null until it is ready. Throws what the worker threw.
	std::shared_ptr<const Raster> TakePrepared() const;

	// From 0 to 1, at a point given as fractions from the top left corner.
	float AlphaAt(Vector2 fraction) const;

	// No two pictures of a process have the same.
	const uint64_t id;

private:
	Picture(Vector2 size, std::string svg, std::string file, Bitmap bitmap);

	Vector2 size;
	std::string svg;
	std::string file;
	mutable std::optional<Task<std::shared_ptr<const Raster>>> prepared;

	// The picture itself, or a coarse copy of the drawing once AlphaAt needed one.
	mutable Bitmap bitmap;
};
