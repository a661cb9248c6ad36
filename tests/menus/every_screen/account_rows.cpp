/*
 * Brings up the pages and popups of account management, for a player who is new and for one who is
 * signed in. Newcomer and SignedIn return openers that boot to the title, reach the account page
 * and then press a list of buttons in order. The age that is typed decides the branch: 27 leads to
 * the consent of an adult, 9 to that of a child. Longer stories call such an opener first and then
 * go on by themselves.
 */
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"

namespace {

using Opener = std::function<void(EveryScreen&)>;

// Far enough apart that no two are a double click.
void PressAll(EveryScreen& game, const std::vector<std::string>& buttons)
{
	for (const std::string& button : buttons) {
		// The wait comes before the first button too, so that it also keeps its distance from
		// whatever the caller pressed last.
		game.Wait(600ms);
		game.Press(button);
	}
}

// From the title, with nobody signed in.
Opener Newcomer(std::string age, std::vector<std::string> buttons = {})
{
	// Captures by copy, because the opener runs from the table long after the arguments are gone.
	return [=](EveryScreen& game) {
		game.BootToTitle();
		game.Press("playBtn");
		game.WaitForScreen(MenuNames::AccountManagement);
		// No field is pressed first, so this relies on the page having given the focus to the age.
		game.player.Type(age);
		PressAll(game, buttons);
	};
}

Opener SignedIn(std::vector<std::string> buttons = {})
{
	return [=](EveryScreen& game) {
		game.BootToTitle();
		game.SignIn(game.SignUp("Wilhelmina_Woo"));
		// Opened directly and not through the menus, with the sign-in finished before.
		game.WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::AccountManagement, nullptr, {.unloadCurrentScene = true}));
		PressAll(game, buttons);
	};
}

void AskForDeletion(EveryScreen& game)
{
	// The input field is pressed last so that the password typed next goes into it.
	SignedIn({"deleteAccountBtn", "confirmationInputField"})(game);
	game.player.Type("password of Wilhelmina_Woo");
	game.Press("confirmBtn");
}

void PlayOnMeanwhile(EveryScreen& game)
{
	AskForDeletion(game);
	// Escape is meant for this popup. Pressed any earlier, it would reach the page underneath, and
	// the steps after it would start from the wrong place.
	game.WaitUntil([] { return EveryScreen::IsShown("accountPopup"); });
	game.PressKey(Key::Escape);
	game.Press("backButton");
	game.Press("playBtn");
}

constexpr const char* kPage = "AccountManagement";

} // namespace

// clang-format off
SCREEN_ROWS(Account,
	{"AccountAge", kPage, Newcomer("27")},
	{"AccountAgeRefused", kPage, Newcomer("ten", {"submitBtn"})},
	{"AccountTerms", "policyPopup", Newcomer("27", {"termsButton"})},
	{"AccountPrivacy", "policyPopup", Newcomer("27", {"privacyButton"})},
	{"AccountAdultConsent", kPage, Newcomer("27", {"submitBtn"})},
	{"AccountProviders", kPage, Newcomer("27", {"submitBtn", "agreeBtn", "backButton"})},
	{"AccountSignIn", kPage, Newcomer("27", {"submitBtn", "agreeBtn", "signInAccountToggle"})},
	{"AccountSignUp", kPage, Newcomer("27", {"submitBtn", "agreeBtn"})},
	{"AccountNameRefused", kPage,
		[](EveryScreen& game) {
			// Ends on the name field, which then has the focus for the character to be refused.
			Newcomer("27", {"submitBtn", "agreeBtn", "playerNameInputField"})(game);
			game.player.Type("#");
		}},
	{"AccountTypeCode", kPage, Newcomer("27", {"submitBtn", "agreeBtn", "backButton", "LinkingCode"})},
	{"AccountChildConsent", kPage, Newcomer("9", {"submitBtn"})},
	{"AccountChildConfirmation", kPage, Newcomer("9", {"submitBtn", "createNewBtn", "reRollNameBtn", "saveNameBtn"})},
	{"AccountInfo", kPage, SignedIn()},
	{"AccountEmailUpdate", kPage, SignedIn({"emailUpdateBtn"})},
	{"AccountSupport", kPage, SignedIn({"supportBtn"})},
	{"AccountSupportReasons", "reasonDropdown/popup", SignedIn({"supportBtn", "reasonDropdown"})},
	{"AccountMarketing", kPage, SignedIn({"marketingPreferencesBtn"})},
	{"AccountDelete", kPage, SignedIn({"deleteAccountBtn"})},
	{"AccountDeletionPending", "accountPopup", AskForDeletion},
	{"AccountStillThere", "genericPopup", PlayOnMeanwhile},
	{"AccountResetFailed", "accountPopup", SignedIn({"emailUpdateBtn", "passwordResetButton"})},
	{"AccountLinkingCode", "clipboardPopup", SignedIn({"linkingCodeBtn"})},
	{"AccountLogOut", "clipboardPopup", SignedIn({"logoutBtn"})});
// clang-format on
