#pragma once

#include "engine/graphics/draw_list.h"
#include "engine/graphics/projection.h"
#include "engine/graphics/texture_cache.h"
#include "engine/math/color.h"

// What the groups above a graphic do to its colours.
struct Shading {
	Color tint;
	float grey = 0;
	float flash = 0;
};

// Turns meshes into a draw list. A mesh is made of vertices on the screen and triangles between them, and ends with
// Fill. Clipping cuts the triangles themselves, so it works at any angle and never splits a batch.
class Painter {
public:
	// Whatever the painter is told to keep to while this lives ends with it.
	class ClipScope {
	public:
		explicit ClipScope(Painter& painter) : painter(painter), edgesBefore(painter.edges.size()) {}
		ClipScope(const ClipScope&) = delete;
		~ClipScope() { painter.edges.resize(edgesBefore); }

	private:
		Painter& painter;
		size_t edgesBefore;
	};

	Painter(DrawList& list, PictureCache& pictures, GlyphCache& glyphs, Vector2 screenSize);

	// Both in the space of the current projection. The second keeps the side of a line that its normal points to.
	void KeepInside(const Rect& rect);
	void KeepBeyond(Vector2 pointOnLine, Vector2 normal);

	// The colour for a vertex, with the inherited alpha and shading.
	Pixel Ink(Color color) const;

	// Returns the vertex's number in the mesh.
	int AddVertex(Vector2 screenPoint, Pixel ink, Vector2 uv = {})
	{
		vertices.push_back({screenPoint, ink, uv});
		return int(vertices.size()) - 1;
	}

	void AddTriangle(int a, int b, int c) { indices.insert(indices.end(), {a, b, c}); }

	// The corners go round the quad. The software device copies an upright one exactly if they begin at its bottom left.
	// It also mistakes triangles of two quads for one when they share an edge, which this order avoids.
	void AddQuad(int a, int b, int c, int d) { indices.insert(indices.end(), {b, c, d, a, b, d}); }

	// All three end the mesh. The second fills it from a picture, whose corners are (0, 0) and (1, 1) to the vertices.
	void Fill(Brush brush);
	void Fill(const PictureCache::Entry& picture, Blend blend = {}, Sampling sampling = {});
	void Discard();

	// In place of a picture that is still being made. Its size is in pixels.
	void Miss(Vector2 size) { list.lacksBackdrop |= double(size.x) * size.y > screenArea * 2 / 3; }

	Projection projection;
	float alpha = 1;
	Shading shading;

	// Whether the device smooths textures between their pixels.
	bool filters = true;

	// That of the pictures drawn from now on.
	PictureFinish finish = {};

	PictureCache& pictures;
	GlyphCache& glyphs;

private:
	void CutAlong(Vector3 edge);

	// False unless the mesh is one quad, and the edge runs along two of its sides. Then it stays a quad.
	bool CutQuad(Vector3 edge);
	void Append(Brush brush);

	DrawList& list;
	float screenHeight;
	double screenArea;

	// A screen point is kept while Dot(edge, {x, y, 1}) is not negative.
	std::vector<Vector3> edges;

	std::vector<Vertex> vertices;
	std::vector<int> indices;
};
