#pragma once

#include "common/assets/asset_types.h"
#include "common/localisation/localised_text.h"

#include <deque>

// What a lesson adds to the lobby: a few words, and an arrow at the way into the match.
class LobbyHints : public Component {
public:
	// One text after the other. A click anywhere puts it away.
	void ShowTutorial(const std::vector<std::string>& textKeys);
	void CloseTutorial();

	// Clearing showMarker while the arrow loads calls it off.
	Task<> ShowMarker();
	bool showMarker = false;

	Ref<SceneObject> tutorialContainer;
	Ref<QM_TextUI> tutorialText;
	Ref<SceneObject> vetoContainer;
	TemplateReference markerTemplate;

	FIELDS(tutorialContainer, tutorialText, vetoContainer, markerTemplate)

protected:
	void OnUpdate() override;

private:
	std::deque<std::string> unread;
	Ref<SceneObject> markerObject;
};
