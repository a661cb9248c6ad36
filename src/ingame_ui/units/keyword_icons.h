#pragma once

#include "engine/graphics/image.h"
#include "engine/text/text.h"

class ViewVariables;
struct InfoObjectData;

// The small picture of one keyword on a unit, perhaps with a number.
class KeywordIcon : public Component {
public:
	// A number of 0 is not shown.
	void Init(const InfoObjectData& info, int number);

	Ref<Image> icon;
	Ref<Text> value;

	FIELDS(icon, Optional(value))

private:
	const InfoObjectData* shown = nullptr;
};

// A unit's slots for such icons. They are filled in the order of the catalogue; what finds no slot is left out.
class KeywordIcons : public Component {
public:
	void Show(const std::vector<int64_t>& infoIds, const ViewVariables& variables) const;

	std::vector<Ref<KeywordIcon>> slots;

	// Off where the template has badges of its own for the infos that carry a number.
	bool showsNumbered = true;

	FIELDS(slots, showsNumbered)
};
