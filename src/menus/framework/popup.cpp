/*
 * Fills a message box with its texts and up to two buttons, and closes it. LoadAndShow stores the
 * content, which the handlers wired in OnCreate read at each press. A press runs the button's
 * action, then Close, which runs the closing callback last.
 */
#include "menus/framework/popup.h"

#include "audio/audio.h"

#include <utility>

namespace {

void Fill(Button& button, const PopupButton& content)
{
	button.Object().SetActive(content.IsShown());
	if (Text* label = button.Object().FindBelow<Text>())
		label->SetText(content.text);
}

} // namespace

void Popup::Close()
{
	CanClose = false;
	Object().Destroy();
}

void GenericPopup::Check(const PopupContent& content)
{
	if (!content.right.IsShown() && !content.left.IsShown())
		throw std::logic_error("Popup must have at least one visible button!");
}

void GenericPopup::OnCreate()
{
	Listen(rightButton->onClick, [this] { Press(content.right); });
	Listen(leftButton->onClick, [this] { Press(content.left); });
}

void GenericPopup::LoadAndShow(PopupContent newContent, bool canEscKeyClosePopup)
{
	Check(newContent);
	content = std::move(newContent);
	CanClose = canEscKeyClosePopup;
	title->SetText(content.title);
	body->SetText(content.body);
	Fill(*rightButton, content.right);
	Fill(*leftButton, content.left);
}

void GenericPopup::ButtonsInteractable(bool isInteractable)
{
	rightButton->interactable = leftButton->interactable = isInteractable;
}

void GenericPopup::Press(PopupButton button)
{
	// Switched off before the action runs, so that a second press cannot run it again.
	ButtonsInteractable(false);
	Audio::PlayClick();
	button.onClick();
	if (button.closes)
		Close();
}

void GenericPopup::Close()
{
	// Moved out before the object is destroyed: nothing below reads a member, and a second Close
	// finds the callback empty.
	const auto onPopupClosed = std::exchange(content.onPopupClosed, {});
	Popup::Close();
	if (onPopupClosed)
		onPopupClosed();
}

REGISTER_KINDS(GenericPopup);
