#pragma once

#include "data/behaviour_records.h"
#include "data/card_enums.h"
#include "data/ids.h"
#include "simulation/match/channels.h"

#include <span>

struct GameInfo;

// The bus of one match: everything that rules can react to, and every question that they can answer.
// An argument that is a pointer may be absent. The first argument is what a subscriber can single out.
class TriggerHandler {
public:
	using Card = Simulation::Card;
	using Monkey = Simulation::Monkey;
	using Player = Simulation::Player;
	using Plimp = Simulation::Plimp;
	using Trap = Simulation::Trap;
	using PickedTargets = std::span<VariableObject* const>;

	// These lists are fired through here, so that the last action is noted, or the list for the target's class follows.
	void OnCardPlayed(Card& card, VariableObject* target, int playfieldIndex, int placeholderId);
	void OnCardPicked(Card& card, bool turnEnded);
	void OnTargetsPicked(PickedTargets targets, bool turnEnded);
	void OnNewTargetsPicked(PickedTargets targets, bool turnEnded);
	void OnVariableChanged(VariableObject& target, VariableId variable, int value, int baseValue, int change);

	// The last thing that a player did, for reports of a failure. A text that costs something to make is made only when
	// a report asks for it.
	void PushLastDebugAction(std::string action);
	void PushLastDebugAction(std::function<std::string()> describe) { describeLastAction = std::move(describe); }
	std::string GetLastDebugAction() const;

	// The start. A match is either loaded from a stored board or started, never both.
	EventList<> onMatchLoadedActions;
	EventList<> onMatchStartActions;
	EventList<> onSendStartGameMessagesAction;

	// Turns, each with the side whose turn it is.
	EventList<Player&> onTurnStartActions;
	EventList<Player&> onPreTurnEndActions;
	EventList<Player&> onTurnEndActions;
	EventList<Player&> onCancelledEndTurnActions;
	EventList<Player&> onProgressTurnActions;
	EventList<Player&> onStormIncreasesActions;

	// Cards.
	EventList<Card&> onCardCreatedActions;
	EventList<Card&, VariableObject* /*target*/> onPreCardPlayedActions;
	EventList<Card&, VariableObject* /*target*/, int /*playfieldIndex*/, int /*placeholderId*/> onCardPlayedActions;
	EventList<Card&, VariableObject* /*target*/> onCancelledCardPlayedActions;
	EventList<Hero&, Card&> onCardAddedToHandActions;
	EventList<Hero&> onPreDrawCardActions;
	EventList<Card&> onDrawCardActions;
	EventList<Consumable&, VariableObject* /*target*/> onConsumableUsedAction;

	// Picks.
	EventList<Card&, bool /*turnEnded*/> onCardPickedActions;
	EventList<PickedTargets, bool /*turnEnded*/> onTargetPickedActions;
	EventList<PickedTargets, bool /*turnEnded*/> onNewTargetPickedActions;

	// Traps and children.
	EventList<Trap&> onTrapPlacedActions;
	EventList<Trap&> onTrapRemovedActions;
	EventList<Trap&> onTrapReplacedActions;
	// Others stand in a side's traps, though nobody came or went.
	EventList<Hero&> onTrapOccupantsChangedActions;
	EventList<ChildObject&> onChildCreatedActions;

	// The life of a Plimp.
	EventList<Plimp&> onPlimpPrePlacedActions;
	EventList<Plimp&> onPlimpPlacedActions;
	EventList<Plimp&, Monkey&> onPlimpAttackedActions;
	EventList<Plimp&> onPlimpDestroyedActions;
	EventList<Plimp&> onPlimpExpiredActions;
	EventList<Plimp&> onPlimpRemovedActions;

	// It turned into another, which nothing lasts on yet.
	EventList<Plimp&> onPlimpTransformedActions;

	// The attack of a side's Plimps, in the order of its steps.
	EventList<Player&> onStartPlimpAttackSequenceActions;
	EventList<Player&> onPrePlimpAttackActions;
	EventList<Plimp&, Hero&> onPlimpAttackActions;
	EventList<Monkey&, Plimp&> onMonkeyDefendActions;
	EventList<Plimp&, Hero&> onPlimpPostDefendActions;
	EventList<Plimp&, Hero&> onPlimpPreLeakActions;
	EventList<Plimp&, Hero&> onPlimpLeakedActions;
	EventList<Player&, bool /*hasAttacked*/> onPostPlimpAttackActions;

	// The life of a monkey.
	EventList<Monkey&> onMonkeyPlacedActions;
	EventList<Monkey&, VariableObject& /*target*/> onPreMonkeyAttackActions;
	EventList<Monkey&, VariableObject& /*target*/> onMonkeyAttackActions;
	EventList<Monkey&, VariableObject& /*target*/> onCancelledMonkeyAttackActions;
	EventList<Monkey&, VariableObject* /*target*/> onMonkeyAbilityUsedActions;
	EventList<Monkey&> onMonkeyReloadedActions;
	EventList<Monkey&> onMonkeyDestroyedActions;
	EventList<Monkey&> onMonkeyReplacedActions;
	EventList<Monkey&> onMonkeyRemovedActions;

	// Heroes. One that is absent means that the changed object was no hero.
	EventList<Hero&, VariableObject* /*target*/, int /*abilityIndex*/, int /*cost*/> onHeroAbilityUsedActions;
	EventList<Hero&, int /*abilityIndex*/, int /*cost*/> onHeroAbilityTriggeredActions;
	EventList<Hero&, VariableObject* /*target*/, int /*abilityIndex*/> onCancelledHeroAbilityActions;
	EventList<Hero*, int /*currentPlimptonium*/, int /*change*/> onPlimptoniumChangedActions;
	EventList<Hero*, int /*currentGold*/> onGoldChangedActions;
	EventList<Hero*, int /*phase*/> onBossPhaseChangeActions;
	EventList<Hero&> onHeroAboutToDieAction;

	// A hit, in the order of its steps.
	template <class Unit>
	using DamagedList =
		EventList<Unit&, VariableObject& /*dealer*/, int /*damage*/, bool /*destroyed*/, DamageSource, int /*clampedDamage*/>;

	EventList<VariableObject& /*target*/, VariableObject* /*from*/> onPreDamageAction;
	EventList<Plimp&, VariableObject& /*dealer*/> onPlimpShieldDestroyedActions;
	EventList<Hero&, VariableObject& /*dealer*/> onHeroShieldDestroyedActions;
	DamagedList<Plimp> onPlimpDamagedActions;
	DamagedList<Hero> onHeroDamagedActions;
	EventList<VariableObject& /*target*/, VariableObject* /*from*/> onPostDamageAction;

	// Variables. A unit that was just placed reports UNDEFINED and zeros.
	using VariableChangedList = EventList<VariableObject&, VariableId, int /*value*/, int /*baseValue*/, int /*change*/>;

	VariableChangedList onVariableChangedActions;
	VariableChangedList onPlimpVariableChangedActions;
	VariableChangedList onHeroVariableChangedActions;
	VariableChangedList onMonkeyVariableChangedActions;
	EventList<VariableObject& /*target*/, VariableObject& /*from*/, VariableId, int /*change*/, bool /*positive*/>
		onVariableInflictedActions;

	// Goals and the end.
	EventList<Player&, CampaignId, CampaignStepId> onTutorialStepCompleteActions;
	EventList<Player&, int /*current*/, int /*max*/, bool /*completed*/> onVictoryConditionChangedActions;
	EventList<Player* /*winner*/, const GameInfo&> onMatchEndActions;

	// What is legal. Target questions are asked once for each candidate.
	PermissionHook<Card&> canPlayCard;
	RequirementHook<Card&> playCardRequiresTarget;
	PermissionHook<Card&, VariableObject&> isPlayCardTargetValid;

	PermissionHook<Plimp&, Hero&> canAttackWithPlimp;
	PermissionHook<Monkey&, VariableObject&> canAttackWithMonkey;
	PermissionHook<Monkey&, Plimp&> canDefendWithMonkey;
	RequirementHook<Monkey&> monkeyAbilityRequiresTarget;
	PermissionHook<Monkey&, VariableObject&> canUseMonkeyAbility;

	// One for each ability, at its index.
	template <class AbilityHook>
	using AbilityHooks = std::array<AbilityHook, kHeroAbilities + 1>;

	AbilityHooks<PermissionHook<Hero&>> canUseHeroAbility;
	AbilityHooks<RequirementHook<Hero&>> heroAbilityRequiresTarget;

	// Both must allow a target. The first is for what is the same for all of them.
	AbilityHooks<PermissionHook<Hero&>> hasHeroAbilityTargets;
	AbilityHooks<PermissionHook<Hero&, VariableObject&>> isHeroAbilityTargetValid;

	PermissionHook<Consumable&> canUseConsumable;
	RequirementHook<Consumable&> useConsumableRequiresTarget;
	PermissionHook<Consumable&, VariableObject&> isConsumableTargetValid;

	RequirementHook<> hasProgressionLimiter;
	PermissionHook<> canProgress;

	// The last word on a legal command. Yes lets it go ahead; no fires its cancelled event instead.
	PermissionHook<Card&, VariableObject* /*target*/> checkCardPlayedCancel;
	PermissionHook<Monkey&, VariableObject& /*target*/> checkMonkeyAttackCancel;
	PermissionHook<Hero&, VariableObject* /*target*/, int /*abilityIndex*/> cancelHeroAbility;
	PermissionHook<Hero&> canEndTurn;

private:
	std::function<std::string()> describeLastAction;
};
