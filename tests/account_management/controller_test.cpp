/*
 * Checks how the account pages choose what to show: the page for an age, the providers and texts
 * for a configuration, the wording for a failure, and the popup that takes a key. The host is
 * handed over by Initialize, so a test changes it before Show or calls Initialize again. The
 * configuration is reached through a pointer and may change under open pages. Results are read
 * from the open page, the front popup and the notes in heard.
 */
#include "account_management/pages_fixture.h"
#include "account_management/popups.h"
#include "engine/animation/animator.h"
#include "support/full_disk.h"
#include "vessa/chosen_server.h"

namespace {

using namespace AccountScreens;
using namespace testing;
using AccountController = AccountPagesTest;

TEST_F(AccountController, RefusesAnIncompleteHostAndDoesNotStartWithoutOne)
{
	// Made by hand, because Show would initialize the pages with a complete host.
	pages = Templates::Instantiate("account/pages").GetComponent<AccountManagement>();
	host.getApi = [] { return nullptr; };
	EXPECT_THAT([&] { pages->Initialize(host); }, ThrowsMessage<std::invalid_argument>(HasSubstr("getApi")));

	const LogCapture log;
	Settle();
	// Time passes over many frames in Settle, yet the complaint may come just once.
	EXPECT_EQ(log.Count("hasn't been initialized"), 1);
	EXPECT_EQ(Page(), "");
}

TEST_F(AccountController, TheAgeDecidesTheRoad)
{
	Show();
	PressKey(Key::Enter);
	EXPECT_TRUE(Find<Animator>("ageNote").GetBool("Refused")) << "without an age";

	// 15 is the last age of a child and 16 the first of an adult; 199 is still taken and 200
	// refused. The full-width digits between blanks read as 16.
	for (const auto& [typed, page] : std::vector<std::pair<std::string, std::string>>{{"200", "agePromptPanel"},
			 {"-1", "agePromptPanel"}, {"ten", "agePromptPanel"}, {"0", "childConsentPanel"}, {"15", "childConsentPanel"},
			 {" １６ ", "adultConsentPanel"}, {"199", "adultConsentPanel"}}) {
		// No click: the field has the keyboard, and what it refused is selected.
		player.Type(typed);
		PressKey(Key::Enter);
		EXPECT_EQ(Page(), page) << typed;
		// A refused age stays on the first page, where Escape would close the whole menu.
		if (!pages->IsOnHomePage())
			PressKey(Key::Escape);
	}
	// Refused entries leave no note, and coming back to the question does not count as asking
	// again.
	EXPECT_THAT(heard, ElementsAre("asked age", "age 0", "age 15", "age 16", "age 199"));

	// The age 199 has been passed, so a fresh start skips the question. The consent is now the
	// first page, and its back button closes the menu.
	pages->Refresh();
	EXPECT_EQ(Page(), "adultConsentPanel");
	Press("backButton");
	EXPECT_EQ(heard.back(), "close");
}

TEST_F(AccountController, ADoubleClickDoesNotAlsoPressWhatComesUpUnderIt)
{
	Show();
	pages->OpenAppropriateConsentPanel(30);
	Settle();
	const Vector2 point = PositionOf("agreeBtn");
	player.Click(point);
	// No time passes between the clicks, so this one falls on whatever has come up at the same
	// point and must be ignored.
	player.Click(point);
	Settle();
	EXPECT_EQ(Page(), "providerSelector");

	// After the pause the same point does lead on, which proves that there was something to press
	// all along.
	player.Click(point);
	EXPECT_NE(Page(), "providerSelector");
}

TEST_F(AccountController, TheConfigurationHidesProvidersAndOverridesTexts)
{
	config.DisabledSignInPanels = {"VessaCodeSignInPanel"};
	// An empty override counts as none, so "OK" keeps its usual text.
	config.LocalizationOverrides["English"] = {{"DEZ.MainTitle", "Ahoy"}, {"Email", "Pigeon"}, {"OK", ""}};
	ShowProviders();
	EXPECT_FALSE(IsShown("LinkingCode") || IsShown("GooglePlay"));
	EXPECT_EQ(TextOf("mainTitle"), "Ahoy");
	EXPECT_EQ(TextOf("Email"), "Pigeon");
	EXPECT_EQ(pages->GetLocalizedString("OK"), "OK");
}

TEST_F(AccountController, AnOperatorsPagesGoBeforeTheGamesOwnTerms)
{
	Show();
	for (const auto& [reachesOthers, terms, privacy] :
		{std::tuple(false, "on this device", "Nothing leaves"), {true, "You are a guest", "other players see"}}) {
		host.reachesOthers = reachesOthers;
		// Passes on the changed host; without it both rounds would show the first round's texts.
		pages->Initialize(host);
		Press("termsButton");
		EXPECT_THAT(Popup(), HasSubstr(terms));
		PressKey(Key::Escape);
		Press("privacyButton");
		EXPECT_THAT(Popup(), HasSubstr(privacy));
		PressKey(Key::Enter);
		EXPECT_EQ(Popup(), "");
	}
	EXPECT_EQ(application.LastOpenedUrl(), "");

	// Set without a new Initialize: the addresses are looked up when a button is pressed.
	config.TermsAndConditionsUrl = "https://operator.invalid/rules";
	config.PrivacyPolicyUrl = "https://operator.invalid/data";
	Press("termsButton");
	EXPECT_EQ(application.LastOpenedUrl(), config.TermsAndConditionsUrl);
	Press("privacyButton");
	EXPECT_EQ(application.LastOpenedUrl(), config.PrivacyPolicyUrl);
	EXPECT_EQ(Popup(), "");
}

TEST_F(AccountController, EachFailureHasItsText)
{
	using namespace Vessa;
	// With one line allowed, "Two\nlines" is cut after "Two".
	host.maxErrorLinesOverride = 1;
	Show();
	const auto refusal = [](const char* type) { return std::make_exception_ptr(InvalidRequestException("", {.type = type})); };
	// Each row has a failure, the key of its text and the detail added to it. A refusal with a
	// text of its own gets no detail, while the unknown ERR_ODD gets the general text and its type
	// after a blank line. No exception at all still gives a text.
	const std::tuple<std::exception_ptr, const char*, const char*> cases[] = {
		{std::make_exception_ptr(ApiUnavailableException("")), "NetworkException", ""},
		{refusal("ERR_ACCOUNT_PLOVE_INVALID_PLOVE_CREDENTIALS"), "LoginFailedBody", ""},
		{refusal("ERR_TOO_MANY_REQUESTS"), "ERR_TOO_MANY_REQUESTS", ""},
		{refusal("ERR_ODD"), "InvalidRequestException", "\n\nERR_ODD"},
		{std::make_exception_ptr(InvalidResponseException("", "")), "InvalidResponseException", ""},
		{std::make_exception_ptr(TemporarySessionExpiredException("")), "InternetException", ""},
		{std::make_exception_ptr(AccountManagementException("Two\nlines")), "UnknownError",
			"\n\nAccountManagementException: Two\n"},
		{nullptr, "UnknownError", "\n\n"},
	};
	for (const auto& [failure, key, detail] : cases)
		EXPECT_EQ(pages->GetErrorMessage(failure), pages->GetLocalizedString(key) + detail);
	EXPECT_EQ(pages->GetErrorMessage(std::make_exception_ptr(InvalidSessionException(""))),
		"Your session has ended. Please sign in again.");

	host.reachesOthers = false;
	pages->Initialize(host);
	EXPECT_EQ(pages->GetErrorMessage(refusal("ERR_ACCOUNT_PLOVE_INVALID_LOGIN")), pages->GetLocalizedString("LoginFailedAlone"));
	Vessa::SetPrivateServices(true);
	const FullDisk full;
	// The first row had the same exception and blamed the network; with private services and no
	// room on the disk, the disk is named.
	EXPECT_THAT(pages->GetErrorMessage(std::make_exception_ptr(ApiUnavailableException(""))), HasSubstr("disk may be full"));
}

TEST_F(AccountController, AKeyReachesOnlyTheFrontPopup)
{
	ShowProviders();
	pages->ShowOkPopup("", "first");
	// Enter presses "Stay", which leaves this popup open, and Escape presses the nameless button,
	// which closes it. So the keys below take away the third, nothing, the second and then the
	// first, and the page beneath stays where it is.
	pages->ShowPopup("", "second", {{.Text = "Stay", .IsIntroKeyButton = true, .CanStayOpened = true}, {.IsEscKeyButton = true}});
	pages->ShowOkPopup("", "third");
	Settle();

	PressKey(Key::KeypadEnter);
	EXPECT_EQ(Popup(), "second");
	PressKey(Key::Enter);
	EXPECT_EQ(Popup(), "second");
	PressKey(Key::Escape);
	EXPECT_EQ(Popup(), "first");
	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("popupBackground"));
	EXPECT_EQ(Page(), "providerSelector");
}

} // namespace
