#include "vessa/endpoints/endpoint.h"

#include "engine/core/global_state.h"
#include "vessa/transfer/unanswered_requests.h"

#include <fmt/ranges.h>

namespace Vessa {
namespace {

constexpr int kSessionRefreshLimit = 2;

// Their signed payloads.
UnansweredRequests<std::string> unanswered;
const GlobalState reset([] { unanswered.Clear(); });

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
	const Response response = ReadEnvelope(url, reply);
	if (response.error)
		ThrowServiceError(url, *response.error);
	if (!response.data)
		throw InvalidResponseException(url, "response had no data");
	if (!authority.Validate(response))
		throw InvalidResponseException(url, "response had invalid signature");
	return *response.data;
}

Task<HttpResponse> PostUntilAnswered(HttpRequestFactory& transport, const std::string& url, const std::string& data,
	const Authority& authority, WithoutReply withoutReply)
{
	const std::string session = authority.session->Token();
	const std::string wish = url + session + data;
	auto request = unanswered.Find(wish);
	if (!request)
		request = {ToJsonText(authority.Authorise(data))};

	// The service knows a repetition by its session, among other things.
	const auto post = [&] { return transport.Post(url, request->content, !session.empty()); };
	try {
		const HttpResponse reply = co_await UntilAnswered<HttpResponse>(post, withoutReply);
		unanswered.Forget(wish);
		co_return reply;
	} catch (const NetworkException&) {
		if (withoutReply == WithoutReply::Remember)
			unanswered.Keep(wish, *request);
		throw;
	}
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
		try {
			co_return DataOf(url, co_await PostUntilAnswered(transport, url, data, authority, withoutReply), authority);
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
