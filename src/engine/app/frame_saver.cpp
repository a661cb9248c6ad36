#include "engine/app/frame_saver.h"

namespace {

constexpr TimeSpan kUnwatchedFrame = FromSeconds(1.0 / 20);

// Longer than a button takes to answer the pointer.
constexpr TimeSpan kAwake = 500ms;

// While the same things have come less than a pixel further, no eye misses a picture between two of these.
constexpr TimeSpan kCrawlingFrame = 100ms;

// How far something has come since it was shown.
struct Way {
	float pixels;
	int colorSteps;
};

constexpr Way kCrawl = {1, 4};

// It can wait for the next frame.
constexpr Way kDrift = {3, 24};

enum class Change : uint8_t { None, Crawl, Drift, Leap };

bool IsWithin(Way way, const Vertex& a, const Vertex& b)
{
	const auto isNear = [&](uint8_t a, uint8_t b) { return std::abs(a - b) <= way.colorSteps; };
	return std::abs(a.position.x - b.position.x) <= way.pixels && std::abs(a.position.y - b.position.y) <= way.pixels &&
		isNear(a.color.r, b.color.r) && isNear(a.color.g, b.color.g) && isNear(a.color.b, b.color.b) &&
		isNear(a.color.a, b.color.a);
}

Change Between(const DrawList& before, const DrawList& now)
{
	const auto isWithin = [&](Way way) {
		return std::ranges::equal(before.vertices, now.vertices, std::bind_front(IsWithin, way));
	};
	const auto filling = [](const DrawList::Batch& batch) { return std::tuple(batch.brush, batch.firstIndex, batch.indexCount); };
	if (before.textureChanges != now.textureChanges || before.indices != now.indices || !isWithin(kDrift))
		return Change::Leap;
	if (!std::ranges::equal(before.batches, now.batches, {}, filling, filling) || !isWithin(kCrawl) ||
		!std::ranges::equal(before.vertices, now.vertices, {}, &Vertex::uv, &Vertex::uv))
		return Change::Drift;
	return before.vertices == now.vertices ? Change::None : Change::Crawl;
}

} // namespace

bool FrameSaver::IsDue(const DrawList& shown, const DrawList& picture, TimeSpan frameTime, bool hasFocus)
{
	sinceShown += frameTime;
	sinceInput += frameTime;
	const Change change = showsPicture ? Between(shown, picture) : Change::Leap;
	TimeSpan pause = {};
	if (showsPicture && sinceInput > kAwake)
		pause = change == Change::Crawl ? kCrawlingFrame
			: !hasFocus                 ? kUnwatchedFrame
			: change == Change::Drift   ? driftingFrame
										: pause;

	// The frame nearest to that time, since frames never keep it exactly.
	if (change == Change::None || sinceShown + frameTime / 2 < pause)
		return false;
	showsPicture = true;
	sinceShown = {};
	return true;
}
