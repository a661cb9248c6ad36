#pragma once

#include "engine/graphics/picture.h"
#include "engine/math/geometry.h"

#include <unordered_map>

struct SDL_Renderer;
struct SDL_Texture;

using Texture = std::unique_ptr<SDL_Texture, void (*)(SDL_Texture*)>;

// Pictures on the device, each at the scales at which it is shown. Beyond its budget it forgets those that were not
// shown for longest.
class PictureCache {
public:
	struct Entry {
		Texture texture;
		float scale;
		PictureFinish finish;
		bool isOpaque;
		size_t bytes;

		// From (0, 0) at the texture's top left to (1, 1): all is clear outside of the one and inside of the other. Where the
		// picture shows up to its edge, the first reaches beyond.
		Rect visible;
		Rect hole;

		int64_t lastShown = 0;
	};

	explicit PictureCache(SDL_Renderer* device) : device(device) {}

	// The scale is in pixels for each of the picture's units. The entry lasts until EndFrame. While a worker makes that
	// scale it is the nearest one at hand, or else a clear one.
	const Entry& Get(const Picture& picture, float scale, PictureFinish finish = {});
	void EndFrame();

	size_t Bytes() const { return bytes; }

	// For a screen of the usual size; a larger one gets more in proportion.
	size_t budget = size_t(22) << 20;

	// For a screenshot: what is missing is rasterised inside the call.
	bool waits = false;

	// How often a texture was made.
	int64_t changes = 0;

private:
	Entry& Add(const Picture& picture, const Picture::Raster& raster);
	Entry& Clear();

	SDL_Renderer* device;
	std::unordered_multimap<uint64_t, Entry> entries;
	std::optional<Entry> clear;
	size_t bytes = 0;
	int64_t frame = 0;
};

// Glyphs, and the masks of shapes, on the device, packed in rows onto a few pages. When those are full it forgets the oldest
// page.
class GlyphCache {
public:
	// A font, and a number that tells apart everything that is made from it.
	using Key = std::pair<const void*, uint64_t>;

	// The rectangle is in pixels from the pen. A glyph that shows nothing has no texture.
	struct Entry {
		SDL_Texture* texture = nullptr;
		Rect rect;
		Rect uv;
	};

	// Small, because the device takes a noticeable time to make a page. A glyph that needs more gets a larger one.
	static constexpr int kPageSide = 512;
	static constexpr size_t kMostPages = 10;

	explicit GlyphCache(SDL_Renderer* device) : device(device) {}

	const Entry* Find(const Key& key) const;
	const Entry& Add(const Key& key, const Bitmap& bitmap, Vector2 topLeftFromPen);
	void EndFrame();

	// Makes every page now, so that none has to be made in the middle of an animation.
	void Reserve();

	size_t PageCount() const { return pages.size(); }

	// How often a glyph was added to a page.
	int64_t changes = 0;

private:
	struct KeyHash {
		size_t operator()(const Key& key) const { return size_t(key.first) * 31 + key.second; }
	};

	void MakeRoom(int width, int height);
	Texture BlankPage(int side);

	SDL_Renderer* device;
	std::unordered_map<Key, Entry, KeyHash> entries;
	std::vector<Texture> pages;
	std::vector<Texture> sparePages;
	int pageSide = 0;
	int rowTop = 0, rowHeight = 0, rowEnd = 0;
};
