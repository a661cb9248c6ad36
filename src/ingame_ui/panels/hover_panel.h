#pragma once

#include "data/variable_id.h"
#include "engine/scene/scene_object.h"
#include "ingame_ui/screen/forward.h"

class QM_TextUI;

// Shows a panel with a text while the ColliderButton of its own object is hovered.
class HoverPanel : public Component {
public:
	// Without the second callback the text is that of textKey. The third hears when the hover begins and ends.
	void Init(InGameUI& screen, std::function<VariableMap()> getVariables, std::function<std::string()> getLocsKey = {},
		std::function<void(bool)> hoveredOver = {});
	void ShowHover(bool on);

	Ref<SceneObject> panel;
	Ref<QM_TextUI> text;
	std::string textKey;

	FieldView Fields() const override;

private:
	Ref<InGameUI> inGameUI;
	std::function<VariableMap()> OnGetVariables;
	std::function<std::string()> OnGetLocsKey;
	std::function<void(bool)> OnHoveredOver;
};

// The one whose text is the storm's forecast.
class StormHoverPanel : public HoverPanel {};
