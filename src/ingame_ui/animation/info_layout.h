#pragma once

#include "common/records/asset_references.h"
#include "data/variable_id.h"
#include "engine/graphics/image.h"
#include "engine/text/text.h"

// Explains one keyword or state. The usual one, "match/units/info_box", is 220 wide and as high as its text needs.
class InfoBox : public Component {
public:
	// A duration below 0 is not shown.
	void SetInfoText(
		const std::string& name, const std::string& info, int duration, const SpriteReference& image, int64_t infoId);

	int64_t id = -1;

	Ref<Image> icon;
	Ref<Text> title;
	Ref<Text> text;
	Ref<Text> delay;

	FIELDS(icon, title, text, Optional(delay))
};

// The boxes beside a hovered card. Give each container a Column.
class InfoLayout : public Component {
public:
	// Shows a box for each of these infos and for no other, with the numbers of the variables. It takes the place of an
	// earlier call that is still loading.
	Task<> ShowInfo(std::vector<int64_t> infoDatas, VariableMap variables, bool anchoredLeft);
	void HideInfo();

	Ref<SceneObject> rightContainer;
	Ref<SceneObject> leftContainer;

	// Takes the boxes of a card that has others on both sides.
	Ref<SceneObject> belowContainer;
	bool opensBelow = false;

	FIELDS(rightContainer, leftContainer, Optional(belowContainer))

private:
	SceneObject* ContainerFor(bool anchoredLeft) const;
	InfoBox* FindBox(int64_t id) const;

	std::vector<Ref<InfoBox>> infoObjects;

	// Counts the calls, so that one can tell that it is out of date.
	int request = 0;
};

// Raises its object, which hangs from its top edge, until the lower one is on the screen. What is too high shrinks.
class RaisesIntoView : public Component {
protected:
	void OnStart() override { hangsAt = Object().localPosition.y; }
	void OnLateUpdate() override;

private:
	float hangsAt = 0;
};
