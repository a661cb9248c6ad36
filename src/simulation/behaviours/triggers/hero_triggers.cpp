// Triggers on heroes and their abilities, on damage to anything, and on new children.

#include "simulation/behaviours/triggers/trigger_kinds.h"

namespace {

using namespace Packages;

ActionParameterPackage NewPhase(Hero* boss, int phase)
{
	return {.target = boss, .metaData = BossPhaseParameterMetaData{phase}};
}

using HeroShieldDestroyedTriggerData = ObjectEventTrigger<&TriggerHandler::onHeroShieldDestroyedActions, TargetAndSource>;
using HeroDamagedTriggerData = ObjectEventTrigger<&TriggerHandler::onHeroDamagedActions, Hit>;
using HeroAboutToDieTriggerData = ObjectEventTrigger<&TriggerHandler::onHeroAboutToDieAction, Target>;
using BossPhaseChangeTriggerData = ObjectEventTrigger<&TriggerHandler::onBossPhaseChangeActions, NewPhase>;
using PreDamageTriggerData = ObjectEventTrigger<&TriggerHandler::onPreDamageAction, TargetAndSource>;
using PostDamageTriggerData = ObjectEventTrigger<&TriggerHandler::onPostDamageAction, TargetAndSource>;
using ChildCreatedTriggerData = ObjectEventTrigger<&TriggerHandler::onChildCreatedActions, Target>;

// Abilities are numbered from 1. What a lower number means differs from kind to kind.
struct AbilityTriggerData : FilteredTriggerData {
	int abilityIndex = 0;

	FIELDS_WITH_BASE(FilteredTriggerData, abilityIndex)
};

// Says whether and on what the ability can be used. When it can cancel, it instead has the last word on each use.
// A negative index serves all abilities.
struct HeroAbilityUsedTriggerData : AbilityTriggerData {
	bool canCancelHeroPower = false;

	FIELDS_WITH_BASE(AbilityTriggerData, canCancelHeroPower)

	void Subscribe(Trigger& trigger) const override
	{
		MatchSimulator& sim = trigger.sim;
		const Subject* filter = OwnerFilter(trigger);
		trigger.Listen(
			sim.onHeroAbilityUsedActions, filter, [this, &trigger](Hero& hero, VariableObject* target, int index, int) {
				if (Serves(index))
					trigger.TriggerAction({target, &hero});
			});

		if (canCancelHeroPower) {
			trigger.Answer(sim.cancelHeroAbility, filter, [this, &trigger](Hero& hero, VariableObject* target, int index) {
				return !Serves(index) || trigger.Accepts({target, &hero});
			});
			return;
		}
		for (int index = 1; index <= kHeroAbilities; ++index) {
			if (!Serves(index))
				continue;
			if (BasisOf(conditions) == Condition::Basis::Match) {
				AnswerWithConditions(trigger, sim.hasHeroAbilityTargets[index], filter);
				AnswerAboutTargetsOfActions(trigger, sim.isHeroAbilityTargetValid[index], filter);
			} else
				AnswerAboutTargets(trigger, sim.isHeroAbilityTargetValid[index], filter);
			AnswerWithConditions(trigger, sim.canUseHeroAbility[index], filter);
			AnswerRequiresTarget(trigger, sim.heroAbilityRequiresTarget[index], filter);
		}
	}

	bool Serves(int index) const { return abilityIndex < 0 || index == abilityIndex; }
};

// A rule, not a player, set an ability off. An index below 1 serves all abilities.
struct HeroAbilityTriggeredTriggerData : AbilityTriggerData {
	void Subscribe(Trigger& trigger) const override
	{
		trigger.Listen(
			trigger.sim.onHeroAbilityTriggeredActions, OwnerFilter(trigger), [this, &trigger](Hero& hero, int index, int) {
				if (abilityIndex < 1 || index == abilityIndex)
					trigger.TriggerAction({.from = &hero});
			});
	}
};

// Always for one ability. Here ownerOnly means the owner's side, so any of its objects can carry the trigger.
struct HeroAbilityCancelledTriggerData : AbilityTriggerData {
	void Subscribe(Trigger& trigger) const override
	{
		trigger.Listen(
			trigger.sim.onCancelledHeroAbilityActions, nullptr, [this, &trigger](Hero& hero, VariableObject*, int index) {
				if (index == abilityIndex && (!ownerOnly || &hero.player == &trigger.owner.player))
					trigger.TriggerAction({});
			});
	}
};

REGISTER_KINDS(HeroShieldDestroyedTriggerData, HeroDamagedTriggerData, HeroAboutToDieTriggerData, BossPhaseChangeTriggerData,
	PreDamageTriggerData, PostDamageTriggerData, ChildCreatedTriggerData, HeroAbilityUsedTriggerData,
	HeroAbilityTriggeredTriggerData, HeroAbilityCancelledTriggerData);

} // namespace
