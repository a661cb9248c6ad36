/*
 * Shows an explanatory text while the pointer rests on an object. Init stores the callbacks and
 * listens to the object's ColliderButton, adding one if needed; ShowHover then asks them for the
 * key and the variables.
 */
#include "ingame_ui/panels/hover_panel.h"

#include "common/localisation/localised_text.h"
#include "data/card_text_converter.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/screen/in_game_ui.h"

REGISTER_KINDS(HoverPanel, StormHoverPanel);

FIELDS_OF(HoverPanel, Component, panel, text, textKey)

void HoverPanel::Init(InGameUI& screen, std::function<VariableMap()> getVariables, std::function<std::string()> getLocsKey,
	std::function<void(bool)> hoveredOver)
{
	inGameUI = screen;
	OnGetVariables = std::move(getVariables);
	OnGetLocsKey = std::move(getLocsKey);
	OnHoveredOver = std::move(hoveredOver);
	Listen(GetComponentOrAdd<ColliderButton>(Object()).OnHovered, &HoverPanel::ShowHover);
}

void HoverPanel::ShowHover(bool on)
{
	if (!inGameUI || !panel)
		return;

	// The text is built anew at each hover, so it follows values that change during the match.
	if (on) {
		const std::string key = OnGetLocsKey ? OnGetLocsKey() : textKey;
		text->SetText(CardTextConverter::ConvertDescription(
			key, OnGetVariables(), {.showKeywords = false, .extras = &inGameUI->GetExtraVariables(), .ignoreMissing = false}));
	}
	if (OnHoveredOver)
		OnHoveredOver(on);
	panel->SetActive(on);
}
