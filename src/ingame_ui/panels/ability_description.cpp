/*
 * Shows an ability's title, description and cost, and hides the cost together with its parent when
 * it is not above zero.
 */
#include "ingame_ui/panels/ability_description.h"

void AbilityDescription::Show(std::string titleText, std::string descriptionText, int plimptonium)
{
	Object().SetActive(true);
	title->SetText(std::move(titleText));
	description->SetText(std::move(descriptionText));
	cost->SetText(std::to_string(plimptonium));
	cost->Object().Parent()->SetActive(plimptonium > 0);
}

REGISTER_KINDS(AbilityDescription);
