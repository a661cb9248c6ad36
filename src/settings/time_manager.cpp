#include "settings/time_manager.h"

#include "common/basics/task_extensions.h"
#include "common/time/timer.h"
#include "settings/game_time.h"

#include <utility>

namespace {

constexpr double kSecondsBetweenRefreshes = 300;
constexpr double kSecondsBetweenAttempts = 30;

// Frames and the device's clock seldom part by this much on their own.
constexpr TimeSpan kLeap = 3s;

// How far the device's clock is ahead of the frames.
TimeSpan Lead()
{
	return Clock::UtcNow().UnixTime() - Clock::RealTimeSpan();
}

} // namespace

double ZuvTimeManager::RefreshIntervalSeconds()
{
	return TimeUtil::IsUsingServerTime() ? kSecondsBetweenRefreshes : kSecondsBetweenAttempts;
}

void ZuvTimeManager::OnCreate()
{
	ComponentSingleton::OnCreate();

	// The start of the game makes the first request itself.
	lastUpdateTimeSeconds = NowSeconds() + RefreshIntervalSeconds();
	lastLead = Lead();
}

void ZuvTimeManager::OnUpdate()
{
	QMTimer::Tick(Clock::UnscaledDeltaTime());
	hasResumedFromPause |= WasDeviceClockSet();
	if (!hasResumedFromPause && NowSeconds() - lastUpdateTimeSeconds <= RefreshIntervalSeconds())
		return;

	hasResumedFromPause = false;
	lastUpdateTimeSeconds = NowSeconds();
	TaskExtensions::RunAsync(QMTimer::RefreshServerDateTime(ZuvTimeUtil::GetServerTime({.forceRefresh = true})));
}

bool ZuvTimeManager::WasDeviceClockSet()
{
	const TimeSpan lead = Lead();
	return std::chrono::abs(lead - std::exchange(lastLead, lead)) > kLeap;
}

void ZuvTimeManager::OnDisable()
{
	KeepTicking();
}

void ZuvTimeManager::OnApplicationPause(bool paused)
{
	if (!std::exchange(isFirstPause, false))
		hasResumedFromPause |= paused;
}

void ZuvTimeManager::OnApplicationFocus(bool focused)
{
	if (!std::exchange(isFirstFocus, false))
		hasResumedFromPause |= focused;
}

Task<> ZuvTimeManager::KeepTicking()
{
	co_await NextFrame();
	if (Exists())
		Object().SetActive(true);
}
