#pragma once

#include "engine/core/enum.h"

#include <exception>
#include <functional>

NAMED_ENUM(LogSeverity, uint8_t, Information, Warning, Error, Exception);

struct LogEntry {
	LogSeverity severity = LogSeverity::Information;
	std::string message;

	// The name of the object that the line is about, if any.
	std::string context;

	// Set at the severity Exception.
	std::exception_ptr exception;
};

// The engine's log, for the main thread. The game writes to it through QMDebug.
namespace EngineLog {

void Write(LogEntry entry);
void Warning(std::string message);
void Error(std::string message);

// For mistakes in content that would otherwise repeat with every frame or command.
void ErrorOnce(std::string message);

// The one place where a failure ends that no caller is left to handle.
void Unhandled(std::exception_ptr failure);

// Lines below this severity reach the listeners but not the terminal; with none, no line does.
void SetTerminalThreshold(std::optional<LogSeverity> severity);

// Hears every entry for as long as it lives.
class Listener {
public:
	explicit Listener(std::function<void(const LogEntry&)> callback);
	Listener(const Listener&) = delete;
	~Listener();

	const std::function<void(const LogEntry&)> callback;
};

} // namespace EngineLog

std::string MessageOf(std::exception_ptr failure);
