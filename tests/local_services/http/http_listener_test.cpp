#include "local_services/http/http_listener.h"

#include "engine/net/sockets.h"
#include "engine/system/byte_text.h"
#include "local_services/http/connections.h"
#include "local_services/routes.h"
#include "support/local_services/local_services_test.h"

#include <fmt/core.h>

using namespace Local;

namespace {

constexpr const char* kRequest = "GET / HTTP/1.1\r\n";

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

	bool ServeUntil(const std::function<bool()>& condition)
	{
		return PollUntil([&] { return listener->ServeFrame(), condition(); });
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

TEST_F(HttpListenerTest, WhatNobodyReadsIsCutOffAndNotTakenForOtherRequests)
{
	std::string endlessHeaders = kRequest;
	for (int line = 0; line < 1'000'000; ++line)
		endlessHeaders += "X: y\r\n";
	const std::string withBody = std::string(kRequest) + "Content-Length: 18\r\n\r\n" + kRequest + "\r\n";
	for (const std::string& request : {endlessHeaders, withBody}) {
		const auto caller = Finish(TcpConnection::Connect("127.0.0.1", listener->Port()));
		caller->Send(AsBytes(request));
		Bytes answer;
		EXPECT_TRUE(ServeUntil([&] { return caller->Receive(answer), !caller->IsConnected(); }));
		EXPECT_EQ(AsText(answer).find("HTTP/1.1", 1), std::string_view::npos);
	}
}

TEST_F(HttpListenerTest, AnsweredConnectionsMakeWayWhenThereAreMany)
{
	std::map<std::shared_ptr<TcpConnection>, Bytes> answers;
	while (answers.size() < HttpFront::kMostConnections / 2 + 50) {
		const auto caller = Finish(TcpConnection::Connect("127.0.0.1", listener->Port()));
		caller->Send(AsBytes(std::string(kRequest) + "\r\n"));
		answers[caller];
	}

	EXPECT_TRUE(ServeUntil([&] {
		return std::ranges::all_of(
			answers, [](auto& entry) { return entry.first->Receive(entry.second), !entry.second.empty(); });
	}));
	EXPECT_TRUE(std::ranges::any_of(
		answers, [](const auto& entry) { return AsText(entry.second).find("Connection: close") != std::string_view::npos; }));
}

TEST_F(HttpListenerTest, SilentConnectionsKeepNobodyWaiting)
{
	HttpFront front({});
	std::vector<std::shared_ptr<TcpConnection>> silent;
	while (silent.size() < HttpFront::kMostConnections + 50)
		silent.push_back(Finish(TcpConnection::Connect("127.0.0.1", front.Port())));
	const auto caller = Finish(TcpConnection::Connect("127.0.0.1", front.Port()));
	caller->Send(AsBytes(std::string(kRequest) + "\r\n"));
	Inbox::Exchanges taken;
	ASSERT_TRUE(PollUntil([&] { return !(taken = front.inbox.Take({})).empty(); }));
	taken[0]->reply.set_value({.status = 200});

	Bytes nothing;
	const auto isOpen = [&](const auto& connection) { return connection->Receive(nothing), connection->IsConnected(); };
	EXPECT_TRUE(std::ranges::all_of(silent, isOpen)) << "it had to wait until some were cut off";
	EXPECT_TRUE(PollUntil([&] { return front.Step(), std::ranges::none_of(silent, isOpen); }));
}

TEST_F(HttpListenerTest, AStopDoesNotWaitForWhoeverSendsAByteNowAndThen)
{
	const auto start = std::chrono::steady_clock::now();
	const auto slow = Finish(TcpConnection::Connect("127.0.0.1", listener->Port()));
	std::atomic<int> sent = 0;
	const std::jthread trickle([&](const std::stop_token& enough) {
		for (; !enough.stop_requested(); ++sent) {
			slow->Send(AsBytes(std::string_view("G")));
			std::this_thread::sleep_for(100ms);
		}
	});
	ServeUntil([&] { return sent > 5; });
	listener.reset();
	EXPECT_LT(std::chrono::steady_clock::now() - start, Connections::kPatience) << "it had the time that everybody has";
}

TEST_F(HttpListenerTest, AStopAnswersWhatIsHeld)
{
	const Task<WebResponse> reply = Send();
	ASSERT_TRUE(ServeUntil([&] { return held == 1; }));
	listener.reset();
	EXPECT_EQ(ServiceReply::Open(false, Finish(reply)).error, "ABANDONED");
}
