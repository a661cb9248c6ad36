/*
 * Carries a request to the service and gives back the data of its reply. Post serialises the
 * members and starts a coroutine that signs and posts them, checks the reply, and renews the
 * session and tries again when it has expired. The coroutine holds its own texts and a share of
 * the connection, so it needs nothing from the endpoint. Failures leave it as exceptions.
 */
#include "vessa/endpoints/endpoint.h"

#include "engine/net/web.h"

#include <fmt/ranges.h>

namespace Vessa {
namespace {

// Two refreshes allow three rounds: when the third also finds the session expired, the request is
// given up.
constexpr int kSessionRefreshLimit = 2;

Response ReadEnvelope(const std::string& url, const HttpResponse& reply)
{
	// The service reports its errors under either status.
	if (reply.statusCode != 200 && reply.statusCode != 500)
		throw NetworkException(url, reply.statusCode == 0 ? "unknown" : fmt::format("status {}", reply.statusCode));
	try {
		return JsonValue::Parse(reply.data).As<Response>();
	} catch (const JsonError& error) {
		throw InvalidResponseException(url, error.what());
	}
}

std::string DataOf(const std::string& url, const HttpResponse& reply, const Authority& authority)
{
	// Data is handed on only after the error, the presence of data and the signature have been
	// checked, in this order. An error reply therefore needs no data.
	const Response response = ReadEnvelope(url, reply);
	if (response.error)
		ThrowServiceError(url, *response.error);
	if (!response.data)
		throw InvalidResponseException(url, "response had no data");
	if (!authority.Validate(response))
		throw InvalidResponseException(url, "response had invalid signature");
	return *response.data;
}

Task<std::string> SendRequestAndParseResponse(
	std::shared_ptr<Connection> connection, std::string url, std::string data, TimeSpan timeout, WithoutReply withoutReply)
{
	HttpRequestFactory& transport = *connection->options.httpRequestFactory;

	// A request stays with the session that it began under, whoever signs in meanwhile.
	const Authority authority = connection->authority;
	for (int refreshes = 0;; ++refreshes) {
		if (timeout > 0s)
			transport.SetTimeoutForNextRequest(timeout);

		// The service knows a repetition by its session, among other things.
		const std::string session = authority.session->Token();
		// Signed anew in each round, because a refresh may have changed the session.
		const WebRequest request = {.url = url, .body = ToJsonText(authority.Authorise(data)), .mayRepeat = !session.empty()};
		HttpResponse reply;
		const auto post = [&](const WebRequest& sent) -> Task<> {
			reply = co_await transport.Post(sent.url, sent.body, sent.mayRepeat);
		};
		// An expired session leaves through its empty handler to the refresh below, since a
		// handler cannot contain co_await. An invalid one skips the refresh and is rejected at
		// once.
		try {
			co_await UntilAnswered(url + session + data, request, post, withoutReply);
			co_return DataOf(url, reply, authority);
		} catch (const TemporarySessionExpiredException&) {
		} catch (const InvalidSessionException&) {
			break;
		}
		if (refreshes == kSessionRefreshLimit || !co_await authority.session->Refresh())
			break;
	}
	authority.session->wasRejected = true;
	throw InvalidSessionException(url);
}

} // namespace

std::string Serialise(const Request& request)
{
	Texts members;
	for (const Member& member : request) {
		// Values are JSON already and are joined unchanged, so an empty one would break the
		// object.
		if (!member.json.empty())
			members.push_back(ToJsonText(std::string(member.name)) + ':' + member.json);
	}
	return fmt::format("{{{}}}", fmt::join(members, ","));
}

Member OnlyIf(bool condition, Member member)
{
	if (!condition)
		member.json.clear();
	return member;
}

Task<std::string> EndpointBase::Post(
	std::string_view path, const Request& request, TimeSpan timeout, WithoutReply withoutReply) const
{
	return SendRequestAndParseResponse(connection, UrlOf(path), Serialise(request), timeout, withoutReply);
}

std::string EndpointBase::PathForCaller(std::string_view family, std::string_view operation) const
{
	return fmt::format("/{}/{}{}", family, HasVessaAccount() ? "" : "anon/", operation);
}

std::string EndpointBase::UrlOf(std::string_view path) const
{
	return GetUriForVessa(connection->options.environment, path);
}

} // namespace Vessa
