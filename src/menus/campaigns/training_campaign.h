#pragma once

#include "engine/ui/widget.h"
#include "menus/framework/menu.h"
#include "menus/widgets/kit.h"

struct CampaignLevelStepData;

// One opponent to practise against.
class TrainingStep : public Component {
public:
	void Init(const CampaignLevelStepData& step);

	Ref<Image> stepIcon;
	Ref<QM_TextUI> stepTitle;
	Ref<QM_TextUI> stepDescription;
	Ref<Button> clickButton;

	FIELDS(stepIcon, stepTitle, stepDescription, clickButton)
};

// Practice matches against premade decks. All are open at any time, and none is marked as done.
class TrainingCampaign : public Menu {
public:
	Ref<ItemList> steps;
	Ref<Button> trainingInfoBtn;
	Ref<SceneObject> trainingInfoPopup;
	Ref<Button> trainingInfoBg;
	Ref<Button> trainingInfoCloseBtn;

	FIELDS_WITH_BASE(Menu, steps, trainingInfoBtn, trainingInfoPopup, trainingInfoBg, trainingInfoCloseBtn)

protected:
	void OnCreate() override;

private:
	void ToggleTrainingInfo();
};
