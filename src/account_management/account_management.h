#pragma once

#include "account_management/account_host.h"
#include "common/text/format.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/widget.h"

class InputField;
class Text;

namespace AccountScreens {

class AccountManagementPopup;
class IAccountManagementPanel;
class SignInPanel;
struct PopupButtonInfo;

// Runs the account pages: a history of panels of which the last is shown, the popups over it, and the one action that may be
// under way. Panels are found below it by their class. Keys of texts are given without their "DEZ.".
class AccountManagement : public Component {
public:
	// Must be called by the frame after the component's first.
	void Initialize(AccountHost newHost);

	const AccountHost& Host() const { return host; }
	const AccountManagementConfig& Config() const;
	Vessa::Api& GetApi() const;
	Vessa::Client::VessaAccountController& AccountController() const;

	// Throws while nobody is signed in.
	std::shared_ptr<Vessa::VessaAccount> Account() const;

	// Pages

	// Starts the history anew, with the account's own page or with the first step towards one.
	void Refresh();
	void OpenAppropriateConsentPanel(int playerAge);
	void OpenProviderSelector();
	void OpenChildConfirmationPanel(std::string recoveryCode);
	void OpenSupportPanel(std::string userEmail);
	void OpenEmailUpdatePanel(std::string userEmail);
	void OpenAccountDeletePanel(std::vector<int> accountGames);
	void OpenPanel(IAccountManagementPanel& panel);

	template <class Panel>
	void OpenPanel(typename Panel::Data data = {})
	{
		Panel& panel = GetPanel<Panel>();
		panel.PanelData = std::move(data);
		OpenPanel(panel);
	}

	template <class Panel>
	Panel& GetPanel() const
	{
		return *Ref<Panel>(Object().FindBelow<Panel>(Search::IncludeInactive));
	}

	// Throws std::logic_error on the home page.
	void ClosePanel();
	bool IsOnHomePage() const { return PanelStack.size() < 2; }
	const std::vector<Ref<SignInPanel>>& SignInPanels() const { return signInPanels; }

	void BackClicked();
	void HideBackButton() { backButton->Object().SetActive(false); }

	// Closes one thing: the front popup, an open list, or the page. The host passes the key on, as only it knows whether
	// something of its own has taken the press.
	void EscapePressed();

	// Signing in

	// Fails only if nobody is signed in afterwards. An account whose first sync failed is attached all the same, and could
	// not be signed in to again.
	Task<> AwaitSignIn(Task<> attempt);

	// The end of every sign-in. The screen stays until its popups are read.
	void PlayerSignInCompleted(const Vessa::UserModel* userModel);

	// Actions and their failures

	// All buttons are off while the action runs. Its failure becomes a popup.
	Task<> RunTask(std::function<Task<>()> action, std::string buttonName);
	bool IsBusy() const { return runningTasks > 0; }
	void HandleException(std::exception_ptr exception, const std::string& buttonName);
	std::string GetErrorMessage(std::exception_ptr exception) const;

	// Texts

	std::string GetLocalizedString(std::string_view key) const;
	std::string GetLocalizedString(std::string_view key, const FormatArgument& value) const;

	// Popups. Their titles and bodies are texts, not keys.

	void ShowPopup(const std::string& title, const std::string& body, const std::vector<PopupButtonInfo>& popupButtons);
	void ShowOkPopup(const std::string& title, const std::string& body);
	void ShowMessage(std::string_view titleKey, std::string_view bodyKey);
	void ShowLinkingCodePopup(const std::string& linkingCode);
	void ShowLogoutPopup(const std::string& shortCode);
	bool IsPopupShown() const { return !PopupStack.empty(); }

	// What several panels do

	// Cleans a display name while it is typed. The note says so when that took something away.
	void ValidateNameInput(InputField& field, Text& note) const;

	// Tells the player how it went, and gives whether a new password was sent.
	enum class Validate { No, Yes };
	Task<bool> ResetPassword(std::string emailAddress, Validate validate);

	// These show their own failures.
	Task<> OpenMarketingPreferences();
	Task<> SaveMarketingPreferences(bool marketingSubscription, bool newsSubscription);

	Event<const std::string&> OnEmailUpdated;

	Ref<Button> backButton;
	Ref<SceneObject> signInPanelContainer;
	Ref<SceneObject> popupContainer;
	Ref<SceneObject> popupBackground;
	Ref<SceneObject> genericPopupTemplate;

	FIELDS(backButton, signInPanelContainer, popupContainer, popupBackground, genericPopupTemplate)

protected:
	void OnStart() override;
	void OnUpdate() override;

private:
	friend class AccountManagementPopup;

	Task<> StartUp();
	void FindSignInPanels();
	void ApplyTextOverrides();
	std::optional<std::string> FindOverride(std::string_view key) const;
	Task<> LeaveSignIn();
	void ShowFailure(std::string_view what, const std::exception& failure);

	void PushPopup(AccountManagementPopup& popup);
	void RemovePopup(AccountManagementPopup& popup);
	void PlacePopupBackground();

	AccountHost host;
	bool isInitialized = false;
	int MaxErrorLines = 2;
	int runningTasks = 0;

	// Asked once for as long as the screen lasts.
	std::optional<int> PlayerAge;

	std::vector<Ref<SignInPanel>> signInPanels;
	std::vector<Ref<IAccountManagementPanel>> PanelStack;
	std::vector<Ref<AccountManagementPopup>> PopupStack;
};

} // namespace AccountScreens
