#pragma once

#include "engine/graphics/image.h"
#include "engine/ui/widget.h"
#include "ingame_ui/panels/ability_description.h"

struct HeroData;
struct StartMatchPlayerValues;

// One side's hero before the match: its portrait, which opens a popup with its abilities.
class HeroIntroduction : public Component {
public:
	// A hero that the catalogue lacks is not shown.
	void Show(const StartMatchPlayerValues& values);

	Ref<Button> openButton;
	Ref<Image> heroIcon;
	Ref<Image> heroOverlayIcon;
	Ref<Text> heroName;
	Ref<SceneObject> popup;
	Ref<Text> heroTitle;
	std::vector<Ref<AbilityDescription>> abilities;
	Ref<Button> closeButton;
	Ref<Button> closeBGButton;

	FIELDS(openButton, heroIcon, heroOverlayIcon, heroName, popup, heroTitle, abilities, closeButton, closeBGButton)

protected:
	void OnCreate() override;

private:
	void SetupPlayerAvatar(const StartMatchPlayerValues& values);
	void OpenDetails();

	const HeroData* hero = nullptr;
};
