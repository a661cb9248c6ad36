/*
 * Passes web requests to the local services and lets a test disturb them on the way. Send notes
 * each call, finds a response, and only then breaks, holds or loses the reply, so a request that
 * reached the services has taken effect even if the caller sees a failure. The other methods
 * change the lists and answers that Send consults.
 */
#include "support/local_services/test_wire.h"

#include "local_services/envelopes.h"
#include "local_services/local_services.h"

#include <algorithm>

using namespace Local;

WebResponse TestWire::Signed(const std::string& data)
{
	return {.status = 200, .body = Envelopes::Signed(data)};
}

Task<WebResponse> TestWire::Send(WebRequest request, CancellationToken abandoned)
{
	Call call = {.request = request, .path = LocalServices::PathOf(request.url), .data = request.body};
	if (const Json envelope = Json::parse(request.body, nullptr, false); envelope.contains("sig") && envelope.contains("data"))
		call.data = envelope["data"];
	// Noted before the offline check, so calls made while offline count too.
	calls.push_back(call);
	if (offline)
		co_return WebResponse::NoReply("no route");

	// The interceptor goes before the fixed answers, and the services are asked only if neither
	// responds.
	std::optional<WebResponse> response = intercept ? intercept(call) : std::nullopt;
	if (!response && answers.contains(call.path))
		response = *answers.Find(call.path);
	if (!response)
		response = co_await services->Handle(request, abandoned);

	if (call.path == breaksAt) {
		// Cleared so that it happens once; offline stays set until the test resets it.
		breaksAt.clear();
		offline = true;
		co_return WebResponse::NoReply("connection lost");
	}
	if (std::ranges::count(holding, call.path) > 0) {
		++held;
		co_await released.GetTask();
	}
	// Looked up after the wait, so Mend can still rescue a held reply.
	co_return std::ranges::count(losing, call.path) > 0 ? WebResponse::NoReply("connection lost") : *response;
}

int TestWire::CountOf(std::string_view path) const
{
	return std::ranges::count(calls, path, &Call::path);
}

void TestWire::Refuse(const std::string& path, const std::string& code)
{
	const Routes::Route* route = services->routes->Find(path);
	if (!route)
		throw std::invalid_argument("The services have no path " + path);
	Answer(path, Envelopes::Seal(route->service, Refusal(code)));
}

void TestWire::Fail(const std::string& path)
{
	Answer(path, WebResponse::NoReply("no route"));
}

void TestWire::Answer(const std::string& path, WebResponse response)
{
	answers[path] = std::move(response);
}

void TestWire::Mend()
{
	answers = {};
	losing.clear();
}

void TestWire::Release()
{
	holding.clear();
	held = 0;
	// A fresh source is in place before the waiting replies resume, so a Hold made by resumed code
	// waits for the next Release.
	std::exchange(released, {}).SetResult();
}
