/*
 * Shows who is signed in and starts what can be done to the account from buttons bound once in
 * AwakePanel. Three answers of the service are kept between openings: the email address, whether
 * deletion is pending, and the games concerned. The first two are fetched by tasks held in
 * members, so that callers who arrive during a request wait for that one. ClearCaches drops the
 * deletion state and the games but keeps the address. Steps after a wait check Exists() before
 * they use the page's widgets.
 */
#include "account_management/panels/account_info_panel.h"

#include "account_management/account_calls.h"
#include "account_management/popups.h"
#include "account_management/typed_input.h"
#include "common/basics/strings.h"
#include "vessa/api.h"
#include "vessa/vessa_account.h"

namespace AccountScreens {

REGISTER_KINDS(AccountInfoPanel);

namespace {

// The service makes up an address with this in it for accounts that have none.
constexpr std::string_view kPlaceholderAddress = "no.email";

} // namespace

void AccountInfoPanel::AwakePanel()
{
	Bind(*logoutBtn, &AccountInfoPanel::LogOut);
	Bind(*linkingCodeBtn, &AccountInfoPanel::GenerateLinkingCode);
	Bind(*nameChangeBtn, &AccountInfoPanel::UpdateName);
	Bind(*deleteAccountBtn, &AccountInfoPanel::OpenAccountDeletePanel);
	Bind(*supportBtn, &AccountInfoPanel::ContactSupport);
	Bind(*emailUpdateBtn, &AccountInfoPanel::UpdateEmail);
	marketingPreferencesBtn->Initialize([this] { return Controller().OpenMarketingPreferences(); });
	SubmitWith(*nameChangeBtn, {newNameInputField});
	Listen(newNameInputField->onValueChanged, [this] { Controller().ValidateNameInput(*newNameInputField, *nameNote); });
	Listen(Controller().OnEmailUpdated, &AccountInfoPanel::OnEmailUpdated);
	// Also gives the delete button its first label, before the service has answered.
	ClearCaches();
}

void AccountInfoPanel::OnOpen()
{
	const Vessa::VessaAccount& account = *PanelData.VessaAccount;
	userNameTxt->SetText(account.DisplayName());
	userIdTxt->SetText(account.Info().shortCode);
	changeNameContainer->SetActive(!account.IsPersonalAccount());
	linkingCodeBtn->Object().SetActive(Controller().Host().reachesOthers);
	supportBtn->Object().SetActive(Controller().Host().reachesOthers);
	for (SceneObject* element : ploveAccountElements)
		element->SetActive(HasPloveProvider(account));
	if (!Controller().Host().reachesOthers)
		marketingPreferencesBtn->Object().SetActive(false);

	// Neither task is awaited, so the page opens at once and the answers fill in later. Both catch
	// their own failures, as no caller is there to receive them.
	AnnouncePendingDeletion();
	ShowUserEmail();
}

void AccountInfoPanel::LogOut()
{
	const std::string& shortCode = PanelData.VessaAccount->Info().shortCode;
	if (shortCode.empty())
		throw AccountManagementException("EMPTY_RESPONSE");
	Controller().ShowLogoutPopup(shortCode);
}

Task<> AccountInfoPanel::GenerateLinkingCode()
{
	const std::string code = co_await PanelData.VessaAccount->user_GetVessaCode.Call();
	if (code.empty())
		throw AccountManagementException("EMPTY_RESPONSE");
	if (Exists())
		Controller().ShowLinkingCodePopup(code);
}

Task<> AccountInfoPanel::UpdateName()
{
	const std::string newName = TrimmedText(*newNameInputField);
	if (newName.empty())
		co_return newNameInputField->Select();
	// The host's check is a wait of its own, so the page is tested after it and again after the
	// update.
	const bool profane = co_await Controller().Host().checkForProfanity(newName);
	if (!Exists())
		co_return;
	if (profane) {
		QM_VERBOSE(QMDebug::LogFormat("'{}' name rejected: contains profanity.", newName));
		co_return newNameInputField->SetTextWithoutNotify({});
	}

	// Holds the account through the wait even if PanelData is given another one meanwhile. The
	// host is then told about the same account that was renamed.
	const auto account = PanelData.VessaAccount;
	co_await account->UpdateDisplayName(newName);
	if (!Exists())
		co_return;
	Raise(Controller().Host().onUserUpdated, &account->Info());
	newNameInputField->SetTextWithoutNotify({});
	nameNote->Object().SetActive(false);
	userNameTxt->SetText(account->DisplayName());
}

Task<> AccountInfoPanel::UpdateEmail()
{
	const std::string email = co_await GetUserEmail();
	if (Exists())
		Controller().OpenEmailUpdatePanel(email);
}

Task<> AccountInfoPanel::ContactSupport()
{
	const std::string email = co_await GetUserEmail();
	if (Exists())
		Controller().OpenSupportPanel(email);
}

Task<std::string> AccountInfoPanel::GetUserEmail()
{
	// Accounts without the Plove provider send no request and give an empty string. An empty
	// address from the service is cached too, so it counts as known and is not asked for again.
	// After a failure nothing is cached and the finished task is replaced on the next call.
	if (!cachedUserEmail && HasPloveProvider(*PanelData.VessaAccount)) {
		if (getUserEmailTask.IsDone())
			getUserEmailTask = RequestUserEmail();
		// Awaits a copy of the handle, leaving the member free to be replaced by a later request.
		co_await Task<>(getUserEmailTask);
	}
	co_return cachedUserEmail.value_or("");
}

Task<> AccountInfoPanel::RequestUserEmail()
{
	const auto user = co_await Call<VessaPloveUser>(Controller().GetApi().genericEndpoint, "/user/current/plove");

	// An address that was changed meanwhile is newer than this reply.
	if (Exists() && !cachedUserEmail)
		OnEmailUpdated(user.email.find(kPlaceholderAddress) == std::string::npos ? std::string(Strings::Trim(user.email)) : "");
}

Task<> AccountInfoPanel::ShowUserEmail()
{
	// Shows dots until the address is known. The result of GetUserEmail is not needed here,
	// because OnEmailUpdated writes the text when the reply arrives.
	userEmailTxt->SetText(Controller().GetLocalizedString("UserEmail", cachedUserEmail.value_or("...")));
	try {
		co_await GetUserEmail();
	} catch (const std::exception& failure) {
		if (Exists())
			QMDebug::LogErrorFormat("Failed loading account's email! {}", failure.what());
	}
}

void AccountInfoPanel::OnEmailUpdated(const std::string& newEmail)
{
	cachedUserEmail = newEmail;
	userEmailTxt->SetText(Controller().GetLocalizedString("UserEmail", newEmail));
}

void AccountInfoPanel::ClearCaches()
{
	SetPendingDeletion(std::nullopt);
	UserGamesCache.reset();
}

void AccountInfoPanel::SetPendingDeletion(std::optional<bool> pending)
{
	// Unknown and false give the same label, so the button offers deletion until the service
	// reports one pending.
	isPendingDeletion = pending;
	deleteAccountBtn->SetLabel(GetLocalizedString(pending.value_or(false) ? "CancelAccountRemoval" : "DeleteAccount"));
}

Task<> AccountInfoPanel::CheckPendingDeletion()
{
	const auto status = co_await Call<UserConsentStatus>(Controller().GetApi().genericEndpoint, "/user/consent/status");
	if (Exists())
		SetPendingDeletion(status.accountFlaggedForRemoval);
}

// Only when it is news, and not over another page. After a failure the delete button asks again.
Task<> AccountInfoPanel::AnnouncePendingDeletion()
{
	// The first test asks whether the state is known, not whether it is true: a known false also
	// ends here. The second leaves a request that is still running to whoever began it.
	if (isPendingDeletion || !IsPendingAccountDeletionTask.IsDone())
		co_return;
	try {
		IsPendingAccountDeletionTask = CheckPendingDeletion();
		co_await Task<>(IsPendingAccountDeletionTask);
	} catch (const std::exception& failure) {
		QM_VERBOSE(QMDebug::LogWarningFormat("Failed asking whether the account is to be deleted: {}", failure.what()));
	}
	if (Exists() && IsOpen() && isPendingDeletion.value_or(false) && !Controller().IsBusy())
		ShowCancelDeletionPopup();
}

void AccountInfoPanel::ShowCancelDeletionPopup()
{
	Controller().ShowPopup(GetLocalizedString("AccountRemovalRequested"), GetLocalizedString("AccountRemovalInfo"),
		{
			{.Text = GetLocalizedString("CancelAccountRemoval"), .OnClick = [this] { return CancelAccountDeletion(); }},
			{.Text = GetLocalizedString("Logout"), .OnClick = [this] { return Controller().Host().logOut(), Task<>(); }},
			{.Text = GetLocalizedString("OK"), .IsEscKeyButton = true},
		});
}

Task<> AccountInfoPanel::CancelAccountDeletion()
{
	if (!co_await PanelData.VessaAccount->user_CancelDelete.Call())
		throw std::runtime_error("Something failed, please contact support...");
	if (!Exists())
		co_return;
	// Set to unknown rather than false, so that the next press of the delete button asks the
	// service again.
	SetPendingDeletion(std::nullopt);
	Raise(Controller().Host().onRemovalChanged, std::nullopt);
	Controller().ShowMessage("AccountRemovalCancelled", "AccountRemovalCancelledInfo");
}

Task<> AccountInfoPanel::OpenAccountDeletePanel()
{
	// Joins a check already running from the opening of the page, or starts one. Unlike
	// AnnouncePendingDeletion it lets a failure through, so the delete page does not open while
	// the state is unknown.
	if (!isPendingDeletion) {
		if (IsPendingAccountDeletionTask.IsDone())
			IsPendingAccountDeletionTask = CheckPendingDeletion();
		co_await Task<>(IsPendingAccountDeletionTask);
	}
	if (!Exists())
		co_return;
	if (isPendingDeletion.value_or(false))
		co_return ShowCancelDeletionPopup();

	// Without a reply the list falls back to the running game: with appID 12 it becomes {12}. It
	// is kept until ClearCaches, so going to the delete page again sends no second request.
	if (!UserGamesCache) {
		const int appId = Controller().GetApi().apiParameters.appID;
		const auto reply = co_await Call<std::optional<UserGames>>(Controller().GetApi().genericEndpoint, "/user/delete/games");
		UserGamesCache = reply ? reply->GetGameIds() : std::vector{appId};
	}
	if (Exists())
		Controller().OpenAccountDeletePanel(*UserGamesCache);
}

} // namespace AccountScreens
