/*
 * Drives the account screen from start to sign-in and back out. StartUp waits for Initialize,
 * gathers the sign-in panels and lets Refresh choose the first page from the account and the
 * remembered age. OpenPanel and ClosePanel then move along PanelStack, while popups register
 * themselves in PopupStack and take Enter and Escape before the pages do. Actions go through
 * RunTask, whose count turns the back button off and whose failures end in HandleException. Since
 * the screen can vanish during a wait, the coroutines ask Exists() before they go on to use it.
 */
#include "account_management/account_management.h"

#include "account_management/panels/account_delete_panel.h"
#include "account_management/panels/account_info_panel.h"
#include "account_management/panels/child_panels.h"
#include "account_management/panels/mail_panels.h"
#include "account_management/panels/sign_in_panels.h"
#include "account_management/panels/welcome_panels.h"
#include "account_management/popups.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "engine/scene/templates.h"
#include "engine/ui/drop_down.h"
#include "settings/document/account_config.h"
#include "vessa/vessa_account.h"

namespace AccountScreens {

REGISTER_KINDS(AccountManagement);

namespace {

// For this long after closeMenu the screen counts as busy, before the account's own page is
// opened.
constexpr TimeSpan kTimeToClose = 2s;

struct SignInPanelKind {
	std::string_view name;
	bool IsInvalid = false;
};

// In the order in which they are offered. The invalid ones belong to platforms that this game is not built for.
constexpr SignInPanelKind kSignInPanelKinds[] = {
	{.name = "AppleSignInPanel", .IsInvalid = true},
	{.name = "EmailSignInPanel"},
	{.name = "GameCenterSignInPanel", .IsInvalid = true},
	{.name = "GooglePlaySignInPanel"},
	{.name = "VessaCodeSignInPanel"},
	{.name = "SteamSignInProvider", .IsInvalid = true},
};

// The game may have let go of its player while the screen still stands.
template <class Pointer>
Pointer Present(Pointer pointer, const char* name)
{
	if (!pointer)
		throw std::logic_error(fmt::format("The account pages have no {}", name));
	return pointer;
}

} // namespace

void AccountManagement::Initialize(AccountHost newHost)
{
	// Checked before anything is stored, so a refused host leaves the component uninitialized.
	newHost.Check();
	host = std::move(newHost);
	// An empty optional compares as less than any number, so this one test keeps out both a
	// missing and a negative value.
	if (host.maxErrorLinesOverride >= 0)
		MaxErrorLines = *host.maxErrorLinesOverride;
	isInitialized = true;
}

const AccountManagementConfig& AccountManagement::Config() const
{
	return *Present(host.getAccountManagementConfig(), "configuration");
}

Vessa::Api& AccountManagement::GetApi() const
{
	return *Present(host.getApi(), "client");
}

Vessa::Client::VessaAccountController& AccountManagement::AccountController() const
{
	return *Present(host.getVessaAccountController(), "account controller");
}

std::shared_ptr<Vessa::VessaAccount> AccountManagement::Account() const
{
	return Present(host.getVessaAccount(), "account");
}

void AccountManagement::OnStart()
{
	StartUp();
}

Task<> AccountManagement::StartUp()
{
	// The host may call Initialize only after this component has started, so it gets one more
	// frame. The object may be destroyed in that time, hence the question before anything else is
	// read.
	if (!isInitialized)
		co_await NextFrame();
	if (!Exists())
		co_return;
	if (!isInitialized)
		throw std::logic_error("AccountManagement hasn't been initialized! "
							   "Please call AccountManagement.Initialize with the required parameters...");

	ApplyTextOverrides();
	Listen(backButton->onClick, &AccountManagement::BackClicked);
	// The order matters: the selector makes its buttons from the panels found here, and Refresh
	// may open a page only once the texts and panels are ready.
	FindSignInPanels();
	GetPanel<ProviderSelector>().InstantiateButtons(signInPanels);
	Refresh();
}

void AccountManagement::FindSignInPanels()
{
	const auto panels = signInPanelContainer->FindAllBelow<SignInPanel>(Search::IncludeInactive);
	for (const SignInPanelKind& kind : kSignInPanelKinds) {
		if (kind.IsInvalid || std::ranges::count(Config().DisabledSignInPanels, kind.name) > 0)
			continue;
		// Panels are matched by their registered class name, and go into the list in the order of
		// the table, not of the scene. A missing one is logged, while one that is merely
		// unavailable is left out silently.
		const auto found = std::ranges::find(panels, kind.name, [](const SignInPanel* panel) { return Kinds::NameOf(*panel); });
		if (found == panels.end())
			QMDebug::LogErrorFormat("Can't find SignInPanel of type {}!", kind.name);
		else if ((*found)->IsAvailable())
			signInPanels.emplace_back(*found);
	}
	if (signInPanels.empty())
		throw std::logic_error("signInPanels must have at least 1 panel!");
}

void AccountManagement::OnUpdate()
{
	backButton->interactable = !IsBusy();
	// Only the front popup hears the key, even when several are open.
	if (IsPopupShown() && (Input::WasPressed(Key::Enter) || Input::WasPressed(Key::KeypadEnter)))
		PopupStack.back()->EnterPressed();
}

void AccountManagement::Refresh()
{
	// The history is emptied before the panels close, so nothing that runs in Close still sees the
	// old one. All but the last were closed by OpenPanel already, so Close must bear being called
	// again.
	for (const auto& panel : std::exchange(PanelStack, {}))
		panel->Close();

	if (auto account = host.getVessaAccount()) {
		// A recovery code comes before the account's page, so a player who has one sees the
		// confirmation first after each Refresh.
		if (const std::string& code = account->Info().recoveryCode; !code.empty())
			OpenPanel<ChildConfirmationPanel>({.RecoveryCode = code});
		else
			OpenPanel<AccountInfoPanel>({.VessaAccount = std::move(account)});
	} else if (PlayerAge) {
		OpenAppropriateConsentPanel(*PlayerAge);
	} else {
		OpenPanel<AgePromptPanel>();
		Raise(host.onAgeGateShown);
	}
}

void AccountManagement::OpenAppropriateConsentPanel(int playerAge)
{
	// Remembered so that a later Refresh goes straight to the consent page instead of asking
	// again.
	PlayerAge = playerAge;
	// The limit itself still counts as a child: with a limit of 12, a player of 12 gets the
	// child's page and one of 13 the adult's.
	if (playerAge > Config().ChildMaxAgeInclusive)
		OpenPanel<AdultConsentPanel>();
	else
		OpenPanel<ChildConsentPanel>();
}

void AccountManagement::OpenProviderSelector()
{
	OpenPanel<ProviderSelector>();
	Raise(host.onRegistrationAccepted);

	// A code is for who has an account. If that leaves a newcomer one way, it opens at once, and Back leads to the choice.
	const auto makesAccounts = [](const SignInPanel* panel) { return panel->signInProvider != SignInProvider::LinkingCode; };
	// With email and code on offer the count is 1, and the email page opens on top of the
	// selector. With Google Play as well it is 2, and the player chooses.
	if (host.isNewcomer() && std::ranges::count_if(signInPanels, makesAccounts) == 1)
		OpenPanel(**std::ranges::find_if(signInPanels, makesAccounts));
}

void AccountManagement::OpenChildConfirmationPanel(std::string recoveryCode)
{
	OpenPanel<ChildConfirmationPanel>({.RecoveryCode = std::move(recoveryCode)});
	Raise(host.onRegistrationAccepted);
}

void AccountManagement::OpenSupportPanel(std::string userEmail)
{
	OpenPanel<ContactSupportPanel>({.UserEmail = std::move(userEmail)});
}

void AccountManagement::OpenEmailUpdatePanel(std::string userEmail)
{
	OpenPanel<EmailUpdatePanel>({.UserEmail = std::move(userEmail)});
}

void AccountManagement::OpenAccountDeletePanel(std::vector<int> accountGames)
{
	OpenPanel<AccountDeletePanel>({.AccountGames = std::move(accountGames)});
}

void AccountManagement::OpenPanel(IAccountManagementPanel& panel)
{
	// The page below is closed but stays in the history, so that ClosePanel can open it again.
	if (!PanelStack.empty())
		PanelStack.back()->Close();
	PanelStack.emplace_back(panel);
	panel.Open();
}

void AccountManagement::ClosePanel()
{
	// Past this check there are at least two panels, so one is left to open after the pop.
	if (IsOnHomePage())
		throw std::logic_error("Can't close home page panel!");
	PanelStack.back()->Close();
	PanelStack.pop_back();
	PanelStack.back()->Open();
}

void AccountManagement::BackClicked()
{
	// Escape ends up here too, so a hidden back button also stops the key from leaving the page.
	if (!isInitialized || IsBusy() || IsPopupShown() || !backButton->Object().IsActive())
		return;
	Raise(host.playClickSound);
	if (IsOnHomePage())
		host.closeMenu();
	else
		ClosePanel();
}

void AccountManagement::EscapePressed()
{
	// A popup takes the key even while an action runs, whereas BackClicked refuses it then.
	if (IsPopupShown())
		return PopupStack.back()->EscapePressed();

	// An open list closes by itself.
	if (std::ranges::none_of(Object().FindAllBelow<DropDown>(), &DropDown::IsOpen))
		BackClicked();
}

Task<> AccountManagement::AwaitSignIn(Task<> attempt)
{
	try {
		co_await attempt;
	} catch (const TaskCancelled&) {
		// Passed on untouched, so that a cancelled attempt is never taken for a failed first sync.
		// RunTask drops it quietly.
		throw;
	} catch (const std::exception& failure) {
		// Without an account the sign-in itself has failed, and the caller must know. With one,
		// the failure is told here and the caller goes on as after a success.
		if (!Exists() || !host.getVessaAccount())
			throw;
		QMDebug::LogErrorFormat("Signed in, but the first sync failed: {}", failure.what());
		ShowMessage("FirstSyncFailedTitle", "FirstSyncFailedMessage");
	}
}

void AccountManagement::PlayerSignInCompleted(const Vessa::UserModel* userModel)
{
	Raise(host.onUserLoggedin, userModel);
	// Started but not awaited, so this call returns while the popups are still being read.
	LeaveSignIn();
}

Task<> AccountManagement::LeaveSignIn()
{
	// The wait also ends when the screen is gone, as its popups might otherwise hold it up
	// forever.
	co_await TaskExtensions::WaitUntil([this] { return !Exists() || !IsPopupShown(); });
	if (!Exists())
		co_return;
	if (host.canCloseOnNewSignIn()) {
		// The page of a finished sign-in must not be used again. Should the host refuse to close, the account's own follows.
		host.closeMenu();
		// Run as a task so that IsBusy holds during the delay and Back does nothing on the
		// finished page.
		co_await RunTask([] { return Delay(kTimeToClose); }, "Close");
	}
	if (!Exists())
		co_return;
	// HideBackButton may have been called during the sign-in, and the new home page needs the
	// button to leave the menu.
	backButton->Object().SetActive(true);
	Refresh();
}

Task<> AccountManagement::RunTask(std::function<Task<>()> action, std::string buttonName)
{
	// A count and not a flag: when two actions overlap, the end of the first does not yet free the
	// buttons.
	++runningTasks;
	std::exception_ptr failure;
	try {
		co_await action();
	} catch (const TaskCancelled&) {
		// The player was unloaded, and the screen is about to follow.
	} catch (...) {
		// Kept until the count has gone down, so the screen is no longer held busy by this action
		// when its popup appears.
		failure = std::current_exception();
	}
	--runningTasks;
	if (failure && Exists())
		HandleException(failure, buttonName);
}

void AccountManagement::HandleException(std::exception_ptr exception, const std::string& buttonName)
{
	Raise(host.onExceptionCaught, exception, buttonName);
	ShowOkPopup(GetLocalizedString("Error"), GetErrorMessage(exception));
	QMDebug::LogError(FullTextOf(exception));
}

void AccountManagement::ShowPopup(
	const std::string& title, const std::string& body, const std::vector<PopupButtonInfo>& popupButtons)
{
	// Each call makes a new instance of the template, so several of these popups can be stacked.
	Ref<GenericPopup>(Instantiate(*genericPopupTemplate, popupContainer).GetComponent<GenericPopup>())
		->Show(title, body, popupButtons);
}

void AccountManagement::ShowOkPopup(const std::string& title, const std::string& body)
{
	ShowPopup(title, body, {{.Text = GetLocalizedString("OK"), .IsEscKeyButton = true, .IsIntroKeyButton = true}});
}

void AccountManagement::ShowMessage(std::string_view titleKey, std::string_view bodyKey)
{
	ShowOkPopup(GetLocalizedString(titleKey), GetLocalizedString(bodyKey));
}

void AccountManagement::PushPopup(AccountManagementPopup& popup)
{
	// A popup that is shown again moves to the front instead of standing in the stack twice.
	std::erase(PopupStack, &popup);
	PopupStack.emplace_back(popup);
	PlacePopupBackground();
}

// Not always the front one: a popup's action may have shown another.
void AccountManagement::RemovePopup(AccountManagementPopup& popup)
{
	std::erase(PopupStack, &popup);
	PlacePopupBackground();
}

// Just behind the front popup, so that it shields the others too.
void AccountManagement::PlacePopupBackground()
{
	popupBackground->SetActive(IsPopupShown());
	// Each call sends its object to the end, so the order of the two counts. With popups A and B
	// the siblings end as A, background, B, and once B is removed as background, A.
	popupBackground->SetAsLastSibling();
	if (IsPopupShown())
		PopupStack.back()->Object().SetAsLastSibling();
}

} // namespace AccountScreens
