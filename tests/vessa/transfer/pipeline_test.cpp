#include "support/services/fake_services.h"
#include "vessa/authentication/tokens.h"
#include "vessa/vessa_account.h"

#include <gmock/gmock.h>

using namespace Vessa;
using testing::HasSubstr;
using testing::Not;

namespace {

class Pipeline : public testing::Test {
protected:
	void AnswerWith(WebResponse response)
	{
		services->intercept = [response](auto&) { return response; };
	}

	const std::shared_ptr<FakeServices> services = FakeServices::Install();
	std::shared_ptr<Api> api = FakeServices::MakeApi();
};

// The digests were worked out with other tools.
TEST(Envelope, IsExactToTheByte)
{
	Authority authority = {"device", 21, 2103, "ABCDEFGH12345678"};
	EXPECT_EQ(ToJsonText(authority.Authorise("{}", "0000000000000000042")),
		R"({"data":"{}","auth":{"session":null,"appID":21,"skuID":2103,"deviceID":"device"},)"
		R"("sig":"9db2d57499ad43f3d8613a0c74a59a76","nonce":"0000000000000000042"})");
	authority.session = std::make_shared<StandardSession>(SessionModel{"tok"});
	EXPECT_EQ(authority.Authorise("{}", "0000000000000000042").sig, "fe62a17bc3c3f58993e0d511def4541d");

	EXPECT_TRUE(authority.Validate({.sig = "e3c13a7c8bf466c59cdb7e4827dd2f66f995f6dc", .data = "{}"}));
	EXPECT_FALSE(authority.Validate({.sig = "E3C13A7C8BF466C59CDB7E4827DD2F66F995F6DC", .data = "{}"}));
	EXPECT_FALSE(authority.Validate({.sig = "e3c13a7c8bf466c59cdb7e4827dd2f66f995f6dc", .data = "{ }"}));

	EXPECT_EQ(Authority::NonceOf(UINT64_MAX), "8446744073709551615");
	EXPECT_EQ(Authority::NonceOf(42), "0000000000000000042");
	EXPECT_NE(authority.Authorise("{}").nonce, authority.Authorise("{}").nonce);
}

TEST_F(Pipeline, BadRepliesEndInTheirErrorAndNeverQuoteASecret)
{
	const auto raw = [](std::string body, int status = 200) { return WebResponse{.status = status, .body = std::move(body)}; };
	const std::string good = FakeServices::Signed(R"({"user":{},"session":{"sessionID":"SECRET"}})").body;
	std::string wide = "{";
	for (int member = 0; member < 500'000; ++member)
		wide += fmt::format(R"("{}":0,)", member);

	struct Case {
		WebResponse reply;
		const std::type_info& error;
		const char* message;
	};
	const Case cases[] = {
		{WebResponse::NoReply("no route"), typeid(NetworkException), "/user/login/plove\" - (response code 0) no route"},
		{raw(good, 404), typeid(NetworkException), "status 404"},
		{raw(""), typeid(InvalidResponseException), "no JSON"},
		{raw("<html>"), typeid(InvalidResponseException), "no JSON"},
		{raw(good.substr(0, good.size() - 4)), typeid(InvalidResponseException), "no JSON"},
		{raw("null"), typeid(InvalidResponseException), "no data"},
		{raw(R"("SECRET")"), typeid(InvalidResponseException), "wrong shape"},
		{raw(R"({"sig":"x","data":{}})"), typeid(InvalidResponseException), "wrong shape at data"},
		{raw(R"({"sig":"x","data":"{}"})"), typeid(InvalidResponseException), "response had invalid signature"},
		{raw(R"({"a":)" + std::string(1 << 20, '[') + std::string(1 << 20, ']') + R"(,"b":1})"), typeid(InvalidResponseException),
			"too deeply"},
		{raw(wide + R"("end":0})"), typeid(InvalidResponseException), "too many members"},
		{FakeServices::Signed(R"({"user":{},"session":"SECRET"})"), typeid(InvalidResponseException), "wrong shape at session"},
		{FakeServices::Signed(R"({"session":{"sessionID":"SECRET)"), typeid(InvalidResponseException), "no JSON"},
		{FakeServices::Signed("{}"), typeid(InvalidResponseException), "wrong shape at user"},
		{FakeServices::Refusal("ERR_API_IS_NOT_AVAILABLE"), typeid(ApiUnavailableException), "Service not available"},
		{FakeServices::Refusal("ERR_SESSION_INVALID"), typeid(InvalidSessionException),
			"Invalid session, log in again - from https:"},
		{FakeServices::Refusal(std::string(25, 'X')), typeid(InvalidSessionException), "Invalid session"},
		{FakeServices::Refusal("ERR_ACCOUNT_EPIC_ALREADY_USED"), typeid(AccountAlreadyExistsException), ""},
		{raw(R"({"error":{"type":"E","account":"a","details":{"reason":"r"},"issues":[{"parameter":"p","message":"m"}],)"
			 R"("description":"[object Object]"},"sig":"wrong"})",
			 500),
			typeid(InvalidRequestException),
			"plove\"\n - type: E\n - account: a\n - reason: r\n - fix: \n - issues: [ Parameter: p, Message: m ]"},
	};
	for (const Case& each : cases) {
		SCOPED_TRACE(each.reply.body.substr(0, 80));
		AnswerWith(each.reply);
		try {
			Outcome(api->user_LoginVessa.Call("a@b.c", "SECRET"));
			ADD_FAILURE() << "It succeeded";
		} catch (const InternetException& error) {
			EXPECT_TRUE(typeid(error) == each.error) << error.what();
			EXPECT_THAT(
				error.what(), testing::AllOf(HasSubstr(each.message), Not(HasSubstr("SECRET")), Not(HasSubstr("[object"))));
		}
	}

	AnswerWith(raw(good, 500));
	EXPECT_EQ(Outcome(api->user_LoginVessa.Call("a@b.c", "pw")).session.sessionID, "SECRET");
}

TEST_F(Pipeline, AReplyThatNeverComesTimesOutAndASetTimeOutServesOnce)
{
	services->hold = [](auto&) { return true; };
	api->SetTimeoutForNextRequest(3s);
	const auto quick = api->RefreshServerTime();
	const auto usual = api->RefreshServerTime();
	StepFor(3100ms);
	EXPECT_THAT(MessageOf(quick.Failure()), testing::EndsWith(" - Timeout"));
	StepFor(6800ms);
	EXPECT_FALSE(usual.IsDone());
	StepFor(200ms);
	EXPECT_THROW(usual.Result(), NetworkException);
	EXPECT_FALSE(api->ServerTime());
}

TEST_F(Pipeline, KnowsWhetherItIsOnline)
{
	int comebacks = 0;
	api->BackOnlineEvent().Add([&] { ++comebacks; });
	EXPECT_EQ(api->TimeSinceLastOnline(), TimeSpan::max());

	api->SetDataTransferIsDisabled(true);
	EXPECT_THROW(Outcome(api->RefreshServerTime()), ApiDisabledException);
	api->SetDataTransferIsDisabled(false);
	EXPECT_FALSE(Outcome(api->IsOnline(1min)));
	EXPECT_TRUE(services->calls.empty());

	for (int round = 0; round < 2; ++round) {
		StepFor(2s);
		EXPECT_TRUE(Outcome(api->IsOnline(1s)));
	}
	EXPECT_EQ(comebacks, 1);
	EXPECT_EQ(api->ServerTime(), DateTime::FromUnixTime(24h));
	const HttpHeaders& headers = services->calls.back().request.headers;
	EXPECT_EQ(headers.Get("User-Agent"), "Vessa-Corvex-51.3.0");
	EXPECT_EQ(headers.Get("Content-Type"), "application/json");
	EXPECT_EQ(headers.Get("Accept"), "application/json");
}

TEST_F(Pipeline, AnExpiredTemporarySessionIsRenewedAtMostTwice)
{
	api = FakeServices::MakeApi({.getSessionTicket = [] { return TaskFromResult<std::string>("ticket"); }});
	std::string goodToken = "t2";
	bool renewalsExpireToo = false;
	services->intercept = [&](const FakeServices::Call& call) {
		if (call.path == "/user/login/session" && !renewalsExpireToo)
			return FakeServices::Signed(fmt::format(R"({{"temporarySessionToken":"t{}"}})", services->CountOf(call.path)));
		return call.session == goodToken ? FakeServices::Signed("{}") : FakeServices::Refusal(std::string(25, 'X'));
	};

	const auto account = Outcome(api->InstantiateVessaAccount({.session = {.encryptedSessionID = "sealed"}}));
	EXPECT_EQ(services->calls.back().data, R"({"encryptedSessionID":"sealed","sessionTicket":"ticket"})");
	EXPECT_EQ(Outcome(api->genericEndpoint.Call("/first")), "{}");
	EXPECT_EQ(account->SessionID(), "t2");
	EXPECT_TRUE(account->HasPreviouslyUsedSessionID("t1"));
	EXPECT_FALSE(account->HasPreviouslyUsedSessionID("t2"));

	goodToken = "none";
	EXPECT_THROW(Outcome(api->genericEndpoint.Call("/second")), InvalidSessionException);
	EXPECT_EQ(services->CountOf("/second"), 3);
	EXPECT_EQ(services->CountOf("/user/login/session"), 4);

	renewalsExpireToo = true;
	EXPECT_THROW(Outcome(api->genericEndpoint.Call("/third")), InvalidSessionException);
	EXPECT_EQ(services->CountOf("/user/login/session"), 5);

	EXPECT_EQ(
		MessageOf<InvalidOperationException>([&] { Outcome(api->InstantiateVessaAccount({})); }), "No session token found.");
}

TEST(Session, RemembersItsLastEightTokens)
{
	StandardSession session({"1"});
	for (int token = 2; token <= 10; ++token)
		session.SetToken(std::to_string(token));
	EXPECT_FALSE(session.HasUsed("1"));
	EXPECT_TRUE(session.HasUsed("2"));
}

TEST_F(Pipeline, SignsUpOnceSignsInAndReportsOnlyRealChanges)
{
	EmailToken token;
	token.email = "a@b.c";
	token.password = "quote\" and \\ and é";
	Outcome(api->TrySignUp(token));
	Outcome(api->TrySignUp(token));
	Outcome(api->TrySignUp(VessaCodeToken()));
	const auto account = Outcome(api->InstantiateVessaAccount(Outcome(api->SignIn(token))));

	Texts namesHeard;
	account->ModifiedEvent.Add([&](VessaAccount& changed) { namesHeard.push_back(changed.DisplayName()); });
	Outcome(account->UpdateDisplayName("Pip"));
	Outcome(account->RefreshInfo());
	account->UpdateInfo({.vessaID = "a@b.c", .online = true});
	EXPECT_TRUE(account->Info().online);
	EXPECT_THROW(account->UpdateInfo({.vessaID = "other", .displayName = "Other"}), InvalidOperationException);
	EXPECT_EQ(namesHeard, Texts{"Pip"});

	account->UpdateInfo({.vessaID = "a@b.c", .displayName = "Pop", .age = 1});
	EXPECT_TRUE(account->IsPersonalAccount());

	services->offline = true;
	EXPECT_THROW(Outcome(api->TrySignUp(token)), NetworkException);
}

} // namespace
