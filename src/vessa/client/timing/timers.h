#pragma once

#include "engine/core/task.h"
#include "vessa/client/player_options.h"

#include <algorithm>

namespace Vessa::Client {

// A countdown on the device's clock that fires once. A newer Start replaces it, and it ends with its timer.
class AsyncTimer {
public:
	// The action is told how often the timer has fired since the counter was reset.
	explicit AsyncTimer(std::function<void(int32_t counter)> timeUpAction) : timeUpAction(std::move(timeUpAction)) {}
	AsyncTimer(const AsyncTimer&) = delete;
	~AsyncTimer() { Cancel(); }

	void Start(TimeSpan delay);
	void Cancel() { countdown.Cancel(); }
	void ResetCounter() { counter = 0; }

private:
	Task<> CountDown(DateTime deadline, CancellationToken superseded);

	const std::function<void(int32_t)> timeUpAction;
	CancellationSource countdown;
	int32_t counter = 0;
};

// Paces the checks of the play session, and says which of them are backups too.
class BackupTimer {
public:
	using OnTimeUp = std::function<void(bool needToBackup, int32_t counter)>;

	BackupTimer(std::shared_ptr<const PlayerOptions> options, OnTimeUp onCompleteAction);

	TimeSpan Period() const { return options->autoBackupPeriod / ChecksPerBackup(); }

	void Start();
	void Cancel() { timer.Cancel(); }
	void ResetCounter() { timer.ResetCounter(); }

	// It never starts again.
	void Deactivate();

private:
	int32_t ChecksPerBackup() const { return std::max(options->playSessionChecksPerBackup, 1); }

	const std::shared_ptr<const PlayerOptions> options;
	AsyncTimer timer;
	bool deactivated = false;
};

} // namespace Vessa::Client
