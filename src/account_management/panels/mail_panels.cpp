/*
 * Changes the account's address, writes to support, and saves what mail the player wants. Input is
 * checked on the page first, and a failed check shows a message without a request. Each page gets
 * its starting values through PanelData in OnOpen. After a wait, Exists() guards the work on
 * widgets and the way back, since the player may have left.
 */
#include "account_management/panels/mail_panels.h"

#include "account_management/account_calls.h"
#include "account_management/typed_input.h"
#include "common/basics/strings.h"
#include "engine/system/device.h"
#include "settings/document/account_config.h"
#include "vessa/api.h"

namespace AccountScreens {

REGISTER_KINDS(EmailUpdatePanel, ContactSupportPanel, MarketingPreferencesPanel);

namespace {

// Turns the service's refusal type into the key of a message. A type that is not listed gets the
// general "EmailUpdateUnavailable".
std::string_view KeyOfEmailRefusal(std::string_view type)
{
	if (type == "ERR_ACCOUNT_EMAIL_USED")
		return "EmailUnavailable";
	return type == "ERR_ACCOUNT_EMAIL_WRONG_PASSWORD" ? "EmailInvalidPassword" : "EmailUpdateUnavailable";
}

} // namespace

void EmailUpdatePanel::AwakePanel()
{
	Bind(*updateEmailBtn, &EmailUpdatePanel::UpdateEmail);
	Bind(*passwordResetButton, &EmailUpdatePanel::ResetPassword);
	SubmitWith(*updateEmailBtn, {emailInputField, passwordInputField});
}

void EmailUpdatePanel::OnOpen()
{
	// An address typed earlier survives reopening, and the known one fills in only an empty field.
	// The password is cleared every time.
	if (emailInputField->GetText().empty())
		emailInputField->SetText(PanelData.UserEmail);
	passwordInputField->SetText({});
	passwordResetButton->SetDisabled(false);
}

void EmailUpdatePanel::ShowRefusal(std::string_view key)
{
	if (Exists())
		Controller().ShowMessage("EmailUpdateError", key);
}

Task<> EmailUpdatePanel::UpdateEmail()
{
	const std::string email = emailInputField->GetText();
	const std::string password = passwordInputField->GetText();
	if (password.empty())
		co_return ShowRefusal("EmailInvalidPassword");
	if (!IsValidEmailAddress(email, Controller().Config()))
		co_return ShowRefusal("InvalidEmailAddress");

	EmailUpdateResponse reply;
	// Only refusals are turned into a message here. Other failures, such as a lost connection, go
	// on to the caller.
	try {
		reply = co_await Call<EmailUpdateResponse>(
			Controller().GetApi().genericEndpoint, "/user/update/email", {{"email", email}, {"password", password}});
	} catch (const Vessa::InvalidRequestException& refusal) {
		co_return ShowRefusal(KeyOfEmailRefusal(refusal.type));
	}
	if (!reply.success)
		co_return ShowRefusal("EmailUpdateUnavailable");
	if (!Exists())
		co_return;

	Controller().ShowMessage("EmailUpdateSuccessTitle", "EmailUpdateSuccessMessage");
	// The info page listens to this and replaces its cached address. From here on the service's
	// spelling of the address is used, not the typed one.
	Controller().OnEmailUpdated(reply.email);
	// ResetPassword mails this address, so it has to follow the change.
	PanelData.UserEmail = reply.email;
	emailInputField->SetText(reply.email);
	passwordInputField->SetText({});
}

Task<> EmailUpdatePanel::ResetPassword()
{
	if (co_await Controller().ResetPassword(PanelData.UserEmail, AccountManagement::Validate::No))
		passwordResetButton->SetDisabled(true);
}

void ContactSupportPanel::AwakePanel()
{
	// Options and keys are added in pairs, so that the index of the chosen option finds its key.
	// Adding to one list alone would send the wrong type.
	for (const ContactReasonDetails& reason : Controller().Config().ContactReasonDetails) {
		reasonDropdown->options.push_back({.text = GetLocalizedString(reason.DisplayLocKey)});
		reasonKeys.push_back(reason.VessaKey);
	}
	Bind(*submitBtn, &ContactSupportPanel::CreateSupportTicket);
	SubmitWith(*submitBtn, {messageInputField, emailInputField});
}

void ContactSupportPanel::OnOpen()
{
	// With no known address, whatever the player typed before stays.
	if (!PanelData.UserEmail.empty())
		emailInputField->SetText(PanelData.UserEmail);
}

Task<> ContactSupportPanel::CreateSupportTicket()
{
	const std::string message = TrimmedText(*messageInputField);
	const std::string address = TrimmedText(*emailInputField);
	if (message.empty())
		co_return Controller().ShowMessage("ContactSupport", "SupportMessageMissing");
	if (address.empty())
		co_return Controller().ShowMessage("ContactSupport", "SupportEmailMissing");

	// The address goes into the body as a line of its own, after the message. "Player" is cut from
	// the platform, so a name like "LinuxPlayer" would be sent as "Linux".
	const auto reply = co_await Call<VessaSupportResponse>(Controller().GetApi().genericEndpoint, "/support/contact",
		{
			{"body", message + "\nThe user provided the contact address: " + address},
			{"version", AppFacts::VersionText()},
			{"device", Strings::Replace(AppFacts::kPlatform, "Player", "")},
			{"type", reasonKeys.at(reasonDropdown->Index())},
			{"more", ""},
		});
	if (!Exists())
		co_return;
	Controller().ShowOkPopup(GetLocalizedString("SupportConfirmationTitle"),
		Controller().GetLocalizedString("SupportConfirmationMessage", std::string(reply.caseName)));
	GoBack();
}

void MarketingPreferencesPanel::AwakePanel()
{
	Bind(*saveBtn, &MarketingPreferencesPanel::SaveMarketingPreferences);
	Bind(*cancelBtn, &MarketingPreferencesPanel::GoBack);
}

void MarketingPreferencesPanel::OnOpen()
{
	// Set without notice, so that filling in the saved choices does not look like a change made by
	// the player.
	hasNewsSubscriptionToggle->SetIsOnWithoutNotify(PanelData.HasNewsSubscription);
	hasMarketingSubscriptionToggle->SetIsOnWithoutNotify(PanelData.HasMarketingSubscription);
}

Task<> MarketingPreferencesPanel::SaveMarketingPreferences()
{
	// Marketing comes first here and news second, the reverse of the order in
	// MarketingPreferencesPanelData. Both are bool, so the compiler would not notice a swap.
	co_await Controller().SaveMarketingPreferences(hasMarketingSubscriptionToggle->IsOn(), hasNewsSubscriptionToggle->IsOn());
	if (Exists())
		GoBack();
}

} // namespace AccountScreens
