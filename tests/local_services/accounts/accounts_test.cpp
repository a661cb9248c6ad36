/*
 * Checks accounts from sign-up to removal: passwords and codes, changes of address, limits on
 * requests, names, and what is stored. Some requests go through the client's API and others
 * straight to a service path, so that both the client's exceptions and the bare error codes are
 * covered. Tests move time on to reach deadlines, restart the services to see what was really
 * kept, and search a dump of the database for what must or must not be in it.
 */
#include "local_services/accounts/accounts.h"

#include "common/basics/strings.h"
#include "data/game_data.h"
#include "local_services/call.h"
#include "local_services/claims.h"
#include "support/local_services/local_services_test.h"
#include "vessa/api.h"
#include "vessa/authentication/tokens.h"
#include "vessa/vessa_account.h"

#include <gmock/gmock.h>

using namespace Local;
using testing::HasSubstr;
using testing::Not;

namespace {

constexpr const char* kInvalidLogin = "ERR_ACCOUNT_PLOVE_INVALID_LOGIN";

class AccountsTest : public LocalServicesTest {
protected:
	using LocalServicesTest::LocalServicesTest;

	// Gives the error code, which is empty on success. Calls that name no peer all count as coming
	// from the same one, which matters once the limits on guessing apply.
	std::string LogIn(const std::string& email, const std::string& password, const std::string& peer = "")
	{
		return AskFrom(peer, "user/login/plove", {{"email", email}, {"password", password}});
	}

	// The account's id, or the refusal.
	std::string LogInWithCode(const std::string& code)
	{
		const ServiceReply reply = Ask({}, "user/login/token", {{"token", code}});
		return reply.error.empty() ? reply.data["user"]["qmapiID"].get<std::string>() : reply.error;
	}

	// Seals the request and opens the reply by itself because it has to hand the peer to Handle.
	std::string AskFrom(const std::string& peer, const std::string& path, const Json& body)
	{
		return ServiceReply::Open(false, Finish(Services().Handle(ServiceReply::Seal(false, {}, path, body.dump()), {}, peer)))
			.error;
	}
};

class AccountsOnWorkersTest : public AccountsTest {
protected:
	// At this cost a sign-up is still pending when the call that began it returns, which the tests
	// of this fixture depend on.
	AccountsOnWorkersTest() : AccountsTest({.passwordCost = 8}) {}
};

} // namespace

TEST_F(AccountsTest, TheClientSignsUpAndInAndItsSessionOutlastsARestartAndTheYears)
{
	const auto api = MakeApi();
	const Vessa::UserModel created = Finish(api->user_CreateVessa.Call("Ada@example.org", "open sesame", "Ada"));
	// The same address in other capitals is the same account.
	EXPECT_THROW(Finish(api->user_CreateVessa.Call("ada@EXAMPLE.org", "other", "Eve")), Vessa::AccountAlreadyExistsException);
	EXPECT_EQ(LogIn("ada@example.org", "other"), kInvalidLogin);
	// An unknown address gets the same answer as a wrong password, so the reply does not tell
	// whether an account exists.
	EXPECT_EQ(LogIn("nobody@example.org", "open sesame"), kInvalidLogin);

	const Vessa::VessaAccountModel model = Finish(api->user_LoginVessa.Call("ada@example.org", "open sesame"));
	const auto account = Finish(api->InstantiateVessaAccount(model));
	// The account object was made before the restart, so its session can only go on working if the
	// services stored it.
	RestartServices();
	PassTime(std::chrono::years(3));

	const Vessa::UserModel user = Finish(account->user_Current.Call());
	EXPECT_EQ(ToJsonText(user), ToJsonText(created));
	EXPECT_EQ(user.displayName, "Ada");
	EXPECT_TRUE(user.HasProvider("plove"));
	EXPECT_FALSE(user.IsChild());
	// Neither the password nor the session id may be stored as it is.
	EXPECT_THAT(DumpDatabase(), testing::AllOf(Not(HasSubstr("open sesame")), Not(HasSubstr(model.session.sessionID))));
}

TEST_F(AccountsTest, AChildComesBackWithItsRecoveryCodeWhichIsNotStored)
{
	const Vessa::ChildVessaAccountModel child = Finish(MakeApi()->user_CreateChild.Call());
	EXPECT_TRUE(child.user.IsChild());
	EXPECT_FALSE(child.user.HasProvider("plove"));
	EXPECT_NE(child.user.displayName, "");
	ASSERT_TRUE(Vessa::ChildVessaAccountModel::IsValidRecoveryCode(child.recoveryCode));

	// Takes what follows the first dash. The logins below join it to the short code without the
	// dash.
	const std::string secret = child.recoveryCode.substr(child.recoveryCode.find('-') + 1);
	EXPECT_THAT(DumpDatabase(), Not(HasSubstr(secret)));
	EXPECT_EQ(LogInWithCode(child.user.shortCode + "000000"), kInvalidLogin);
	EXPECT_EQ(LogInWithCode(child.user.shortCode + secret), child.user.vessaID);
	// The second login is deliberate: unlike a linking code, a recovery code can be used again.
	EXPECT_EQ(LogInWithCode(child.user.shortCode + secret), child.user.vessaID);
}

TEST_F(AccountsTest, ALinkingCodeWorksOnceAndForTenMinutes)
{
	const TestAccount ada = SignUp("Ada");
	const auto newCode = [&] { return Get(ada, "user/create/token")["token"].get<std::string>(); };

	// The declarations run from left to right, so the second code is issued after the first and
	// makes it void.
	const std::string replaced = newCode(), used = newCode();
	EXPECT_THAT(used, testing::MatchesRegex("[A-Z0-9]{12}"));
	// One second before the end of its life a code still works; the late one below is tried at
	// exactly its full life and is refused.
	PassTime(Accounts::kLinkingCodeLife - 1s);
	EXPECT_EQ(LogInWithCode(replaced), kInvalidLogin);
	EXPECT_EQ(LogInWithCode(used), ada.id);
	EXPECT_EQ(LogInWithCode(used), kInvalidLogin);

	const std::string late = newCode();
	PassTime(Accounts::kLinkingCodeLife);
	EXPECT_EQ(LogInWithCode(late), kInvalidLogin);
}

TEST_F(AccountsTest, AnAddressChangesOnlyWithThePasswordAndToAFreeOne)
{
	const TestAccount ada = SignUp("Ada"), bob = SignUp("Bob");
	const auto change = [&](const std::string& email, const std::string& password) {
		return Ask(ada, "user/update/email", {{"email", email}, {"password", password}}).error;
	};
	// Bob's password is a valid one, just not for this account.
	EXPECT_EQ(change("new@example.org", bob.password), "ERR_ACCOUNT_EMAIL_WRONG_PASSWORD");
	// The capitals show that a taken address is recognised however it is written.
	EXPECT_EQ(change("BOB@example.org", ada.password), "ERR_ACCOUNT_EMAIL_USED");
	EXPECT_EQ(change("new@example.org", ada.password), "");

	EXPECT_EQ(Get(ada, "user/current/plove")["email"], "new@example.org");
	// The old address stops working as soon as the new one is set.
	EXPECT_EQ(LogIn(ada.email, ada.password), kInvalidLogin);
	EXPECT_EQ(LogIn("new@example.org", ada.password), "");
}

// The session that makes the change goes on; the account's other session and a linking code issued
// earlier both end. Bob shows that other accounts are not touched.
TEST_F(AccountsTest, ANewAddressEndsEveryOtherWayIn)
{
	const TestAccount ada = SignUp("Ada"), lost = SignInAgain(ada), bob = SignUp("Bob");
	// Has to be fetched before the change, while this session is still valid.
	const std::string code = Get(lost, "user/create/token")["token"];
	Get(ada, "user/update/email", {{"email", "new@example.org"}, {"password", ada.password}});
	EXPECT_EQ(Ask(lost, "user/current").error, "ERR_SESSION_INVALID");
	EXPECT_EQ(LogInWithCode(code), kInvalidLogin);
	EXPECT_EQ(Ask(ada, "user/current").error, "");
	EXPECT_EQ(Ask(bob, "user/current").error, "");
}

TEST_F(AccountsTest, ARemovalCanBeCancelledAndOnceDueLeavesNothingBehind)
{
	const TestAccount ada = SignUp("Ada"), bob = SignUp("Bob");
	const auto remove = [&](const TestAccount& account, const std::string& confirmation) {
		return Ask(account, "user/delete", {{"confirmation", confirmation}, {"confirmationType", "SHORTCODE_CRC"}});
	};
	const auto isFlagged = [&](const TestAccount& account) {
		return Get(account, "user/consent/status")["accountFlaggedForRemoval"];
	};
	// The saved file and the claim give the account traces outside its own record, for the search
	// of the database at the end.
	Get(ada, "storage/save/buffer", {{"filename", "Profile.save"}, {"data", "abc"}});
	ASSERT_TRUE(Claims::Take(Services().database, ada.id, "gift"));

	// The short code is refused in spite of the confirmation type sent with it; the password is
	// what confirms a removal.
	EXPECT_EQ(remove(ada, Get(ada, "user/current")["user"]["shortcode"]).error, "ERR_USER_CANT_DELETE_CONFIRMATION");
	EXPECT_EQ(isFlagged(ada), false);
	EXPECT_THAT(
		remove(ada, ada.password).data["deleteUserDelay"].get<int64_t>(), testing::AllOf(testing::Gt(0), testing::Le(INT32_MAX)));
	remove(bob, bob.password);
	Get(bob, "user/delete/cancel");

	// The clock was set wrongly for a moment, and once more.
	for (const TimeSpan slip : {Accounts::kRemovalDelay, Accounts::kRemovalDelay + 48h}) {
		// Jumps to or past the due time and back again. A single look at a clock that is ahead
		// must not remove anything, not even one that is 48 hours over.
		PassTime(slip);
		EXPECT_EQ(isFlagged(ada), true);
		PassTime(-slip);
		EXPECT_EQ(isFlagged(ada), true);
	}
	// The slips cancelled each other out, so this is one second before the removal is due. A day
	// later the account is 23:59:59 overdue and still there; after another day it is gone.
	PassTime(Accounts::kRemovalDelay - 1s);
	EXPECT_EQ(isFlagged(ada), true);
	PassTime(24h);
	EXPECT_EQ(isFlagged(ada), true);
	PassTime(24h);
	EXPECT_EQ(Ask(ada, "user/current").error, "ERR_SESSION_INVALID");
	EXPECT_EQ(isFlagged(bob), false);
	EXPECT_THAT(DumpDatabase(), Not(HasSubstr(ada.id)));
	// Signing up under the same name again makes a new account and does not revive the old one.
	EXPECT_NE(SignUp("Ada").id, ada.id);
}

TEST_F(AccountsTest, GuessingIsSlowedWithoutLockingTheOwnerOutAndFloodingForEachAddress)
{
	const TestAccount ada = SignUp("Ada"), bob = SignUp("Bob");
	// Twenty correct logins in a row are more than the ten guesses allowed below, so successes do
	// not use up the allowance.
	for (int honest = 0; honest < 20; ++honest)
		EXPECT_EQ(LogIn(ada.email, ada.password), "");

	// Whether there is such an account makes no difference.
	for (const std::string& email : {ada.email, std::string("nobody@example.org")}) {
		for (int guess = 0; guess < 10; ++guess)
			EXPECT_EQ(LogIn(email, "guess"), kInvalidLogin);
		// The eleventh guess is refused, though a space and a capital make the address look
		// different: the count belongs to the address it stands for.
		EXPECT_EQ(LogIn(" " + Strings::Replace(email, "@e", "@E"), "guess"), kTooManyRequests);
	}
	// The right password still works from another peer, and the next line shows that the first
	// peer can still reach another account. The limit is for the two together.
	EXPECT_EQ(LogIn(ada.email, ada.password, "192.0.2.9"), "");
	EXPECT_EQ(LogIn(bob.email, bob.password), "");
	// Half a minute is enough for the first peer to be heard again.
	FrameLoop::Step(30s);
	EXPECT_EQ(LogIn(ada.email, ada.password), "");

	// A thousand callers with a guess each are too many.
	for (int guess = 0; guess < 1000; ++guess)
		LogIn(bob.email, "guess", std::to_string(guess));
	EXPECT_EQ(LogIn(bob.email, bob.password, "another"), kTooManyRequests);

	// These requests name no address, so the peer alone is counted: 40 in a row exhaust one peer,
	// and a second one is still answered.
	for (const char* path : {"user/create/anonymous", "user/login/token"}) {
		const Json body = {{"token", "AAAAAAAAAAAA"}};
		std::string last;
		for (int request = 0; request < 40; ++request)
			last = AskFrom("192.0.2.1", path, body);
		EXPECT_EQ(last, kTooManyRequests) << path;
		EXPECT_NE(AskFrom("192.0.2.2", path, body), kTooManyRequests) << path;
	}
}

TEST_F(AccountsOnWorkersTest, OfTwoWhoTakeAnAddressAtOnceOneGetsIt)
{
	const Json body = {{"email", "ada@example.org"}, {"password", "open sesame"}};
	// Both requests begin before either has finished, so finding the address free at the start is
	// not enough to get it. Which of the two wins is left open.
	const auto first = BeginAsking({}, "user/create/plove", body), second = BeginAsking({}, "user/create/plove", body);
	EXPECT_FALSE(first.IsDone()) << "the password was hashed inside the call";
	EXPECT_THAT((std::vector{Finish(first).error, Finish(second).error}),
		testing::UnorderedElementsAre("", "ERR_ACCOUNT_PLOVE_EMAIL_ALREADY_TAKEN"));
}

TEST_F(AccountsOnWorkersTest, ARequestThatIsWaitingWhenTheServicesStopIsRefusedAndLeavesNothing)
{
	const auto reply = BeginAsking({}, "user/create/plove", {{"email", "ada@example.org"}, {"password", "open sesame"}});
	// The stop must answer the waiting request with an error, not leave it pending, and must not
	// let the account be written afterwards.
	RestartServices();
	EXPECT_EQ(Finish(reply).error, "ERR_API_IS_NOT_AVAILABLE");
	EXPECT_THAT(DumpDatabase(), Not(HasSubstr("ada@example.org")));
}

TEST(Names, AreJudgedByTheServerWhateverTheClientLetsPass)
{
	GameData::Shipped().Install();
	Options options = TestServices::QuickOptions();
	options.servesStrangers = true;
	TestServices services(options);
	const TestAccount ada = services.SignUp("Ada");
	std::string piledUp = "A";
	// Ends as 24 code points that show as a single letter under a pile of accents.
	for (int accent = 0; accent < 23; ++accent)
		piledUp += "\u0301";
	// The first three consist of characters that show as blank, and the last is a swear word with
	// a digit in place of a letter.
	for (const std::string& name :
		{std::string("\u3164"), std::string("\u2800\u2800"), std::string("\u00A0"), piledUp, std::string("Sh1t")})
		EXPECT_EQ(services.Ask(ada, "user/update", {{"displayName", name}}).error, kInvalidRequest) << name;
	// Marks as such are allowed: the Thai name needs combining vowels, and accents, spaces and
	// digits pass too.
	for (const char* name : {"Zoë", "สวัสดี", "ナノ 한국", "Nguyễn 7"})
		EXPECT_EQ(services.Ask(ada, "user/update", {{"displayName", name}}).error, "") << name;
}

TEST_F(AccountsTest, AnUpdateLeavesNullsAloneAndOthersSeeOnlyTheNames)
{
	const TestAccount ada = SignUp("Ada"), bob = SignUp("Bob");
	Get(ada, "user/update", {{"age", 30}, {"country", "NZ"}, {"avatar", 4}, {"displayName", nullptr}});
	// A null keeps the earlier value, so age stays 30 and country NZ, while the spaces around the
	// name are cut off.
	const Json user = Get(ada, "user/update", {{"age", nullptr}, {"country", nullptr}, {"displayName", " Zoë "}})["user"];
	EXPECT_EQ(
		Json::array({user["age"], user["country"], user["avatar"], user["displayName"]}), Json::array({30, "NZ", 4, "Zoë"}));

	const auto found = Finish(MakeApi(bob)->user_Find.Call(Vessa::Texts{ada.id, "unknown"}, Vessa::User_Find::Method(1), false));
	// Two ids were asked for; the unknown one is left out and is no error.
	ASSERT_EQ(found.size(), 1u);
	// The expected model sets nothing but the id and the two names, so age, country or avatar
	// reaching Bob would make the texts differ.
	EXPECT_EQ(ToJsonText(*found.Find(ada.id)),
		ToJsonText(Vessa::UserModel{.vessaID = ada.id, .displayName = "Zoë", .safeName = user["safeName"]}));
}

TEST_F(AccountsTest, MarketingChoicesAndSupportCasesAreKept)
{
	const TestAccount ada = SignUp("Ada");
	const Json choices = {{"marketing", {{"NEWS", 0}, {"MARKETING", 1}}}};
	Get(ada, "user/marketing", choices);
	EXPECT_EQ(Get(ada, "user/marketing"), choices);

	const Json request = {{"type", "bug_report"}, {"body", "The lantern's out"}};
	// A set drops duplicates, so ten entries prove ten different case names. The request after
	// them is one too many.
	std::set<std::string> names;
	for (int count = 0; count < 10; ++count)
		names.insert(Get(ada, "support/contact", request)["caseName"].get<std::string>());
	EXPECT_EQ(names.size(), 10u);
	EXPECT_THAT(DumpDatabase(), HasSubstr("The lantern's out"));
	EXPECT_EQ(Ask(ada, "support/contact", request).error, kTooManyRequests);
}
