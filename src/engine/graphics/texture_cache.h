#pragma once

#include "engine/graphics/picture.h"
#include "engine/math/geometry.h"

#include <array>
#include <unordered_map>

struct SDL_Renderer;
struct SDL_Texture;

using Texture = std::unique_ptr<SDL_Texture, void (*)(SDL_Texture*)>;

// A square of a texture, into which bitmaps are packed in rows.
struct TexturePage {
	// The part of the texture that it fills, from (0, 0) at the top left to (1, 1). None when there is no room left.
	std::optional<Rect> Add(const Bitmap& bitmap);

	// No two pages of a process have the same.
	int64_t id = 0;

	SDL_Texture* texture = nullptr;
	int left = 0, top = 0, side = 0;

	// Unless it is shared.
	Texture own = {nullptr, nullptr};

	struct Row {
		int top, height, end;
	};
	std::vector<Row> rows = {};
};

// One large texture for all that is small, in pages. What lies in the same texture goes to the device in one call.
class SharedTexture {
public:
	static constexpr int kPageSide = 512, kPagesAcross = 4, kPagesDown = 5;

	// What can be filled of a page. The pixels around it stay free, or filtering would reach into the next page.
	static constexpr int kRoom = kPageSide - 2;

	explicit SharedTexture(SDL_Renderer* device) : device(device) {}

	// A clear one has a texture of its own when it is larger than usual or none is left.
	TexturePage TakePage();
	TexturePage TakeClearPage(int side);
	void GiveBack(const TexturePage& page);

	int PagesLeft() const { return kPagesAcross * kPagesDown - usedPages; }

	// Clears so many pages now, so that none has to be in the middle of an animation.
	void Reserve(int count);

private:
	enum class State : uint8_t { Unknown, Clear, Used };

	TexturePage Take(int number);
	void Clear(int number);
	void MakeTexture();

	SDL_Renderer* device;
	Texture texture = {nullptr, nullptr};
	std::array<State, kPagesAcross * kPagesDown> states = {};
	int usedPages = 0;
};

// Pictures on the device, each at the scales at which it is shown. Small ones share a texture. Beyond its budget it forgets those
// that were not shown for longest.
class PictureCache {
public:
	struct Entry {
		SDL_Texture* texture;

		// The part of the texture that it fills.
		Rect place = {0, 0, 1, 1};

		// In pixels.
		int width = 1, height = 1;

		float scale;
		PictureFinish finish;
		bool isOpaque;

		// From (0, 0) at the picture's top left to (1, 1): all is clear outside of the one and inside of the other. Where the
		// picture shows up to its edge, the first reaches beyond.
		Rect visible;
		Rect hole;

		// Of a texture of its own, or else the page that it lies on.
		Texture own = {nullptr, nullptr};
		size_t bytes = 0;
		int64_t page = 0;

		int64_t lastShown = 0;
	};

	PictureCache(SDL_Renderer* device, SharedTexture& shared) : device(device), shared(shared) {}

	// The scale is in pixels for each of the picture's units. The entry lasts until EndFrame. While a worker makes that
	// scale it is the nearest one at hand, or else a clear one.
	const Entry& Get(const Picture& picture, float scale, PictureFinish finish = {});
	void EndFrame();

	// Of those with a texture of their own.
	size_t Bytes() const { return bytes; }

	// For a screen of the usual size; a larger one gets more in proportion.
	size_t budget = size_t(11) << 20;

	// Whether small pictures share a texture.
	bool packs = true;

	// For a screenshot: what is missing is rasterised inside the call.
	bool waits = false;

	// How often something was forgotten, in whose place another picture may stand from then on.
	int64_t changes = 0;

private:
	Entry& Add(const Picture& picture, const Picture::Raster& raster);
	Entry& Transparent();
	bool Pack(const Bitmap& bitmap, Entry& entry);
	bool ForgetOldPage(std::vector<TexturePage>& pages);
	void Forget(std::vector<TexturePage>& pages, int64_t page);
	void ClearSparsePages(std::vector<TexturePage>& pages);

	SDL_Renderer* device;
	SharedTexture& shared;
	std::unordered_multimap<uint64_t, Entry> entries;

	// Icons stay in sight for long, and would keep the pages of what comes and goes.
	std::vector<TexturePage> pagesOfIcons, pagesOfOthers;

	// The page whose pictures are being made anew elsewhere, since few of them are still in sight. Until then they show.
	int64_t leaving = 0;

	std::optional<Entry> transparent;
	size_t bytes = 0;
	int64_t frame = 0;
};

// Glyphs, and the masks of shapes, on the device. When its pages are full it forgets the oldest.
class GlyphCache {
public:
	// A font, and a number that tells apart everything that is made from it.
	using Key = std::pair<const void*, uint64_t>;

	// The rectangle is in pixels from the pen. A glyph that shows nothing has no texture.
	struct Entry {
		SDL_Texture* texture = nullptr;
		Rect rect;
		Rect uv;
		int64_t page = 0;
	};

	static constexpr size_t kMostPages = 10;

	explicit GlyphCache(SharedTexture& shared) : shared(shared) {}

	const Entry* Find(const Key& key) const;
	const Entry& Add(const Key& key, const Bitmap& bitmap, Vector2 topLeftFromPen);
	void EndFrame();

	size_t PageCount() const { return pages.size(); }

	// How often a page was forgotten.
	int64_t changes = 0;

private:
	struct KeyHash {
		size_t operator()(const Key& key) const { return size_t(key.first) * 31 + key.second; }
	};

	SharedTexture& shared;
	std::unordered_map<Key, Entry, KeyHash> entries;
	std::vector<TexturePage> pages;
};
