#pragma once

#include "common/localisation/localised_text.h"
#include "common/records/asset_references.h"
#include "engine/graphics/image.h"
#include "engine/ui/widget.h"

struct ConsumableData;
struct MatchEffectData;

// An item or a potion of a run, in words that are ready to be shown.
struct RunItem {
	static RunItem Of(const MatchEffectData& item);
	static RunItem Of(const ConsumableData& potion);

	int id = 0;
	std::string titleKey;
	std::string description;
	SpriteReference icon;
};

// Its row, with a button where it can be thrown away. Its template is "battleground/item".
class LabelledItem : public Component {
public:
	void Init(const RunItem& item);

	Ref<QM_TextUI> title;
	Ref<QM_TextUI> description;
	Ref<Image> icon;
	Ref<Button> button;

	FIELDS(title, description, icon, Optional(button))
};
