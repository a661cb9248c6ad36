#pragma once

#include "engine/net/web.h"

class LocalServices;

// Lies between Web::Send and the real services, where a test can watch requests, answer them itself, hold them or lose them.
// Paths have no leading slash.
class TestWire : public WebTransport, public KeptByTasks {
public:
	struct Call {
		WebRequest request;
		std::string path;

		// The request's own JSON, out of its envelope. Empty for a document.
		std::string data;
	};

	// A reply of the account service, rightly signed.
	static WebResponse Signed(const std::string& data);

	Task<WebResponse> Send(WebRequest request, CancellationToken abandoned) override;

	int CountOf(std::string_view path) const;

	// Until Mend, requests for the path do not reach the services: they are refused with the code, in the path's own envelope,
	// or get no reply, or this one.
	void Refuse(const std::string& path, const std::string& code);
	void Fail(const std::string& path);
	void Answer(const std::string& path, WebResponse response);

	// Until Mend, requests for the path take effect, but their replies are lost.
	void LoseReplies(const std::string& path) { losing.push_back(path); }
	void Mend();

	// Requests for the path take effect at once, but their replies wait for Release, which also ends the holding.
	void Hold(const std::string& path) { holding.push_back(path); }
	void Release();

	// Later replies overtake those that are waiting.
	void StopHolding() { holding.clear(); }

	// Asked first; nothing leaves the request to the services.
	std::function<std::optional<WebResponse>(const Call&)> intercept;

	bool offline = false;

	// The next request for this path takes effect, but goes offline with its reply.
	std::string breaksAt;
	std::vector<Call> calls;

	// How many replies are waiting for Release.
	int held = 0;

	std::shared_ptr<LocalServices> services;

private:
	OrderedMap<std::string, WebResponse> answers;
	std::vector<std::string> losing;
	std::vector<std::string> holding;
	TaskCompletionSource<> released;
};
