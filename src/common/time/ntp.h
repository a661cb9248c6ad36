#pragma once

#include "engine/core/task.h"

#include <string>

// A minimal client of the simple network time protocol (RFC 4330): one attempt, and no allowance for the time that the
// reply took.
namespace NTP {

struct Server {
	std::string host = "pool.ntp.org";
	uint16_t port = 123;
};

// The one that is asked unless the caller names another; a setting.
Server& DefaultServer();

// Fails with SocketError. The timeout bounds finding the server; the reply is given three seconds.
Task<DateTime> RefreshNetworkTimeAsync(Server ntpServer = DefaultServer(), std::optional<TimeSpan> timeout = {});

} // namespace NTP
