#pragma once

#include "engine/graphics/bitmap.h"
#include "engine/math/vector.h"

#include <array>

struct SDL_Texture;

// Keeps a texture coordinate off the far edge, where the software device would read past the texture's end.
constexpr float InsideTexture(float coordinate)
{
	return std::clamp(coordinate, 0.f, 0.9999f);
}

struct Vertex {
	bool operator==(const Vertex&) const = default;

	Vector2 position;
	Pixel color;

	// From (0, 0) at the texture's top left to (1, 1).
	Vector2 uv;
};

// How a triangle's colour meets what is there. Replacing is quickest, and right for what is opaque.
enum class Blend : uint8_t { Mix, Add, Replace };

// Taking the nearest pixel of a texture is much quicker, and right where its pixels fall on the screen's.
enum class Sampling : uint8_t { Smooth, Nearest };

// What a triangle is filled with, besides the colours of its corners.
struct Brush {
	bool operator==(const Brush&) const = default;

	SDL_Texture* texture = nullptr;
	Blend blend = Blend::Mix;
	Sampling sampling = Sampling::Smooth;
};

// The triangles of one frame in the order of painting, in pixels from the top left corner.
struct DrawList {
	// Triangles that share a brush and so go to the device in one call. Indices count from the batch's first vertex.
	struct Batch {
		Brush brush;
		int firstVertex = 0, vertexCount = 0;
		int firstIndex = 0, indexCount = 0;

		// The corners of the box around them.
		Vector2 min, max;
		int layer = 0;
	};

	void Clear()
	{
		vertices.clear();
		indices.clear();
		batches.clear();
		lacksBackdrop = false;
	}

	// Brings batches of one brush together wherever that changes no pixel, since every change of brush costs the device
	// a call of its own.
	void GroupByBrush();

	// Divides the triangles of pictures until no side has more pixels than the brush allows. Upright rectangles stay whole.
	void DivideTriangles(float (*longestSide)(const Brush& brush));

	std::vector<Vertex> vertices;
	std::vector<int> indices;
	std::vector<Batch> batches;

	// How often textures had forgotten something by then. The same triangles may look different after another time.
	int64_t textureChanges = 0;

	// What ChangedAreas made of it, to compare it with the next one.
	std::vector<uint64_t> squares;

	// Whether a picture is still being made that will fill most of the screen.
	bool lacksBackdrop = false;

private:
	void AddDivided(const std::array<Vertex, 3>& triangle, float longestSide, int firstVertex);
};
