/*
 * Picks out the variables and art of one hero ability by number, and shows on its button how far
 * the hero's Plimptonium has filled it. Init must come before Show, which reads the chosen ability
 * and the animator found there.
 */
#include "ingame_ui/units/hero_ability.h"

#include "common/assets/resource_loader.h"
#include "data/art.h"
#include "ingame_ui/animation/variable_bars.h"

REGISTER_KINDS(HeroAbilityButton);

HeroAbility HeroAbility::Of(const HeroArtData& art, int number)
{
	using enum VariableId;
	switch (number) {
	case 1:
		return {FirstAbilityPlimptoniumCap, FirstAbilityPlimptoniumCost, IsFirstAbilityPassive, art.firstAbilityTemplate,
			art.firstAbilityIcon, art.firstAbilityTitle, art.firstAbilityDescription};
	case 2:
		return {SecondAbilityPlimptoniumCap, SecondAbilityPlimptoniumCost, IsSecondAbilityPassive, art.secondAbilityTemplate,
			art.secondAbilityIcon, art.secondAbilityTitle, art.secondAbilityDescription};
	case 3:
		return {ThirdAbilityPlimptoniumCap, ThirdAbilityPlimptoniumCost, IsThirdAbilityPassive, art.thirdAbilityTemplate,
			art.thirdAbilityIcon, art.thirdAbilityTitle, art.thirdAbilityDescription};
	// Numbers other than 1 to 3 give an ability with default values.
	default:
		return {};
	}
}

void HeroAbilityButton::Init(HeroAbility shownAbility)
{
	ability = std::move(shownAbility);
	animator = Object().FindBelow<Animator>(Search::IncludeInactive);
	ResourceLoader::LoadSpriteFromSpriteReference(ability.icon, icon);
}

void HeroAbilityButton::Show(const ViewVariables& hero)
{
	const int stored = hero.Get(VariableId::CurrentPlimptonium);
	const int needed = hero.Get(ability.cap);
	// With enough stored the bar is simply full, which also covers a cap of 0: 0 stored of 0
	// needed gives 1 without calling FillShare.
	charge->fillAmount = stored >= needed ? 1 : FillShare(stored, needed);
	cap->SetText(std::to_string(needed));
	// The parent is switched, so whatever surrounds the number disappears with it when there is no
	// cap.
	cap->Object().Parent()->SetActive(needed > 0);
	animator.SetBool("Charged", stored >= needed);
	animator.SetBool("Passive", hero.Get(ability.passive) != 0);
}
