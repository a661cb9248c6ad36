#pragma once

// A child gives no address and chooses no name: the account is made at once, and a code is the way back into it.

#include "account_management/panels/panel.h"
#include "account_management/random_name_generator.h"

namespace AccountScreens {

class ChildConsentPanel : public AccountManagementPanel<> {
public:
	Ref<AsyncButton> createNewBtn;
	Ref<AsyncButton> vessaCodeBtn;

	FIELDS(createNewBtn, vessaCodeBtn)

protected:
	void AwakePanel() override;

private:
	Task<> Login();
};

struct ChildConfirmationPanelData {
	// Whole, as the player will type it: the user id, a dash and the secret.
	std::string RecoveryCode;
};

// Shows the new account's recovery code, offers to mail it, and rolls a name. There is no way back from here, and it comes again
// at every start until the player has written the code down.
class ChildConfirmationPanel : public AccountManagementPanel<ChildConfirmationPanelData> {
public:
	Ref<Text> recoveryCodeText;
	Ref<SceneObject> emailPart;
	Ref<InputField> emailInputField;
	Ref<AsyncButton> sendEmailButton;
	Ref<SceneObject> emailSentObj;
	Ref<Text> nameText;
	Ref<SceneObject> nameSavedObj;
	Ref<AsyncButton> reRollNameBtn;
	Ref<AsyncButton> saveNameBtn;
	Ref<AsyncButton> finishButton;

	FIELDS(recoveryCodeText, emailPart, emailInputField, sendEmailButton, emailSentObj, nameText, nameSavedObj, reRollNameBtn,
		saveNameBtn, finishButton)

protected:
	void AwakePanel() override;
	void OnOpen() override;

private:
	Task<> EnableFinishButtonAsync();
	Task<> SendEmail();
	Task<> ReRollName();
	Task<> SaveNewName();
	void Finish();

	std::optional<RandomNameGenerator> nameGenerator;
};

} // namespace AccountScreens
