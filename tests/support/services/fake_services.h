#pragma once

#include "engine/core/json.h"
#include "engine/net/web.h"
#include "support/support.h"

#include <map>

namespace Vessa {
class Api;
struct ApiOptions;
} // namespace Vessa

// The other end of every web request in a test. As the account service it checks real envelopes, signs its replies, and keeps
// accounts, cloud files and play sessions. It shares no code with the client.
class FakeServices : public WebTransport {
public:
	static constexpr const char* kSkuSignature = "ABCDEFGH12345678";

	struct CloudFile {
		std::string data;
		std::string metadata;
	};

	struct Call {
		WebRequest request;
		std::string path;

		// From the envelope, where there is one.
		std::string data;
		std::string session;
	};

	static std::shared_ptr<FakeServices> Install();
	static std::shared_ptr<Vessa::Api> MakeApi(Vessa::ApiOptions options);
	static std::shared_ptr<Vessa::Api> MakeApi();

	static WebResponse Signed(const std::string& data);
	static WebResponse Refusal(const std::string& type);

	Task<WebResponse> Send(WebRequest request, CancellationToken abandoned) override;

	int CountOf(std::string_view path) const;
	void EndAllSessions() { accountsBySession.clear(); }

	std::vector<Call> calls;

	// Asked first; nothing leaves the request to the service.
	std::function<std::optional<WebResponse>(const Call&)> intercept;

	// The answer to a call that this picks is made at once, but sent only after Release.
	std::function<bool(const Call&)> hold;
	void Release() { std::exchange(released, {}).SetResult(); }
	int held = 0;

	bool offline = false;

	// By account. An account's id is its e-mail address.
	std::map<std::string, CloudFile> cloud;
	std::map<std::string, std::string> playSessions;
	std::map<std::string, std::string> names;

private:
	WebResponse Answer(const Call& call);
	WebResponse AnswerForAccount(const std::string& account, const Call& call, const Json& data);
	WebResponse SignIn(const std::string& account, Json reply = Json::object());
	Json UserOf(const std::string& account)
	{
		return {{"qmapiID", account}, {"shortcode", "SHORTY"}, {"displayName", names[account]}};
	}

	std::map<std::string, std::string> passwords;
	std::map<std::string, std::string> accountsBySession;
	int sessionCount = 0;
	TaskCompletionSource<> released;
};

// The result of a task, stepping frames in which time passes.
template <class T>
T Outcome(Task<T> task)
{
	EXPECT_TRUE(StepUntil([&] { return task.IsDone(); }));
	return task.Result();
}

// The message of the exception that the call must throw.
template <class Exception>
std::string MessageOf(const std::function<void()>& call)
{
	try {
		call();
	} catch (const Exception& error) {
		return error.what();
	}
	return "nothing was thrown";
}
