#pragma once

#include "engine/ui/widget.h"

// Asks whether to leave the game. Its template is "popups/quit", which starts hidden.
class QuitPopup : public Component {
public:
	static void CloseGame();

	// The callback runs once, when the popup is hidden again.
	void SetActive(bool isActive, bool canShowBackground = true, std::function<void()> onPopupClosed = {});
	void Toggle(bool canShowBackground = true, std::function<void()> onPopupClosed = {});

	// Whether it was shown.
	bool TryHide();
	void ClosePopup();

	Ref<Button> okButton;
	Ref<Button> cancelButton;
	Ref<Button> backgroundBtn;
	Ref<SceneObject> background;

	FIELDS(okButton, cancelButton, backgroundBtn, background)

protected:
	void OnCreate() override;

private:
	std::function<void()> onClosed;
};
