#pragma once

#include "common/text/format.h"
#include "engine/core/event.h"

#include <deque>

namespace Vessa::Client {

NAMED_ENUM(LogLevel, int32_t, TRACE, DEBUG, INFO);

struct LogEntry {
	LogLevel level = LogLevel::TRACE;
	std::string message;
	DateTime created;
};

class LogConsumer {
public:
	virtual ~LogConsumer() = default;
	virtual void Receive(const LogEntry& entry) = 0;

	template <class... Args>
	void Log(LogLevel level, std::string_view message, const Args&... args)
	{
		Receive({level, sizeof...(Args) > 0 ? StringFormat(message, args...) : std::string(message), Clock::UtcNow()});
	}
};

// The save client's own log, apart from the game's. With a parent it passes everything up; without one it keeps its latest
// entries until somebody subscribes.
class Logger : public LogConsumer {
public:
	using Subscriber = std::function<void(const std::string& lines)>;

	explicit Logger(LogLevel level = LogLevel::TRACE, size_t capacity = 1000);

	void Receive(const LogEntry& entry) override;
	void SetParent(std::shared_ptr<LogConsumer> newParent);

	ListenerId Subscribe(Subscriber subscriber);
	void Unsubscribe(ListenerId id) { LogEvent.Remove(id); }

	LogLevel Level;

private:
	void Emit();

	const size_t capacity;
	std::deque<LogEntry> entries;
	std::shared_ptr<LogConsumer> parent;
	Event<const std::string&> LogEvent;
};

// The root of the tree of loggers: one log for each depth of detail.
class MultiLevelLogger : public LogConsumer {
public:
	void Receive(const LogEntry& entry) override;

	Logger trace{LogLevel::TRACE};
	Logger debug{LogLevel::DEBUG};
	Logger info{LogLevel::INFO};
};

} // namespace Vessa::Client
