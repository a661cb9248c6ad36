/*
 * Keeps the time of the program in one state that Advance moves once per frame and the other
 * functions read or adjust. Between two calls of Advance the frame times stay the same, however
 * often they are asked for.
 */
#include "engine/core/clock.h"

#include "engine/core/global_state.h"
#include "engine/core/listening_time.h"

#include <algorithm>
#include <optional>

namespace {

constexpr TimeSpan kLongestListeningFrame = 1s;

struct ClockState {
	int64_t frameCount = 0;
	float timeScale = 1;
	TimeSpan longestScaledFrame = TimeSpan::max();
	float deltaTime = 0;
	float unscaledDeltaTime = 0;
	double time = 0;
	TimeSpan realTime = {};
	TimeSpan listeningTime = {};
	std::optional<DateTime> utcAtStart;
};

constinit ClockState state;
const GlobalState reset([] { state = {}; }, GlobalState::Stage::Foundation);

} // namespace

int64_t Clock::FrameCount()
{
	return state.frameCount;
}

float Clock::DeltaTime()
{
	return state.deltaTime;
}

float Clock::UnscaledDeltaTime()
{
	return state.unscaledDeltaTime;
}

double Clock::Time()
{
	return state.time;
}

double Clock::RealTime()
{
	return ToSeconds(state.realTime);
}

TimeSpan Clock::RealTimeSpan()
{
	return state.realTime;
}

TimeSpan Clock::ListeningTimeSpan()
{
	return state.listeningTime;
}

void Clock::SetTimeScale(float scale)
{
	state.timeScale = scale;
}

void Clock::SetLongestScaledFrame(TimeSpan limit)
{
	state.longestScaledFrame = limit;
}

DateTime Clock::UtcNow()
{
	// Once set, the time follows the frames and no longer the system clock.
	if (state.utcAtStart)
		return *state.utcAtStart + state.realTime;
	return DateTime::FromUnixTime(std::chrono::floor<TimeSpan>(std::chrono::system_clock::now().time_since_epoch()));
}

void Clock::SetUtcNow(DateTime now)
{
	// Storing the moment at which real time was zero makes UtcNow return exactly this time until
	// the next frame.
	state.utcAtStart = now - state.realTime;
}

void Clock::Advance(TimeSpan frameTime)
{
	// The limit is applied before the scale. With a limit of 0.1 s and a scale of 0.5, a frame of
	// 3 s adds 0.05 s to the scaled time, 3 s to real time and 1 s to listening time.
	const double scaled = ToSeconds(std::min(frameTime, state.longestScaledFrame)) * state.timeScale;
	++state.frameCount;
	state.realTime += frameTime;
	state.listeningTime += std::min(frameTime, kLongestListeningFrame);
	state.time += scaled;
	state.unscaledDeltaTime = static_cast<float>(ToSeconds(frameTime));
	state.deltaTime = static_cast<float>(scaled);
}
