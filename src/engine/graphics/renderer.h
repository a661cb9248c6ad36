#pragma once

#include "engine/graphics/draw_list.h"
#include "engine/graphics/texture_cache.h"
#include "engine/math/color.h"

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

	// Such as "opengl" or "software".
	std::string DeviceName() const;

	// First, so that it outlives the textures.
	const std::unique_ptr<SDL_Renderer, void (*)(SDL_Renderer*)> device;
	PictureCache pictures;
	GlyphCache glyphs;

	// Where nothing is drawn, or not yet.
	Color background = Color::kBlack;

private:
	DrawList list;
	const bool filters;
};
