/*
 * Cleans each message of control characters, prints the line to stderr if it is severe enough and
 * hands it to the listeners. Warning, Error, ErrorOnce and Unhandled build an entry and end in
 * Write, which does all of this before it returns. The state they share has no lock, so calls must
 * stay on one thread.
 */
#include "engine/core/log.h"

#include "engine/core/global_state.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <set>

namespace {

struct LogState {
	std::vector<const EngineLog::Listener*> listeners;
	std::set<std::string> saidOnce;
	std::optional<LogSeverity> terminalThreshold = LogSeverity::Warning;
};

// Never destroyed: other global objects may log, or stop listening, while the process ends.
LogState& State()
{
	static LogState& state = *new LogState;
	return state;
}

// Only the remembered texts go; listeners and the terminal threshold outlast a reset.
const GlobalState reset([] { State().saidOnce.clear(); }, GlobalState::Stage::Foundation);

// A line may quote what a server has sent, and a terminal obeys control characters.
std::string Harmless(std::string text)
{
	// C2 9B turns into two question marks, while C2 A9 stays: A9 masked with E0 gives A0, not 80.
	for (char* before = text.data(); char& letter : text) {
		// In UTF-8, those from 80 to 9F follow a C2.
		if (*before == '\xC2' && (letter & 0xE0) == 0x80)
			*before = letter = '?';
		else if (std::iscntrl(static_cast<unsigned char>(letter)) && letter != '\n' && letter != '\t')
			letter = '?';
		before = &letter;
	}
	return text;
}

void Print(const LogEntry& entry)
{
	const std::string about = entry.context.empty() ? "" : " (" + entry.context + ")";
	std::fprintf(stderr, "%s: %s%s\n", ToString(entry.severity).c_str(), entry.message.c_str(), about.c_str());
}

} // namespace

void EngineLog::Write(LogEntry entry)
{
	LogState& state = State();
	entry.message = Harmless(std::move(entry.message));
	if (state.terminalThreshold && entry.severity >= *state.terminalThreshold)
		Print(entry);
	// Callbacks may create or destroy listeners, so the loop walks a copy and skips those gone
	// from the real list. One added meanwhile misses this entry.
	for (const Listener* listener : std::vector(state.listeners)) {
		if (std::ranges::count(state.listeners, listener) > 0)
			listener->callback(entry);
	}
}

void EngineLog::Warning(std::string message)
{
	Write({LogSeverity::Warning, std::move(message)});
}

void EngineLog::Error(std::string message)
{
	Write({LogSeverity::Error, std::move(message)});
}

void EngineLog::ErrorOnce(std::string message)
{
	// The set copies the text, which leaves the original free to be moved.
	if (State().saidOnce.insert(message).second)
		Error(std::move(message));
}

void EngineLog::Unhandled(std::exception_ptr failure)
{
	Write({.severity = LogSeverity::Exception, .message = MessageOf(failure), .exception = failure});
}

void EngineLog::SetTerminalThreshold(std::optional<LogSeverity> severity)
{
	State().terminalThreshold = severity;
}

EngineLog::Listener::Listener(std::function<void(const LogEntry&)> callback) : callback(std::move(callback))
{
	State().listeners.push_back(this);
}

EngineLog::Listener::~Listener()
{
	std::erase(State().listeners, this);
}

std::string MessageOf(std::exception_ptr failure)
{
	// Rethrowing a null pointer is undefined, so no failure gives an empty text.
	if (!failure)
		return {};
	try {
		std::rethrow_exception(failure);
	} catch (const std::exception& error) {
		return error.what();
	} catch (...) {
		return "An unknown failure";
	}
}
