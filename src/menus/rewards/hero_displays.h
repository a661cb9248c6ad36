#pragma once

#include "common/localisation/localised_text.h"
#include "data/ids.h"
#include "engine/graphics/image.h"
#include "ingame_ui/panels/ability_description.h"

struct HeroData;

// A hero in the shape and at the size of a card, for the menus.
class HeroCard : public Component {
public:
	// The master's is the one that the hero-card cosmetic gives.
	enum class Edition { Plain, Master };

	// Null when the parent is gone before it has loaded. Fails with AssetError for a hero without such a template.
	static Task<Ref<HeroCard>> Build(const HeroData& hero, Edition edition, Ref<SceneObject> parent);

	Ref<Image> portrait;
	Ref<Image> classIcon;
	Ref<QM_TextUI> heroName;

	// One for each ability, in a ring that goes with it.
	std::vector<Ref<Image>> abilityIcons;

	FIELDS(portrait, classIcon, heroName, abilityIcons)

private:
	void Show(const HeroData& hero, Edition edition);
};

// Lists a hero's three abilities with what they cost. Its template is "rewards/hero_abilities".
class HeroAbilityInfoDisplay : public Component {
public:
	// A hero without a record shows none.
	void ShowHeroAbilities(HeroId heroId);

	std::vector<Ref<AbilityDescription>> abilities;

	// Behind the icons, and hidden for a hero who has none.
	std::vector<Ref<Image>> backgrounds;

	FIELDS(abilities, backgrounds)
};
