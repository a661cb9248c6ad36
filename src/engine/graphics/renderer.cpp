/*
 * Paints the loaded scenes into a list of triangles and has SDL fill them, in the window or in a
 * texture. Paint must come first, as Submit and SubmitChanges only fill from the list it made.
 * SubmitChanges then swaps that list with the one it drew before, so that the next frame can be
 * compared with it. The software device, for which filters is false, gets large triangles divided
 * and its batches filled whole.
 */
#include "engine/graphics/renderer.h"

#include "engine/graphics/changed_areas.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/screen.h"
#include "engine/graphics/sheets.h"

#include <SDL.h>
#include <climits>
#include <cmath>
#include <utility>

namespace {

// SDL's software device multiplies four times a triangle's doubled area by places in the texture, in 32 bits. Where that
// overflows, it reads far outside of the texture.
float LongestSideInSoftware(const Brush& brush)
{
	int width = 0, height = 0;
	SDL_QueryTexture(brush.texture, nullptr, nullptr, &width, &height);
	// With a texture of 1024 by 512 this is about 724: a right triangle with two such sides has a
	// doubled area of 524288, which times 4 and 1024 comes to the limit. Without a texture both
	// sizes stay 0 and the length is infinite.
	return std::sqrt(float(INT_MAX) / 4 / float(std::max(width, height)));
}

// Takes effect at once, and not in the order of the batches, so what is queued must be drawn first.
void SetSampling(SDL_Renderer* device, SDL_Texture* texture, Sampling sampling)
{
	const SDL_ScaleMode wanted = sampling == Sampling::Nearest ? SDL_ScaleModeNearest : SDL_ScaleModeLinear;
	// Starts as the wanted mode, so that a failed query changes nothing.
	SDL_ScaleMode present = wanted;
	SDL_GetTextureScaleMode(texture, &present);
	if (present == wanted)
		return;
	SDL_RenderFlush(device);
	SDL_SetTextureScaleMode(texture, wanted);
}

void SetDrawColor(SDL_Renderer* device, Color color)
{
	const auto channel = [](float value) { return uint8_t(std::lround(value * 255)); };
	SDL_SetRenderDrawColor(device, channel(color.r), channel(color.g), channel(color.b), 255);
}

Texture MakeTarget(SDL_Renderer* device, int width, int height)
{
	return {SDL_CreateTexture(device, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, width, height), SDL_DestroyTexture};
}

// Compares only the bounds, so a slanted triangle may pass without reaching the area; the clip
// then keeps it from showing.
bool Touches(const Rect& area, const Vertex* vertices, const int* triangle)
{
	const Vector2 a = vertices[triangle[0]].position, b = vertices[triangle[1]].position, c = vertices[triangle[2]].position;
	const Vector2 min = area.Min(), max = area.Max();
	return std::max({a.x, b.x, c.x}) >= min.x && std::min({a.x, b.x, c.x}) <= max.x && std::max({a.y, b.y, c.y}) >= min.y &&
		std::min({a.y, b.y, c.y}) <= max.y;
}

Vector2 SizeOf(SDL_Texture* texture)
{
	int width = 0, height = 0;
	SDL_QueryTexture(texture, nullptr, nullptr, &width, &height);
	return {float(width), float(height)};
}

} // namespace

// DeviceName reads the device, so that member has to be initialised before filters.
Renderer::Renderer(SDL_Renderer* device)
	: device(device, SDL_DestroyRenderer), sharedTexture(device), pictures(device, sharedTexture), glyphs(sharedTexture),
	  filters(DeviceName() != "software")
{
	// It scales by whole pixels of a texture, which would show a picture's neighbours.
	pictures.packs = filters;
}

Bitmap Renderer::Screenshot()
{
	Bitmap shot(Screen::Width(), Screen::Height());
	pictures.waits = true;
	Paint();
	pictures.waits = false;
	const Texture target = MakeTarget(device.get(), shot.width, shot.height);
	if (!target || SDL_SetRenderTarget(device.get(), target.get()) != 0)
		throw PictureError(std::string("Cannot take a screenshot: ") + SDL_GetError());
	Submit();
	const int failed = SDL_RenderReadPixels(device.get(), nullptr, SDL_PIXELFORMAT_RGBA32, shot.pixels.data(), shot.width * 4);
	SDL_SetRenderTarget(device.get(), nullptr);
	if (failed)
		throw PictureError(std::string("Cannot read the screen: ") + SDL_GetError());
	for (Pixel& pixel : shot.pixels)
		pixel.a = 255;
	return shot;
}

// The result refers to the renderer's own list: SubmitChanges puts the older frame there, after
// which Submitted gives the new one.
const DrawList& Renderer::Paint()
{
	pictures.EndFrame();
	glyphs.EndFrame();
	list.Clear();
	Painter painter(list, pictures, glyphs, Screen::Size());
	painter.filters = filters;
	PaintScenes(painter);
	list.GroupByBrush();
	list.textureChanges = pictures.changes + glyphs.changes;
	if (!filters)
		list.DivideTriangles(LongestSideInSoftware);
	return list;
}

void Renderer::Submit()
{
	SetDrawColor(device.get(), background);
	SDL_RenderClear(device.get());
	for (const DrawList::Batch& batch : list.batches)
		Fill(batch, {&list.indices[batch.firstIndex], size_t(batch.indexCount)});
}

void Renderer::SubmitChanges()
{
	SubmitAreas(ChangedAreas(submitted, list, !filters));

	// The next Paint begins anew in the older one.
	std::swap(submitted, list);
}

// No areas means the whole frame, drawn straight to the window and not kept. If the next frame has
// areas, it is still drawn whole, but into the kept texture; the one after that can fill just its
// areas there. The window then gets a copy of the whole texture.
void Renderer::SubmitAreas(const std::vector<Rect>& areas)
{
	// Cleared first, so that each early return leaves the texture marked as outdated.
	const bool wasKept = std::exchange(isKept, false);
	if (areas.empty())
		return Submit();

	// A new texture holds nothing of the last frame, so a changed size also leads to a whole
	// Submit below.
	const bool fits = kept && SizeOf(kept.get()) == Screen::Size();
	if (!fits)
		kept = MakeTarget(device.get(), Screen::Width(), Screen::Height());
	if (!kept || SDL_SetRenderTarget(device.get(), kept.get()) != 0) {
		kept.reset();
		return Submit();
	}
	isKept = true;
	if (wasKept && fits)
		std::ranges::for_each(areas, [this](const Rect& area) { Fill(area); });
	else
		Submit();
	SDL_SetRenderTarget(device.get(), nullptr);
	SDL_SetTextureBlendMode(kept.get(), SDL_BLENDMODE_NONE);
	SDL_RenderCopy(device.get(), kept.get(), nullptr, nullptr);
}

void Renderer::Fill(const Rect& area)
{
	const Rect visible = area.Intersection(Rect::Between({}, Screen::Size()));
	if (visible.IsEmpty())
		return;
	const SDL_Rect clip = {int(visible.x), int(visible.y), int(visible.width), int(visible.height)};
	SDL_RenderSetClipRect(device.get(), &clip);
	SetDrawColor(device.get(), background);
	// A batch without a texture may have left another mode here, and with the additive one the
	// background would be added to the old pixels.
	SDL_SetRenderDrawBlendMode(device.get(), SDL_BLENDMODE_NONE);
	SDL_RenderFillRect(device.get(), &clip);
	std::vector<int> indices;
	for (const DrawList::Batch& batch : list.batches) {
		if (area.Intersection(Rect::Between(batch.min, batch.max)).IsEmpty())
			continue;
		indices.clear();
		for (int index = batch.firstIndex; index < batch.firstIndex + batch.indexCount; index += 3) {
			// The software device has to have the two triangles of a rectangle together.
			if (!filters || Touches(area, &list.vertices[batch.firstVertex], &list.indices[index]))
				indices.insert(indices.end(), {list.indices[index], list.indices[index + 1], list.indices[index + 2]});
		}
		Fill(batch, indices);
	}
	SDL_RenderSetClipRect(device.get(), nullptr);
}

void Renderer::Fill(const DrawList::Batch& batch, std::span<const int> indices)
{
	if (indices.empty())
		return;
	static_assert(sizeof(Vertex) == sizeof(SDL_Vertex) && offsetof(Vertex, uv) == offsetof(SDL_Vertex, tex_coord));
	// In the order of Blend's values, which serve as the index.
	constexpr SDL_BlendMode kModes[] = {SDL_BLENDMODE_BLEND, SDL_BLENDMODE_ADD, SDL_BLENDMODE_NONE};
	const SDL_BlendMode blend = kModes[int(batch.brush.blend)];
	if (batch.brush.texture) {
		SDL_SetTextureBlendMode(batch.brush.texture, blend);
		SetSampling(device.get(), batch.brush.texture, batch.brush.sampling);
	} else {
		SDL_SetRenderDrawBlendMode(device.get(), blend);
	}
	// Indices count from the batch's first vertex, not from the start of the list.
	SDL_RenderGeometry(device.get(), batch.brush.texture, reinterpret_cast<const SDL_Vertex*>(&list.vertices[batch.firstVertex]),
		batch.vertexCount, indices.data(), int(indices.size()));
}

// SDL does not promise what the window's buffer holds after this, so filling only some areas needs
// the kept texture.
void Renderer::Present()
{
	SDL_RenderPresent(device.get());
}

std::string Renderer::DeviceName() const
{
	SDL_RendererInfo info;
	return SDL_GetRendererInfo(device.get(), &info) == 0 ? info.name : "";
}
