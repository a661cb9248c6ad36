/*
 * Puts units on the board through UnitViewTest, changes their variables and reads back what their
 * views show. A Change counts as something that happens in play and can send up a floating amount.
 * Those amounts and the status effects are scene roots of their own, not children of the unit, so
 * the tests find them with RootsNamed and check that they do not outstay it. An amount lingers for
 * a while, which is why many tests wait two seconds before they count again.
 */
#include "common/assets/test_assets.h"
#include "engine/graphics/camera.h"
#include "engine/ui/canvas_group.h"
#include "ingame_ui/units/trap.h"
#include "ingame_ui/units/unit_view_test.h"
#include "support/near.h"

#include <gmock/gmock.h>

namespace {

using enum VariableId;
using testing::SizeIs;

using BoardUnitsTest = UnitViewTest;

TEST_F(BoardUnitsTest, EveryShippedUnitShowsItsFigureAndItsNumbers)
{
	// Walking the whole catalogue covers a new card as soon as it is listed; types other than
	// monkeys and Plimps are passed over. Ammo and damage are compared only for a monkey with a
	// MaxAmmo above 0, an immobile Plimp shows ∞ for its delay, and a shield of 0 shows no text.
	for (const CardData* card : AllData::Get().allCardsData.allCards) {
		SCOPED_TRACE(card->name);
		const auto starting = [&](VariableId variable) { return std::to_string(card->StartingValue(variable)); };
		if (card->Type() == CardType::Monkey) {
			const auto& monkey = AddMonkey(card->name);
			EXPECT_THAT(monkey.figure->sprite.Address(), testing::HasSubstr(card->name));
			if (card->StartingValue(MaxAmmo) > 0) {
				EXPECT_EQ(Shown(monkey.Object(), "damage"), starting(BasicDamage));
				EXPECT_EQ(Shown(monkey.Object(), "ammo"), starting(CurrentAmmo) + "/" + starting(MaxAmmo));
			}
		} else if (card->Type() == CardType::Plimp) {
			const auto& plimp = AddPlimp(card->name);
			EXPECT_THAT(plimp.figure->sprite.Address(), testing::HasSubstr(card->name));
			EXPECT_EQ(Shown(plimp.Object(), "health"), starting(CurrentHealth));
			EXPECT_EQ(Shown(plimp.Object(), "delay"), card->StartingValue(Immobile) ? "∞" : starting(CurrentDelay));
			EXPECT_EQ(Shown(plimp.Object(), "shield"), card->StartingValue(CurrentShield) ? starting(CurrentShield) : "");
		}
	}
}

TEST_F(BoardUnitsTest, EachStateIsWornWhileItLastsAndNoneOutlivesItsUnit)
{
	// The last entry is the value at which the effect is worn. For CanAttack that is 0, because
	// the effect marks a unit that cannot attack.
	const std::tuple<VariableId, const char*, int> states[] = {{IsStunned, "Stunned", 1}, {IsFrozen, "Frozen", 1},
		{IsOnFire, "Fire", 1}, {CurrentShield, "Shield", 3}, {IsProtected, "Protected", 1}, {IsInvulnerable, "Invulnerable", 1},
		{HasCamo, "Camo", 1}, {CanAttack, "CantAttack", 0}};
	auto& plimp = AddPlimp("Puffling");
	std::vector<Ref<SceneObject>> worn;
	for (const auto& [variable, key, value] : states) {
		SCOPED_TRACE(key);
		Change(plimp, variable, value);
		// The reference empties when its object is destroyed, which is how the check further down
		// sees the effect go. Until then another UpdateDisplay must keep this very object and not
		// build a second one.
		const Ref<SceneObject> first = plimp.GetStatusObject(key);
		ASSERT_TRUE(first);
		plimp.UpdateDisplay();
		EXPECT_EQ(plimp.GetStatusObject(key), first.Get());
		// Negation switches each row off: 1 and 3 become 0, while CanAttack goes from 0 to 1.
		Change(plimp, variable, !value);
		EXPECT_FALSE(first);
		// The state is put on again and left on, so all eight effects are worn when the unit is
		// destroyed.
		Change(plimp, variable, value);
		worn.push_back(plimp.GetStatusObject(key));
	}

	plimp.Object().Destroy();
	for (const Ref<SceneObject>& object : worn)
		EXPECT_TRUE(object.WasDestroyed());
}

TEST_F(BoardUnitsTest, TheHighlightRingsAUnitAndLiftsItsCamouflage)
{
	auto& plimp = AddPlimp("Puffling");
	plimp.SetHighlight();
	plimp.SetSelected();
	Change(plimp, HasCamo, 1);
	Step(2);
	EXPECT_TRUE(plimp.GetStatusObject("Targetable"));
	EXPECT_TRUE(IsShown(plimp.Object(), "reticle"));
	// The camouflage is only switched off, not removed: its object must still exist so that it can
	// be active again after the reset. ResetHighlight also undoes the selection, and the reticle
	// goes with it.
	EXPECT_FALSE(plimp.GetStatusObject("Camo")->IsActive());

	plimp.ResetHighlight();
	Step(2);
	EXPECT_FALSE(plimp.GetStatusObject("Targetable"));
	EXPECT_FALSE(IsShown(plimp.Object(), "reticle"));
	EXPECT_TRUE(plimp.GetStatusObject("Camo")->IsActive());
}

TEST_F(BoardUnitsTest, EffectsThatLoadSlowlyAreWornOnceAndOnlyWhileStillWanted)
{
	const TestAssets assets;
	assets.Install(AssetStore::Delayed);
	auto& plimp = AddPlimp("Puffling");
	auto& doomed = AddPlimp("Puffling");
	// With the delayed store an effect is wanted before it can be shown. Asking again for the fire
	// must not give two, and an effect whose state ends, whose highlight is reset or whose unit is
	// destroyed during loading must not appear. Two Plimps catch fire, but only the living one may
	// wear it.
	Change(plimp, IsOnFire, 1);
	ASSERT_FALSE(plimp.GetStatusObject("Fire"));
	plimp.UpdateDisplay();
	Change(plimp, IsStunned, 1);
	Change(plimp, IsStunned, 0);
	plimp.SetHighlight();
	plimp.ResetHighlight();
	Change(doomed, IsOnFire, 1);
	doomed.Object().Destroy();

	Wait(1s);
	EXPECT_THAT(RootsNamed("fire"), SizeIs(1));
	EXPECT_THAT(RootsNamed("stunned"), SizeIs(0));
	EXPECT_THAT(RootsNamed("targetable"), SizeIs(0));
}

TEST_F(BoardUnitsTest, AChangeFloatsAwayOnceWithItsSignAndStartingValuesDoNot)
{
	auto& plimp = AddPlimp("PeaSouper");
	plimp.AddOrUpdateVariable(CurrentHealth, 9);
	plimp.AddOrUpdateVariable(CustomValueOne, 4);
	plimp.UpdateDisplay();
	EXPECT_THAT(RootsNamed("amount"), SizeIs(0));

	// Both drops merge into one amount, 9 to 7 to 4 making −5, and another UpdateDisplay must not
	// add it a second time. The sign is a real minus character and not a hyphen.
	Change(plimp, CurrentHealth, 7);
	Change(plimp, CurrentHealth, 4);
	plimp.UpdateDisplay();
	ASSERT_THAT(RootsNamed("amount"), SizeIs(1));
	EXPECT_EQ(Shown(*RootsNamed("amount")[0], "number"), "−5");

	Wait(2s);
	Change(plimp, CurrentHealth, 6);
	ASSERT_THAT(RootsNamed("amount"), SizeIs(1));
	EXPECT_EQ(Shown(*RootsNamed("amount")[0], "number"), "+2");

	Wait(2s);
	// Health below 0 counts as 0 for the amount, so the rise from -3 is not written as +15. The
	// wait in between lets the amount of the fall disappear first.
	Change(plimp, CurrentHealth, -3);
	Wait(2s);
	Change(plimp, CurrentHealth, 12);
	EXPECT_EQ(Shown(*RootsNamed("amount")[0], "number"), "+12") << "The badge goes from 0 to 12";

	// Being a root of its own, the amount does not move with the unit by itself and has to follow
	// its CenterMarker.
	plimp.Object().SetWorldPosition(plimp.Object().WorldPosition() + Vector3{0, 0, -3});
	Step();
	const Ref<SceneObject> marker = plimp.Object().FindDescendant("CenterMarker");
	EXPECT_TRUE(Near(RootsNamed("amount")[0]->WorldPosition(), marker->WorldPosition())) << "It would be read as its neighbour's";
	// The amount still exists shortly after its unit is gone, but it must be fully transparent by
	// then.
	plimp.Object().Destroy();
	Wait(200ms);
	EXPECT_EQ(RootsNamed("amount")[0]->GetComponent<CanvasGroup>()->alpha, 0) << "The next Plimp stands there by now";
}

TEST_F(BoardUnitsTest, WhatAShieldHeldAndWhatGotPastItCanBothBeRead)
{
	Target* const targets[] = {&AddPlimp("PeaSouper"), &AddHero(HeroId::Harrow, {{CurrentHealth, 17}})};
	for (Target* target : targets) {
		Change(*target, CurrentShield, 3);
		// The amount for gaining the shield must be gone first, so that only the lost shield and
		// the lost health are counted below.
		Wait(2s);
		Change(*target, CurrentShield, 0);
		Change(*target, CurrentHealth, 4);
		Wait(300ms);
		const std::vector<SceneObject*> amounts = RootsNamed("amount");
		ASSERT_THAT(amounts, SizeIs(2));
		const auto place = [&](int index) { return amounts[index]->FindDescendant("plate")->WorldPosition(); };
		EXPECT_GT(Distance(place(0), place(1)), 0.35f) << "One lies on the other";
		Wait(2s);
	}
}

TEST_F(BoardUnitsTest, APlimpWarnsOnlyWhenItWillStrike)
{
	auto& plimp = AddPlimp("Puffling");
	const auto warns = [&](VariableId variable, int value) {
		Change(plimp, variable, value);
		Step(2);
		return IsShown(plimp.Object(), "alarm");
	};
	EXPECT_FALSE(warns(CurrentDelay, 1));
	EXPECT_TRUE(warns(CurrentDelay, 0));
	// The delay stays at 0 here, so the alarm must go with the stun or the frost and come back
	// once that is lifted.
	for (const VariableId held : {IsStunned, IsFrozen}) {
		EXPECT_FALSE(warns(held, 1));
		EXPECT_TRUE(warns(held, 0));
	}
	EXPECT_FALSE(warns(Immobile, 1));

	// The damage is the health left times the number of attacks, 3 × 2 = 6, until NoDamageOnLeak
	// sets it to 0.
	plimp.UpdateVariables({{CurrentHealth, 3}, {MaxAttackCount, 2}});
	EXPECT_EQ(plimp.GetDamage(), 6);
	Change(plimp, NoDamageOnLeak, 1);
	EXPECT_EQ(plimp.GetDamage(), 0);
}

TEST_F(BoardUnitsTest, AnAmountIsWrittenBetweenTheNumbersOfItsUnitAndThoseBehind)
{
	const auto heightOf = [](Vector3 point) { return Camera::Main()->WorldToScreenPoint(point).y; };
	const auto change = [&](Target& unit, VariableId variable, int value, const char* badge, const Target* behind) {
		SCOPED_TRACE(ToString(variable));
		Change(unit, variable, value);
		Wait(600ms);
		// A failed ASSERT leaves only this lambda, so the remaining changes are still tried. The
		// count of 1 relies on the wait at the end, which lets each amount go before the next one
		// comes.
		ASSERT_THAT(RootsNamed("amount"), SizeIs(1));
		const SceneObject& plate = *RootsNamed("amount")[0]->FindDescendant("plate");
		// A share of 0 is the lower edge of the plate and 1 the upper. The lower must lie above
		// the unit's own badge on the screen and the upper below the badge of the unit behind, so
		// the amount covers neither number.
		const auto edge = [&](float share) { return heightOf(plate.ToWorld(WithZ(plate.LocalRect().PointAt({0, share})))); };
		EXPECT_GT(edge(0), heightOf(unit.GetPosition(badge)));
		if (behind)
			EXPECT_LT(edge(1), heightOf(behind->GetPosition(badge)));
		Wait(2s);
	};
	auto& monkey = AddMonkey("Deckhand", {-1.05f, 0, 0.8f});
	const auto& monkeyBehind = AddMonkey("Deckhand", {-1.05f, 0, 2.15f});
	for (const VariableId variable : {CurrentAmmo, TempAmmo, BasicDamage})
		change(monkey, variable, 9, "ammo", &monkeyBehind);

	auto& plimp = AddPlimp("PeaSouper", {-2.5f, 0, 1.6f});
	const auto& plimpBehind = AddPlimp("PeaSouper", {-2.5f, 0, 3.2f});
	change(plimp, CurrentDelay, 3, "health", &plimpBehind);
	change(plimp, CurrentHealth, 11, "health", &plimpBehind);
	change(AddHero(HeroId::Harrow, {{CurrentHealth, 17}}), CurrentHealth, 1, "health", nullptr);
}

TEST_F(BoardUnitsTest, APlimpsDamageStateCountsWholeQuarters)
{
	auto& plimp = AddPlimp("Puffling");
	// With a maximum of 4 each point is a quarter, so 3 left gives state 1 and 1 left gives state
	// 3. The count does not stop at death: -1 gives 5.
	for (const auto& [health, state] : {std::pair{4, 0}, {3, 1}, {1, 3}, {0, 4}, {-1, 5}}) {
		plimp.UpdateVariables({{CurrentHealth, health}, {MaxHealth, 4}});
		EXPECT_EQ(plimp.animator->GetInt("DamageState"), state) << health;
	}
}

TEST_F(BoardUnitsTest, ThePreviewSaysWhatAShotWouldLeave)
{
	// A shot starts with the damage of one hit and the number of hits. In the first row two hits
	// of 2 use up the shield of 4, and the third leaves 5 − 2 = 3. Armor does not help the shield:
	// in the fourth row the first hit of 3 ends a shield of 3, then armor cuts the second to 2,
	// and 3 health remain.
	const struct {
		int health, shield, armor;
		// The flag in third place lets a hit ignore armor. In the fifth row the shield takes 1 of
		// 3 and the other 2 reach the health despite an armor of 2. In the sixth the shield of 4
		// stops the hit, so no armor counts as pierced.
		IncomingShot shot;
		const char *healthLeft, *shieldLeft;
		bool dies, armorPierced;
	} cases[] = {
		{5, 4, 0, {2, 3}, "3", "0", false, false},
		{4, 0, 1, {3, 2}, "0", "", true, false},
		{5, 0, 2, {1, 3}, "5", "", false, false},
		{5, 3, 1, {3, 2}, "3", "0", false, false},
		{5, 1, 2, {3, 1, true}, "3", "0", false, true},
		{5, 4, 2, {3, 1, true}, "5", "1", false, false},
		{5, 1, 1, {2, 1, false, 3}, "3", "0", false, false},
	};
	auto& plimp = AddPlimp("Puffling");
	for (const auto& test : cases) {
		// The row's index comes from its address, which works only while test is a reference into
		// the array and not a copy.
		SCOPED_TRACE(&test - cases);
		plimp.UpdateVariables(
			{{CurrentHealth, test.health}, {CurrentShield, test.shield}, {CurrentArmor, test.armor}, {CurrentDelay, 1}});
		plimp.SetIncomingDamage(test.shot);
		EXPECT_EQ(Shown(plimp.Object(), "incomingDamage"), test.healthLeft);
		EXPECT_EQ(Shown(plimp.Object(), "shieldLeft"), test.shieldLeft);
		EXPECT_EQ(IsShown(plimp.Object(), "deathSymbol"), test.dies);
		EXPECT_EQ(IsShown(plimp.Object(), "armorDestroyed"), test.armorPierced);
	}

	// UpdateVariables replaces the whole set: the shield and armor of the last row are gone, or 5
	// − 2 = 3 would not come out. At a delay of 0, damageIfDelayed adds nothing.
	plimp.UpdateVariables({{CurrentHealth, 5}, {CurrentDelay, 0}});
	plimp.SetIncomingDamage({.damage = 2, .damageIfDelayed = 2});
	EXPECT_EQ(Shown(plimp.Object(), "incomingDamage"), "3");
	// Marks add to each hit, and gnats gather before it.
	plimp.UpdateVariables({{CurrentHealth, 9}, {HealthModifier, 2}});
	// The modifier raises each hit from 1 to 3, so two hits take 6 of the 9.
	plimp.SetIncomingDamage({1, 2});
	EXPECT_EQ(Shown(plimp.Object(), "incomingDamage"), "3");
	plimp.UpdateVariables({{CurrentHealth, 4}, {ShieldAmount, 1}, {TriggerAmount, 1}});
	// The shield of 1 gained beforehand stops 1 of the 4, which leaves 4 − 3 = 1.
	plimp.SetIncomingDamage({4});
	EXPECT_EQ(Shown(plimp.Object(), "incomingDamage"), "1");
	plimp.UpdateVariables({{CurrentHealth, 5}, {IsInvulnerable, 1}});
	plimp.SetIncomingDamage({2, 2});
	EXPECT_EQ(Shown(plimp.Object(), "incomingDamage"), "5");
	plimp.ClearIncomingDamage();
	EXPECT_EQ(Shown(plimp.Object(), "incomingDamage"), "");
}

TEST_F(BoardUnitsTest, AMonkeyGlowsWhileItCanShootAndCountsDownItsReload)
{
	auto& monkey = AddMonkey("GateWarden");
	// The available actions are changed without telling the monkey, so UpdateDisplay has to read
	// them anew. It must not undo ToggleReadyVFX(false), even though the monkey can still attack.
	const auto glows = [&] {
		monkey.UpdateDisplay();
		Step(2);
		return IsShown(monkey.Object(), "readyGlow");
	};
	half->availableActions.isActivePlayer = true;
	EXPECT_FALSE(glows());
	half->availableActions.canAttackWithMonkeys = {{.id = monkey.id}};
	EXPECT_TRUE(glows());
	monkey.ToggleReadyVFX(false);
	EXPECT_FALSE(glows());

	EXPECT_EQ(Shown(monkey.Object(), "reload"), "");
	Change(monkey, CurrentAmmo, 0);
	EXPECT_EQ(Shown(monkey.Object(), "reload"), std::to_string(monkey.GetInt(CurrentReloadDelay)));
	EXPECT_TRUE(monkey.animator->GetBool("NoAmmo"));
	// Temporary ammo alone is enough to end the empty state, although CurrentAmmo is still 0.
	Change(monkey, TempAmmo, 1);
	EXPECT_FALSE(monkey.animator->GetBool("NoAmmo"));
}

TEST_F(BoardUnitsTest, KeywordIconsFollowTheVariablesAndTheAttachedInfos)
{
	auto& monkey = AddMonkey("GateWarden");
	const auto shownIcons = [&] { return monkey.Object().FindAllBelow<KeywordIcon>(); };
	const size_t own = shownIcons().size();
	// The info adds one icon, in front, and the temporary ammo another, at the back. ObjectId 50
	// names the attached info, so removing it by that id leaves the ammo icon in place.
	monkey.AddInfoObject(ObjectId(50), AllInfoData::GetInfoObjecttWithName("OnFire")->uniqueId);
	Change(monkey, TempAmmo, 2);
	ASSERT_THAT(shownIcons(), SizeIs(own + 2));
	EXPECT_EQ(shownIcons().front()->icon->sprite.Address(), "pictures/keywords/OnFire.svg");
	EXPECT_EQ(Shown(shownIcons().back()->Object(), "value"), "2");

	monkey.RemoveInfoObject(ObjectId(50));
	EXPECT_THAT(shownIcons(), SizeIs(own + 1));
}

TEST_F(BoardUnitsTest, AUnitThatBecomesAnotherShowsThatOne)
{
	auto& plimp = AddPlimp("Puffling");
	const auto& other = CardNamed<PlimpCardData>("PeaSouper");
	plimp.UpdateData(&other);
	// Without data the call changes nothing, and the unit stays the one it last became.
	plimp.UpdateData(nullptr);
	EXPECT_EQ(plimp.GetName(), "PeaSouper.Name");
	EXPECT_EQ(plimp.figure->sprite.Address(), "pictures/cards/figures/PeaSouper.svg");
	EXPECT_EQ(Shown(plimp.Object(), "health"), std::to_string(other.StartingValue(CurrentHealth)));
}

TEST_F(BoardUnitsTest, TheDeadLeaveNothingBehind)
{
	const size_t rootsBefore = RootsNamed("").size();
	auto& trap = *Templates::Instantiate("match/units/trap").GetComponent<InGameUI::Trap>();
	trap.Init(*half, ObjectId(90), *AllData::Get().allTrapsData.GetTrapWithId(1), false);
	Change(trap, IsStunned, 1);
	trap.UpdateData(*trap.trapData);
	EXPECT_NE(trap.GetVariable(IsStunned), 1) << "it starts again from its record";
	const std::vector<BoardUnit*> units = {&AddMonkey("GateWarden"), &AddPlimp("Frostbun"), &trap};
	for (BoardUnit* unit : units) {
		Change(*unit, IsStunned, 1);
		// The death is still under way when the next two calls come, and neither may bring back a
		// figure, an effect or a highlight. The roots counted at the end allow one for each unit
		// and nothing more.
		const Task<> death = unit->Killed();
		unit->UpdateDisplay();
		unit->SetHighlight();
		Wait(1s);
		EXPECT_TRUE(death.Succeeded() && unit->killed);
		EXPECT_FALSE(IsShown(unit->Object(), "figure"));
	}
	EXPECT_THAT(RootsNamed(""), SizeIs(rootsBefore + units.size()));
}

TEST_F(BoardUnitsTest, WhatTheCatalogueLacksIsLoggedOnceAndSkipped)
{
	auto& monkey = AddMonkey("GateWarden");
	const LogCapture log;
	for (int round = 0; round < 2; ++round) {
		// Three unknown ids, 777 to 779, are asked for twice but logged once each. An id of -1
		// means there is nothing to show and logs nothing. The tasks must still succeed, so that a
		// missing effect does not hold up play.
		EXPECT_TRUE(monkey.UseAbility(1, 777, 778, nullptr).Succeeded());
		EXPECT_TRUE(monkey.UseAbility(1, -1, -1, nullptr).Succeeded());
		EXPECT_TRUE(monkey.ShowMarker(779).Succeeded());
	}
	EXPECT_THAT(log.Messages(LogSeverity::Error), SizeIs(3));
	// A variable the unit was never given reads as -1, which keeps it apart from a real 0.
	EXPECT_EQ(monkey.GetVariable(CurrentGold), -1);
}

} // namespace
