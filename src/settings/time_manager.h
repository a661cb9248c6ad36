#pragma once

#include "common/runtime/component_singleton.h"
#include "engine/core/clock.h"

// Moves the game clock every frame, and sets it by the server from time to time, whenever the player comes back, and when the
// device's clock was set.
class ZuvTimeManager : public ComponentSingleton<ZuvTimeManager> {
public:
	static void Init() { Instance(); }

	static double NowSeconds() { return Clock::RealTime(); }

	// Short while the server's time is unknown.
	static double RefreshIntervalSeconds();

private:
	void OnCreate() override;
	void OnUpdate() override;
	void OnDisable() override;
	void OnApplicationPause(bool paused) override;
	void OnApplicationFocus(bool focused) override;

	// Whether the device's clock was set. While the device sleeps, both go on.
	bool WasDeviceClockSet();

	Task<> KeepTicking();

	bool hasResumedFromPause = false;
	bool isFirstPause = true;
	bool isFirstFocus = true;
	double lastUpdateTimeSeconds = 0;
	TimeSpan lastLead = {};
};
