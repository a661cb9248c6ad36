#include "local_services/http/http_listener.h"

#include "local_services/routes.h"
#include "support/local_services/local_services_test.h"

#include <fmt/core.h>

using namespace Local;

namespace {

// Has a path whose requests are held open until the test lets them go.
class HttpListenerTest : public LocalServicesTest {
protected:
	HttpListenerTest()
	{
		Web::SetTransport(nullptr);
		Services().routes->AddWaiting(
			Service::Account, "test/hold", std::bind_front(&HttpListenerTest::Hold, this), {.access = Access::Anyone});
	}

	Task<Json> Hold(Call call)
	{
		++held;
		while (!released && !call.IsAbandoned())
			co_await NextFrame();
		--held;
		co_return released ? Json{{"peer", call.peer}} : throw Refusal("ABANDONED");
	}

	Task<WebResponse> Send(CancellationToken abort = {})
	{
		WebRequest request = ServiceReply::Seal(false, {}, "test/hold", "{}");
		request.url = fmt::format("http://127.0.0.1:{}{}", listener->Port(), request.url);
		request.headers.Set("Content-Type", "application/json");
		return Web::Send(request, abort);
	}

	bool ServeUntil(const std::function<bool()>& condition, TimeSpan limit = 20s)
	{
		for (const TimeSpan end = Clock::RealTimeSpan() + limit; !condition() && Clock::RealTimeSpan() < end;)
			listener->ServeFrame();
		return condition();
	}

	int held = 0;
	bool released = false;
	std::optional<HttpListener> listener{std::in_place, wire->services, ListenOptions()};
};

} // namespace

TEST_F(HttpListenerTest, AHeldRequestEndsWhenItsCallerHangsUpAndIsAnsweredOtherwise)
{
	const CancellationSource impatience;
	const Task<WebResponse> patient = Send();
	Send(impatience.Token()).IgnoreFailure();
	ASSERT_TRUE(ServeUntil([&] { return held == 2; }));

	impatience.Cancel();
	ASSERT_TRUE(ServeUntil([&] { return held == 1; }));

	released = true;
	ASSERT_TRUE(ServeUntil([&] { return patient.IsDone(); }));
	EXPECT_EQ(ServiceReply::Open(false, patient.Result()).data["peer"], "127.0.0.1");
}

TEST_F(HttpListenerTest, AStopAnswersWhatIsHeld)
{
	const Task<WebResponse> reply = Send();
	ASSERT_TRUE(ServeUntil([&] { return held == 1; }));
	listener.reset();
	EXPECT_EQ(ServiceReply::Open(false, Finish(reply)).error, "ABANDONED");
}
