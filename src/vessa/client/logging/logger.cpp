/*
 * Holds log entries back until there is a parent or a subscriber to take them, then passes them on
 * in order.
 */
#include "vessa/client/logging/logger.h"

#include <utility>

namespace Vessa::Client {

Logger::Logger(LogLevel level, size_t capacity) : Level(level), capacity(capacity)
{
	if (capacity < 1)
		throw std::invalid_argument("A logger needs room for at least one entry");
}

void Logger::Receive(const LogEntry& entry)
{
	// This logger's own level is not applied here; the parent decides what to keep.
	if (parent)
		return parent->Receive(entry);
	if (entry.level < Level)
		return;
	// With room for 1000, entry 1001 pushes out the first.
	if (entries.size() == capacity)
		entries.pop_front();
	entries.push_back(entry);
	Emit();
}

void Logger::SetParent(std::shared_ptr<LogConsumer> newParent)
{
	parent = std::move(newParent);
	Emit();
}

ListenerId Logger::Subscribe(Subscriber subscriber)
{
	const ListenerId id = LogEvent.Add(std::move(subscriber));
	Emit();
	return id;
}

void Logger::Emit()
{
	if (!parent && LogEvent.Empty())
		return;

	std::string lines;
	// The member is emptied before anything is passed on, so an entry logged by a listener
	// meanwhile does not disturb this loop.
	for (const LogEntry& entry : std::exchange(entries, {})) {
		if (parent)
			parent->Receive(entry);
		else
			lines += StringFormat("{0:yyyy-MMM-dd H:mm:ss} - {1}\n", entry.created, entry.message);
	}
	if (!lines.empty())
		LogEvent(lines);
}

void MultiLevelLogger::Receive(const LogEntry& entry)
{
	for (Logger* logger : {&trace, &debug, &info})
		logger->Receive(entry);
}

} // namespace Vessa::Client
