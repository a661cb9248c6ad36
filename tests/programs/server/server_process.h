#pragma once

#include "support/local_services/local_services_test.h"

#include <cstdio>
#include <sys/types.h>

// Stops the test's services, so that a real server can take their folder over. That goes by the real clock, on which nobody shall
// have been away for months.
void HandOver(LocalServices& services);

// The real server program, running. It is killed if it is still there when this goes.
class ServerProcess {
public:
	// Returns when the program has printed its first line, or has ended. Its standard error can go to another file than that of
	// Errors.
	explicit ServerProcess(std::vector<std::string> arguments, std::string errorFile = {});
	ServerProcess(const ServerProcess&) = delete;
	~ServerProcess();

	// Sends the signal unless it is zero, and waits for the end. Gives the exit code, or minus the signal that ended it.
	int End(int signal = 0);

	// What it has written to standard error.
	std::string Errors() const;

	// Over a connection of its own, from any thread. Without a reply, the status is zero.
	ServiceReply Ask(
		const TestAccount& account, const std::string& path, const Json& body = Json::object(), bool isGame = false) const;
	TestAccount SignUp(const std::string& name) const;

	// The first line, without its end.
	std::string address;

private:
	const TemporaryFolder logs;
	pid_t process = 0;
};
