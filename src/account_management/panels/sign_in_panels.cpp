/*
 * Takes every provider through one sequence: Login asks the page for a token, hands it to
 * LoginWith, lets UpdatePlayer complete the profile, and then tells the host and the controller. A
 * click starts it on a page with a button, OnOpen on a page with a spinner. The page may be gone
 * after any wait, which is what the Exists() checks are for. The email page also carries
 * newProfile from GetAuthToken to LoginWith and UpdatePlayer.
 */
#include "account_management/panels/sign_in_panels.h"

#include "account_management/account_calls.h"
#include "account_management/typed_input.h"
#include "common/basics/strings.h"
#include "settings/document/account_config.h"
#include "vessa/client/account_controller.h"
#include "vessa/vessa_account.h"

#include <fmt/format.h>

namespace AccountScreens {

REGISTER_KINDS(EmailSignInPanel, VessaCodeSignInPanel, GooglePlaySignInPanel);

void SignInPanel::AwakePanel()
{
	// With both or neither of the two set, the negations are equal and the layout is refused; a
	// page has exactly one.
	if (!submitBtn == !autoLoadingSpinner)
		throw std::logic_error(fmt::format("Invalid component setup @ {}!", Kinds::NameOf(*this)));
	if (submitBtn)
		Bind(*submitBtn, &SignInPanel::Login);
}

void SignInPanel::OnOpen()
{
	titleText->SetText(GetLocalizedString(TitleLocKey()));
	Raise(Controller().Host().onLoginProviderSelected, signInProvider);

	// The player may have gone back and come again while the provider was still asking.
	if (HasAutoLogin() && autoLogin.IsDone())
		autoLogin = LoginAsync();
}

// The task is kept in autoLogin and not awaited, so a failure has to end here. It is reported, and
// a page that is still open is left, since it has no button for another try.
Task<> SignInPanel::LoginAsync()
{
	try {
		co_await Login();
	} catch (...) {
		if (!Exists())
			co_return;
		Controller().HandleException(std::current_exception(), "Submit");
		if (IsOpen())
			GoBack();
	}
}

Task<> SignInPanel::Login()
{
	const Vessa::TokenPtr token = co_await GetAuthToken();
	// On a page with a button, a null token means that the player has more to fill in, and Login
	// ends quietly. Without a button there is nothing to fill in, so it counts as a failure for
	// LoginAsync to report.
	if (!token && HasAutoLogin())
		throw AccountManagementException("NullToken");
	if (!token || !Exists())
		co_return;
	co_await LoginWith(token);

	// The login is through by now, so trouble with the profile is reported but does not stop the
	// sign-in: user stays empty, and the calls at the end get a null pointer.
	std::optional<Vessa::UserModel> user;
	try {
		if (Exists())
			user = co_await UpdatePlayer();
	} catch (...) {
		if (Exists())
			Controller().HandleException(std::current_exception(), "UpdatePlayer");
	}
	if (!Exists())
		co_return;
	// The pointer leads into this coroutine's own user, and is good only until Login ends.
	Raise(Controller().Host().onUserUpdated, user ? &*user : nullptr);
	Controller().PlayerSignInCompleted(user ? &*user : nullptr);
}

Task<> SignInPanel::LoginWith(Vessa::TokenPtr token)
{
	using SignUp = Vessa::Client::VessaAccountController::SignUp;
	const SignUp signUp = CanTryCreateFirst() ? SignUp::TryFirst : SignUp::No;
	return Controller().AwaitSignIn(Controller().AccountController().LoginToAuthProvider(std::move(token), signUp));
}

void EmailSignInPanel::AwakePanel()
{
	SignInPanel::AwakePanel();
	// SubmitWith passes over fields that are not running, so the name counts only while it is
	// shown for a new account.
	SubmitWith(*submitBtn, {emailInputField, passwordInputField, playerNameInputField});
	Bind(*resetPasswordBtn, &EmailSignInPanel::ResetPassword);
	Listen(playerNameInputField->onValueChanged, [this] { Controller().ValidateNameInput(*playerNameInputField, *nameNote); });
	Listen(newAccountToggle->onValueChanged, [this] {
		Raise(Controller().Host().playClickSound);
		NewAccountToggleChanged();
		Object().GetComponent<TabInputField>()->SelectFirst();
	});
}

void EmailSignInPanel::OnOpen()
{
	for (InputField* field : {emailInputField, passwordInputField, playerNameInputField})
		field->SetTextWithoutNotify({});
	const bool isNewcomer = Controller().Host().isNewcomer();
	// Set without notice, because the listener on newAccountToggle would play the click sound and
	// move the focus. NewAccountToggleChanged is called by hand instead, to bring the fields in
	// line.
	signInAccountToggle->SetIsOnWithoutNotify(!isNewcomer);
	newAccountToggle->SetIsOnWithoutNotify(isNewcomer);
	subscribeToMarketingToggle->SetIsOnWithoutNotify(false);
	NewAccountToggleChanged();
	SignInPanel::OnOpen();
}

void EmailSignInPanel::NewAccountToggleChanged()
{
	const bool isNew = newAccountToggle->IsOn();
	playerNameInputField->Object().SetActive(isNew);
	subscribeToMarketingToggle->Object().SetActive(isNew && Controller().Host().reachesOthers);
	resetPasswordBtn->Object().SetActive(!isNew);
	nameNote->Object().SetActive(false);
	titleText->SetText(GetLocalizedString(TitleLocKey()));
}

Task<Vessa::TokenPtr> EmailSignInPanel::GetAuthToken()
{
	auto token = std::make_shared<Vessa::EmailToken>();
	token->email = TrimmedText(*emailInputField);
	// Not trimmed like the address, since spaces at the ends may belong to the password.
	token->password = passwordInputField->GetText();
	if (token->email.empty() || token->password.empty()) {
		(token->email.empty() ? emailInputField : passwordInputField)->Select();
		co_return nullptr;
	}

	// Forgets an earlier try. Otherwise a failed sign-up, followed by a switch to an existing
	// account, would create an account in LoginWith and rename the player in UpdatePlayer.
	newProfile.reset();
	if (newAccountToggle->IsOn()) {
		if (!IsValidEmailAddress(token->email, Controller().Config())) {
			emailInputField->Select();
			Controller().ShowMessage("Error", "InvalidEmailAddress");
			co_return nullptr;
		}
		const NewProfile profile = {
			.displayName = TrimmedText(*playerNameInputField), .subscribes = subscribeToMarketingToggle->IsOn()};
		const bool isProfane = co_await Controller().Host().checkForProfanity(profile.displayName);
		if (!Exists())
			co_return nullptr;
		if (isProfane) {
			playerNameInputField->SetTextWithoutNotify({});
			playerNameInputField->Select();
			co_return nullptr;
		}
		// Kept only once the name has passed, so after a refusal newProfile stays empty.
		newProfile = profile;
		token->displayName = profile.displayName;
	}
	co_return token;
}

Task<> EmailSignInPanel::LoginWith(Vessa::TokenPtr token)
{
	// The account has to be made before the login, as CanTryCreateFirst keeps the login from
	// making one. An exception here skips the login.
	if (newProfile)
		co_await token->CreateVessaAccount(Controller().GetApi());
	if (Exists())
		co_await SignInPanel::LoginWith(std::move(token));
}

Task<std::optional<Vessa::UserModel>> EmailSignInPanel::UpdatePlayer()
{
	if (!newProfile || newProfile->displayName.empty())
		co_return std::nullopt;
	// Held across the waits, because Controller() may not be called once the page is gone, and the
	// info is still read at the end.
	const auto account = Controller().Account();
	co_await account->UpdateDisplayName(newProfile->displayName);
	if (Exists() && newProfile->subscribes)
		co_await Controller().SaveMarketingPreferences(/*marketingSubscription=*/true, /*newsSubscription=*/true);
	co_return account->Info();
}

Task<> EmailSignInPanel::ResetPassword()
{
	return Controller().ResetPassword(emailInputField->GetText(), AccountManagement::Validate::Yes);
}

void VessaCodeSignInPanel::AwakePanel()
{
	SignInPanel::AwakePanel();
	SubmitWith(*submitBtn, {codeInputField});
	Listen(codeInputField->onValueChanged, &VessaCodeSignInPanel::ValidateCodeInput);
}

void VessaCodeSignInPanel::OnOpen()
{
	codeInputField->SetTextWithoutNotify({});
	// A row of X as long as the longest code goes through the same cleaning as typed text, and so
	// shows where the dashes fall. With a length of 8 and a dash index of 4 it reads XXXX-XXXX, if
	// the expression lets X through.
	codeInputField->placeholder->SetText(
		CleanLinkingCode(std::string(Controller().Config().LinkingCodeMaxLength, 'X'), Controller().Config()));
	linkingNote->SetActive(Controller().Host().reachesOthers);
	SignInPanel::OnOpen();
}

void VessaCodeSignInPanel::ValidateCodeInput()
{
	// This runs on each change of the field; RewriteInput sets the text without notice, so it does
	// not set itself off again.
	RewriteInput(*codeInputField, [this](const std::string& text) { return CleanLinkingCode(text, Controller().Config()); });
}

Task<Vessa::TokenPtr> VessaCodeSignInPanel::GetAuthToken()
{
	auto token = std::make_shared<Vessa::VessaCodeToken>();
	// The dashes only help reading, and the token carries the bare code: "ABCD-EFGH" is sent as
	// "ABCDEFGH".
	token->vessaCode = Strings::Replace(TrimmedText(*codeInputField), "-", "");
	if (token->vessaCode.empty()) {
		codeInputField->Select();
		co_return nullptr;
	}
	co_return token;
}

// The usual text of this refusal speaks of an address and a password.
Task<> VessaCodeSignInPanel::LoginWith(Vessa::TokenPtr token)
{
	try {
		co_await SignInPanel::LoginWith(std::move(token));
	} catch (const Vessa::InvalidRequestException& refusal) {
		// Only a wrong login is reworded; another refusal goes on unchanged to whoever awaits
		// Login.
		if (IsWrongLogin(refusal))
			throw AccountManagementException(Controller().Host().reachesOthers ? "LinkingCodeRefused" : "LinkingCodeAlone");
		throw;
	}
}

Task<Vessa::TokenPtr> GooglePlaySignInPanel::GetAuthToken()
{
	// The shared pointer keeps the services alive through the wait, and what follows it needs
	// nothing else of the page.
	const std::shared_ptr<IGamesServices> services = Controller().Host().gamesServices;
	services->Activate();
	if (!services->IsAuthenticated()) {
		const std::string status = co_await services->ManuallyAuthenticate();
		if (status != IGamesServices::kSuccess)
			throw std::runtime_error("Failed GP authentication. Sign in status: " + status);
	}

	const IGamesServices::LocalUser user = services->User();
	// Checked even after a successful status, since a token without an ID would name nobody.
	if (user.id.empty())
		throw std::runtime_error("Local user ID can't be null or empty!");
	auto token = std::make_shared<Vessa::GooglePlayToken>();
	token->playerID = user.id;
	token->displayName = user.name;
	co_return token;
}

} // namespace AccountScreens
