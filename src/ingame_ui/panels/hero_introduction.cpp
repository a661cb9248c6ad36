#include "ingame_ui/panels/hero_introduction.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"
#include "simbridge/events/match_flow_events.h"

namespace {

// Where the records keep what belongs to one ability.
struct AbilityArt {
	std::string HeroArtData::* title;
	std::string HeroArtData::* description;
	SpriteReference HeroArtData::* background;
	SpriteReference HeroArtData::* icon;
	VariableId cost;
};

constexpr std::array<AbilityArt, 3> kAbilityArt = {{
	{&HeroArtData::firstAbilityTitle, &HeroArtData::firstAbilityDescription, &HeroArtData::firstAbilityBackground,
		&HeroArtData::firstAbilityIcon, VariableId::FirstAbilityPlimptoniumCap},
	{&HeroArtData::secondAbilityTitle, &HeroArtData::secondAbilityDescription, &HeroArtData::secondAbilityBackground,
		&HeroArtData::secondAbilityIcon, VariableId::SecondAbilityPlimptoniumCap},
	{&HeroArtData::thirdAbilityTitle, &HeroArtData::thirdAbilityDescription, &HeroArtData::thirdAbilityBackground,
		&HeroArtData::thirdAbilityIcon, VariableId::ThirdAbilityPlimptoniumCap},
}};

template <class Kind>
const Kind* FirstCosmetic(CosmeticIds cosmetics)
{
	for (const CosmeticId id : cosmetics) {
		if (const Kind* cosmetic = AllData::Get().allCosmeticData.Get<Kind>(id))
			return cosmetic;
	}
	return nullptr;
}

const SpriteReference& PortraitOf(const HeroArtData& art, const StartMatchPlayerValues& values)
{
	if (const auto* portrait = FirstCosmetic<PortraitCosmeticObject>(values.activeCosmetics))
		return portrait->spriteSmall;

	const auto* boss = dynamic_cast<const BossArtData*>(&art);
	const int* stage = values.variables.Find(VariableId::CurrentBossStage);
	if (boss && stage && *stage >= 1 && *stage <= std::ssize(boss->stagePortrait))
		return boss->stagePortrait[*stage - 1];
	return art.heroPortrait;
}

void ShowPicture(Image& image, const SpriteReference& picture)
{
	image.Object().SetActive(!picture.AssetGUID.empty());
	ResourceLoader::LoadSpriteFromSpriteReference(picture, &image);
}

void Describe(AbilityDescription& row, const HeroData& hero, const AbilityArt& ability)
{
	const HeroArtData& art = *hero.heroArtData;
	row.Show(LocalizationManager::Instance().GetText(art.*ability.title),
		CardTextConverter::ConvertDescription(art.*ability.description, hero.AllVariables(), false),
		hero.StartingValue(ability.cost));
	ShowPicture(*row.background, art.*ability.background);
	ShowPicture(*row.icon, art.*ability.icon);
}

} // namespace

void HeroIntroduction::OnCreate()
{
	Listen(openButton->onClick, &HeroIntroduction::OpenDetails);
	for (Button* button : {closeButton.Get(), closeBGButton.Get()})
		Listen(button->onClick, [this] { popup->SetActive(false); });
	openButton->Object().SetActive(false);
}

void HeroIntroduction::Show(const StartMatchPlayerValues& values)
{
	hero = AllData::Get().allHeroesData.GetHero(values.heroId);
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
	const auto* overlay = FirstCosmetic<OverlayCosmeticObject>(values.activeCosmetics);
	ShowPicture(*heroOverlayIcon, overlay ? overlay->spriteSmall : SpriteReference());
}

void HeroIntroduction::OpenDetails()
{
	popup->SetActive(true);
	const int count = hero->StartingValue(VariableId::AbilityCount);
	for (int index = 0; index < std::ssize(abilities); ++index) {
		if (index < count)
			Describe(*abilities[index], *hero, kAbilityArt.at(index));
		else
			abilities[index]->Hide();
	}
}

REGISTER_KINDS(HeroIntroduction);
