#pragma once

#include "engine/graphics/draw_list.h"
#include "engine/graphics/texture_cache.h"
#include "engine/math/color.h"

#include <span>

// Draws the loaded scenes on one device, which it owns together with all textures.
class Renderer {
public:
	explicit Renderer(SDL_Renderer* device);

	// Draws into memory instead of the window, at the screen's size.
	Bitmap Screenshot();

	// The stages of a frame: our work of making the triangles, the device's of filling them, and showing the result.
	const DrawList& Paint();
	void Submit();
	void Present();

	// The same as Submit, but fills only what differs from the last time, where that is little. Worth it where the processor
	// draws.
	void SubmitChanges();

	// What that drew last.
	const DrawList& Submitted() const { return submitted; }

	// Such as "opengl" or "software".
	std::string DeviceName() const;

	// First, so that it outlives the textures.
	const std::unique_ptr<SDL_Renderer, void (*)(SDL_Renderer*)> device;
	SharedTexture sharedTexture;
	PictureCache pictures;
	GlyphCache glyphs;

	// Where nothing is drawn, or not yet.
	Color background = Color::kBlack;

private:
	void SubmitAreas(const std::vector<Rect>& areas);
	void Fill(const Rect& area);
	void Fill(const DrawList::Batch& batch, std::span<const int> indices);

	DrawList list;
	const bool filters;

	// What SubmitChanges drew last, and the picture of it if that was kept. A texture lasts, since to make one takes long.
	DrawList submitted;
	Texture kept = {nullptr, nullptr};
	bool isKept = false;
};
