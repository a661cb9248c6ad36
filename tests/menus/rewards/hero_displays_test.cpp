/*
 * Checks the list of a hero's abilities by the text that is shown: title, cost and description.
 * One display is made from its template and filled for one hero after another, so the last step
 * also checks that a cost badge shown for the hero before is hidden again.
 */
#include "menus/rewards/hero_displays.h"

#include "data/all_data.h"
#include "data/card_text_converter.h"
#include "support/game/game_test.h"

#include <gmock/gmock.h>

namespace {

using HeroDisplays = GameTest;

TEST_F(HeroDisplays, AbilitiesAreListedWithTheirCostsAndValues)
{
	BootToMainMenu();
	auto& display = *Templates::Instantiate("rewards/hero_abilities", &Find("MainMenu")).GetComponent<HeroAbilityInfoDisplay>();
	display.ShowHeroAbilities(HeroId::None);
	EXPECT_FALSE(IsShown("heroAbilityDisplay/first"));

	display.ShowHeroAbilities(HeroId::Harrow);
	std::vector<std::string> lines;
	for (const Ref<AbilityDescription>& ability : display.abilities)
		lines.push_back(ability->title->PlainText() + " " + ability->cost->PlainText());
	// Fills placeholders such as {FirstAbilityDamage} from the hero's own variables, so the
	// expected lines stay right when the numbers in the game's data change.
	const auto withNumbers = [hero = AllData::Get().allHeroesData.GetHero(HeroId::Harrow)](std::string_view text) {
		return CardTextConverter::ConvertUnLocalizedString(text, hero->AllVariables());
	};
	EXPECT_THAT(lines,
		testing::ElementsAre(withNumbers("Warning Shot {FirstAbilityPlimptoniumCost}"),
			withNumbers("Fresh Supplies {SecondAbilityPlimptoniumCost}"),
			withNumbers("Drill at Dawn {ThirdAbilityPlimptoniumCost}")));
	EXPECT_THAT(
		display.abilities[0]->description->PlainText(), testing::StartsWith(withNumbers("Deal {FirstAbilityDamage} damage")));
	EXPECT_TRUE(IsShown("heroAbilityDisplay/first/costBadge"));

	// What works by itself costs nothing.
	display.ShowHeroAbilities(HeroId::Lunet);
	EXPECT_FALSE(IsShown("heroAbilityDisplay/first/costBadge"));
	EXPECT_TRUE(IsShown("heroAbilityDisplay/second/costBadge"));
}

} // namespace
