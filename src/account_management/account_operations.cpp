/*
 * Carries out what several account pages share: the two popups with a code to copy, the cleaning
 * of typed names, the password reset and the marketing preferences. The service is reached through
 * the endpoint of GetApi(), and its answer becomes a panel or a popup if the screen still exists
 * after the wait. The marketing calls end their own failures in ShowFailure, while ResetPassword
 * turns only a refused request into a message and lets other failures reach its caller.
 */
#include "account_management/account_calls.h"
#include "account_management/account_management.h"
#include "account_management/panels/mail_panels.h"
#include "account_management/popups.h"
#include "account_management/typed_input.h"
#include "common/basics/strings.h"
#include "settings/document/account_config.h"
#include "vessa/api.h"

namespace AccountScreens {
namespace {

// Called without a payload it gives the preferences, and with one it saves them.
constexpr const char* kMarketingPath = "/user/marketing";

} // namespace

void AccountManagement::ShowLinkingCodePopup(const std::string& linkingCode)
{
	// This popup is found below the component, not instantiated for the call, so the callback can
	// hold a reference to it and both code popups use the same one.
	ClipboardPopup& popup = GetPanel<ClipboardPopup>();
	popup.Show({
		.title = GetLocalizedString("LinkingCode"),
		.body = GetLocalizedString("LinkingCodeMessage", Config().LinkingCodeLifeMin),
		.code = GetDashedLinkingCode(linkingCode, Config()),
		.okText = GetLocalizedString("OK"),
		.onOkClicked = [&popup] { popup.Hide(); },
	});
}

void AccountManagement::ShowLogoutPopup(const std::string& shortCode)
{
	GetPanel<ClipboardPopup>().Show({
		.title = GetLocalizedString("ConfirmLogout"),
		.body = GetLocalizedString(host.reachesOthers ? "ConfirmLogoutDesc" : "ConfirmLogoutAlone"),
		.codeHeader = GetLocalizedString("UserId"),
		.code = shortCode,
		.okText = GetLocalizedString("Logout"),
		.onOkClicked = host.logOut,
		.canCancel = true,
	});
}

void AccountManagement::ValidateNameInput(InputField& field, Text& note) const
{
	// Taken before the field is rewritten, since comparing the two texts is the only way to tell
	// whether the cleaning changed something. Clean input hides the note again.
	const std::string typed = field.GetText();
	RewriteInput(field, [this](const std::string& text) { return CleanDisplayName(text, Config()); });
	note.SetText(GetLocalizedString("NameRefused", Config().PlayerNameMaxLength));
	note.Object().SetActive(field.GetText() != typed);
}

Task<bool> AccountManagement::ResetPassword(std::string emailAddress, Validate validate)
{
	const std::string address(Strings::Trim(emailAddress));
	if (validate == Validate::Yes && !IsValidEmailAddress(address, Config())) {
		ShowMessage("PasswordResetFailedTitle", "InvalidEmailAddress");
		co_return false;
	}

	// The result starts as false, so an empty address, for which nothing is sent, and a refused
	// request both end in the message of failure below.
	PasswordResetResponse reply;
	try {
		if (!address.empty())
			reply = co_await Call<PasswordResetResponse>(
				GetApi().genericEndpoint, "/support/generateNewPassword", {{"email", address}});
	} catch (const Vessa::InvalidRequestException& refusal) {
		QMDebug::LogErrorFormat("Failed resetting password! {}", refusal.type);
	}
	// The screen may have closed during the request. Then no message can be shown, and the caller
	// is told false even if a password was sent.
	if (!Exists())
		co_return false;

	if (reply.result)
		ShowMessage("PasswordResetSuccessfulTitle", "PasswordResetSuccessfulMessage");
	else
		ShowMessage("PasswordResetFailedTitle", host.reachesOthers ? "PasswordResetFailedMessage" : "PasswordResetFailedAlone");
	co_return reply.result;
}

Task<> AccountManagement::OpenMarketingPreferences()
{
	try {
		const auto reply = co_await Call<MarketingResponse>(GetApi().genericEndpoint, kMarketingPath);
		if (Exists())
			OpenPanel<MarketingPreferencesPanel>({
				.HasNewsSubscription = reply.marketing.NEWS == Subscriptions::kSubscribed,
				.HasMarketingSubscription = reply.marketing.MARKETING == Subscriptions::kSubscribed,
			});
	} catch (const std::exception& failure) {
		ShowFailure("Failed to get marketing preferences", failure);
	}
}

Task<> AccountManagement::SaveMarketingPreferences(bool marketingSubscription, bool newsSubscription)
{
	try {
		// A bool becomes 1 or 0 here, and 1 is kSubscribed, so what is saved reads back the same
		// in OpenMarketingPreferences.
		const Subscriptions wanted = {.NEWS = newsSubscription, .MARKETING = marketingSubscription};
		co_await GetApi().genericEndpoint.Call(kMarketingPath, {{"marketing", wanted}});
	} catch (const std::exception& failure) {
		ShowFailure("Failed to save marketing preferences", failure);
	}
}

// For inside a catch block.
void AccountManagement::ShowFailure(std::string_view what, const std::exception& failure)
{
	// The log gets the failure even when the screen is gone. The popup needs the screen, and takes
	// its text from the exception being handled, which std::current_exception gives only until the
	// catch block ends.
	QMDebug::LogErrorFormat("{}: {}", what, failure.what());
	if (Exists())
		ShowOkPopup(GetLocalizedString("Error"), GetErrorMessage(std::current_exception()));
}

} // namespace AccountScreens
