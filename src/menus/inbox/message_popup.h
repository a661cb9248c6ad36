#pragma once

#include "common/localisation/localised_text.h"
#include "engine/graphics/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/widget.h"

// A heading and a text, over the inbox or the main menu. It starts hidden.
class MessagePopup : public Component {
public:
	void SetMessage(std::string newMessage, std::string newDetails);
	void Show() { Object().SetActive(true); }
	void ClosePanel();

	Event<> closedPanel;

	Ref<QM_TextUI> message;
	Ref<QM_TextUI> details;
	Ref<Button> bgBtn;
	Ref<Button> closeBtn;

	FIELDS(message, details, bgBtn, closeBtn)

protected:
	void OnCreate() override;
};

// A MessagePopup for a letter, with a downloaded picture over its text.
class ImageMessagePopup : public MessagePopup {
public:
	// Without a source, and when it cannot be loaded, the text has all the room. Closing the popup ends the load.
	Task<> SetBanner(std::string imageSource);

	Ref<SceneObject> bannerFrame;
	Ref<Image> banner;
	Ref<SceneObject> loading;
	Ref<ScrollView> scrollView;

	FIELDS_WITH_BASE(MessagePopup, bannerFrame, banner, loading, scrollView)

protected:
	void OnDisable() override { bannerLoad.Cancel(); }

private:
	CancellationSource bannerLoad;
};
