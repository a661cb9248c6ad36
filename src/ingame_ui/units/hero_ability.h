#pragma once

#include "common/records/asset_references.h"
#include "engine/graphics/image.h"
#include "engine/text/text.h"
#include "ingame_ui/animation/animator_wrapper.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/animation/view_variables.h"

struct HeroArtData;

// What a hero's records say about its first, second or third ability.
struct HeroAbility {
	static constexpr int kCount = 3;

	// The number is 1, 2 or 3.
	static HeroAbility Of(const HeroArtData& art, int number);

	// It needs as much Plimptonium as its cap, and spends its cost.
	VariableId cap = VariableId::UNDEFINED;
	VariableId cost = VariableId::UNDEFINED;
	VariableId passive = VariableId::UNDEFINED;

	TemplateReference buttonTemplate;
	SpriteReference icon;
	std::string titleKey;
	std::string descriptionKey;
};

// The button of one ability. Its animator has the bools "Charged", "Passive", "HasTarget", "Usable", "Holding" and "Hovered", and
// the triggers "Press" and "Activate".
class HeroAbilityButton : public Component {
public:
	void Init(HeroAbility shownAbility);
	void Show(const ViewVariables& hero);

	HeroAbility ability;
	AnimatorWrapper animator;

	Ref<ColliderButton> button;
	Ref<Image> icon;

	// Fills as the hero gathers what the ability needs.
	Ref<Image> charge;
	Ref<Text> cap;

	FIELDS(button, icon, charge, cap)
};
