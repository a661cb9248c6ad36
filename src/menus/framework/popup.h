#pragma once

#include "engine/text/text.h"
#include "engine/ui/widget.h"

struct CardData;

// A modal box of MenuPopups.
class Popup : public Component {
public:
	virtual void Close();

	// Whether Escape or a click beside the box may close it now.
	bool CanClose = false;

	// Raised once, however the popup ends.
	Event<> onGone;

protected:
	void OnDestroy() override { onGone(); }
};

// A button of a popup. It is shown when it has both a text and an action.
struct PopupButton {
	bool IsShown() const { return !text.empty() && onClick; }

	std::string text;
	std::function<void()> onClick;

	// Otherwise the popup stays, with its buttons switched off.
	bool closes = true;
};

struct PopupContent {
	std::string title;
	std::string body;
	PopupButton right;
	PopupButton left;

	// Runs after the button's action, whatever closed the popup.
	std::function<void()> onPopupClosed;
};

// A title, a message and up to two buttons.
class GenericPopup : public Popup {
public:
	// Throws std::logic_error when neither button would show.
	static void Check(const PopupContent& content);

	void LoadAndShow(PopupContent newContent, bool canEscKeyClosePopup);
	void ButtonsInteractable(bool isInteractable);
	void Close() override;

	Ref<Text> title;
	Ref<Text> body;
	Ref<Button> rightButton;
	Ref<Button> leftButton;

	FIELDS(title, body, rightButton, leftButton)

protected:
	void OnCreate() override;

private:
	void Press(PopupButton button);

	PopupContent content;
};

// A popup that shows one card. Card views lie above this library, and so does the class that fills it.
class CardPopup : public Popup {
public:
	virtual Task<> LoadCard(const CardData& cardData) = 0;
};
