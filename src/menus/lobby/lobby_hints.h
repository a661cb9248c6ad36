#pragma once

#include "common/assets/asset_types.h"
#include "common/localisation/localised_text.h"

// What a lesson may add to the lobby: a text that any click puts away, and an arrow over the veto. No lesson asks for them yet.
class LobbyHints : public Component {
public:
	void ShowTutorial(std::string_view textKey);
	void CloseTutorial() { tutorialContainer->SetActive(false); }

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
	Ref<SceneObject> markerObject;
};
