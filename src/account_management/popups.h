#pragma once

#include "account_management/async_button.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/scroll_view.h"

namespace AccountScreens {

// A box over the account pages. The one in front is given the keys.
class AccountManagementPopup : public Component {
public:
	void Hide();

	virtual void EscapePressed() = 0;

	// The press that sent a form is not also the answer to the popup that it brought up.
	void EnterPressed();

	Ref<Text> titleText;
	Ref<Text> bodyText;

	FIELDS(titleText, bodyText)

protected:
	void Show(const std::string& title, const std::string& body);
	virtual void Confirm() = 0;
	virtual bool CanDestroyOnClose() const { return true; }

private:
	int64_t shownInFrame = 0;
};

struct PopupButtonInfo {
	std::string Text;

	// Without one, the button only closes. When it fails, the popup stays.
	std::function<Task<>()> OnClick;

	bool IsEscKeyButton = false;

	// Answers to Enter.
	bool IsIntroKeyButton = false;
	bool CanStayOpened = false;
};

// A message with buttons, made for one showing.
class GenericPopup : public AccountManagementPopup {
public:
	void Show(const std::string& title, const std::string& body, const std::vector<PopupButtonInfo>& popupButtons);
	void EscapePressed() override;

	Ref<SceneObject> buttonContainer;

	// The first button is the main one.
	Ref<AsyncButton> mainButtonTemplate;
	Ref<AsyncButton> buttonTemplate;

	FIELDS_WITH_BASE(AccountManagementPopup, buttonContainer, mainButtonTemplate, buttonTemplate)

protected:
	void Confirm() override;

private:
	Task<> Press(PopupButtonInfo info);

	Ref<AsyncButton> escKeyButton;
	Ref<AsyncButton> introKeyButton;
};

// Shows a code that can be copied. Escape and Enter both only close it, so that no key logs anybody out.
class ClipboardPopup : public AccountManagementPopup {
public:
	struct Content {
		std::string title;
		std::string body;
		std::string codeHeader;
		std::string code;
		std::string okText;

		// Does not close the popup.
		std::function<void()> onOkClicked;
		bool canCancel = false;
	};

	void Show(const Content& content);
	void EscapePressed() override { Hide(); }

	Ref<Text> shortCodeText;
	Ref<Text> codeHeaderText;
	Ref<AsyncButton> copyToClipboardBtn;
	Ref<SceneObject> copiedTick;
	Ref<AsyncButton> okBtn;
	Ref<AsyncButton> cancelBtn;

	FIELDS_WITH_BASE(AccountManagementPopup, shortCodeText, codeHeaderText, copyToClipboardBtn, copiedTick, okBtn, cancelBtn)

protected:
	void OnCreate() override;
	void OnUpdate() override;
	void Confirm() override { Hide(); }
	bool CanDestroyOnClose() const override { return false; }

private:
	void CopyCodeToClipboard();

	double hideTickAt = 0;
};

// Shows a text that may be longer than the screen. "<b>" works in it.
class PolicyPopup : public AccountManagementPopup {
public:
	void Show(const std::string& title, const std::string& text);
	void EscapePressed() override { Hide(); }

	Ref<ScrollView> scrollView;
	Ref<AsyncButton> okBtn;

	FIELDS_WITH_BASE(AccountManagementPopup, scrollView, okBtn)

protected:
	void OnCreate() override;
	void Confirm() override { Hide(); }
	bool CanDestroyOnClose() const override { return false; }
};

} // namespace AccountScreens
