#pragma once

#include "engine/graphics/image.h"
#include "engine/text/text.h"

// The words for one of a hero's abilities.
class AbilityDescription : public Component {
public:
	void Show(std::string titleText, std::string descriptionText, int plimptonium);
	void Hide() { Object().SetActive(false); }

	Ref<Text> title;
	Ref<Text> description;
	Ref<Text> cost;

	// Where the ability is pictured too.
	Ref<Image> icon;

	FIELDS(title, description, cost, Optional(icon))
};
