#pragma once

#include "engine/core/ordered_map.h"
#include "engine/core/task.h"

#include <string>

// Header lines in the order in which they were first set. Names match in any case.
class HttpHeaders {
public:
	using Line = std::pair<std::string, std::string>;

	HttpHeaders() = default;
	HttpHeaders(std::initializer_list<Line> initial);

	// Throws std::invalid_argument for a name or value that would break out of its line.
	void Set(std::string_view name, std::string value);
	std::optional<std::string> Get(std::string_view name) const;

	auto begin() const { return lines.begin(); }
	auto end() const { return lines.end(); }

private:
	std::vector<Line> lines;
};

struct WebRequest {
	std::string method = "GET";
	std::string url;
	HttpHeaders headers;
	std::string body;

	// For the whole exchange, on the clock's real time. Zero waits as long as it takes.
	TimeSpan timeout = {};

	// The server knows a repetition, and does nothing twice.
	bool mayRepeat = false;
};

struct WebResponse {
	static WebResponse NoReply(std::string error) { return {.error = std::move(error)}; }

	bool HasReply() const { return status > 0; }
	bool IsSuccess() const { return status >= 200 && status < 300; }

	// Zero when no whole reply came; the error then says why.
	int status = 0;
	HttpHeaders headers;
	std::string body;
	std::string error;
};

// What carries a request to its server. The usual one is the network; local services and tests answer in process.
class WebTransport {
public:
	virtual ~WebTransport() = default;

	// The token is cancelled when nobody waits for the answer any more.
	virtual Task<WebResponse> Send(WebRequest request, CancellationToken abandoned) = 0;
};

namespace Web {

// Every outcome is a response, also a time-out or a missing network. Only an abort fails the task, with TaskCancelled.
// It never ends inside the call, whatever the transport.
Task<WebResponse> Send(WebRequest request, CancellationToken abort = {});

// Whether a request of Send still waits for its outcome.
bool IsBusy();

// Null returns to the network. A transport that answers only some hosts passes the rest on to NetworkTransport().
void SetTransport(std::shared_ptr<WebTransport> transport);

// HTTP and HTTPS with certificates checked, also against the file that SSL_CERT_FILE names. Only GET follows redirections.
std::shared_ptr<WebTransport> NetworkTransport();

// Percent-encodes all but letters, digits and "-._~".
std::string EscapeUrl(std::string_view text);

// "name=value&other=value", for a query or the body of a form.
std::string EncodeForm(const OrderedMap<std::string, std::string>& fields);

} // namespace Web
