/*
 * Creates a child account without asking for an address, then shows its recovery code on a second
 * page before sign-in is completed. Login creates the account, signs it in, tells the host and
 * opens ChildConfirmationPanel with the code. There the player can mail the code or change the
 * name, and Finish ends the sign-in. Mailing and renaming are optional, so neither is a condition
 * of Finish.
 */
#include "account_management/panels/child_panels.h"

#include "account_management/panels/sign_in_panels.h"
#include "account_management/typed_input.h"
#include "settings/document/account_config.h"
#include "vessa/client/account_controller.h"
#include "vessa/vessa_account.h"

namespace AccountScreens {

REGISTER_KINDS(ChildConsentPanel, ChildConfirmationPanel);

namespace {

// So that nobody clicks past the code without seeing it.
constexpr TimeSpan kReadingTime = 2s;

} // namespace

void ChildConsentPanel::AwakePanel()
{
	Bind(*createNewBtn, &ChildConsentPanel::Login);

	// The code button only leads to a sign-in page that exists already. If no panel handles
	// LinkingCode the button is hidden, and it gets no action.
	const auto& panels = Controller().SignInPanels();
	const auto byCode =
		std::ranges::find(panels, SignInProvider::LinkingCode, [](const SignInPanel* panel) { return panel->signInProvider; });
	vessaCodeBtn->Object().SetActive(byCode != panels.end());
	if (byCode != panels.end())
		vessaCodeBtn->Initialize([this, panel = *byCode] { Controller().OpenPanel(*panel); });
}

Task<> ChildConsentPanel::Login()
{
	// Both checks on the reply come before the sign-in, so an account without an id, or with
	// nothing after the dash as in "U7-", is not signed in.
	const Vessa::ChildVessaAccountModel model = co_await Controller().GetApi().user_CreateChild.Call();
	if (model.user.vessaID.empty())
		throw AccountManagementException("NullUser");

	// The client has put the user id and a dash before what the service sent.
	if (model.recoveryCode.ends_with('-'))
		throw AccountManagementException("InvalidVessaResponse");
	if (!Exists())
		co_return;

	co_await Controller().AwaitSignIn(Controller().AccountController().LogPlayerIn(model));
	if (!Exists())
		co_return;
	Raise(Controller().Host().onUserUpdated, &model.user);
	Controller().OpenChildConfirmationPanel(model.recoveryCode);
}

void ChildConfirmationPanel::AwakePanel()
{
	Bind(*finishButton, &ChildConfirmationPanel::Finish);
	Bind(*sendEmailButton, &ChildConfirmationPanel::SendEmail);
	Bind(*reRollNameBtn, &ChildConfirmationPanel::ReRollName);
	Bind(*saveNameBtn, &ChildConfirmationPanel::SaveNewName);
	SubmitWith(*sendEmailButton, {emailInputField});
}

void ChildConfirmationPanel::OnOpen()
{
	Controller().HideBackButton();
	recoveryCodeText->SetText(PanelData.RecoveryCode);
	nameText->SetText(Controller().Account()->DisplayName());
	nameSavedObj->SetActive(false);
	emailPart->SetActive(Controller().Host().reachesOthers);
	emailSentObj->SetActive(false);
	sendEmailButton->Object().SetActive(true);
	// Undoes what SendEmail left behind: a sent address is locked in its field and the button
	// hidden.
	emailInputField->SetText({});
	emailInputField->interactable = true;
	EnableFinishButtonAsync();
}

Task<> ChildConfirmationPanel::EnableFinishButtonAsync()
{
	// Disabled through SetDisabled because interactable is worked out anew on each update, and a
	// value set there directly would be lost.
	finishButton->SetDisabled(true);
	co_await Delay(kReadingTime);
	if (Exists())
		finishButton->SetDisabled(false);
}

Task<> ChildConfirmationPanel::SendEmail()
{
	const std::string address = TrimmedText(*emailInputField);
	if (address.empty())
		co_return emailInputField->Select();
	// The page is changed only after the service has accepted the address, so after a failure the
	// field and button stay usable for another try.
	if (!co_await Controller().Account()->user_AnonSendRecovery.Call(address))
		throw AccountManagementException("UNKNOWN_EMAIL_ERROR");
	if (!Exists())
		co_return;
	sendEmailButton->Object().SetActive(false);
	emailInputField->SetText(address);
	emailInputField->interactable = false;
	emailSentObj->SetActive(true);
}

Task<> ChildConfirmationPanel::ReRollName()
{
	nameSavedObj->SetActive(false);
	// The generator is fetched on the first roll and kept, so later rolls need no wait. The new
	// name is only shown; SaveNewName sends it.
	if (!nameGenerator)
		nameGenerator =
			co_await RandomNameGenerator::GetRandomNameGenerator(Controller().Config(), Controller().GetApi().Environment());
	if (Exists())
		nameText->SetText(nameGenerator->GetNewName());
}

Task<> ChildConfirmationPanel::SaveNewName()
{
	const auto account = Controller().Account();
	const std::string name = nameText->GetText();
	// An empty or unchanged name sends nothing, and the saved sign stays as it was.
	if (name.empty() || name == account->DisplayName())
		co_return;

	const Vessa::UserModel user = co_await account->user_Update.Call({.displayName = name});
	if (user.displayName.empty())
		throw AccountManagementException::UnknownError();
	// Comes before the Exists() test: the name has changed at the service, so the account must
	// take it even if the page has gone.
	account->UpdateInfo(user);
	if (!Exists())
		co_return;
	nameText->SetText(user.displayName);
	Raise(Controller().Host().onUserUpdated, &user);
	nameSavedObj->SetActive(true);
}

void ChildConfirmationPanel::Finish()
{
	const auto account = Controller().Account();
	// Done before completion is reported, since the stored code is what brings this page back at
	// the next start.
	account->ForgetRecoveryCode();
	Controller().PlayerSignInCompleted(&account->Info());
}

} // namespace AccountScreens
