/*
 * Covers what a player can do once signed in: change the name or address, copy a linking code,
 * write to support, choose subscriptions, log out and delete the account. ShowSignedIn makes the
 * account and opens its page, and the local services then answer for real unless a test replaces,
 * holds, fails or loses a reply. Each step is checked by what the page shows, by what the host was
 * told, or by the requests on the wire. Counting requests tells a refusal by the page from one by
 * the service.
 */
#include "account_management/pages_fixture.h"
#include "engine/graphics/image.h"
#include "engine/graphics/screen.h"
#include "engine/system/device.h"
#include "engine/ui/toggle.h"
#include "local_services/economy/content.h"

namespace {

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::MatchesRegex;

class OwnAccount : public AccountPagesTest {
protected:
	Json LastRequest(std::string_view path) const
	{
		// Searches from the back, so the newest request to the path counts. Without one the result
		// is an empty Json, which equals none of the expected values.
		const auto call = std::ranges::find(wire->calls.rbegin(), wire->calls.rend(), path, &TestWire::Call::path);
		return call == wire->calls.rend() ? Json() : Json::parse(call->data);
	}

	// The blanks belong to the password.
	const TestAccount ann = {.email = "ann@example.org", .password = " rope ladder "};
};

TEST_F(OwnAccount, ANameIsChangedUnlessItIsProfane)
{
	ShowSignedIn(ann);
	// The name field has the keyboard when the page opens. This is the name that the fixture's
	// host calls profane: the field is emptied and no request goes out.
	player.Type("Bilge");
	PressKey(Key::Enter);
	EXPECT_EQ(Typed("newNameInputField"), "");
	EXPECT_EQ(wire->CountOf("user/update"), 0);

	// The field drops the "#" and shows its note, so "Skipper" is what gets sent.
	player.Type("Skipper#");
	ASSERT_TRUE(IsShown("accountInfoPanel/nameNote"));
	PressKey(Key::Enter);
	EXPECT_EQ(TextOf("userName/value"), "Skipper");
	EXPECT_FALSE(IsShown("accountInfoPanel/nameNote"));
	EXPECT_THAT(heard, ElementsAre("updated Skipper"));
}

TEST_F(OwnAccount, NamesMayHaveTheLettersOfEveryLanguageOfferedAndTheNoteSaysWhatWasRefused)
{
	// Takes the rule from the shipped settings, so a change there is tested here.
	config.PlayerNameValidation = Local::EconomyContent::Shipped().settings.settings.accountManagement->PlayerNameValidation;
	ShowSignedIn(ann);
	// These must stay whole. The name with accents as separate characters has 17 code points for
	// 14 visible places, and none may be lost.
	for (const char* name :
		{"José Müller", "Пётр Ёж", "花子ー・はな", "김민준", "Łukasz Åse", "Zoe\u0301 Zoe\u0301 Zoe\u0301 Zo", "a_b (c)!"}) {
		Fill("newNameInputField", name);
		EXPECT_EQ(Typed("newNameInputField"), name);
		EXPECT_FALSE(IsShown("accountInfoPanel/nameNote"));
	}
	// Dropped are a sign, an invisible filler that Unicode counts as a letter, the second and
	// third accent on one letter, and a mark that turns the writing direction.
	for (const auto& [typed, left] : std::vector<std::pair<std::string, std::string>>{
			 {"Zoë#", "Zoë"}, {"a\u3164b", "ab"}, {"e\u0301\u0301\u0301", "e\u0301"}, {"a\u202Eb", "ab"}}) {
		Fill("newNameInputField", typed);
		EXPECT_EQ(Typed("newNameInputField"), left);
		EXPECT_TRUE(IsShown("accountInfoPanel/nameNote"));
	}
}

TEST_F(OwnAccount, ACopiedLinkingCodeIsOneThatTheServiceTakes)
{
	ShowSignedIn(ann);
	Press("linkingCodeBtn");
	EXPECT_THAT(Popup(), HasSubstr("10 minutes"));
	Press("copyToClipboardBtn");
	EXPECT_TRUE(IsShown("copiedTick"));
	// The tick was still there after the 600 ms that Press waits, and must be gone one second
	// later.
	Wait(1s);
	EXPECT_FALSE(IsShown("copiedTick"));

	std::string code = Clipboard::Get();
	EXPECT_THAT(code, MatchesRegex(".{5}-.{5}-.{2}"));
	// The hyphens are there for reading. The service is given the bare 12 characters, through an
	// Api of its own that is not signed in, as another device would do it.
	std::erase(code, '-');
	EXPECT_EQ(Finish(MakeApi()->user_LoginVessaCode.Call(code)).user.vessaID, account->id);
}

TEST_F(OwnAccount, ServicesThatAnswerNobodyElseOfferNeitherLinkingNorLetters)
{
	host.reachesOthers = false;
	ShowSignedIn(ann);
	EXPECT_TRUE(IsShown("logoutBtn"));
	for (const std::string_view offer : {"linkingCodeBtn", "supportBtn", "marketingPreferencesBtn"})
		EXPECT_FALSE(IsShown(offer)) << offer;
	Press("logoutBtn");
	EXPECT_EQ(Popup(), pages->GetLocalizedString("ConfirmLogoutAlone"));
}

TEST_F(OwnAccount, OnlyTheButtonLogsOutAndOnlyOnce)
{
	ShowSignedIn(ann);
	// A key pressed by habit must not log anybody out: both just close the question.
	for (const Key key : {Key::Enter, Key::Escape}) {
		Press("logoutBtn");
		EXPECT_EQ(TextOf("clipboardPopup/code"), account->Info().shortCode);
		PressKey(key);
		EXPECT_EQ(Popup(), "");
	}
	EXPECT_THAT(heard, IsEmpty());

	Press("logoutBtn");
	// Click does not wait as Press does, so the second press comes while the first is still being
	// dealt with.
	Click("okBtn");
	Press("okBtn");
	EXPECT_THAT(heard, ElementsAre("log out"));
}

TEST_F(OwnAccount, TheAddressIsAskedForOnceAndAPlaceholderIsNone)
{
	Answer("user/current/plove", R"({"email": "17@no.email"})");
	// Held before the pages open, so the support page comes up while the account page's question
	// is still out. It must wait for that reply instead of asking again.
	wire->Hold("user/current/plove");
	ShowSignedIn(ann);
	Press("supportBtn");
	wire->Release();
	Settle();
	EXPECT_EQ(Page(), "contactSupportPanel");
	EXPECT_EQ(Typed("emailInputField"), "");
	EXPECT_EQ(wire->CountOf("user/current/plove"), 1);
}

TEST_F(OwnAccount, AnAddressIsChangedOrEachRefusalIsNamed)
{
	const TestAccount other = SignUp("Other");
	ShowSignedIn(ann);
	Press("emailUpdateBtn");
	EXPECT_EQ(Typed("emailInputField"), ann.email);

	// The missing password and the incomplete address are refused on the page. The other three
	// rows reach the service, which is why three requests are counted below.
	const std::tuple<std::string, std::string, const char*> cases[] = {
		{"new@example.org", "", "EmailInvalidPassword"},
		{"new@example.", ann.password, "InvalidEmailAddress"},
		{"new@example.org", "wrong", "EmailInvalidPassword"},
		{other.email, ann.password, "EmailUnavailable"},
		{"new@example.org", ann.password, "EmailUpdateSuccessMessage"},
	};
	for (const auto& [email, password, key] : cases) {
		Fill("emailInputField", email);
		Fill("passwordInputField", password);
		Press("updateEmailBtn");
		Dismiss(key);
	}
	EXPECT_EQ(wire->CountOf("user/update/email"), 3);
	EXPECT_EQ(Typed("passwordInputField"), "");

	Answer("support/generateNewPassword", R"({"result": true})");
	Press("passwordResetButton");
	Dismiss("PasswordResetSuccessfulMessage");
	// The letter must go to the address as just changed, not to the one used for signing in.
	EXPECT_EQ(LastRequest("support/generateNewPassword")["email"], "new@example.org");
	EXPECT_FALSE(Find<Button>("passwordResetButton").interactable);

	PressKey(Key::Escape);
	EXPECT_EQ(TextOf("userEmail/value"), "new@example.org");
}

TEST_F(OwnAccount, SupportGetsTheReasonTheMessageAndTheAddress)
{
	ShowSignedIn(ann);
	Press("supportBtn");
	// Blanks alone are no message.
	player.Type("  ");
	PressKey(Key::Enter);
	Dismiss("SupportMessageMissing");

	player.Type("My hat is gone ");
	Press("reasonDropdown");
	Press("option1");
	Press("submitBtn");
	EXPECT_THAT(Popup(), HasSubstr("ZUV-0001"));
	EXPECT_EQ(Page(), "accountInfoPanel");
	// The blank after "gone" is cut before the address is added on its own line, and the option
	// chosen by its place in the list is sent as a name.
	EXPECT_EQ(LastRequest("support/contact"),
		Json({{"body", "My hat is gone\nThe user provided the contact address: ann@example.org"},
			{"version", AppFacts::VersionText()}, {"device", "Linux"}, {"type", "lost_items"}, {"more", ""}}));
}

TEST_F(OwnAccount, SubscriptionsAreSavedAndReadBack)
{
	ShowSignedIn(ann);
	Press("marketingPreferencesBtn");
	Press("hasNewsSubscriptionToggle");
	Press("saveBtn");
	// Both subscriptions are sent, also the one that was not touched.
	EXPECT_EQ(LastRequest("user/marketing")["marketing"], Json({{"NEWS", 1}, {"MARKETING", 0}}));
	Press("marketingPreferencesBtn");
	EXPECT_TRUE(Find<Toggle>("hasNewsSubscriptionToggle").IsOn());
	EXPECT_FALSE(Find<Toggle>("hasMarketingSubscriptionToggle").IsOn());
	Press("cancelBtn");

	const LogCapture log;
	// A reply without the subscriptions must not open the page with both switched off, as if that
	// were the player's choice.
	Answer("user/marketing", "{}");
	Press("marketingPreferencesBtn");
	Dismiss("NetworkException");
	EXPECT_EQ(Page(), "accountInfoPanel");
	EXPECT_EQ(log.Count("Can't parse MarketingResponse"), 1);
}

TEST_F(OwnAccount, IsDeletedWithItsPasswordAndCanBeKeptAfterAll)
{
	ShowSignedIn(ann);
	Press("deleteAccountBtn");
	EXPECT_TRUE(IsShown("GameIcon_21"));
	EXPECT_TRUE(Find<InputField>("confirmationInputField").password);
	// The empty one is refused on the page, so one request is counted. The second lacks the blanks
	// of the real password: cutting blanks off would make the right one fail too.
	for (const char* password : {"", "rope ladder"}) {
		Fill("confirmationInputField", password);
		Press("confirmBtn");
		Dismiss("EmailInvalidPassword");
	}
	EXPECT_EQ(wire->CountOf("user/delete"), 1);

	Fill("confirmationInputField", ann.password);
	PressKey(Key::Enter);
	EXPECT_EQ(Popup(), pages->GetLocalizedString("AccountRemovalInfo"));
	PressKey(Key::Escape);
	EXPECT_EQ(TextOf("deleteAccountBtn"), pages->GetLocalizedString("CancelAccountRemoval"));

	const LogCapture log;
	Press("deleteAccountBtn");
	wire->Fail("user/delete/cancel");
	// After the failure the popup stays open, so the same button can be pressed again without
	// going back.
	Press("accountPopup/button");
	Dismiss("NetworkException");
	wire->Mend();
	Press("accountPopup/button");
	Dismiss("AccountRemovalCancelledInfo");
	EXPECT_EQ(Popup(), "");

	Press("deleteAccountBtn");
	EXPECT_EQ(Page(), "accountDeletePanel");
	// The page has been opened before, and opening it again must not add a second icon.
	EXPECT_EQ(Find("gameIconContainer").FindAllBelow<Image>().size(), 1);
}

TEST_F(OwnAccount, ADeletionWhoseReplyWasLostIsStillAnnounced)
{
	ShowSignedIn(ann);
	Press("deleteAccountBtn");
	const LogCapture log;
	// The service does carry out the deletion, but the page hears of a network failure. Going back
	// has to find out what really happened.
	wire->LoseReplies("user/delete");
	Fill("confirmationInputField", ann.password);
	Press("confirmBtn");
	Dismiss("NetworkException");
	wire->Mend();
	Press("goBackBtn");
	EXPECT_EQ(Popup(), pages->GetLocalizedString("AccountRemovalInfo"));
}

TEST_F(OwnAccount, AChildConfirmsADeletionWithTheUserId)
{
	Show();
	Finish(pages->AccountController().LogInToNewChildAccount());
	// As if the code had been written down; while it is kept, the pages would show it instead of
	// the account.
	account->ForgetRecoveryCode();
	pages->Refresh();
	Settle();
	Press("deleteAccountBtn");
	EXPECT_THAT(TextOf("confirmationTxt"), HasSubstr(account->Info().shortCode));

	const LogCapture log;
	player.Type("NOBODY");
	PressKey(Key::Enter);
	Dismiss("InvalidRequestException");
	// A blank in front of the id is forgiven.
	player.Type(" " + account->Info().shortCode);
	PressKey(Key::Enter);
	EXPECT_EQ(LastRequest("user/delete")["confirmationType"], "SHORTCODE_CRC");
	EXPECT_EQ(Popup(), pages->GetLocalizedString("AccountRemovalInfo"));
}

TEST_F(OwnAccount, ALateIconDoesNotBringBackACancelledPage)
{
	wire->Hold("appdocs/4/assets/assets/21.png");
	ShowSignedIn(ann);
	Press("deleteAccountBtn");
	Press("goBackBtn");
	// Unless the icon is really still on its way, the rest would prove nothing.
	ASSERT_EQ(wire->held, 1);
	wire->Release();
	Settle();
	EXPECT_EQ(Page(), "accountInfoPanel");
}

TEST_F(OwnAccount, RepliesThatOutliveThePagesDoNothing)
{
	ShowSignedIn(ann);
	// Each button with a request that is out once it has been pressed. Three belong to the
	// deletion page, which needs the games, the consent and the icon.
	const std::pair<const char*, const char*> requests[] = {
		{"linkingCodeBtn", "user/create/token"},
		{"deleteAccountBtn", "user/delete/games"},
		{"deleteAccountBtn", "user/consent/status"},
		{"deleteAccountBtn", "appdocs/4/assets/assets/21.png"},
		{"emailUpdateBtn", "user/current/plove"},
		{"marketingPreferencesBtn", "user/marketing"},
		{"nameChangeBtn", "user/update"},
	};
	for (const auto& [button, path] : requests) {
		// Removes the pages left by ShowSignedIn or by the round before.
		pages->Object().Destroy();
		wire->Hold(path);
		Show();
		// Needed for the name change, which would otherwise have nothing to send; the other rows
		// ignore it.
		player.Type("Skipper");
		Press(button);
		ASSERT_EQ(wire->held, 1) << path;
		pages->Object().Destroy();
		wire->Release();
		// New pages give the late reply time to arrive. Even the name change, which the service
		// accepted, must not be reported to the host.
		Show();
	}
	EXPECT_THAT(heard, IsEmpty());
}

} // namespace
