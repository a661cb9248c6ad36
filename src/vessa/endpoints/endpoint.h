#pragma once

#include "vessa/transfer/attempts.h"
#include "vessa/transfer/authority.h"

namespace Vessa {

// One member of a request. Its value is anything that can be a field.
struct Member {
	template <class T>
	Member(const char* name, const T& value) : name(name), json(ToJsonText(value))
	{}
	Member(const char* name, const char* text) : Member(name, std::string(text)) {}
	Member(const char* name, TimeSpan duration) : Member(name, ToMilliseconds(duration)) {}

	const char* name;

	// Empty for a member that is left out.
	std::string json;
};

using Request = std::vector<Member>;

// One line of JSON, with the members in their order.
std::string Serialise(const Request& request);

Member OnlyIf(bool condition, Member member);

template <class T>
Member IfNotNull(const char* name, const std::optional<T>& value)
{
	return OnlyIf(value.has_value(), {name, value});
}

inline Member IfNotEmpty(const char* name, const Texts& items)
{
	return OnlyIf(!items.empty(), {name, items});
}

// What all endpoints of one Api share. The options always hold a transport.
struct Connection {
	ApiOptions options;
	Authority authority;
};

// The way to the service: signs a request, posts it, renews an expired session, and checks and reads the reply. An endpoint
// derives from it and adds a Call. Calls that are under way outlive their endpoint.
class EndpointBase {
public:
	explicit EndpointBase(std::shared_ptr<Connection> connection) : connection(std::move(connection)) {}

protected:
	// Turns the reply's data into the result. A JsonError from it becomes an InvalidResponseException.
	template <class T>
	using Receiver = std::function<T(const JsonValue& reply)>;

	// The reply's data as it came. A time-out of zero leaves the transport its own.
	Task<std::string> Post(std::string_view path, const Request& request = {}, TimeSpan timeout = {},
		WithoutReply withoutReply = WithoutReply::Fail) const;

	template <class T>
	Task<T> Send(std::string_view path, const Request& request, Receiver<T> receive, TimeSpan timeout = {}) const
	{
		return Receive<T>(UrlOf(path), Post(path, request, timeout), std::move(receive));
	}

	// For a request that pays, or tells what was paid.
	template <class T>
	Task<T> SendUntilAnswered(std::string_view path, const Request& request, Receiver<T> receive,
		WithoutReply withoutReply = WithoutReply::SendAgain) const
	{
		return Receive<T>(UrlOf(path), Post(path, request, {}, withoutReply), std::move(receive));
	}

	// The whole data as a T.
	template <class T>
	Task<T> Send(std::string_view path, const Request& request = {}) const
	{
		return Send<T>(path, request, &JsonValue::As<T>);
	}

	// One member of the data, or the default of T without it.
	template <class T>
	Task<T> Send(std::string_view path, const Request& request, const char* member) const
	{
		return Send<T>(path, request, [member](const JsonValue& reply) { return reply[member].As<T>(); });
	}

	// One member of the data, which must be there.
	template <class T>
	Task<T> SendFor(std::string_view path, const Request& request, const char* member) const
	{
		return Send<T>(path, request, [member](const JsonValue& reply) { return reply.Require(member).As<T>(); });
	}

	bool HasVessaAccount() const { return connection->authority.session->Exists(); }
	const std::string& NoVessaID() const { return connection->authority.noVessaID; }

	// "/family/operation", or "/family/anon/operation" while nobody is signed in.
	std::string PathForCaller(std::string_view family, std::string_view operation) const;

private:
	std::string UrlOf(std::string_view path) const;

	template <class T>
	static Task<T> Receive(std::string url, Task<std::string> data, Receiver<T> receive)
	{
		const std::string text = co_await data;
		try {
			co_return receive(JsonValue::Parse(text));
		} catch (const JsonError& error) {
			throw InvalidResponseException(url, error.what());
		}
	}

	std::shared_ptr<Connection> connection;
};

// For paths that have no class of their own. Gives the reply's data.
struct GenericEndpoint : EndpointBase {
	Task<std::string> Call(std::string_view path, const Request& request = {}) const { return Post(path, request); }
};

} // namespace Vessa
