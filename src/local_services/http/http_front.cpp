#include "local_services/http/http_front.h"

#include "local_services/http/connections.h"

#include <fmt/core.h>

namespace Local {
namespace {

// How soon a caller who has gone is noticed.
constexpr auto kHeartbeat = 250ms;

// The game uses an idle connection again within two seconds.
constexpr time_t kIdleSeconds = 3;
constexpr size_t kMostRequestsOnAConnection = 10'000;

// The same for one that is in the middle of something when the server stops.
constexpr auto kLongestFarewell = 3s;

// With the character set named, the library does not compress it, which would hold the heartbeats back.
constexpr const char* kJson = "application/json; charset=utf-8";

void SendReply(const WebResponse& reply, httplib::Response& response)
{
	response.status = reply.status;
	for (const auto& [name, value] : reply.headers)
		response.set_header(name, value);
	response.body = reply.body;
}

// The library tells of a lost connection only when something is written. So a reply that takes long begins with blanks, which
// JSON allows. Its status is known: whatever is held open is answered with 200.
void SendWhenReady(std::shared_future<WebResponse> reply, std::weak_ptr<Exchange> exchange, httplib::Response& response)
{
	const auto provide = [reply](size_t, httplib::DataSink& sink) {
		if (reply.wait_for(kHeartbeat) != std::future_status::ready)
			return sink.write(" ", 1);
		const std::string& body = reply.get().body;
		if (body.empty() || !sink.write(body.data(), body.size()))
			return false;
		sink.done();
		return true;
	};
	response.status = 200;
	response.set_chunked_content_provider(kJson, provide, [exchange](bool) {
		if (const auto unanswered = exchange.lock())
			unanswered->callerGone = true;
	});
}

void Forward(Inbox& inbox, const httplib::Request& request, std::string body, httplib::Response& response)
{
	auto exchange = std::make_shared<Exchange>();
	exchange->request = {.method = request.method, .url = request.path, .body = std::move(body)};
	exchange->peer = request.remote_addr;
	try {
		for (const auto& [name, value] : request.headers)
			exchange->request.headers.Set(name, value);
	} catch (const std::invalid_argument&) {
		return SendReply({.status = 400}, response);
	}

	const std::shared_future<WebResponse> reply = exchange->reply.get_future();
	if (!inbox.Add(exchange))
		SendReply({.status = 503}, response);
	else if (request.method == "POST" && reply.wait_for(kHeartbeat) != std::future_status::ready)
		SendWhenReady(reply, exchange, response);
	else
		SendReply(reply.get(), response);
}

// Counts what arrives, since a declared length says nothing of a chunked or compressed body.
void ForwardWithBody(
	Inbox& inbox, const httplib::Request& request, httplib::Response& response, const httplib::ContentReader& read)
{
	std::string body;
	const auto append = [&](const char* data, size_t size) { return body.append(data, size).size() <= HttpFront::kLargestBody; };
	if (read(append))
		Forward(inbox, request, std::move(body), response);
	else
		SendReply({.status = 413, .headers = {{"Connection", "close"}}}, response);
}

// Turns away, before any body is read, what the game never sends.
httplib::Server::HandlerResponse Screen(const httplib::Request& request, httplib::Response& response)
{
	// One line of ranges could ask for a document thousands of times over.
	const_cast<httplib::Request&>(request).ranges.clear();

	if (request.method == "POST" && !request.is_multipart_form_data())
		return httplib::Server::HandlerResponse::Unhandled;
	if (request.method == "GET" || request.method == "HEAD") {
		// Nobody reads a body here, and it must not be taken for the next request.
		if (request.has_header("Content-Length") || request.has_header("Transfer-Encoding"))
			response.set_header("Connection", "close");
		return httplib::Server::HandlerResponse::Unhandled;
	}
	SendReply({.status = 404, .headers = {{"Connection", "close"}}}, response);
	return httplib::Server::HandlerResponse::Handled;
}

uint16_t Bind(httplib::Server& server, const ListenOptions& options)
{
	// The library's own choice would let a second server share the port.
	const auto listening = std::make_shared<int>(-1);
	server.set_socket_options([listening](int socket) {
		const int yes = 1;
		setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
		*listening = socket;
	});

	int port = options.port;
	if (port == 0)
		port = server.bind_to_any_port(options.address);
	else if (!server.bind_to_port(options.address, port))
		port = -1;
	if (port < 0)
		ThrowSystemError(fmt::format("Cannot listen on port {} of {}", options.port, options.address));

	// The library lets only five connections queue.
	listen(*listening, SOMAXCONN);
	return static_cast<uint16_t>(port);
}

} // namespace

HttpFront::HttpFront(const ListenOptions& options)
	: certificate(options.certificate.empty() ? nullptr : std::make_unique<Certificate>(options.certificate, options.privateKey)),
	  connections(std::make_unique<Connections>(kMostConnections)),
	  server(std::make_unique<GuardedServer>(kLargestBody, *connections, kMostConnections, certificate.get()))
{
	server->set_tcp_nodelay(true);
	server->set_keep_alive_timeout(kIdleSeconds);
	server->set_keep_alive_max_count(kMostRequestsOnAConnection);
	server->set_payload_max_length(kLargestBody);
	server->set_pre_routing_handler(Screen);
	server->Get(
		".*", [this](const httplib::Request& request, httplib::Response& response) { Forward(inbox, request, {}, response); });
	server->Post(".*", httplib::Server::HandlerWithContentReader(std::bind_front(ForwardWithBody, std::ref(inbox))));

	port = Bind(*server, options);
	accepting = std::async(std::launch::async, [this] { server->Accept(); });
}

HttpFront::~HttpFront()
{
	for (const auto& exchange : inbox.Close())
		exchange->reply.set_value({.status = 503});
	server->EndAccepting();
	connections->EndWithin(kLongestFarewell);
	while (accepting.wait_for(kHeartbeat) != std::future_status::ready)
		connections->CutOverdue();
}

void HttpFront::Step()
{
	connections->CutOverdue();
	if (certificate)
		certificate->Follow();
}

} // namespace Local
