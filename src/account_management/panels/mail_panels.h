/*
 * Declares three pages that share one pattern: a data struct handed over before opening, widgets
 * filled in from the scene through FIELDS, and private tasks run by the buttons. AwakePanel binds
 * those tasks once, and OnOpen copies the data into the widgets at each opening.
 */
#pragma once

// The pages about a player's mail: where it goes, what is sent, and writing to support.

#include "account_management/panels/panel.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/toggle.h"

namespace AccountScreens {

struct EmailUpdatePanelData {
	// The address now in force. UpdateEmail overwrites it after a change, and ResetPassword uses
	// it instead of the text in the field.
	std::string UserEmail;
};

class EmailUpdatePanel : public AccountManagementPanel<EmailUpdatePanelData> {
public:
	Ref<InputField> emailInputField;
	Ref<InputField> passwordInputField;
	Ref<AsyncButton> updateEmailBtn;
	Ref<AsyncButton> passwordResetButton;

	FIELDS(emailInputField, passwordInputField, updateEmailBtn, passwordResetButton)

protected:
	void AwakePanel() override;
	void OnOpen() override;

private:
	Task<> UpdateEmail();
	Task<> ResetPassword();
	// Takes the key of a text, not the text, and does nothing once the page is gone.
	void ShowRefusal(std::string_view key);
};

struct ContactSupportPanelData {
	// Empty for an account without one.
	std::string UserEmail;
};

class ContactSupportPanel : public AccountManagementPanel<ContactSupportPanelData> {
public:
	// Filled in AwakePanel together with reasonKeys; the two must keep the same order.
	Ref<DropDown> reasonDropdown;
	Ref<InputField> messageInputField;
	Ref<InputField> emailInputField;
	Ref<AsyncButton> submitBtn;

	FIELDS(reasonDropdown, messageInputField, emailInputField, submitBtn)

protected:
	void AwakePanel() override;
	void OnOpen() override;

private:
	Task<> CreateSupportTicket();

	// What the service calls each option of the list.
	std::vector<std::string> reasonKeys;
};

struct MarketingPreferencesPanelData {
	bool HasNewsSubscription = false;
	bool HasMarketingSubscription = false;
};

class MarketingPreferencesPanel : public AccountManagementPanel<MarketingPreferencesPanelData> {
public:
	Ref<Toggle> hasNewsSubscriptionToggle;
	Ref<Toggle> hasMarketingSubscriptionToggle;
	Ref<AsyncButton> saveBtn;
	Ref<AsyncButton> cancelBtn;

	FIELDS(hasNewsSubscriptionToggle, hasMarketingSubscriptionToggle, saveBtn, cancelBtn)

protected:
	void AwakePanel() override;
	void OnOpen() override;

private:
	Task<> SaveMarketingPreferences();
};

} // namespace AccountScreens
