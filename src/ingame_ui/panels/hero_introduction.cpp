/*
 * Introduces one side's hero before the match and lists its abilities on request. OnCreate hides
 * the button that opens the popup, and Show brings it back once the hero and its art are found.
 * OpenDetails relies on this, since it uses the stored hero without a check. The rows are filled
 * anew at each opening.
 */
#include "ingame_ui/panels/hero_introduction.h"

#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"
#include "ingame_ui/panels/show_picture.h"
#include "ingame_ui/units/hero_ability.h"
#include "simbridge/events/match_flow_events.h"

namespace {

const SpriteReference& PortraitOf(const HeroArtData& art, const StartMatchPlayerValues& values)
{
	// A portrait among the active cosmetics wins over the boss's stage picture, and that over the
	// hero's own.
	if (const auto* portrait = AllData::Get().allCosmeticData.First<PortraitCosmeticObject>(values.activeCosmetics))
		return portrait->spriteSmall;

	const auto* boss = dynamic_cast<const BossArtData*>(&art);
	const int* stage = values.variables.Find(VariableId::CurrentBossStage);
	// The stage counts from 1 here, so stage 2 takes the entry at index 1. A stage outside the
	// list falls back to the hero's portrait.
	if (boss && stage && *stage >= 1 && *stage <= std::ssize(boss->stagePortrait))
		return boss->stagePortrait[*stage - 1];
	return art.heroPortrait;
}

void Describe(AbilityDescription& row, const HeroData& hero, const HeroAbility& ability)
{
	row.Show(LocalizationManager::Instance().GetText(ability.titleKey),
		CardTextConverter::ConvertDescription(ability.descriptionKey, hero.AllVariables(), {.showKeywords = false}),
		hero.StartingValue(ability.cap));
	ShowPicture(*row.icon, ability.icon);
}

} // namespace

void HeroIntroduction::OnCreate()
{
	Listen(openButton->onClick, &HeroIntroduction::OpenDetails);
	for (Button* button : {closeButton.Get(), closeBGButton.Get()})
		Listen(button->onClick, [this] {
			Audio::PlayClick();
			popup->SetActive(false);
		});
	openButton->Object().SetActive(false);
}

void HeroIntroduction::Show(const StartMatchPlayerValues& values)
{
	hero = AllData::Get().allHeroesData.GetHero(values.heroId);
	// Returning here leaves the button hidden, so the details cannot be opened by a click.
	if (!hero || !hero->heroArtData)
		return;

	openButton->Object().SetActive(true);
	const std::string name = LocalizationManager::Instance().GetText(hero->heroArtData->heroName);
	heroName->SetText(name);
	heroTitle->SetText(name);
	SetupPlayerAvatar(values);
}

void HeroIntroduction::SetupPlayerAvatar(const StartMatchPlayerValues& values)
{
	ShowPicture(*heroIcon, PortraitOf(*hero->heroArtData, values));
	const auto* overlay = AllData::Get().allCosmeticData.First<OverlayCosmeticObject>(values.activeCosmetics);
	ShowPicture(*heroOverlayIcon, overlay ? overlay->spriteSmall : SpriteReference());
}

void HeroIntroduction::OpenDetails()
{
	Audio::PlayClick();
	popup->SetActive(true);
	const int count = hero->StartingValue(VariableId::AbilityCount);
	for (int index = 0; index < std::ssize(abilities); ++index) {
		// Rows count from 0 and abilities from 1. With a count of 2 and three rows, the first two
		// show abilities 1 and 2 and the third is hidden.
		if (index < count)
			Describe(*abilities[index], *hero, HeroAbility::Of(*hero->heroArtData, index + 1));
		else
			abilities[index]->Hide();
	}
}

REGISTER_KINDS(HeroIntroduction);
