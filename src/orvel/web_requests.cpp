/*
 * Posts signed JSON to the game services and returns the parsed reply. Send waits for its turn,
 * builds and signs the request, lets the caller's hook change it, has Vessa::UntilAnswered post it
 * through SendOnce, and checks the reply last. The requests share one earliest start time, which
 * spaces them. The hook sees the finished request, so the signature is made from the payload as it
 * was before the hook.
 */
#include "orvel/web_requests.h"

#include "common/basics/strings.h"
#include "common/text/unicode.h"
#include "engine/core/global_state.h"
#include "engine/net/web.h"
#include "engine/system/device.h"
#include "orvel/config.h"
#include "vessa/client/player.h"
#include "vessa/utils/hash.h"

#include <fmt/core.h>

#include <algorithm>

namespace Orvel::WebRequests {
namespace {

using Vessa::JsonValue;
using Vessa::NetworkException;

constexpr TimeSpan kSpacing = 500ms;

// This digit of the nonce says how much of the salt is used.
constexpr size_t kSaltDigit = 18;

// How much of an error page goes into the failure's message.
constexpr size_t kLongestQuote = 1000;

// WaitForTurn reads this time and moves it on, so a burst of requests queues up: a turn taken at
// 10.0 s leaves the next for 10.5 s.
TimeSpan holdNextRequestUntil = {};
const GlobalState reset([] { holdNextRequestUntil = {}; });

WebRequest MakeRequest(const std::string& endpoint, const std::string& payloadJson, const std::string& playerId)
{
	const Config& config = Config::Current();
	// The header and the signature must carry the same nonce, so it is drawn once.
	const std::string nonce = GetRandomNonce();
	return {.method = "POST",
		.url = UrlOf(endpoint),
		.headers = {{"Content-Type", "application/json; charset=utf-8"}, {"User-Agent", Vessa::Net::Config::USER_AGENT},
			{"Player-Id", playerId}, {"App-Id", std::to_string(config.AppId)}, {"Nonce", nonce},
			{"Signature", Sign(config.AppId, AppFacts::VersionText(), nonce, payloadJson)}, {"SignatureV", "3"},
			{"Version", AppFacts::VersionText()}},
		.body = payloadJson,
		.timeout = Config::WebRequestTimeout,
		.mayRepeat = true};
}

NetworkException FailureOf(const std::string& url, const WebResponse& response)
{
	const std::string quote = Unicode::Truncate(response.body, kLongestQuote);
	return NetworkException(url, fmt::format("{} / '{}' / '{}'", response.status, quote, response.error));
}

JsonValue ValidateAndParseResponse(const std::string& url, const WebResponse& response)
{
	if (!response.IsSuccess())
		throw FailureOf(url, response);
	const std::string_view text = Strings::Trim(response.body);
	if (!text.starts_with('{') || !text.ends_with('}'))
		throw NetworkException(url, "Invalid server response! Are Game API servers down?");
	try {
		return JsonValue::Parse(text);
	} catch (const JsonError&) {
		throw NetworkException(url, "Invalid server response, are Game API servers down?");
	}
}

Task<> WaitForTurn()
{
	Config::Current().Validate();
	while (Clock::RealTimeSpan() < holdNextRequestUntil)
		co_await NextFrame();
	// Nothing is awaited between the last check and this line, so of several coroutines waiting on
	// one thread a single one takes the turn; the others then see the later time and wait on.
	holdNextRequestUntil = Clock::RealTimeSpan() + kSpacing;

	// The player may have logged out during the wait.
	Config::Current().Validate();
}

Task<WebResponse> SendOnce(const WebRequest& request, CancellationToken token)
{
	const TimeSpan start = Clock::RealTimeSpan();
	const WebResponse response = co_await Web::Send(request, token);
	// A reply with a bad status is returned too; ValidateAndParseResponse judges it.
	if (response.HasReply())
		co_return response;
	// Without a reply, the elapsed time tells a timeout from another failure.
	if (Clock::RealTimeSpan() - start >= request.timeout)
		throw NetworkException(request.url, fmt::format("{}s timeout reached!", ToSeconds(request.timeout)));
	throw FailureOf(request.url, response);
}

} // namespace

Task<JsonValue> Send(std::string endpoint, std::string payloadJson, std::string playerId, RequestHook prepareWebRequest,
	CancellationToken cancellationToken, WithoutReply withoutReply)
{
	try {
		co_await WaitForTurn();
		WebRequest request = MakeRequest(endpoint, payloadJson, playerId);
		if (prepareWebRequest)
			prepareWebRequest(request);
		WebResponse response;
		const auto post = [&](const WebRequest& sent) -> Task<> { response = co_await SendOnce(sent, cancellationToken); };
		// Player, endpoint and payload identify the request; the nonce stays out, since it differs
		// between calls that ask for the same.
		co_await Vessa::UntilAnswered(playerId + endpoint + payloadJson, request, post, withoutReply, WaitForTurn);
		co_return ValidateAndParseResponse(request.url, response);
	} catch (const TaskCancelled&) {
		co_return JsonValue();
	}
}

std::string UrlOf(std::string_view endpoint)
{
	return Vessa::WithPath(Config::Current().ApiUrl(), endpoint);
}

void AddSessionHeaders(WebRequest& request)
{
	if (const std::string session = Config::Current().GetVessaSession(); !session.empty())
		request.headers.Set("Session", session);
	request.headers.Set("SkuId", std::to_string(Config::Current().SkuId));
}

void EnsureVessaAccount(const Player& player)
{
	if (!player.GetVessaAccount())
		throw Vessa::InvalidOperationException("Player must have Vessa account!");
}

std::string GetRandomNonce()
{
	// The largest 64-bit number, 18446744073709551615, has 20 digits; smaller ones get leading
	// zeros, so that Sign finds a digit at kSaltDigit.
	return fmt::format("{:020}", BinaryReader(Crypto::RandomBytes(sizeof(uint64_t))).Read<uint64_t>());
}

size_t LengthInUtf16(std::string_view text)
{
	const std::u32string codePoints = Unicode::Decode(text);
	// A code point above 0xFFFF takes two UTF-16 units: one letter and one emoji at 0x1F600 give 2
	// + 1 = 3.
	return codePoints.size() + std::ranges::count_if(codePoints, [](char32_t codePoint) { return codePoint > 0xFFFF; });
}

std::string Sign(int32_t appId, std::string_view version, std::string_view nonce, std::string_view payloadJson)
{
	// A '7' at that place takes the first seven characters of the salt and a '0' takes none. A
	// nonce too short to have the digit throws.
	const std::string salt = Vessa::Deployment::Current().gameServicesSalt.substr(0, nonce.at(kSaltDigit) - '0');
	return Vessa::Hash::HexMD5(fmt::format("{}{}{}{}{}", salt, appId, version, nonce, LengthInUtf16(payloadJson)));
}

} // namespace Orvel::WebRequests
