/*
 * Unwraps requests to the two services and wraps their replies. Open picks a reader by service;
 * both compare the signature before they parse the inner body, and both fill the same Opened.
 * Replies go out through WithJson, signed for the account service, though its refusals are not.
 */
#include "local_services/envelopes.h"

#include "common/basics/strings.h"
#include "orvel/web_requests.h"
#include "vessa/errors/errors.h"
#include "vessa/transfer/authority.h"
#include "vessa/utils/hash.h"

namespace Local::Envelopes {
namespace {

using Vessa::JsonValue;

constexpr int kMostMembers = 100;
constexpr size_t kGameNonceLength = 20;

JsonValue ParseObject(std::string_view text)
{
	const JsonValue value = JsonValue::Parse(text, kMostMembers);
	// Valid JSON of another type, such as a list, is refused here.
	return value.IsObject() ? value : throw Refusal(kInvalidRequest);
}

Opened OpenForAccountService(const WebRequest& request)
{
	const auto payload = ParseObject(request.body).As<Vessa::Payload>();
	const std::string session = payload.auth.session.value_or("");
	// The parts are joined in this order without separators, with an absent session as empty text.
	if (payload.sig != Vessa::Hash::HexMD5(session + Vessa::Deployment::Current().skuSignature + payload.data + payload.nonce))
		throw Refusal(kInvalidSignature);
	return {.session = session, .nonce = payload.nonce, .body = ParseObject(payload.data)};
}

Opened OpenForGameServices(const WebRequest& request)
{
	// An absent header reads as empty text, so claimedAccount then holds an empty text rather than
	// nothing.
	const auto header = [&](std::string_view name) { return request.headers.Get(name).value_or(""); };
	const std::optional<int32_t> appId = Strings::Parse<int32_t>(header("App-Id"));
	const std::string nonce = header("Nonce");
	// The appId is tested first because Sign needs its value.
	if (!appId || nonce.size() != kGameNonceLength || nonce.find_first_not_of("0123456789") != nonce.npos ||
		header("Signature") != Orvel::WebRequests::Sign(*appId, header("Version"), nonce, request.body))
		throw Refusal(kInvalidSignature);
	return {
		.session = header("Session"), .claimedAccount = header("Player-Id"), .nonce = nonce, .body = ParseObject(request.body)};
}

WebResponse WithJson(std::string body)
{
	return {.status = 200, .headers = {{"Content-Type", "application/json; charset=utf-8"}}, .body = std::move(body)};
}

} // namespace

Opened Open(Service service, const WebRequest& request)
{
	return service == Service::Account ? OpenForAccountService(request) : OpenForGameServices(request);
}

WebResponse Seal(Service service, const Json& reply)
{
	// A null would be written as "null", which is no object.
	const std::string data = reply.is_null() ? "{}" : reply.dump();
	return WithJson(service == Service::Account ? Signed(data) : data);
}

WebResponse Seal(Service service, const Refusal& refusal)
{
	if (service == Service::Account)
		return WithJson(Json{{"error", {{"type", refusal.what()}}}}.dump());
	Json reply = JsonOf(refusal.details);
	// Set after the details, so it wins over a detail of the same name.
	reply["Error"] = refusal.what();
	return WithJson(reply.dump());
}

WebResponse Fault(Service service)
{
	if (service == Service::Game)
		return {.status = 500};
	return Seal(service, Refusal(std::string(Vessa::ApiUnavailableException::RESPONSE_MESSAGE)));
}

WebResponse SealedBefore(std::string body)
{
	// Nothing is signed here: the body must already have its final form.
	return WithJson(std::move(body));
}

std::string Signed(const std::string& data)
{
	// The data travels as a string, so the signature covers its exact characters.
	return Json{{"sig", Vessa::Hash::HexHmacSha1(Vessa::Deployment::Current().skuSignature, data)}, {"data", data}}.dump();
}

} // namespace Local::Envelopes
