#include "vessa/net/http_request_factory.h"

#include "engine/core/global_state.h"
#include "engine/net/web.h"
#include "vessa/api_options.h"

#include <fmt/core.h>

#include <algorithm>

namespace Vessa {
namespace {

std::string DefaultUserAgent()
{
	return std::string("Vessa-Corvex-") + kVersion;
}

const GlobalState reset([] { Net::Config::USER_AGENT = DefaultUserAgent(); });

void SetMediaType(WebRequest& request, std::string_view header, ContentEncoding encoding)
{
	if (encoding != ContentEncoding::ANY)
		request.headers.Set(header, encoding == ContentEncoding::JSON ? "application/json" : "text/plain");
}

WebRequest MakeRequest(const char* method, const std::string& url, const MaybeText& etag = {})
{
	WebRequest request = {.method = method, .url = url, .headers = {{"User-Agent", Net::Config::USER_AGENT}}};
	if (etag)
		request.headers.Set("If-None-Match", *etag);
	return request;
}

} // namespace

std::string Net::Config::USER_AGENT = DefaultUserAgent();

void HttpRequestFactory::SetUp(ContentEncoding request, ContentEncoding response, TimeSpan timeout)
{
	requestEncoding = request;
	responseEncoding = response;
	if (timeout != 0s)
		defaultTimeout = timeout;
}

Task<HttpResponse> HttpRequestFactory::Get(const std::string& url, const MaybeText& etag)
{
	WebRequest request = MakeRequest("GET", url, etag);
	SetMediaType(request, "Accept", responseEncoding);
	return SendAndMonitor(std::move(request));
}

Task<HttpResponse> HttpRequestFactory::Head(const std::string& url, const MaybeText& etag)
{
	return SendAndMonitor(MakeRequest("HEAD", url, etag));
}

Task<HttpResponse> HttpRequestFactory::Post(const std::string& url, const std::string& data, bool mayRepeat)
{
	WebRequest request = MakeRequest("POST", url);
	SetMediaType(request, "Content-Type", requestEncoding);
	SetMediaType(request, "Accept", responseEncoding);
	request.body = data;
	request.mayRepeat = mayRepeat;
	return SendAndMonitor(std::move(request));
}

Task<HttpResponse> HttpRequestFactory::SendAndMonitor(WebRequest request)
{
	try {
		HttpResponse response = co_await Send(std::move(request));
		if (OnRequestStatusUpdate)
			OnRequestStatusUpdate(nullptr);
		co_return response;
	} catch (const NetworkException& failure) {
		if (OnRequestStatusUpdate)
			OnRequestStatusUpdate(&failure);
		throw;
	}
}

Task<HttpResponse> HttpRequestFactory::Send(WebRequest request)
{
	const std::string url = request.url;
	if (IsDisabled)
		throw ApiDisabledException(url);

	// To the engine, no time at all means no limit.
	const TimeSpan timeout = request.timeout = std::max(TimeoutForNextRequest(), TimeSpan(1));
	customTimeout.reset();

	const TimeSpan start = Clock::RealTimeSpan();
	WebResponse response = co_await Web::Send(std::move(request));
	if (!response.HasReply() && Clock::RealTimeSpan() - start >= timeout)
		throw NetworkException(url, "Timeout");
	if (!response.HasReply())
		throw NetworkException(url, fmt::format("(response code {}) {}", response.status, response.error));

	MaybeText etag = response.headers.Get("ETag");
	if (etag && etag->starts_with("W/"))
		etag->erase(0, 2);
	co_return HttpResponse{response.status, std::move(etag), std::move(response.body)};
}

} // namespace Vessa
