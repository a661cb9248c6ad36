/*
 * Exercises a HeroUI by itself, without a running match: the fixture's AddHero builds the view
 * from chosen starting variables, Change feeds it new values, and the scripted pointer hovers and
 * clicks. The tests then read back what a player would notice, such as sprite addresses, texts,
 * fill amounts, animator values, sounds and active objects. Where an effect needs time to show,
 * they run frames with Step, Wait or WaitUntil before they look.
 */
#include "data/cosmetics.h"
#include "engine/ui/canvas_group.h"
#include "ingame_ui/animation/variable_bars.h"
#include "ingame_ui/units/keyword_icons.h"
#include "ingame_ui/units/unit_view_test.h"
#include "support/display/heard.h"

#include <gmock/gmock.h>

namespace {

using enum VariableId;

class HeroUITest : public UnitViewTest {
protected:
	void HoverAbility(const HeroUI& hero, int number)
	{
		// GetAbility gives null for an ability the hero lacks, so the number has to name an
		// existing one, counted from 1.
		player.MoveTo(ScriptedPlayer::PositionOf(hero.GetAbility(number)->Object()));
	}
};

TEST_F(HeroUITest, EveryShippedHeroShowsItsFigureHealthAndAbilities)
{
	for (const HeroData* data : AllData::Get().allHeroesData.allHeroes) {
		SCOPED_TRACE(data->name);
		const HeroUI& hero = AddHero(data->heroId, {{CurrentHealth, 17}, {AbilityCount, 2}});
		EXPECT_EQ(
			hero.GetRoot("figure").GetComponent<Image>()->sprite.Address(), "pictures/heroes/" + data->name + "/figure.svg");
		EXPECT_EQ(Shown(hero.GetRoot(""), "health"), "17");
		// No cap is among the variables passed in, so the label has to come from the hero's own
		// starting value.
		EXPECT_EQ(hero.GetAbility(2)->cap->GetText(), std::to_string(data->StartingValue(SecondAbilityPlimptoniumCap)));
		// With AbilityCount 2 the third button does not exist at all, and its container is hidden.
		EXPECT_EQ(hero.GetAbility(3), nullptr);
		EXPECT_FALSE(IsShown(hero.Object(), "thirdAbility"));
	}
}

TEST_F(HeroUITest, TheAnimatorFollowsHealthArmourAndPlimptonium)
{
	// The steps run in order on one hero, so each starts from the state the last one left. With
	// MaxHealth 20, health 6 still gives DamageState 0, while 5, a quarter of the maximum, gives
	// 1. Armour 10 and 11 lie on either side of a boundary. Armour 0 and plimptonium 2, one below
	// the cap of 3, check that a state is also taken back.
	const struct {
		VariableId variable;
		int value;
		const char* parameter;
		int expected;
	} steps[] = {
		{CurrentHealth, 6, "DamageState", 0},
		{CurrentHealth, 5, "DamageState", 1},
		{CurrentArmor, 10, "ArmorState", 1},
		{CurrentArmor, 11, "ArmorState", 2},
		{CurrentArmor, 99, "ArmorState", 4},
		{CurrentArmor, 0, "ArmorState", 0},
		{CurrentPlimptonium, 3, "Ability1CapReached", 1},
		{CurrentPlimptonium, 2, "Ability1CapReached", 0},
	};
	HeroUI& hero = AddHero(HeroId::Harrow, {{MaxHealth, 20}, {FirstAbilityPlimptoniumCap, 3}});
	for (const auto& [variable, value, parameter, expected] : steps) {
		Change(hero, variable, value);
		EXPECT_EQ(hero.animator->GetInt(parameter), expected) << parameter << " at " << value;
	}
}

TEST_F(HeroUITest, OnlyAHealingSoundsLikeOne)
{
	HeroUI& hero = AddHero(HeroId::Harrow, {{CurrentArmor, 3}});
	// Setting health to the value it already has sends a change of 0. With 3 armour left that
	// means a hit was absorbed; once the armour is 0, the same record counts as a healing.
	Change(hero, CurrentHealth, hero.GetInt(CurrentHealth));
	EXPECT_FALSE(IsHeard("heal")) << "the armour stopped a hit";
	Change(hero, CurrentArmor, 0);
	Change(hero, CurrentHealth, hero.GetInt(CurrentHealth));
	EXPECT_TRUE(IsHeard("heal"));
}

TEST_F(HeroUITest, ALastingEffectHasABadgeAndABoxUnderThePointer)
{
	HeroUI& hero = AddHero(HeroId::Harrow);
	const InfoObjectData& info = *AllInfoData::GetInfoObjecttWithName("HasHerbalTea");
	// Searches afresh on each call, because the badges come and go during the test.
	const auto badges = [&] { return hero.GetRoot("").FindAllBelow<KeywordIcon>(); };
	hero.AddInfoObject(ObjectId(50), info.uniqueId);
	ASSERT_THAT(badges(), testing::SizeIs(1));
	EXPECT_EQ(badges().front()->icon->sprite.Address(), "pictures/keywords/HasHerbalTea.svg");

	player.MoveTo(ScriptedPlayer::PositionOf(hero.heroButton->Object()));
	ASSERT_THAT(hero.infoLayout->Object().FindAllBelow<InfoBox>(), testing::SizeIs(1));
	// The pointer still rests on the hero here, so the box has to vanish with its effect and not
	// merely because the hover ended.
	hero.RemoveInfoObject(ObjectId(50));
	EXPECT_THAT(badges(), testing::IsEmpty());
	EXPECT_THAT(hero.infoLayout->Object().FindAllBelow<InfoBox>(), testing::IsEmpty());
}

TEST_F(HeroUITest, EveryShippedPetFeelsWithItsHero)
{
	for (const CosmeticObject* cosmetic : AllData::Get().allCosmeticData.allCosmetics) {
		if (!dynamic_cast<const PetCosmeticObject*>(cosmetic))
			continue;
		SCOPED_TRACE(cosmetic->name);
		HeroUI& hero = AddHero(HeroId::Harrow, {}, {-5.65f, 0, 1}, {cosmetic->cosmeticId});
		// The pet is the first child of its container, and no fill or text reports its mood: one
		// second after the hero's defeat it must be fully grey.
		const Ref<SceneObject> pet = hero.GetRoot("petContainer").Children().at(0);
		hero.Trigger("Defeat");
		Wait(1s);
		EXPECT_EQ(pet->GetComponent<CanvasGroup>()->grey, 1);
	}
}

TEST_F(HeroUITest, AHatIsOnlyWornWithABareHead)
{
	using enum CosmeticId;
	// Each case gives the cosmetics, whether the portrait shows and whether the hat shows. The hat
	// needs the portrait: with ShakoOverlay alone the figure stays and the overlay is hidden.
	const std::tuple<std::vector<CosmeticId>, bool, bool> cases[] = {
		{{ShakoOverlay, RedPlimpPortrait}, true, true}, {{RedPlimpPortrait}, true, false}, {{ShakoOverlay}, false, false}};
	for (const auto& [cosmetics, hasPortrait, hasHat] : cases) {
		const HeroUI& hero = AddHero(HeroId::ShacoPlimp, {}, {-5.65f, 0, 1}, cosmetics);
		EXPECT_EQ(hero.GetRoot("portrait").IsActive(), hasPortrait);
		EXPECT_EQ(hero.GetRoot("figure").IsActive(), !hasPortrait);
		EXPECT_EQ(hero.GetRoot("portraitOverlay").IsActive(), hasHat);
	}
}

TEST_F(HeroUITest, HoveringOrHoldingAnAbilityPreviewsItsCost)
{
	// The third ability's cap of 10 is the full length of the bar, so 4 plimptonium fills 0.4 of
	// it. Ability 1 costs 3 and is affordable, ability 2 costs 5 and is not.
	HeroUI& hero = AddHero(HeroId::Harrow,
		{{CurrentPlimptonium, 4}, {FirstAbilityPlimptoniumCost, 3}, {SecondAbilityPlimptoniumCost, 5},
			{ThirdAbilityPlimptoniumCap, 10}});
	const auto* bar = hero.Object().FindBelow<VariableMultiFillBar>();
	// The first number is the solid fill, the second the preview fill behind it, which is 0 while
	// nothing is previewed.
	const auto fills = [&] { return std::pair(bar->fillbar->fillAmount, bar->previewFillbar->fillAmount); };
	std::vector<int> grabbed;
	hero.onGrabbedHero.Add([&](int number) { grabbed.push_back(number); });

	HoverAbility(hero, 1);
	// A change to another variable during the hover must leave the preview alone: 4 - 3 = 1 gives
	// a fill of 0.1 and the text 1/10, with 0.4 as the preview.
	Change(hero, CurrentGold, 5);
	Step(2);
	EXPECT_EQ(fills(), std::pair(0.1f, 0.4f));
	EXPECT_EQ(Shown(hero.Object(), "previewingText"), "1/10");
	// The preview follows the new amount while the pointer stays: 7 - 3 = 4 gives 0.4 solid and
	// 0.7 preview.
	Change(hero, CurrentPlimptonium, 7);
	EXPECT_EQ(fills(), std::pair(0.4f, 0.7f));
	Change(hero, CurrentPlimptonium, 4);
	// Ability 2 costs 5 and only 4 is there, so no preview appears and the bar shows the plain
	// amount.
	HoverAbility(hero, 2);
	EXPECT_EQ(fills(), std::pair(0.4f, 0.0f));

	player.Click(ScriptedPlayer::PositionOf(hero.GetAbility(1)->Object()));
	EXPECT_THAT(grabbed, testing::ElementsAre(1));
	// Once the ability is started, the preview no longer depends on the pointer: it survives
	// moving away and ends with the cancel.
	hero.StartHeroAbility(1);
	player.MoveTo({640, 360});
	EXPECT_EQ(fills(), std::pair(0.1f, 0.4f));
	hero.CancelHeroAbility(1);
	EXPECT_EQ(fills(), std::pair(0.4f, 0.0f));

	// What is left after a use is not mixed up with what a next one would leave.
	HoverAbility(hero, 1);
	hero.StartHeroAbility(1);
	hero.UseAbility(1, -1, -1, nullptr);
	// The pointer has not left the button, so the hover is reported by hand. It must not bring the
	// preview back; leaving and returning does.
	hero.GetAbility(1)->button->OnHovered(true);
	EXPECT_EQ(fills(), std::pair(0.4f, 0.0f));
	player.MoveTo({640, 360});
	HoverAbility(hero, 1);
	EXPECT_EQ(fills(), std::pair(0.1f, 0.4f));
}

TEST_F(HeroUITest, OnlyAnAbilityThatIsAllowedAndHasATargetGlows)
{
	HeroUI& hero = AddHero(HeroId::Harrow);
	half->availableActions.isActivePlayer = true;
	// Ability 1 is allowed but gets false in the call below, and ability 3 gets true but is not
	// valid. Ability 2 alone meets both conditions.
	half->availableActions.canUseHeroAbility = {
		{.abilityIndex = 1, .valid = true}, {.abilityIndex = 2, .valid = true}, {.abilityIndex = 3, .valid = false}};
	hero.UpdateAbilityTargets(false, true, true);
	Step(2);
	for (const int number : {1, 2, 3})
		EXPECT_EQ(IsShown(hero.GetAbility(number)->Object(), "glow"), number == 2) << number;
}

TEST_F(HeroUITest, AMarkerFindsItsPlaceOnAnAbilityOrOnTheModel)
{
	const HeroUI& hero = AddHero(HeroId::Harrow);
	// Ability containers are indexed from 0, so the second one is at 1. A name that is found
	// nowhere falls back to the view's root instead of null.
	EXPECT_EQ(&hero.FindMarker("secondAbility"), hero.abilityContainers[1].Get());
	EXPECT_EQ(hero.FindMarker("CenterMarker").name, "CenterMarker");
	EXPECT_EQ(&hero.FindMarker("nowhere"), &hero.GetRoot(""));
}

TEST_F(HeroUITest, AbilityNumbersFromTheWireAreHarmless)
{
	HeroUI& hero = AddHero(HeroId::Harrow);
	// Valid numbers are 1 to 3. These lie just below and just above that range, with the largest
	// int as the extreme; UseAbility must still report success for each.
	for (const int number : {-1, 0, 4, INT32_MAX}) {
		hero.StartHeroAbility(number);
		hero.PressAbility(number);
		EXPECT_TRUE(hero.UseAbility(number, -1, -1, nullptr).Succeeded());
	}
}

TEST_F(HeroUITest, GainedPlimptoniumFliesFromThePlimpToTheHero)
{
	HeroUI& hero = AddHero(HeroId::Harrow);
	// Without a plimp there is no starting point, so the effect succeeds at once and creates no
	// crystal.
	EXPECT_TRUE(hero.PlayPlimptoniumGainedEffect(nullptr).Succeeded());
	EXPECT_TRUE(RootsNamed("plimptonium_gain").empty());

	auto& plimp = AddPlimp("Puffling", {-2.5f, 0, -1});
	const Task<> flight = hero.PlayPlimptoniumGainedEffect(&plimp);
	// A Ref turns false once its object is destroyed, which the last check relies on. The crystal
	// still exists when the flight is done and is gone within the next second.
	const Ref<SceneObject> crystal = RootsNamed("plimptonium_gain").at(0);
	EXPECT_LT(Distance(crystal->WorldPosition(), plimp.GetPosition("CenterMarker")), 0.01f);
	WaitUntil([&] { return flight.IsDone(); });
	EXPECT_LT(Distance(crystal->WorldPosition(), hero.GetPosition()), 0.01f);
	Wait(1s);
	EXPECT_FALSE(crystal);
}

} // namespace
