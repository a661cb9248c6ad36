#include "engine/app/frame_saver.h"

#include "engine/graphics/changed_areas.h"

namespace {

constexpr TimeSpan kUnwatchedFrame = FromSeconds(1.0 / 20);

// Longer than a button takes to answer the pointer.
constexpr TimeSpan kAwake = 500ms;

// What has come no further than this since it was shown, in pixels or steps of colour, can wait for the next frame.
constexpr float kDrift = 3;
constexpr int kDriftOfColor = 24;

enum class Change : uint8_t { None, Drift, Leap };

bool IsNear(const Vertex& a, const Vertex& b)
{
	const auto isNear = [](uint8_t a, uint8_t b) { return std::abs(a - b) <= kDriftOfColor; };
	return std::abs(a.position.x - b.position.x) <= kDrift && std::abs(a.position.y - b.position.y) <= kDrift &&
		isNear(a.color.r, b.color.r) && isNear(a.color.g, b.color.g) && isNear(a.color.b, b.color.b) &&
		isNear(a.color.a, b.color.a);
}

Change Between(const DrawList& before, const DrawList& now)
{
	if (before.textureChanges != now.textureChanges || before.indices != now.indices ||
		!std::ranges::equal(before.vertices, now.vertices, IsNear))
		return Change::Leap;
	const bool isSame = before.vertices == now.vertices && HaveSameBrushes(before, now);
	return isSame ? Change::None : Change::Drift;
}

} // namespace

bool FrameSaver::IsDue(const DrawList& shown, const DrawList& picture, TimeSpan frameTime, bool hasFocus)
{
	sinceShown += frameTime;
	sinceInput += frameTime;
	const Change change = showsPicture ? Between(shown, picture) : Change::Leap;
	TimeSpan pause = {};
	if (showsPicture && sinceInput > kAwake)
		pause = !hasFocus ? kUnwatchedFrame : change == Change::Drift ? driftingFrame : pause;

	// The frame nearest to that time, since frames never keep it exactly.
	if (change == Change::None || sinceShown + frameTime / 2 < pause)
		return false;
	showsPicture = true;
	sinceShown = {};
	return true;
}
