#pragma once

#include "engine/ui/single_click_button.h"
#include "menus/framework/menu_popups.h"

// The base of the record that a screen is opened with. The stack keeps it, to open the screen the same way again.
struct MenuData {
	virtual ~MenuData() = default;
};

using MenuDataPtr = std::shared_ptr<const MenuData>;

// The bar along a screen's top, whose panels take Escape after the popups over them. Its class lies above this library.
class MenuBar : public Component {
public:
	// The one that was made last; null without one.
	static MenuBar* Instance();

	// True when it had a panel to hide.
	virtual bool TryHidePanel() = 0;

protected:
	void OnCreate() override;
};

// Escape presses the foremost of these on the screen: what lies behind a panel, a question's "no", or the cover of a request.
class EscapeButton : public SingleClickButton {};

// The one component of a screen's scene that MenuManager opens and closes. A CanvasGroup on the same object is switched
// with it, and an Animator there hears "Start".
class Menu : public Component {
public:
	// An override awaits this first.
	virtual Task<> OnOpen(MenuDataPtr openData);

	// Runs when the screen is closed, and when another is opened over it.
	virtual void OnClose();

	// Goes back to the screen below.
	virtual Task<> Close();
	void CloseAsync();

	virtual void ShowSceneOpenAnim();

	// This acts on Escape and then answers: true when the screen is to stay. Call it once a press.
	virtual bool HasCustomEscKey() { return PressEscapeButton(); }

	bool IsClosing() const { return closing; }

	// Set by the stack.
	bool IsOpening = false;

	// Set by a screen that only leads on: the transition under which it opens stays for the next one.
	bool staysCovered = false;

	Ref<MenuPopups> menuPopups;

	FIELDS(Optional(menuPopups))

protected:
	void OnCreate() override;
	void OnUpdate() override;

	// False when the screen shows none.
	bool PressEscapeButton();

	// False for the few screens that never show a popup.
	virtual bool NeedsPopupHost() const { return true; }

	MenuDataPtr data;

private:
	void SetInteractable(bool value);

	bool interactable = false;
	bool closing = false;
};
