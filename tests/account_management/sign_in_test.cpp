/*
 * Covers the ways into an account: email and password, a linking code, a child's account with its
 * recovery code, and the store's own sign-in. The tests walk from the age or the consent to the
 * form, send it and look at the page that follows. The fixture's account is set once a sign-in has
 * succeeded, and the wire shows what was asked for and in which order. Many tests go on after a
 * failure, because the form has to stay usable and keep what was typed.
 */
#include "account_management/pages_fixture.h"
#include "engine/graphics/screen.h"

namespace {

using namespace AccountScreens;
using namespace testing;

class EmailSignIn : public AccountPagesTest {
protected:
	void ShowForm()
	{
		ShowProviders();
		Press("Email");
	}

	void TypeLogin(const std::string& email, const std::string& password)
	{
		// Counts on the address field having the keyboard, as it has when the form opens and after
		// a change between signing in and signing up.
		player.Type(email);
		PressKey(Key::Tab);
		player.Type(password);
	}

	// Asks the services themselves, with the account's session, so it does not depend on what the
	// pages show. Needs an account that is signed in.
	Json Subscriptions() { return Get({.id = account->id, .session = account->SessionID()}, "user/marketing")["marketing"]; }
};

TEST_F(EmailSignIn, TheKeyboardGoesRoundTheFieldsThatAreShown)
{
	ShowForm();
	EXPECT_EQ(Focused(), "emailInputField");
	// Backwards from the first field leads to the last one shown, here the password; the name
	// joins the round with a new account.
	player.PressKeys({Key::Shift, Key::Tab});
	EXPECT_EQ(Focused(), "passwordInputField");

	Press("newAccountToggle");
	player.Type("ann@example.org");
	// With the password still empty, Enter moves on instead of sending.
	PressKey(Key::Enter);
	EXPECT_EQ(Focused(), "passwordInputField");
	PressKey(Key::Tab);
	EXPECT_EQ(Focused(), "playerNameInputField");

	player.Type("Anbel");
	// Three steps left put the cursor after "An". The refused "#" must not move it, so "n" and "a"
	// land there and make "Annabel".
	player.Run("key Left\nkey Left\nkey Left\ntype \"#\"\ntype n\ntype a");
	EXPECT_EQ(Typed("playerNameInputField"), "Annabel");
	PressKey(Key::Tab);
	EXPECT_EQ(Focused(), "emailInputField");
	EXPECT_THAT(wire->calls, IsEmpty());

	// Fast fingers press both in one frame.
	InputFeed::Press(Key::Tab);
	// The letters belong to the field that Tab leads to, although the address still had the
	// keyboard when the frame began.
	InputFeed::Type("rope ladder");
	Step();
	EXPECT_EQ(Typed("emailInputField"), "ann@example.org");
	EXPECT_EQ(Typed("passwordInputField"), "rope ladder");
}

TEST_F(EmailSignIn, ANewAccountGetsItsNameAndSubscriptions)
{
	ShowForm();
	Press("newAccountToggle");
	TypeLogin(" ann@example.org ", "rope ladder");

	// The harbour takes no such name.
	Fill("playerNameInputField", "Bilge");
	Press("submitBtn");
	EXPECT_EQ(Typed("playerNameInputField"), "");
	// The name is checked before the account is made; otherwise a refusal would leave an account
	// without a name.
	EXPECT_THAT(wire->calls, IsEmpty());

	// The blanks at the ends go, while "<b>" stays as plain letters and is not read as a tag.
	Fill("playerNameInputField", " <b>Ann ");
	Press("subscribeToMarketingToggle");
	Press("submitBtn");

	// The name is saved before the host hears of the sign-in, so the host gets the user with the
	// right name.
	EXPECT_THAT(heard, ElementsAre("asked age", "age 30", "accepted", "Email", "updated <b>Ann", "signed in <b>Ann"));
	EXPECT_EQ(TextOf("userName/value"), "<b>Ann");
	EXPECT_EQ(TextOf("userEmail/value"), "ann@example.org");
	// The one toggle stands for both subscriptions.
	EXPECT_EQ(Subscriptions(), Json({{"NEWS", 1}, {"MARKETING", 1}}));
	EXPECT_TRUE(pages->IsOnHomePage());
}

TEST_F(EmailSignIn, WhatIsHiddenDoesNotChangeAnAccountThatExists)
{
	const TestAccount ann = SignUp("Ann");
	ShowForm();
	// The name and the toggle are filled in first and then hidden by going back to signing in.
	// What they hold must not reach the account.
	Press("newAccountToggle");
	Fill("playerNameInputField", "Other");
	Press("subscribeToMarketingToggle");
	Press("signInAccountToggle");
	TypeLogin(ann.email, ann.password);
	PressKey(Key::Enter);

	EXPECT_EQ(TextOf("userName/value"), "Ann");
	EXPECT_EQ(Subscriptions(), Json({{"NEWS", 0}, {"MARKETING", 0}}));
	EXPECT_EQ(wire->CountOf("user/create/plove"), 0);
}

TEST_F(EmailSignIn, ARefusalSaysWhyAndKeepsWhatWasTyped)
{
	const TestAccount ann = SignUp("Ann");
	const LogCapture log;
	ShowForm();
	TypeLogin(ann.email, "wrong guess");
	PressKey(Key::Enter);
	// The popup is open, so neither Tab nor the letters may get to the form behind it.
	PressKey(Key::Tab);
	player.Type("behind the popup");
	Dismiss("LoginFailedBody");
	EXPECT_EQ(Typed("emailInputField"), ann.email);
	EXPECT_EQ(Typed("passwordInputField"), "wrong guess");
	EXPECT_EQ(Focused(), "passwordInputField");

	Press("newAccountToggle");
	// Even the right password does not sign in from here: with a new account chosen, a taken
	// address is refused both times.
	for (const std::string& password : {std::string("wrong guess"), ann.password}) {
		Fill("passwordInputField", password);
		Press("submitBtn");
		Dismiss("LoginFailedTakenBody");
	}
	Fill("emailInputField", "ann at home");
	Press("submitBtn");
	Dismiss("InvalidEmailAddress");
	EXPECT_EQ(account, nullptr);
	// What a player types as a password must not end up in the log.
	EXPECT_EQ(log.Count("wrong guess"), 0);
}

TEST_F(EmailSignIn, NothingElseActsWhileItWaitsAndAllWorksAfterAFailure)
{
	const TestAccount ann = SignUp("Ann");
	const LogCapture log;
	ShowForm();
	TypeLogin(ann.email, ann.password);
	// Holding keeps the form waiting; losing the reply makes it fail once released.
	wire->Hold("user/login/plove");
	wire->LoseReplies("user/login/plove");
	PressKey(Key::Enter);
	EXPECT_TRUE(IsShown("submitBtn/loadingSpinner"));
	// Neither a second send, nor a reset, nor Escape may act now, so the wire still has one call.
	Press("submitBtn");
	Press("resetPasswordBtn");
	PressKey(Key::Escape);
	EXPECT_EQ(wire->calls.size(), 1);
	EXPECT_EQ(Page(), "emailSignInPanel");

	wire->Release();
	Settle();
	Dismiss("NetworkException");
	EXPECT_FALSE(IsShown("loadingSpinner"));
	wire->Mend();
	// The form kept its contents, so pressing the button is enough.
	Press("submitBtn");
	EXPECT_EQ(Page(), "accountInfoPanel");
}

TEST_F(EmailSignIn, AFailedProfileIsReadBeforeTheScreenCloses)
{
	const LogCapture log;
	// This host lets the screen close after a sign-in, which would take the message away before it
	// was read.
	host.canCloseOnNewSignIn = [] { return true; };
	// The account gets made, but saving its name fails.
	wire->Fail("user/update");
	ShowForm();
	Press("newAccountToggle");
	TypeLogin("ann@example.org", "rope ladder");
	Fill("playerNameInputField", "Ann");
	PressKey(Key::Enter);
	// Nothing has been noted after this while the message is up; closing is asked for once it is
	// dismissed.
	EXPECT_EQ(heard.back(), "signed in nobody");
	Dismiss("NetworkException");
	EXPECT_EQ(heard.back(), "close");

	// This host never does close.
	Wait(2s);
	EXPECT_EQ(Page(), "accountInfoPanel");
}

TEST_F(EmailSignIn, APasswordResetSaysWhetherALetterWent)
{
	ShowForm();
	Press("resetPasswordBtn");
	Dismiss("InvalidEmailAddress");
	Fill("emailInputField", " ann@example.org");
	Press("resetPasswordBtn");
	Dismiss("PasswordResetFailedMessage");
	// The first call on the wire is from the second press, as the empty address was refused on the
	// page. The blank in front has been cut.
	EXPECT_EQ(wire->calls.at(0).data, R"({"email":"ann@example.org"})");

	Answer("support/generateNewPassword", R"({"result": true})");
	Press("resetPasswordBtn");
	Dismiss("PasswordResetSuccessfulMessage");
}

using CodeSignIn = AccountPagesTest;

TEST_F(CodeSignIn, APastedCodeSignsInAndAWrongOneSaysSo)
{
	const LogCapture log;
	const TestAccount ann = SignUp("Ann");
	ShowProviders();
	Press("LinkingCode");
	// Typed one by one, because the field puts the code in order as it grows. Typed hyphens and
	// blanks are dropped, letters become capitals, and of the 14 letters and digits the last two
	// no longer fit.
	for (const char letter : std::string("ab12-cd34 ef56gh"))
		player.Type({letter});
	EXPECT_EQ(Typed("codeInputField"), "AB12C-D34EF-56");
	PressKey(Key::Enter);
	Dismiss("LinkingCodeRefused");

	// The line break at the end, as copying often adds one, must do no harm, and the paste has to
	// take the place of the refused code.
	Clipboard::Set(Get(ann, "user/create/token")["token"].get<std::string>() + "\n");
	player.PressKeys({Key::Control, Key::V});
	PressKey(Key::Enter);
	EXPECT_EQ(TextOf("userName/value"), "Ann");
}

using ChildAccount = AccountPagesTest;

TEST_F(ChildAccount, ShowsACodeThatLeadsBackInAndRollsAName)
{
	Show();
	pages->OpenAppropriateConsentPanel(9);
	Settle();
	Press("createNewBtn");
	const std::string code = TextOf("codeBox/code");
	EXPECT_THAT(code, MatchesRegex(account->Info().shortCode + "-[A-Z0-9]{6}"));

	// Saving the present name ends a task, which must not unlock the way out.
	Press("saveNameBtn");
	Click("finishButton");
	PressKey(Key::Escape);
	EXPECT_EQ(Page(), "childConfirmationPanel");
	// The name was the account's already, so there was nothing to send.
	EXPECT_EQ(wire->CountOf("user/update"), 0);

	Press("reRollNameBtn");
	Press("reRollNameBtn");
	const std::string name = TextOf("nameText");
	EXPECT_NE(name, account->DisplayName());
	// The second roll uses the words fetched for the first.
	EXPECT_EQ(wire->CountOf("appdocs/4/appdocs/prettynames.json"), 1);
	Press("saveNameBtn");
	EXPECT_TRUE(IsShown("nameSavedObj"));

	Press("finishButton");
	// The host is told the name chosen here, not the one the account was made with.
	EXPECT_EQ(heard.back(), "signed in " + name);
	EXPECT_EQ(TextOf("userName/value"), name);
	EXPECT_TRUE(IsShown("backButton"));
	EXPECT_FALSE(IsShown("changeNameContainer") || IsShown("userEmail") || IsShown("marketingPreferencesBtn"));

	// Empties the account behind the controller's back, as if this were a device that nobody is
	// signed in on. The id is kept to show that the code leads to the same account and not to a
	// new one.
	const std::string id = std::exchange(account, nullptr)->id;
	pages->Refresh();
	Settle();
	Press("vessaCodeBtn");
	player.Type(code);
	PressKey(Key::Enter);
	ASSERT_NE(account, nullptr);
	EXPECT_EQ(account->id, id);
}

TEST_F(ChildAccount, ServicesThatAnswerNobodyElseOfferNoLetterAndKnowNoCodeOfAnotherDevice)
{
	const LogCapture log;
	host.reachesOthers = false;
	Show();
	pages->OpenAppropriateConsentPanel(9);
	Settle();
	Press("vessaCodeBtn");
	player.Type("AB12C-D34EF-56");
	PressKey(Key::Enter);
	// The code has the right form but cannot be known here, so the text differs from the usual
	// refusal.
	Dismiss("LinkingCodeAlone");
	PressKey(Key::Escape);
	Press("createNewBtn");
	// Shows that the page is up, so the missing letter button below means something.
	EXPECT_TRUE(IsShown("reRollNameBtn"));
	EXPECT_FALSE(IsShown("sendEmailButton"));
}

TEST_F(ChildAccount, FailedLettersAndWordListsCanBeTriedAgain)
{
	const LogCapture log;
	Show();
	pages->OpenAppropriateConsentPanel(9);
	Settle();
	Press("createNewBtn");

	player.Type(" gran@example.org ");
	PressKey(Key::Enter);
	Dismiss("UNKNOWN_EMAIL_ERROR");
	Answer("user/anon/recovery/send", R"({"success": true})");
	// The address is still in the field, so Enter alone sends it again.
	PressKey(Key::Enter);
	EXPECT_TRUE(IsShown("emailSentObj") && !IsShown("sendEmailButton"));
	EXPECT_EQ(Typed("emailInputField"), "gran@example.org");

	// Without second words no name can be made. The unusable list must not be kept, or the next
	// roll would fail as well.
	wire->Answer("appdocs/4/appdocs/prettynames.json", {.status = 200, .body = R"({"first": ["Salty"], "second": []})"});
	Press("reRollNameBtn");
	Dismiss("UnknownError");
	wire->Answer("appdocs/4/appdocs/prettynames.json", {.status = 200, .body = R"({"first": ["Salty"], "second": ["Dog"]})"});
	// No number is added, and with one word in each list the result is certain.
	config.RandomNameMaxNumberCount = 0;
	Press("reRollNameBtn");
	EXPECT_EQ(TextOf("nameText"), "SaltyDog");
}

// Plays the store's part. The player stays empty until Activate has been called, so a sign-up with
// "store-7" shows that the pages did so.
struct StandInGamesServices : IGamesServices {
	void Activate() override { active = true; }
	bool IsAuthenticated() const override { return false; }
	// Each attempt gets a new outcome, so a test may set one only after the button has been
	// pressed, and it then belongs to the latest attempt.
	Task<std::string> ManuallyAuthenticate() override { return (outcome = {}).GetTask(); }
	LocalUser User() const override { return active ? LocalUser{.id = "store-7", .name = "Ann"} : LocalUser(); }

	bool active = false;
	TaskCompletionSource<std::string> outcome;
};

class StoreSignIn : public AccountPagesTest {
protected:
	StoreSignIn()
	{
		// Must be in the host before the pages are made. Each test then begins with an attempt
		// that is waiting for its outcome.
		host.gamesServices = store;
		ShowProviders();
		Press("GooglePlay");
	}

	const std::shared_ptr<StandInGamesServices> store = std::make_shared<StandInGamesServices>();
};

TEST_F(StoreSignIn, SignsUpAndInAsTheStoresPlayer)
{
	const TestAccount ann = SignUp("Ann");
	// The user and the session are real ones wrapped in the store's replies, so requests made
	// after the sign-in are accepted.
	const Json user = Get(ann, "user/current")["user"];
	Answer("user/create/googleplay", Json({{"user", user}}).dump());
	Answer("user/login/googleplay", Json({{"user", user}, {"session", {{"sessionID", ann.session}}}}).dump());
	store->outcome.SetResult("Success");
	Settle();

	EXPECT_EQ(wire->calls.at(0).path, "user/create/googleplay");
	EXPECT_THAT(wire->calls.at(0).data, AllOf(HasSubstr("store-7"), HasSubstr("Ann")));
	EXPECT_EQ(TextOf("userName/value"), "Ann");
}

TEST_F(StoreSignIn, AFailureClosesItsOwnPageAndNoOther)
{
	const LogCapture log;
	store->outcome.SetResult("Canceled");
	Settle();
	EXPECT_THAT(Popup(), HasSubstr("Sign in status: Canceled"));
	Dismiss("UnknownError");
	EXPECT_EQ(Page(), "providerSelector");

	// Here the player has left for the email form when the attempt fails. The message still comes,
	// but the form must stay open.
	Press("GooglePlay");
	PressKey(Key::Escape);
	Press("Email");
	store->outcome.SetResult("Canceled");
	Settle();
	Dismiss("UnknownError");
	EXPECT_EQ(Page(), "emailSignInPanel");
}

} // namespace
