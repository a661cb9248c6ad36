/*
 * Checks that an aura, a trigger whose effects last as long as it does, reaches the right targets
 * and tells the screens the right changes. The tests hang one aura at a time on the hero of side
 * 0, change who has ammunition or fire the trigger, and compare the reported changes or the damage
 * that is read. Targets are gathered afresh at each firing, so a silent change of ammunition shows
 * only after the next one. Reports and TakeNotes empty what they return, so each expectation
 * covers just the steps since the one before.
 */
#include "data/effects.h"
#include "simulation/behaviours/named_board.h"

#include <fmt/core.h>

namespace {

using enum VariableId;

constexpr std::string_view kPlusTwo =
	R"({"kind": "StatusAura", "status": {"kind": "IncreaseFlatValueStatus", "variableName": "BasicDamage", "increase": 2}})";

// The hero's aura reaches the monkeys that have ammunition: a and b at first. They all deal 3 without it.
// Its gatherer finds each of them twice, which must not give them the effect twice.
class Auras : public testing::Test, public NamedBoard {
protected:
	// The fields go in behind the closing bracket of the actions, so they must bring their own
	// leading comma. The actions are the elements of that list, without its brackets.
	void AddAura(std::string_view trigger, std::string_view fields = "", std::string_view actions = kPlusTwo)
	{
		// Drops the events of setting up the board, so that Reports starts with what the aura does
		// on being attached.
		Clear();
		AddTriggers(HeroOf(0),
			fmt::format(R"({{"kind": "{}", "actions": {{"kind": "Aura", "actions": [{}] {}, "targetGatherer":
			{{"kind": "AllTargetsOfTypes", "targetTypes": ["PlayerMonkey", "PlayerMonkey"],
			"conditionals": "TargetHasAmmo"}}}}}})",
				trigger, actions, fields));
	}

	// Takes the newest trigger of the hero, so the aura must be the last one added and the list
	// must not be empty.
	void RemoveAura() { HeroOf(0).RemoveCustomTrigger(*HeroOf(0).customTriggers.back()); }
	void Storm() { sim.onStormIncreasesActions.Fire(Side(0)); }

	void MoveAmmoFromAToC()
	{
		// The true keeps these changes out of the reports, where they would turn up as a=0 and
		// c=1.
		a.SetValue(CurrentAmmo, 0, true);
		c.SetValue(CurrentAmmo, 1, true);
	}

	// What the screens were told since the last time, as "a=5 b=3".
	std::string Reports()
	{
		for (const auto& change : Events<TargetVariableChangedEvent>())
			Note(fmt::format("{}={}", NameOf(sim.FindObject(change.id)), change.value));
		Clear();
		return TakeNotes();
	}

	std::string Damage() const
	{
		return fmt::format("{} {} {}", a.GetInt(BasicDamage), b.GetInt(BasicDamage), c.GetInt(BasicDamage));
	}

	Simulation::Monkey& a = Name("a", PlaceMonkey(0, "Lookout"));
	Simulation::Monkey& b = Name("b", PlaceMonkey(0, "Lookout"));
	// Without ammunition c starts outside the aura and can serve as the newcomer later.
	Simulation::Monkey& c = Name("c", PlaceMonkey(0, "Lookout", -1, {{CurrentAmmo, 0}}));
};

TEST_F(Auras, WhoStaysLosesItQuietlyAndGetsItBack)
{
	AddAura("StormIncreasesTrigger");
	EXPECT_EQ(Reports(), "a=5 b=5");

	MoveAmmoFromAToC();
	Storm();
	// The firing takes the effect from its holders and hands it out again. The drop of b to 3 is
	// not told, only its return to 5, while a gets nothing back and is told as 3.
	EXPECT_EQ(Reports(), "a=3 b=5 c=5");
	EXPECT_EQ(Damage(), "3 5 5");

	RemoveAura();
	EXPECT_EQ(Reports(), "b=3 c=3");
}

TEST_F(Auras, AnEffectThatLostItsStrengthIsReported)
{
	HeroOf(0).AddVariable(GenericAmount, 2);
	AddAura("StormIncreasesTrigger", "", R"({"kind": "StatusAura", "status": {"kind": "IncreaseValueStatus",
		"valueToIncrease": "BasicDamage", "valueIncreaseAmount": "GenericAmount"}})");
	EXPECT_EQ(Reports(), "a=5 b=5");

	HeroOf(0).SetValue(GenericAmount, 0, true);
	Storm();
	// The effect is given again with an amount of 0, so both fall from 5 to 3. The quiet loss has
	// to be told here, or the screens would stay at 5.
	EXPECT_EQ(Reports(), "a=3 b=3");
	Storm();
	EXPECT_EQ(Reports(), "");
}

TEST_F(Auras, CanWaitForTheFirstFiringAndReportEveryRemoval)
{
	AddAura("StormIncreasesTrigger", R"(, "silentInitialize": true, "nonSilentRemoval": true)");
	EXPECT_EQ(Reports(), "");

	Storm();
	MoveAmmoFromAToC();
	Storm();
	// The second firing tells the loss of both holders before the new effects, so b appears as 3
	// and then as 5.
	EXPECT_EQ(Reports(), "a=5 b=5 a=3 b=3 b=5 c=5");
}

TEST_F(Auras, FailingConditionsStripEverybodyUntilTheyHoldAgain)
{
	AddAura("TurnStartTrigger", R"(, "conditions": "IsActivePlayer")");
	// The turn goes to the other side, so the condition fails and the firing only takes away.
	PassTurn();
	EXPECT_EQ(Damage(), "3 3 3");
	PassTurn();
	EXPECT_EQ(Damage(), "5 5 3");
}

TEST_F(Auras, ComeBackWithAStoredBoard)
{
	for (const char* trigger : {"MonkeyPlacedOrRemovedTrigger", "PlaystateChangedTrigger", "VariableChangedTrigger"}) {
		AddAura(trigger, R"(, "silentInitialize": true)");
		// The silent start gave no effect, so the 5s below can come only from the loading.
		sim.onMatchLoadedActions.Fire();
		EXPECT_EQ(Damage(), "5 5 3") << trigger;
		RemoveAura();
		EXPECT_EQ(Damage(), "3 3 3") << trigger;
	}
}

TEST_F(Auras, OneThatHearsItsOwnReportsStillHoldsEachTargetOnce)
{
	AddAura("VariableChangedTrigger");
	// Without the true these changes are reported and fire the aura, whose own reports fire it
	// again in the midst of its work. A target that held the effect twice would read 7.
	c.SetValue(CurrentAmmo, 1);
	a.SetValue(CurrentAmmo, 0);
	EXPECT_EQ(Damage(), "3 5 5");
}

TEST_F(Auras, NothingIsLeftBehindWhenOneIsRemovedInTheMiddleOfThings)
{
	// A probe without a label ends up here. It removes its own trigger first, as the changes that
	// RemoveAura causes could otherwise call it again with no aura left to take.
	reactions[""] = [this](GameAction& action, const ActionParameterPackage&) {
		HeroOf(1).RemoveCustomTrigger(*action.trigger);
		RemoveAura();
	};

	// Before its turn in a firing, and in answer to its own first report.
	for (const char* remover : {"StormIncreasesTrigger", "VariableChangedTrigger"}) {
		AddAura("StormIncreasesTrigger", R"(, "silentInitialize": true)");
		// Priority 1 lets the probe act before the aura in the same storm, although the aura was
		// added first.
		AddTriggers(HeroOf(1), fmt::format(R"({{"kind": "{}", "priority": 1, "actions": "Probe"}})", remover));
		Storm();
		EXPECT_TRUE(HeroOf(0).customTriggers.empty());
		EXPECT_EQ(Damage(), "3 3 3") << remover;
	}
}

TEST_F(Auras, OnlyNewcomersAreGreeted)
{
	AddTriggers(HeroOf(0),
		R"({"kind": "HeroAbilityTriggeredTrigger", "abilityIndex": 3, "actions": {"kind": "Probe", "label": "third"}})");
	AddAura("StormIncreasesTrigger", R"(, "silentInitialize": true)", R"(
		{"kind": "UseAbilityAura", "abilityIndex": 2, "effect": "Glow"},
		{"kind": "CreateProjectileAura", "projectile": "Spark", "from": "OwnerOpponentHero"},
		{"kind": "DelayAura", "delaySeconds": 0.25},
		{"kind": "InfoAura", "info": "Armor"},
		{"kind": "PlayAnimationAura", "animation": "Cheer"},
		{"kind": "PlayEffectAura", "effect": "Glow"},
		{"kind": "PlayAudioAura", "audioDataList": "Chime"},
		{"kind": "HeroAbilityTriggeredAura", "abilityIndex": 3})");
	const int64_t armor = data.store.Get<InfoObjectData>("Armor").uniqueId;

	// Ability, delay and hero trigger act once for the whole firing. Projectile, animation, effect
	// and sound come once for each of the two newcomers.
	Storm();
	EXPECT_EQ(TakeNotes(), "third");
	EXPECT_EQ(ToJsonText(Events<TargetUsedAbilityEvent>()),
		ToJsonText(std::vector{TargetUsedAbilityEvent{0, HeroOf(0).id, -1, 11, ObjectId::Default, 2}}));
	EXPECT_EQ(ToJsonText(Events<CreateProjectileEvent>()),
		ToJsonText(std::vector<CreateProjectileEvent>{{1, HeroOf(1).id, a.id, 13}, {1, HeroOf(1).id, b.id, 13}}));
	EXPECT_EQ(ToJsonText(Events<DelayEvent>()), ToJsonText(std::vector{DelayEvent{250}}));
	EXPECT_EQ(ToJsonText(Events<TargetPlayAnimationEvent>()),
		ToJsonText(std::vector<TargetPlayAnimationEvent>{{a.id, 12}, {b.id, 12}}));
	EXPECT_EQ(
		ToJsonText(Events<TargetPlayEffectEvent>()), ToJsonText(std::vector<TargetPlayEffectEvent>{{a.id, 11}, {b.id, 11}}));
	EXPECT_EQ(ToJsonText(Events<PlayAudioEvent>()), ToJsonText(std::vector<PlayAudioEvent>{{14, -1}, {14, -1}}));

	Clear();
	// Now b is no newcomer and a drops out, so nothing is played again. What lasts is still kept
	// up to date: a loses its info, and b holds it once, not twice.
	a.SetValue(CurrentAmmo, 0);
	Storm();
	EXPECT_EQ(Count<DelayEvent>() + Count<TargetPlayEffectEvent>(), 0);
	EXPECT_FALSE(a.HasInfo(armor));
	EXPECT_TRUE(b.HasInfo(armor));
	EXPECT_EQ(b.info.size(), 1u);
}

} // namespace
