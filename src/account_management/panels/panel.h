#pragma once

#include "account_management/account_management.h"
#include "account_management/async_button.h"
#include "engine/ui/input_field.h"

namespace AccountScreens {

// One page of the account screen. Its object is inactive in the layout, and active while it is the last of the history.
class IAccountManagementPanel : public Component {
public:
	// Also when the player comes back to it.
	void Open();
	void Close() { Object().SetActive(false); }
	bool IsOpen() const { return Object().IsActive(); }

protected:
	// Runs once, before the first opening.
	virtual void AwakePanel() {}
	virtual void OnOpen() {}

	// Call it only while the panel exists.
	AccountManagement& Controller() const;
	std::string GetLocalizedString(std::string_view key) const { return Controller().GetLocalizedString(key); }

	template <class Panel, class Result>
	void Bind(AsyncButton& button, Result (Panel::*action)())
	{
		button.Initialize([panel = static_cast<Panel*>(this), action] { return (panel->*action)(); });
	}

	// Enter in one of the fields presses the button, or else goes on to the first of them that is shown and empty.
	void SubmitWith(AsyncButton& button, std::vector<Ref<InputField>> fields);
	void GoBack() { Controller().ClosePanel(); }

private:
	void OnCreate() final { AwakePanel(); }
};

struct EmptyPanelData {};

// A page that is opened with a record, and keeps it for when the player comes back.
template <class T = EmptyPanelData>
class AccountManagementPanel : public IAccountManagementPanel {
public:
	using Data = T;

	Data PanelData;
};

} // namespace AccountScreens
