#pragma once

#include "common/records/asset_references.h"
#include "menus/framework/popup.h"

struct CardData;

// How a popup sits on the screen.
struct PopupOptions {
	bool canShowBackground = true;
	bool canBackgroundAndEscKeyClosePopup = true;
};

// The popup host of a screen. Requests go to the newest host, wait until there is one, and are shown one after another.
// A request is dropped when the game restarts, and a popup that is destroyed with its screen counts as dismissed.
// Titles, bodies and labels are shown as given.
class MenuPopups : public Component {
public:
	// Null while no screen has a host.
	static MenuPopups* Instance();

	static Popup* ActivePopup();
	static bool IsPopupActive() { return ActivePopup() != nullptr; }

	// Closes the popup if it allows that. True whenever there was one.
	static bool TryClosePopup();

	// Drops the popup on screen and all that wait.
	static void OnGameRestarted();

	// Ends when the popup is on screen:
	//     ShowGenericPopup({.title = title, .body = body, .right = {.text = yes, .onClick = concede}});
	static Task<> ShowGenericPopup(PopupContent content, PopupOptions options = {});

	// These end when the popup has closed.
	static Task<> ShowOkPopup(
		std::string title, std::string body, std::function<void()> onOkClicked = {}, PopupOptions options = {});
	static Task<> ShowOkCancelPopup(std::string title, std::string body, std::function<void()> onOkClicked,
		std::function<void()> onCancelClicked = {}, PopupOptions options = {});
	static Task<bool> CanTryAgainPopup(std::string title, std::string body, PopupOptions options = {});

	// Takes the place of a card that is shown already. Ends when the card has loaded.
	static Task<> ShowCardInfo(const CardData& cardData);

	Ref<SceneObject> popupContainer;
	Ref<Button> background;
	TemplateReference genericPopupTemplate;
	TemplateReference cardInfoTemplate;

	FIELDS(popupContainer, background, genericPopupTemplate, cardInfoTemplate)

protected:
	void OnCreate() override;

private:
	struct Request;

	static Task<Ref<Popup>> Open(Request request);
	static Task<Ref<Popup>> Show(PopupContent content, PopupOptions options);
	static Task<> Ask(PopupContent content, PopupOptions options);
};
