#pragma once

#include "simbridge/protocol/server_logging.h"

#include <algorithm>
#include <vector>

// Collects the lines of the match server's log for as long as it lives.
class ServerLog {
public:
	ServerLog()
	{
		ServerLogging::SetSink([this](const std::string& line) { lines.push_back(line); });
	}
	ServerLog(const ServerLog&) = delete;
	~ServerLog() { ServerLogging::SetSink({}); }

	// How many lines contain the text.
	ptrdiff_t Count(std::string_view text) const
	{
		return std::ranges::count_if(lines, [&](const std::string& line) { return line.find(text) != line.npos; });
	}

	std::vector<std::string> lines;
};
