#pragma once

#include "engine/core/task.h"
#include "vessa/errors/errors.h"

struct WebRequest;

namespace Vessa {

enum class ContentEncoding { ANY, TEXT, JSON };

struct HttpResponse {
	int statusCode = 0;
	MaybeText etag;
	std::string data;
};

namespace Net::Config {

// The game puts its own name here when it starts.
extern std::string USER_AGENT;

} // namespace Net::Config

// Carries the client's requests through Web::Send. Every status is an answer; only a missing reply is a NetworkException.
class HttpRequestFactory : public KeptByTasks {
public:
	static constexpr TimeSpan kDefaultTimeout = 10s;

	virtual ~HttpRequestFactory() = default;

	// A time-out of zero keeps the present one. Compressed replies are always accepted.
	void SetUp(ContentEncoding request, ContentEncoding response, TimeSpan timeout = {});

	virtual Task<HttpResponse> Get(const std::string& url, const MaybeText& etag = {});
	virtual Task<HttpResponse> Head(const std::string& url, const MaybeText& etag = {});
	virtual Task<HttpResponse> Post(const std::string& url, const std::string& data, bool mayRepeat = false);

	// A time-out that is set serves one request, whichever starts next.
	TimeSpan TimeoutForNextRequest() const { return customTimeout.value_or(defaultTimeout); }
	void SetTimeoutForNextRequest(TimeSpan timeout) { customTimeout = timeout; }

	// While set, every request fails with ApiDisabledException.
	bool IsDisabled = false;

	// Hears how each request ended: with its failure, or with null.
	std::function<void(const NetworkException*)> OnRequestStatusUpdate;

private:
	Task<HttpResponse> SendAndMonitor(WebRequest request);
	Task<HttpResponse> Send(WebRequest request);

	ContentEncoding requestEncoding = ContentEncoding::ANY;
	ContentEncoding responseEncoding = ContentEncoding::ANY;
	TimeSpan defaultTimeout = kDefaultTimeout;
	std::optional<TimeSpan> customTimeout;
};

// On this platform the engine's web request is the only HTTP client.
using EngineHttpRequestFactory = HttpRequestFactory;
using PlatformHttpRequestFactory = HttpRequestFactory;

} // namespace Vessa
