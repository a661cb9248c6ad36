#pragma once

#include "engine/core/clock.h"

#include <memory>
#include <mutex>
#include <optional>
#include <string>

struct ssl_ctx_st;

namespace Local {

// What a server shows to those who connect. It follows its files, so that a renewed certificate needs no restart.
class Certificate {
public:
	// Of PEM files. Throws std::runtime_error when they cannot be read or do not belong together.
	Certificate(std::string file, std::string keyFile);

	// For a new connection, in any thread.
	std::shared_ptr<ssl_ctx_st> Context() const;

	// Reads the files again once they have changed. Now and then, in the main thread.
	void Follow();

private:
	// When each of the two was written.
	using Times = std::pair<std::optional<DateTime>, std::optional<DateTime>>;

	Times TimesOfFiles() const;
	void WarnIfExpired();

	const std::string file;
	const std::string keyFile;
	Times read;
	Times seen;
	std::chrono::steady_clock::time_point nextLook;
	bool hasExpired = false;

	mutable std::mutex mutex;
	std::shared_ptr<ssl_ctx_st> context;
};

} // namespace Local
