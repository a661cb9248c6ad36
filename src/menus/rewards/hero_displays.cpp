/*
 * Fills the menus' views of a hero from the hero's data: a card with portrait, class and ability
 * icons, and a list that describes the abilities. Both go through the abilities by number with
 * HeroAbility::Of, and pictures that a hero lacks are hidden.
 */
#include "menus/rewards/hero_displays.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"
#include "ingame_ui/units/hero_ability.h"

REGISTER_KINDS(HeroCard, HeroAbilityInfoDisplay);

namespace {

void ShowOrHide(const SpriteReference& picture, Image& image)
{
	image.Object().SetActive(picture.RuntimeKeyIsValid());
	ResourceLoader::LoadSpriteFromSpriteReference(picture, &image);
}

} // namespace

Task<Ref<HeroCard>> HeroCard::Build(const HeroData& hero, Edition edition, Ref<SceneObject> parent)
{
	const HeroArtData& art = *hero.heroArtData;
	const Ref<SceneObject> object = co_await ResourceLoader::InstantiateAsync(
		edition == Edition::Master ? art.heroAltCardTemplate : art.heroCardTemplate, parent);
	// Checked before the template, so that a screen closed during the load gives null and not an
	// AssetError.
	if (!parent)
		co_return nullptr;
	HeroCard* card = object ? object->GetComponent<HeroCard>() : nullptr;
	if (!card)
		throw AssetError("The hero " + hero.name + " has no template with a HeroCard");
	card->Show(hero, edition);
	co_return card;
}

void HeroCard::Show(const HeroData& hero, Edition edition)
{
	const HeroArtData& art = *hero.heroArtData;
	heroName->SetText(LocalizationManager::Instance().GetText(art.heroName));
	ShowOrHide(edition == Edition::Master ? art.heroAltCard : art.heroLargePortrait, *portrait);
	ShowOrHide(art.heroClassIcon, *classIcon);
	// Abilities are numbered from 1 and the icons from 0, so ability 1 goes to icon 0. The prefab
	// needs at least kCount icons, or at() throws.
	for (int number = 1; number <= HeroAbility::kCount; ++number) {
		const SpriteReference icon = HeroAbility::Of(art, number).icon;
		Image& image = *abilityIcons.at(number - 1);
		ResourceLoader::LoadSpriteFromSpriteReference(icon, &image);
		// Hides the icon's parent and not just the icon, so that no empty ring is left.
		image.Object().Parent()->SetActive(icon.RuntimeKeyIsValid());
	}
}

void HeroAbilityInfoDisplay::ShowHeroAbilities(HeroId heroId)
{
	const HeroData* hero = AllData::Get().allHeroesData.GetHero(heroId);
	if (!hero) {
		for (const Ref<AbilityDescription>& row : abilities)
			row->Hide();
		return;
	}

	const HeroArtData& art = *hero->heroArtData;
	const VariableMap variables = hero->AllVariables();
	const std::array grounds = {art.firstAbilityBackground, art.secondAbilityBackground, art.thirdAbilityBackground};
	for (int index = 0; index < HeroAbility::kCount; ++index) {
		const HeroAbility ability = HeroAbility::Of(art, index + 1);
		// The cost is looked up among the hero's variables under the ability's cap. Without such a
		// variable, or for an ability without a title, the row gets 0.
		const int* cost = variables.Find(ability.cap);
		AbilityDescription& row = *abilities.at(index);
		row.Show(LocalizationManager::Instance().GetText(ability.titleKey),
			CardTextConverter::ConvertDescription(ability.descriptionKey, variables, {.showKeywords = false}),
			cost && !ability.titleKey.empty() ? *cost : 0);
		ShowOrHide(grounds[index], *backgrounds.at(index));
		ShowOrHide(ability.icon, *row.icon);
	}
}
