/*
 * Checks and stores header lines, carries out web requests through a transport, and escapes text
 * for URLs and forms. Web::Send starts Carry and then looks at it once a frame, until a reply, an
 * abort or the time limit ends the wait. Carry turns whatever the transport throws into a response
 * without a status. A shared counter of open exchanges answers IsBusy.
 */
#include "engine/net/web.h"

#include "engine/core/global_state.h"
#include "engine/core/log.h"

#include <algorithm>
#include <fmt/core.h>

namespace {

std::shared_ptr<WebTransport> chosenTransport;
const GlobalState reset([] { chosenTransport = nullptr; });

auto FindLine(auto& lines, std::string_view name)
{
	// Taking an unsigned char matters: std::tolower is undefined for the negative values that a
	// plain char may hold.
	const auto lower = [](unsigned char letter) { return std::tolower(letter); };
	return std::ranges::find_if(lines, [&](const auto& line) { return std::ranges::equal(line.first, name, {}, lower, lower); });
}

int openExchanges = 0;

// Counted until its end, also when the task is given up.
struct OpenExchange {
	OpenExchange() { ++openExchanges; }
	OpenExchange(const OpenExchange&) = delete;
	~OpenExchange() { --openExchanges; }
};

bool BreaksLine(std::string_view text)
{
	// The length is given because the set contains a zero byte, at which a plain literal would
	// end.
	return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos;
}

// Holds on to the transport for as long as it works, and turns its failure into a missing reply.
Task<WebResponse> Carry(std::shared_ptr<WebTransport> transport, WebRequest request, CancellationToken abandoned)
{
	try {
		co_return co_await transport->Send(std::move(request), abandoned);
	} catch (...) {
		co_return WebResponse::NoReply(MessageOf(std::current_exception()));
	}
}

} // namespace

HttpHeaders::HttpHeaders(std::initializer_list<Line> initial)
{
	for (const auto& [name, value] : initial)
		Set(name, value);
}

void HttpHeaders::Set(std::string_view name, std::string value)
{
	// The value stays out of the message: it may be a secret.
	if (name.empty() || name.find(':') != name.npos || BreaksLine(name) || BreaksLine(value))
		throw std::invalid_argument(fmt::format("The header '{}' does not fit on one line", name));

	// A repeated name keeps its first place and spelling; only the value changes.
	if (const auto line = FindLine(lines, name); line != lines.end())
		line->second = std::move(value);
	else
		lines.emplace_back(name, std::move(value));
}

std::optional<std::string> HttpHeaders::Get(std::string_view name) const
{
	const auto line = FindLine(lines, name);
	return line == lines.end() ? std::nullopt : std::optional(line->second);
}

Task<WebResponse> Web::Send(WebRequest request, CancellationToken abort)
{
	abort.ThrowIfCancellationRequested();
	const OpenExchange open;
	const TimeSpan start = Clock::RealTimeSpan();
	// Compared below with the time that has passed, since adding the largest span to the start
	// would overflow.
	const TimeSpan timeout = request.timeout > 0s ? request.timeout : TimeSpan::max();

	const CancellationSource interest;
	const auto reply = Carry(chosenTransport ? chosenTransport : NetworkTransport(), std::move(request), interest.Token());
	do {
		co_await NextFrame();
	} while (!reply.IsDone() && !abort.IsCancellationRequested() && Clock::RealTimeSpan() - start < timeout);

	interest.Cancel();
	// An abort wins over a reply that came in the same frame, and a reply wins over the time
	// limit.
	abort.ThrowIfCancellationRequested();
	co_return reply.IsDone() ? reply.Result() : WebResponse::NoReply("Request timeout");
}

bool Web::IsBusy()
{
	return openExchanges > 0;
}

void Web::SetTransport(std::shared_ptr<WebTransport> transport)
{
	// Exchanges under way keep the old transport, because Carry holds a pointer of its own.
	chosenTransport = std::move(transport);
}

std::string Web::EscapeUrl(std::string_view text)
{
	std::string escaped;
	for (const unsigned char letter : text) {
		// The check for ASCII comes first, so each byte of a longer UTF-8 letter is escaped: "é"
		// becomes "%C3%A9".
		const bool plain = (letter < 128 && std::isalnum(letter)) || std::string_view("-._~").find(letter) != text.npos;
		escaped += plain ? std::string(1, letter) : fmt::format("%{:02X}", letter);
	}
	return escaped;
}

std::string Web::EncodeForm(const OrderedMap<std::string, std::string>& fields)
{
	std::string form;
	// Escaping both parts keeps separators unambiguous: a = "1&2", b = "3" gives "a=1%262&b=3".
	for (const auto& [name, value] : fields)
		form += (form.empty() ? "" : "&") + EscapeUrl(name) + "=" + EscapeUrl(value);
	return form;
}
