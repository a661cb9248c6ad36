#pragma once

#include "engine/core/task.h"

#include <string>

// Shows the player why the start is held up. The empty text takes that away again.
using LoadErrorCallback = std::function<void(const std::string& text)>;

// For the documents without which the game cannot start: tries until an attempt succeeds, three seconds apart. Each failure is
// logged after the prefix, and shown. Once the token is cancelled it shows nothing more, and fails with TaskCancelled.
Task<> RetryUntilLoaded(
	std::function<Task<>()> attempt, std::string logPrefix, LoadErrorCallback onLoadError, CancellationToken cancelled);
