/*
 * Checks what the web client writes and how it treats replies, from proper ones to broken, late or
 * missing ones. A test starts a request, takes it from the listener with TakeRequest, which leaves
 * the accepted connection in peer, and then replies through Answer or peer itself. Two tests stand
 * apart from this exchange: one uses a TLS server on a thread of its own, the other puts an
 * in-process transport in place of the network.
 */
#include "engine/net/sockets.h"
#include "engine/net/web.h"
#include "engine/system/byte_text.h"
#include "support/self_signed.h"
#include "support/support.h"

#include <gmock/gmock.h>
#include <httplib.h>
#include <openssl/x509.h>

using testing::HasSubstr;

namespace {

// The test plays the server on a bare socket, to see the very bytes and to answer as no proper server would.
class WebOverTheWire : public testing::Test {
protected:
	// Keeps a proxy named in the environment from taking the requests meant for the test's own
	// listener.
	WebOverTheWire() { setenv("no_proxy", "127.0.0.1", 1); }

	std::string Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(listener.Port()) + path; }

	// Accepts a new connection into peer and reads until the text ends as told. A request with a
	// body needs that body as the ending, or reading could stop after the headers. Used twice in a
	// test, it also proves that the second request came over another connection.
	std::string TakeRequest(std::string_view ending = "\r\n\r\n")
	{
		Bytes request;
		EXPECT_TRUE(PollUntil([&] { return (peer = listener.Accept()) != nullptr; }));
		EXPECT_TRUE(PollUntil([&] { return peer->Receive(request), AsText(request).ends_with(ending); }));
		return std::string(AsText(request));
	}

	// The last header comes without its line break, which is added here: "302 Found\r\nLocation:
	// /new" is enough. The reply names no length by itself, so closing the connection is what ends
	// the body.
	void Answer(const std::string& statusAndHeaders, const std::string& body = {})
	{
		peer->Send(AsBytes("HTTP/1.1 " + statusAndHeaders + "\r\nConnection: close\r\n\r\n" + body));
		peer->Close();
	}

	bool ClientHangsUp()
	{
		Bytes ignored;
		return PollUntil([&] { return peer->Receive(ignored) == 0 && !peer->IsConnected(); });
	}

	TcpListener listener;
	std::shared_ptr<TcpConnection> peer;
};

TEST_F(WebOverTheWire, SendsHeadersInOrderAndHandsOverAnyStatus)
{
	// The length is given because a plain literal would end at the null byte.
	const std::string body("a\0b", 3);
	// Names are compared without regard to case. "ZETA" replaces the value of "zeta" but keeps its
	// place and spelling, so "zeta: 2" is still written first.
	const auto task = Web::Send({"POST", Url("/path?q=1"), {{"zeta", "1"}, {"alpha", ""}, {"ZETA", "2"}, {"mid", "3"}}, body});
	const std::string request = TakeRequest(body);
	EXPECT_THAT(request, testing::StartsWith("POST /path?q=1 HTTP/1.1\r\n"));
	EXPECT_THAT(request, HasSubstr("\r\nzeta: 2\r\nalpha:\r\nmid: 3\r\n"));

	// The two Via lines differ in case and are still joined in order, as "a, b".
	Answer("503 Busy\r\nETag: \"x\"\r\nVia: a\r\nEmpty:\r\nvia: b", "later");
	const WebResponse response = Finish(task);
	EXPECT_EQ(response.status, 503);
	EXPECT_EQ(response.body, "later");
	EXPECT_EQ(response.headers.Get("etag"), "\"x\"");
	EXPECT_EQ(response.headers.Get("Via"), "a, b");
	EXPECT_EQ(response.headers.Get("Empty"), "");
}

TEST_F(WebOverTheWire, OnlyGetFollowsARedirection)
{
	const auto get = Web::Send({.url = Url("/old")});
	TakeRequest();
	Answer("302 Found\r\nLocation: /new");
	// Answer has closed the first connection, so the redirected request is awaited on a new one.
	EXPECT_THAT(TakeRequest(), HasSubstr("GET /new"));
	Answer("200 OK", "here");
	EXPECT_EQ(Finish(get).body, "here");

	// Even 307, which by the HTTP standard keeps the method, is handed to the caller and not
	// followed.
	const auto post = Web::Send({"POST", Url("/old")});
	TakeRequest();
	Answer("307 Elsewhere\r\nLocation: /new");
	EXPECT_EQ(Finish(post).status, 307);
}

TEST_F(WebOverTheWire, WhatMayBeRepeatedIsSentAgainWhenAKeptConnectionDies)
{
	// GET is repeated without being marked; POST needs mayRepeat, as sending it twice could act
	// twice.
	for (const auto& [method, body, mayRepeat] : {std::tuple("GET", "", false), std::tuple("POST", "a claim", true)}) {
		const WebRequest request = {.method = method, .url = Url("/"), .body = body, .mayRepeat = mayRepeat};
		const std::string ending = std::string("\r\n\r\n") + body;
		const auto first = Web::Send(request);
		TakeRequest(ending);
		// The length ends this reply without closing, so the client can keep the connection for
		// the second request.
		peer->Send(AsBytes("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"));
		EXPECT_EQ(Finish(first).status, 200);

		const auto second = Web::Send(request);
		Bytes received;
		// Reads from the same peer without accepting, which proves that the connection was used
		// again. Closing it unanswered then forces the client to repeat on a new one, which
		// TakeRequest accepts.
		EXPECT_TRUE(PollUntil([&] { return peer->Receive(received), AsText(received).ends_with(ending); })) << method;
		peer->Close();
		EXPECT_THAT(TakeRequest(ending), testing::StartsWith(method));
		Answer("200 OK");
		EXPECT_EQ(Finish(second).status, 200);
	}
}

TEST_F(WebOverTheWire, WhatMustNotBeRepeatedGoesOverANewConnection)
{
	const WebRequest request = {.method = "POST", .url = Url("/"), .body = "a new account"};
	const auto first = Web::Send(request);
	TakeRequest(request.body);
	peer->Send(AsBytes("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"));
	EXPECT_EQ(Finish(first).status, 200);

	// Holds the first connection, because TakeRequest replaces peer. It is thus still open when
	// the second request chooses a new one.
	const auto kept = peer;
	const auto second = Web::Send(request);
	TakeRequest(request.body);
	peer->Close();
	EXPECT_FALSE(Finish(second).HasReply());
	// No further connection waits, so the unanswered request was not sent again.
	EXPECT_FALSE(listener.Accept());
}

TEST_F(WebOverTheWire, WhatIsNoWholeHttpReplyIsNoReply)
{
	const auto cut = Web::Send({.url = Url("/")});
	TakeRequest();
	// Ten bytes are promised and four come, so even the part that arrived is withheld from the
	// response.
	Answer("200 OK\r\nContent-Length: 10", "half");

	const TemporaryFolder folder;
	const auto local = Web::Send({.url = "file://" + folder.Write("secret", "text")});
	const auto refused = Web::Send({.url = "http://127.0.0.1:" + std::to_string(TcpListener().Port())});
	for (const auto& task : {cut, local, refused}) {
		const WebResponse response = Finish(task);
		EXPECT_FALSE(response.HasReply());
		EXPECT_NE(response.error, "");
		EXPECT_EQ(response.body, "");
	}
}

TEST_F(WebOverTheWire, ATimeOutOrAnAbortHangsUp)
{
	const auto slow = Web::Send({.url = Url("/"), .timeout = 10s});
	TakeRequest();
	// Nine of the ten seconds must not end the request; the tenth must.
	StepFor(9s, 1s);
	EXPECT_FALSE(slow.IsDone());
	StepFor(1s, 1s);
	EXPECT_EQ(slow.Result().error, "Request timeout");
	EXPECT_TRUE(ClientHangsUp());

	const CancellationSource source;
	const auto aborted = Web::Send({.url = Url("/")}, source.Token());
	TakeRequest();
	source.Cancel();
	EXPECT_THROW(Finish(aborted), TaskCancelled);
	EXPECT_TRUE(ClientHangsUp());
}

TEST_F(WebOverTheWire, AReplyAfterMinutesCountsOnlyForWhatMayTakeSoLong)
{
	// The reply comes after 255 seconds, 45 short of the five minutes allowed in the first round.
	// In the second no time is given, and the late reply leaves the status at 0.
	for (const auto& [timeout, status] : {std::pair(TimeSpan(5min), 200), std::pair(TimeSpan(), 0)}) {
		const auto search = Web::Send({"POST", Url("/"), {}, "a search", timeout, true});
		TakeRequest("a search");
		StepFor(255s, 1s);
		Answer("200 OK");
		EXPECT_EQ(Finish(search).status, status);
	}
}

TEST_F(WebOverTheWire, ASelfSignedCertificateIsRefused)
{
	const auto [key, certificate] = SelfSigned();

	httplib::SSLServer server(certificate.get(), key.get());
	const int port = server.bind_to_any_port("127.0.0.1");
	// Declared after the server, so the thread is joined before the server it uses is destroyed.
	const std::jthread serving([&] { server.listen_after_bind(); });

	// Stopping a server that does not run yet does nothing, and its thread would never end.
	PollUntil([&] { return server.is_running(); });
	const auto request = Web::Send({.url = "https://127.0.0.1:" + std::to_string(port)});
	// The result is read only after stop(): an exception before that would leave the join waiting.
	PollUntil([&] { return request.IsDone(); });
	server.stop();

	const WebResponse response = request.Result();
	EXPECT_FALSE(response.HasReply());
	// The dot accepts both "self-signed" and "self signed".
	EXPECT_THAT(response.error, testing::ContainsRegex("self.signed certificate"));
}

TEST(Web, ATransportAnswersInProcessButNeverInsideTheCall)
{
	struct Echo : WebTransport {
		Task<WebResponse> Send(WebRequest request, CancellationToken) override
		{
			// An exception thrown inside a transport has to reach the caller as the error of a
			// response, like a failure of the network.
			if (request.body.empty())
				throw std::runtime_error("nothing to say");
			return TaskFromResult(WebResponse{.status = 200, .body = request.body});
		}
	};
	Web::SetTransport(std::make_shared<Echo>());

	// Bytes are escaped one by one: "é" is C3 A9 in UTF-8 and gives two escapes. A space becomes
	// %20, not a plus sign, while "-" and "~" stay.
	const auto echoed = Web::Send({.body = Web::EncodeForm({{"a b", "é&="}, {"c", "-~"}})});
	EXPECT_FALSE(echoed.IsDone());
	EXPECT_EQ(Finish(echoed).body, "a%20b=%C3%A9%26%3D&c=-~");
	EXPECT_EQ(Finish(Web::Send({})).error, "nothing to say");
}

TEST(Web, AHeaderCannotSmuggleInAnother)
{
	// A line break in a name or value would begin another header line, so Set refuses it in both.
	EXPECT_THROW(HttpHeaders().Set("name", "a\r\nadmin: yes"), std::invalid_argument);
	EXPECT_THROW(HttpHeaders().Set("admin: yes\nname", "a"), std::invalid_argument);
}

} // namespace
