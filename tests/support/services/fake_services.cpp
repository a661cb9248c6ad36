/*
 * Stands in for the web, answering requests from memory so that tests need no network. Send
 * records a call, lets the test's intercept reply first, and otherwise works out an answer from
 * the accounts, sessions, names and files kept here. Signing in creates a session, and the account
 * requests find their account by it. A test can also take the services offline or hold replies
 * back.
 */
#include "support/services/fake_services.h"

#include "engine/system/crypto.h"
#include "vessa/api.h"

#include <algorithm>

namespace {

std::string Md5(const std::string& text)
{
	return ToHex(Crypto::Md5(AsBytes(text)));
}

// The data is a string of JSON inside the JSON envelope, and the signature covers that exact text
// between the key and the nonce. A null session is signed as empty text. A wrong signature fails
// the test but does not stop the call, while a missing field throws.
void OpenEnvelope(FakeServices::Call& call)
{
	const Json envelope = Json::parse(call.request.body);
	const Json& session = envelope.at("auth").at("session");
	const std::string nonce = envelope.at("nonce");
	call.data = envelope.at("data");
	call.session = session.is_null() ? "" : session;
	EXPECT_EQ(nonce.size(), 19u);
	EXPECT_EQ(envelope.at("sig"), Md5(call.session + FakeServices::kSkuSignature + call.data + nonce)) << call.path;
}

} // namespace

std::shared_ptr<FakeServices> FakeServices::Install()
{
	const auto services = std::make_shared<FakeServices>();
	Web::SetTransport(services);
	return services;
}

std::shared_ptr<Vessa::Api> FakeServices::MakeApi(Vessa::ApiOptions options)
{
	return std::make_shared<Vessa::Api>("device", Vessa::Api::Parameters{21, 2103, kSkuSignature}, options);
}

std::shared_ptr<Vessa::Api> FakeServices::MakeApi()
{
	return MakeApi({});
}

// The data travels as text, so that the receiver can check the signature over the same bytes.
// Replies use HMAC-SHA1, unlike the MD5 of requests.
WebResponse FakeServices::Signed(const std::string& data)
{
	return {.status = 200,
		.body = Json{{"sig", ToHex(Crypto::HmacSha1(AsBytes(kSkuSignature), AsBytes(data)))}, {"data", data}}.dump()};
}

// The status stays 200: a refusal shows only in the body, which carries no signature.
WebResponse FakeServices::Refusal(const std::string& type)
{
	return {.status = 200, .body = Json{{"error", {{"type", type}}}}.dump()};
}

Task<WebResponse> FakeServices::Send(WebRequest request, CancellationToken)
{
	// The search starts at index 8, behind the slashes of the scheme, so the path begins at the
	// first slash after the host. A URL without one throws.
	Call call = {.request = request, .path = request.url.substr(request.url.find('/', std::strlen("https://")))};
	if (request.url.starts_with("https://api."))
		OpenEnvelope(call);
	// Recorded before the offline check, so CountOf includes calls that got no reply.
	calls.push_back(call);
	if (offline)
		co_return WebResponse::NoReply("no route");

	const auto intercepted = intercept ? intercept(call) : std::nullopt;
	const WebResponse response = intercepted ? *intercepted : Answer(call);
	// The answer is already worked out here, so a held call has had its effect on the accounts and
	// files although the caller has not heard of it.
	if (hold && hold(call)) {
		++held;
		co_await released.GetTask();
	}
	co_return response;
}

int FakeServices::CountOf(std::string_view path) const
{
	return std::ranges::count(calls, path, &Call::path);
}

WebResponse FakeServices::Answer(const Call& call)
{
	// Requests to other hosts were not opened and have no data, so they end here unless
	// intercepted.
	if (call.data.empty())
		return {.status = 404};
	const Json data = Json::parse(call.data);
	const std::string email = data.value("email", "");
	if (call.path == "/utility/time")
		return Signed(R"({"date":{"time":86400000}})");
	if (call.path == "/user/create/anonymous")
		return SignIn("child", {{"recoverCode", "RAW123"}});
	if (call.path == "/user/create/plove") {
		// For a known email, emplace changes nothing: the old password stays, and the request is
		// refused.
		const bool isNew = passwords.emplace(email, data["password"]).second;
		return isNew ? SignIn(email) : Refusal("ERR_ACCOUNT_PLOVE_EMAIL_ALREADY_TAKEN");
	}
	if (call.path == "/user/login/plove") {
		// Looks for the email first, because the subscript would add an unknown one, and a later
		// sign-up would then find it taken.
		const bool isRight = passwords.contains(email) && passwords[email] == data.value("password", "");
		return isRight ? SignIn(email) : Refusal("ERR_ACCOUNT_PLOVE_INVALID_LOGIN");
	}
	const auto account = accountsBySession.find(call.session);
	return account == accountsBySession.end() ? Refusal("ERR_SESSION_INVALID") : AnswerForAccount(account->second, call, data);
}

WebResponse FakeServices::AnswerForAccount(const std::string& account, const Call& call, const Json& data)
{
	// Goes on to the next check, so the reply already shows the new name.
	if (call.path == "/user/update")
		names[account] = data.at("displayName");
	if (call.path == "/user/current" || call.path == "/user/update")
		return Signed(Json{{"user", UserOf(account)}}.dump());

	if (call.path == "/user/online/singleSession") {
		std::string& holder = playSessions[account];
		// The first session to ask becomes the holder. A second one that asks without makeCurrent
		// is told that it is not active, and gets the holder's id; with makeCurrent it takes over.
		if (holder.empty() || data.at("makeCurrent"))
			holder = call.session;
		return Signed(Json{{"online", {{"currentSessionIsActive", holder == call.session}, {"sessionID", holder}}}}.dump());
	}

	// An account that has saved nothing gets an empty file here, so loading succeeds with empty
	// data.
	CloudFile& file = cloud[account];
	if (call.path == "/storage/save/buffer") {
		const CloudFile upload = {data.at("data"), data.at("options").at("metadata")};
		// Both parts must match: the same data with new metadata is stored.
		if (upload.data == file.data && upload.metadata == file.metadata)
			return Refusal("ERR_STORAGE_FILE_IDENTICAL");
		file = upload;
	} else if (call.path != "/storage/load") {
		return {.status = 404};
	}
	// The etag is made from the data alone, so a change of metadata does not alter it.
	Json storage = {{"etag", '"' + Md5(file.data) + '"'}, {"storageOptions", {{"metadata", file.metadata}}}};
	if (data.value("includeBody", false))
		storage["data"] = file.data;
	return Signed(Json{{"storage", storage}}.dump());
}

// Adds to the sessions without ending older ones, so an account can be signed in several times at
// once. The reply may bring fields of its own, such as the recovery code of an anonymous account.
WebResponse FakeServices::SignIn(const std::string& account, Json reply)
{
	const std::string session = "secret-session-" + std::to_string(++sessionCount);
	accountsBySession[session] = account;
	reply["user"] = UserOf(account);
	reply["session"]["sessionID"] = session;
	return Signed(reply.dump());
}
