#pragma once

#include "account_management/panels/panel.h"

namespace AccountScreens {

struct AccountInfoPanelData {
	std::shared_ptr<Vessa::VessaAccount> VessaAccount;
};

// The home page of a player who is signed in: who that is, and the way to all that can be done to the account.
class AccountInfoPanel : public AccountManagementPanel<AccountInfoPanelData> {
public:
	// The next opening asks the service again whether the account is to be deleted, and from which games.
	void ClearCaches();

	Ref<Text> userNameTxt;
	Ref<Text> userIdTxt;
	Ref<Text> userEmailTxt;
	Ref<SceneObject> changeNameContainer;
	Ref<InputField> newNameInputField;
	Ref<Text> nameNote;
	Ref<AsyncButton> nameChangeBtn;
	Ref<AsyncButton> logoutBtn;
	Ref<AsyncButton> linkingCodeBtn;
	Ref<AsyncButton> deleteAccountBtn;
	Ref<AsyncButton> supportBtn;
	Ref<AsyncButton> emailUpdateBtn;
	Ref<AsyncButton> marketingPreferencesBtn;

	// Shown only for an account with an address and a password.
	std::vector<Ref<SceneObject>> ploveAccountElements;

	FIELDS(userNameTxt, userIdTxt, userEmailTxt, changeNameContainer, newNameInputField, nameNote, nameChangeBtn, logoutBtn,
		linkingCodeBtn, deleteAccountBtn, supportBtn, emailUpdateBtn, marketingPreferencesBtn, ploveAccountElements)

protected:
	void AwakePanel() override;
	void OnOpen() override;

private:
	void LogOut();
	Task<> GenerateLinkingCode();
	Task<> UpdateName();
	Task<> UpdateEmail();
	Task<> ContactSupport();

	// Empty for an account without one. Callers share one request.
	Task<std::string> GetUserEmail();
	Task<> RequestUserEmail();
	Task<> ShowUserEmail();
	void OnEmailUpdated(const std::string& newEmail);

	Task<> CheckPendingDeletion();
	Task<> AnnouncePendingDeletion();
	void SetPendingDeletion(std::optional<bool> pending);
	void ShowCancelDeletionPopup();
	Task<> CancelAccountDeletion();
	Task<> OpenAccountDeletePanel();

	std::optional<std::string> cachedUserEmail;
	Task<> getUserEmailTask;

	// None until the service has said.
	std::optional<bool> isPendingDeletion;
	Task<> IsPendingAccountDeletionTask;
	std::optional<std::vector<int>> UserGamesCache;
};

} // namespace AccountScreens
