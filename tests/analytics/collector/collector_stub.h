#pragma once

#include <httplib.h>
#include <mutex>
#include <thread>

// An event collector on the loopback address that keeps every request and answers as it is told.
class CollectorStub {
public:
	CollectorStub()
	{
		setenv("no_proxy", "127.0.0.1", 1);
		server.set_keep_alive_max_count(1);
		server.Post(".*", [this](const httplib::Request& request, httplib::Response& response) {
			const std::lock_guard lock(mutex);
			requests.push_back(request);
			response.status = status;
			response.body = body;
		});
		host = "http://127.0.0.1:" + std::to_string(server.bind_to_any_port("127.0.0.1"));
		serving = std::jthread([this] { server.listen_after_bind(); });
		while (!server.is_running())
			std::this_thread::yield();
	}

	~CollectorStub() { server.stop(); }

	void AnswerWith(int newStatus, std::string newBody = {})
	{
		const std::lock_guard lock(mutex);
		status = newStatus;
		body = std::move(newBody);
	}

	// Those that came since the last call.
	std::vector<httplib::Request> Take()
	{
		const std::lock_guard lock(mutex);
		return std::exchange(requests, {});
	}

	std::string host;

private:
	std::mutex mutex;
	std::vector<httplib::Request> requests;
	int status = 204;
	std::string body;

	httplib::Server server;
	std::jthread serving;
};
