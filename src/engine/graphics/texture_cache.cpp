/*
 * Keeps pictures and glyphs as textures, with small ones packed in rows on pages of a shared
 * texture. PictureCache::Get looks for a copy of fitting scale and otherwise has one made, which
 * goes on a page or into a texture of its own. Both caches take pages from a SharedTexture and
 * give them back when they drop what is on them. EndFrame closes each frame: it drops what is over
 * the limits, and the picture cache's frame count, by which age is measured, moves on there.
 */
#include "engine/graphics/texture_cache.h"

#include "engine/graphics/screen.h"

#include <SDL.h>
#include <utility>

namespace {

// A texture still looks sharp when it is enlarged, or reduced, by this much.
constexpr float kMostEnlarged = 1.02f;
constexpr float kMostReduced = 1.6f;

// A picture that outgrows its texture is probably being animated, and would do so again in the next frame.
constexpr float kRoomToGrow = 1.25f;

// Pixels around what shares a texture, so that filtering neither cuts it nor picks up its neighbour.
constexpr int kMargin = 1;
// White rather than black, so that filtering at an edge fades the ink without darkening it.
constexpr Pixel kNoInk = {255, 255, 255, 0};

// Of a picture that shares a texture, in pixels.
constexpr int kLargestPacked = 256;
// Small pictures have pages of their own, so that their low rows do not mix with tall ones.
constexpr int kLargestIcon = 80;

// A new row is worth it for what would fill less of an older one.
constexpr float kLeastFilling = 0.75f;

// Pictures that were not shown for so many frames make room for others.
constexpr int kLongUnseen = 30;

// So many pages are kept free, as long as there are some of which no more than this share is in sight.
constexpr int kSparePages = 4;
constexpr float kSparse = 0.4f;

// In pixels of a picture: what a clear middle must have to be worth the triangles around it.
constexpr int kSmallestHole = 64 * 64;

// Raised before use, so the first page is 1 and 0 can mean no page.
int64_t lastId = 0;

Texture Upload(SDL_Renderer* device, const Bitmap& bitmap)
{
	Texture texture(SDL_CreateTexture(device, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, bitmap.width, bitmap.height),
		SDL_DestroyTexture);
	if (!texture)
		throw PictureError(std::string("Cannot make a texture: ") + SDL_GetError());
	SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
	SDL_UpdateTexture(texture.get(), nullptr, bitmap.pixels.data(), bitmap.width * int(sizeof(Pixel)));
	return texture;
}

// With a margin that repeats its edge, or is clear.
Bitmap WithMargin(const Bitmap& bitmap, bool repeats)
{
	Bitmap result(bitmap.width + 2 * kMargin, bitmap.height + 2 * kMargin, kNoInk);
	for (int y = 0; y < result.height; ++y) {
		// Rows outside the bitmap fall back to the nearest one: with 4 rows, the 6 of the result
		// read 0, 0, 1, 2, 3, 3. The bitmap must have at least one pixel, or the bounds would be
		// the wrong way round.
		const int from = std::clamp(y - kMargin, 0, bitmap.height - 1);
		if (!repeats && from != y - kMargin)
			continue;
		const Pixel* row = &bitmap.pixels[size_t(from) * bitmap.width];
		Pixel* filled = &result.At(0, y);
		std::copy_n(row, bitmap.width, filled + kMargin);
		if (repeats) {
			std::fill_n(filled, kMargin, row[0]);
			std::fill_n(filled + kMargin + bitmap.width, kMargin, row[bitmap.width - 1]);
		}
	}
	return result;
}

// Columns and rows of pixels, the ends not included.
struct PixelBox {
	bool IsEmpty() const { return left >= right || top >= bottom; }

	// As fractions of the bitmap, with so many pixels more on each side, since filtering reaches over an edge.
	Rect Within(const Bitmap& bitmap, int margin) const
	{
		const float width = float(bitmap.width), height = float(bitmap.height);
		return Rect::Between({float(left - margin) / width, float(top - margin) / height},
			{float(right + margin) / width, float(bottom + margin) / height});
	}

	int left, top, right, bottom;
};

// A box without pixels counts as clear.
bool IsClear(const Bitmap& bitmap, const PixelBox& box)
{
	for (int y = box.top; y < box.bottom; ++y) {
		const Pixel* row = &bitmap.pixels[size_t(y) * bitmap.width];
		if (!std::all_of(row + box.left, row + box.right, [](Pixel pixel) { return pixel.a == 0; }))
			return false;
	}
	return true;
}

// Rows go first, so that the columns are searched over the remaining height alone. In a bitmap
// that is clear throughout, the sides meet and the box is empty.
PixelBox VisibleBox(const Bitmap& bitmap)
{
	PixelBox box = {0, 0, bitmap.width, bitmap.height};
	while (box.top < box.bottom && IsClear(bitmap, {0, box.top, bitmap.width, box.top + 1}))
		++box.top;
	while (box.top < box.bottom && IsClear(bitmap, {0, box.bottom - 1, bitmap.width, box.bottom}))
		--box.bottom;
	while (box.left < box.right && IsClear(bitmap, {box.left, box.top, box.left + 1, box.bottom}))
		++box.left;
	while (box.left < box.right && IsClear(bitmap, {box.right - 1, box.top, box.right, box.bottom}))
		--box.right;
	return box;
}

// Grown from the middle, as in a frame; empty when something is there.
PixelBox HoleBox(const Bitmap& bitmap)
{
	const int x = bitmap.width / 2, y = bitmap.height / 2;
	PixelBox box = {x, y, x + 1, y + 1};
	if (!IsClear(bitmap, box))
		return {x, y, x, y};
	// Each round tries to move every side by one pixel, and the first round in which none moves
	// ends it. The box is then stopped on all sides by ink or by the bitmap's edge, though a
	// larger clear one may exist elsewhere.
	for (bool grows = true; grows;) {
		grows = false;
		const auto grow = [&](int& side, int step, bool hasRoom, const PixelBox& added) {
			// The room is checked first, so that no pixel outside the bitmap is read.
			if (hasRoom && IsClear(bitmap, added)) {
				side += step;
				grows = true;
			}
		};
		grow(box.left, -1, box.left > 0, {box.left - 1, box.top, box.left, box.bottom});
		grow(box.right, 1, box.right < bitmap.width, {box.right, box.top, box.right + 1, box.bottom});
		grow(box.top, -1, box.top > 0, {box.left, box.top - 1, box.right, box.top});
		grow(box.bottom, 1, box.bottom < bitmap.height, {box.left, box.bottom, box.right, box.bottom + 1});
	}
	return box;
}

} // namespace

// Puts the bitmap at the end of the lowest row that takes it, or in a new row below the others. A
// bitmap 20 high goes into a row 26 high, as 20 is more than 19.5, but not into one of 27 while a
// new row still fits. Without room, nothing is changed. The result is in fractions of the whole
// texture, not of the page.
std::optional<Rect> TexturePage::Add(const Bitmap& bitmap)
{
	const int rowsEnd = rows.empty() ? 0 : rows.back().top + rows.back().height;
	const bool hasNewRow = rowsEnd + bitmap.height <= side && bitmap.width <= side;
	Row* row = nullptr;
	for (Row& old : rows) {
		const bool isGood = float(bitmap.height) > float(old.height) * kLeastFilling || !hasNewRow;
		if (isGood && old.height >= bitmap.height && old.end + bitmap.width <= side && (!row || old.height < row->height))
			row = &old;
	}
	if (!row && !hasNewRow)
		return std::nullopt;
	if (!row)
		row = &rows.emplace_back(Row{rowsEnd, bitmap.height, 0});

	const SDL_Rect target = {left + row->end, top + row->top, bitmap.width, bitmap.height};
	row->end += bitmap.width;
	SDL_UpdateTexture(texture, &target, bitmap.pixels.data(), bitmap.width * int(sizeof(Pixel)));
	// Asked of the texture, since a page may lie in the shared one or have its own, and their
	// sizes differ.
	int width = 1, height = 1;
	SDL_QueryTexture(texture, nullptr, nullptr, &width, &height);
	return Rect{float(target.x) / float(width), float(target.y) / float(height), float(target.w) / float(width),
		float(target.h) / float(height)};
}

// From the end, since those at the beginning may be clear already.
TexturePage SharedTexture::TakePage()
{
	// One page must be free, or the number would be -1; Pack sees to that before it calls. What
	// the page held before may still be on it.
	const auto free = std::ranges::find_if(states.rbegin(), states.rend(), [](State state) { return state != State::Used; });
	return Take(int(states.rend() - free) - 1);
}

TexturePage SharedTexture::TakeClearPage(int side)
{
	const auto free = std::ranges::find_if(states, [](State state) { return state != State::Used; });
	// A page of the usual size comes from the shared texture while one is free. Any other gets a
	// texture that the page itself owns.
	if (side == kRoom && free != states.end()) {
		Clear(int(free - states.begin()));
		return Take(int(free - states.begin()));
	}
	Texture own = Upload(device, Bitmap(side, side, kNoInk));
	SDL_Texture* texture = own.get();
	return {.id = ++lastId, .texture = texture, .side = side, .own = std::move(own)};
}

void SharedTexture::GiveBack(const TexturePage& page)
{
	if (page.own)
		return;
	// Take starts a page one pixel in, and the whole division drops that pixel again. The old
	// pixels remain, hence Unknown and not Clear.
	states[page.top / kPageSide * kPagesAcross + page.left / kPageSide] = State::Unknown;
	--usedPages;
}

// Clears pages ahead of time, at the beginning, where TakeClearPage looks first. It belongs before
// any page is taken: Clear would wipe a used page and mark it as free.
void SharedTexture::Reserve(int count)
{
	for (int number = 0; number < count; ++number)
		Clear(number);
}

TexturePage SharedTexture::Take(int number)
{
	MakeTexture();
	states[number] = State::Used;
	++usedPages;
	// A new id each time, so that entries from an earlier use of the same place cannot be taken
	// for this one's.
	return {.id = ++lastId,
		.texture = texture.get(),
		.left = number % kPagesAcross * kPageSide + 1,
		.top = number / kPagesAcross * kPageSide + 1,
		.side = kRoom};
}

void SharedTexture::Clear(int number)
{
	if (states[number] == State::Clear)
		return;
	MakeTexture();
	static const Bitmap blank(kPageSide, kPageSide, kNoInk);
	const SDL_Rect target = {number % kPagesAcross * kPageSide, number / kPagesAcross * kPageSide, kPageSide, kPageSide};
	SDL_UpdateTexture(texture.get(), &target, blank.pixels.data(), kPageSide * int(sizeof(Pixel)));
	states[number] = State::Clear;
}

// Made on first need; both Take and Clear come through here.
void SharedTexture::MakeTexture()
{
	if (texture)
		return;
	texture = {SDL_CreateTexture(
				   device, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, kPagesAcross * kPageSide, kPagesDown * kPageSide),
		SDL_DestroyTexture};
	if (!texture)
		throw PictureError(std::string("Cannot make a texture: ") + SDL_GetError());
	SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
}

const PictureCache::Entry& PictureCache::Get(const Picture& picture, float scale, PictureFinish finish)
{
	// What an earlier Prepare has finished goes in first, so that the search below can find it.
	if (const auto raster = picture.TakePrepared())
		Add(picture, *raster);

	const float wanted = picture.AvailableScale(scale);
	// Logarithmic, so that half the wanted scale is as far away as twice.
	const auto distance = [wanted](const Entry& entry) { return std::abs(std::log(entry.scale / wanted)); };
	Entry *best = nullptr, *nearest = nullptr;
	bool outgrown = false;
	for (auto [at, end] = entries.equal_range(picture.id); at != end; ++at) {
		Entry& entry = at->second;
		if (entry.finish != finish)
			continue;
		// Unlike the best, the nearest may lie on the page that is being emptied, since something
		// has to be shown until a better copy is ready.
		if (!nearest || distance(entry) < distance(*nearest))
			nearest = &entry;
		// Passing over the page that is being emptied makes a new copy arise elsewhere. Without
		// that the page would never fall out of use.
		if (entry.page != 0 && entry.page == leaving)
			continue;
		// For a wanted scale of 1, a copy at 0.97 is too small, as 0.97 * 1.02 is under 1, while
		// 0.99 will do. From there up to 1.6 the smallest is taken. A copy that is too small but
		// was shown in the last frame means the picture is growing.
		if (entry.scale * kMostEnlarged < wanted)
			outgrown |= entry.lastShown == frame - 1;
		else if (entry.scale <= wanted * kMostReduced && (!best || entry.scale < best->scale))
			best = &entry;
	}

	if (!best) {
		const float roomy = picture.AvailableScale(scale * kRoomToGrow);
		// The extra room is used only if the result would not count as too large for the present
		// scale.
		const float chosen = outgrown && roomy <= wanted * kMostReduced ? roomy : wanted;
		// Either the caller waits for the exact copy, or it is prepared and the nearest one, or
		// nothing visible, stands in for now.
		if (waits) {
			best = &Add(picture, {chosen, finish, picture.Rasterise(chosen, finish)});
		} else {
			picture.Prepare(chosen, finish);
			best = nearest ? nearest : &Transparent();
		}
	}
	best->lastShown = frame;
	return *best;
}

PictureCache::Entry& PictureCache::Add(const Picture& picture, const Picture::Raster& raster)
{
	const Bitmap& bitmap = raster.bitmap;
	const PixelBox visible = VisibleBox(bitmap), hole = HoleBox(bitmap);
	// Exactly 64 by 64 is not enough; 65 by 64 is.
	const bool isWorthIt = (hole.right - hole.left) * (hole.bottom - hole.top) > kSmallestHole;
	Entry made = {.width = bitmap.width,
		.height = bitmap.height,
		.scale = raster.scale,
		.finish = raster.finish,
		.isOpaque = bitmap.IsOpaque(),
		.visible = visible.IsEmpty() ? Rect() : visible.Within(bitmap, 1),
		.hole = isWorthIt ? hole.Within(bitmap, -1) : Rect()};
	// What does not go on a page gets its own texture, and only such textures count towards the
	// budget.
	if (!Pack(bitmap, made)) {
		made.own = Upload(device, bitmap);
		made.texture = made.own.get();
		made.bytes = bitmap.pixels.size() * sizeof(Pixel);
	}
	bytes += made.bytes;
	return entries.emplace(picture.id, std::move(made))->second;
}

bool PictureCache::Pack(const Bitmap& bitmap, Entry& entry)
{
	if (!packs || std::max(bitmap.width, bitmap.height) > kLargestPacked)
		return false;

	const Bitmap packed = WithMargin(bitmap, true);
	std::vector<TexturePage>& pages = std::max(bitmap.width, bitmap.height) <= kLargestIcon ? pagesOfIcons : pagesOfOthers;
	std::optional<Rect> place;
	// Stops at the first page with room. The page that is being emptied gets nothing new.
	const auto tryPage = [&](TexturePage& page) {
		if (page.id != leaving)
			place = page.Add(packed);
		entry.page = page.id;
		entry.texture = page.texture;
		return place.has_value();
	};
	if (std::ranges::none_of(pages, tryPage)) {
		// Old pages are given up only when none is left, those of larger pictures before those of
		// icons.
		if (shared.PagesLeft() == 0 && !ForgetOldPage(pagesOfOthers) && !ForgetOldPage(pagesOfIcons))
			return false;
		// The place is read right after this, so an empty page must have room for kLargestPacked
		// and a margin on both sides.
		tryPage(pages.emplace_back(shared.TakePage()));
	}
	// The margin is taken off again: 10 pixels were packed as 12, so a twelfth of the place goes
	// from each side.
	const Vector2 pixel = {place->width / float(packed.width), place->height / float(packed.height)};
	entry.place = Rect::Between(place->Min() + pixel * kMargin, place->Max() - pixel * kMargin);
	return true;
}

bool PictureCache::ForgetOldPage(std::vector<TexturePage>& pages)
{
	std::unordered_map<int64_t, int64_t> lastShown;
	// A page is as old as its most recently shown entry, so one picture in sight keeps it. A page
	// without entries counts as 0, the oldest.
	for (const auto& [id, entry] : entries)
		lastShown[entry.page] = std::max(lastShown[entry.page], entry.lastShown);
	const auto oldest = std::ranges::min_element(pages, {}, [&](const TexturePage& page) { return lastShown[page.id]; });
	// In frame 100, a page last shown in 71 stays and one last shown in 70 may go.
	if (oldest == pages.end() || lastShown[oldest->id] > frame - kLongUnseen)
		return false;
	Forget(pages, oldest->id);
	return true;
}

// The entries go before the page does, so that none points to a place that another picture may
// take. The id is passed by value because it is still needed after the page has been erased.
void PictureCache::Forget(std::vector<TexturePage>& pages, int64_t page)
{
	std::erase_if(entries, [&](const auto& entry) { return entry.second.page == page; });
	const auto forgotten = std::ranges::find(pages, page, &TexturePage::id);
	shared.GiveBack(*forgotten);
	pages.erase(forgotten);
	++changes;
	if (page == leaving)
		leaving = 0;
}

// Empties a page over several frames. First it is marked as leaving, and Get stops choosing its
// entries, so that copies arise on other pages. Once none of its entries is shown any more, the
// page is given back.
void PictureCache::ClearSparsePages(std::vector<TexturePage>& pages)
{
	// The last is still being filled.
	if (pages.size() < 2)
		return;
	std::unordered_map<int64_t, int> pixelsInSight;
	bool isLeft = true;
	for (const auto& [id, entry] : entries) {
		pixelsInSight[entry.page] += entry.lastShown > frame - kLongUnseen ? entry.width * entry.height : 0;
		// An entry shown in this frame or the one before still holds the page.
		isLeft &= entry.page != leaving || entry.lastShown < frame - 1;
	}
	// One page at a time for both lists, as they share the mark. The list that does not have the
	// page just waits.
	if (leaving != 0) {
		if (isLeft && std::ranges::count(pages, leaving, &TexturePage::id) > 0)
			Forget(pages, leaving);
		return;
	}
	const auto sparsest = std::min_element(pages.begin(), pages.end() - 1,
		[&](const TexturePage& a, const TexturePage& b) { return pixelsInSight[a.id] < pixelsInSight[b.id]; });
	if (pixelsInSight[sparsest->id] < kSparse * SharedTexture::kPageSide * SharedTexture::kPageSide)
		leaving = sparsest->id;
}

// Kept outside the entries, so it is never dropped to save memory.
PictureCache::Entry& PictureCache::Transparent()
{
	if (!transparent) {
		transparent = Entry{.scale = 1, .own = Upload(device, Bitmap(1, 1))};
		transparent->texture = transparent->own.get();
	}
	return *transparent;
}

void PictureCache::EndFrame()
{
	const double usualPixels = Screen::kUsualSize.width * Screen::kUsualSize.height;
	// The budget grows with the screen: twice the usual pixels allow twice the bytes. A smaller
	// screen does not reduce it.
	const auto limit = size_t(double(budget) * std::max(1.0, Screen::Width() * Screen::Height() / usualPixels));
	while (bytes > limit) {
		// Entries without bytes of their own sort last, since dropping them would free nothing.
		// Among the rest the longest unseen goes first.
		const auto oldest = std::ranges::min_element(
			entries, {}, [](const auto& entry) { return std::pair(entry.second.bytes == 0, entry.second.lastShown); });
		// If even the oldest is in the present frame, the limit is exceeded rather than dropping
		// what is shown.
		if (oldest->second.lastShown == frame)
			break;
		bytes -= oldest->second.bytes;
		entries.erase(oldest);
		++changes;
	}
	if (shared.PagesLeft() < kSparePages) {
		ClearSparsePages(pagesOfOthers);
		ClearSparsePages(pagesOfIcons);
	}
	// Last, because the steps above compare with the frame that has just been shown.
	++frame;
}

const GlyphCache::Entry* GlyphCache::Find(const Key& key) const
{
	const auto found = entries.find(key);
	return found == entries.end() ? nullptr : &found->second;
}

const GlyphCache::Entry& GlyphCache::Add(const Key& key, const Bitmap& bitmap, Vector2 topLeftFromPen)
{
	// A glyph without ink, such as a space, still gets an entry, so that Find knows it the next
	// time.
	if (bitmap.pixels.empty())
		return entries[key];

	const Bitmap packed = WithMargin(bitmap, false);
	// Only the newest page is tried; gaps in older ones stay unused.
	std::optional<Rect> place = pages.empty() ? std::nullopt : pages.back().Add(packed);
	if (!place) {
		// A glyph too large for a usual page gets one of its own size.
		pages.push_back(shared.TakeClearPage(std::max({SharedTexture::kRoom, packed.width, packed.height})));
		place = pages.back().Add(packed);
	}
	const Vector2 size = {float(packed.width), float(packed.height)};
	// The y axis points up and the rectangle starts at its lower edge. With the top 8 above the
	// pen and 10 rows, packed as 12, it runs from -3 to 9, margin included.
	return entries[key] = {.texture = pages.back().texture,
			   .rect = {topLeftFromPen.x - kMargin, topLeftFromPen.y + kMargin - size.y, size.x, size.y},
			   .uv = *place,
			   .page = pages.back().id};
}

void GlyphCache::EndFrame()
{
	// New pages are added at the end, so the front one is the oldest. Its glyphs are forgotten
	// with it, and Find returns null for them until they are added again.
	while (pages.size() > kMostPages) {
		std::erase_if(entries, [this](const auto& entry) { return entry.second.page == pages.front().id; });
		shared.GiveBack(pages.front());
		pages.erase(pages.begin());
		++changes;
	}
}
