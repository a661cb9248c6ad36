/*
 * Shows boxes over the account pages and keeps the controller informed of them: Show activates the
 * object and pushes the popup, Hide removes it and then destroys or deactivates the object. A
 * GenericPopup gets its buttons for one showing and is destroyed after it, while the other two
 * stay and are filled anew.
 */
#include "account_management/popups.h"

#include "account_management/account_management.h"
#include "engine/graphics/screen.h"
#include "engine/scene/templates.h"

namespace AccountScreens {

// Layouts know kinds without their namespace, and the menus have a GenericPopup too.
using AccountGenericPopup = GenericPopup;
REGISTER_KINDS(AccountGenericPopup, ClipboardPopup, PolicyPopup);

namespace {

constexpr double kTickSeconds = 1.5;

} // namespace

void AccountManagementPopup::Show(const std::string& title, const std::string& body)
{
	titleText->SetText(title);
	bodyText->SetText(body);
	shownInFrame = Clock::FrameCount();
	Object().SetActive(true);
	Object().FindAbove<AccountManagement>()->PushPopup(*this);
}

void AccountManagementPopup::Hide()
{
	// Has to come before Destroy, as the controller is looked up from this object.
	Object().FindAbove<AccountManagement>()->RemovePopup(*this);
	if (CanDestroyOnClose())
		Object().Destroy();
	else
		Object().SetActive(false);
}

void AccountManagementPopup::EnterPressed()
{
	// Shown in frame 100, the popup answers to Enter from frame 101 on.
	if (Clock::FrameCount() != shownInFrame)
		Confirm();
}

void GenericPopup::Show(const std::string& title, const std::string& body, const std::vector<PopupButtonInfo>& popupButtons)
{
	for (const PopupButtonInfo& info : popupButtons) {
		// Compared by address, so a later entry with the same content still gets the plain
		// template. An empty list makes no buttons and never reaches front().
		AsyncButton& button =
			Instantiate(&info == &popupButtons.front() ? *mainButtonTemplate : *buttonTemplate, buttonContainer);
		button.SetLabel(info.Text);
		button.Initialize([this, info] { return Press(info); });
		// If several buttons are marked for one key, the last of them gets it.
		if (info.IsEscKeyButton)
			escKeyButton = button;
		if (info.IsIntroKeyButton)
			introKeyButton = button;
	}
	AccountManagementPopup::Show(title, body);
}

// Takes the info by value, so that the coroutine has its own copy through the wait, even if the
// button that held it is destroyed.
Task<> GenericPopup::Press(PopupButtonInfo info)
{
	if (info.OnClick)
		co_await info.OnClick();
	if (Exists() && !info.CanStayOpened)
		Hide();
}

void GenericPopup::EscapePressed()
{
	if (escKeyButton)
		escKeyButton->Click();
}

void GenericPopup::Confirm()
{
	if (introKeyButton)
		introKeyButton->Click();
}

void ClipboardPopup::OnCreate()
{
	copyToClipboardBtn->Initialize([this] { CopyCodeToClipboard(); });
	cancelBtn->Initialize([this] { Hide(); });
}

void ClipboardPopup::Show(const Content& content)
{
	codeHeaderText->SetText(content.codeHeader);
	codeHeaderText->Object().SetActive(!content.codeHeader.empty());
	shortCodeText->SetText(content.code);
	// Still up if the last showing was closed soon after copying.
	copiedTick->SetActive(false);
	cancelBtn->Object().SetActive(content.canCancel);
	okBtn->SetLabel(content.okText);
	okBtn->Initialize(content.onOkClicked);
	AccountManagementPopup::Show(content.title, content.body);
}

void ClipboardPopup::CopyCodeToClipboard()
{
	Clipboard::Set(shortCodeText->GetText());
	copiedTick->SetActive(true);
	// Copying again puts the end off: copied at 10.0 the tick goes at 11.5, but a second copy at
	// 11.0 keeps it until 12.5.
	hideTickAt = Clock::RealTime() + kTickSeconds;
}

void ClipboardPopup::OnUpdate()
{
	if (Clock::RealTime() >= hideTickAt)
		copiedTick->SetActive(false);
}

void PolicyPopup::OnCreate()
{
	okBtn->Initialize([this] { Hide(); });
}

void PolicyPopup::Show(const std::string& title, const std::string& text)
{
	AccountManagementPopup::Show(title, text);
	// The view is reused, and an earlier text may have been left scrolled down.
	scrollView->ScrollToTop();
}

} // namespace AccountScreens
