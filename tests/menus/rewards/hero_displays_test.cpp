#include "menus/rewards/hero_displays.h"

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
	EXPECT_THAT(lines, testing::ElementsAre("Warning Shot 3", "Fresh Supplies 4", "Drill at Dawn 10"));
	EXPECT_THAT(display.abilities[0]->description->PlainText(), testing::StartsWith("Deal 5 damage"));
}

} // namespace
