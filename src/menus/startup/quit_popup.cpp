/*
 * Asks for confirmation before the game closes. Toggle, TryHide and ClosePopup all go through
 * SetActive, which holds the callback while the popup is shown; the OK button quits directly.
 */
#include "menus/startup/quit_popup.h"

#include "audio/audio.h"
#include "engine/app/application.h"

#include <utility>

void QuitPopup::OnCreate()
{
	Listen(okButton->onClick, [] { CloseGame(); });
	Listen(cancelButton->onClick, &QuitPopup::ClosePopup);
	Listen(backgroundBtn->onClick, &QuitPopup::ClosePopup);
}

void QuitPopup::CloseGame()
{
	Application::Current().Quit();
}

void QuitPopup::SetActive(bool isActive, bool canShowBackground, std::function<void()> onPopupClosed)
{
	Object().SetActive(isActive);
	background->SetActive(isActive && canShowBackground);
	// The callback is taken out before it runs, so hiding twice runs it once, and it may itself
	// show the popup again.
	if (isActive)
		onClosed = std::move(onPopupClosed);
	else if (const auto callback = std::exchange(onClosed, {}))
		callback();
}

void QuitPopup::Toggle(bool canShowBackground, std::function<void()> onPopupClosed)
{
	// When this hides the popup, the callback given at showing runs and the one passed here is
	// dropped.
	SetActive(!Object().IsActive(), canShowBackground, std::move(onPopupClosed));
}

bool QuitPopup::TryHide()
{
	if (!Object().IsActive())
		return false;
	SetActive(false);
	return true;
}

void QuitPopup::ClosePopup()
{
	Audio::PlayClick();
	SetActive(false);
}

REGISTER_KINDS(QuitPopup);
