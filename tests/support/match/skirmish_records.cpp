/*
 * Holds two sets of game data, written as JSON text and built on first use. SkirmishRecords adds
 * plain heroes, Plimps, monkeys and powers to BareRecords, and BrawlRecords adds cards with
 * chained effects to that. Names with an at sign are templates that other entries extend or use as
 * values, and names with a dollar sign are their parameters, given a default in the template or a
 * value by the user. So a change to a template such as @Card reaches each card built on it, in
 * both sets.
 */
#include "support/match/skirmish_records.h"

#include "support/match/test_match.h"

// At the start of the owner's turn, CurrentTurnGold grows by one up to 10 and is then copied over
// CurrentGold, so unspent gold is lost: on the third such turn a hero has 3, whatever was left
// before. CurrentPlimptonium also grows by one but is not overwritten, so it adds up, and the
// ability's cost of 3 takes the gain of three turns. The copy has to follow the increase, or the
// hero would play with the gold of the turn before.
const GameData& SkirmishRecords()
{
	// A card is paid for before its effect runs, and only if CurrentGold covers CostToPlayCard. A
	// Plimp counts CurrentDelay down at each attack sequence of its owner and attacks only at 0:
	// Hailstone goes from 3 to 2, 1 and 0. A monkey's shot spends one ammo, and MaxAmmo is copied
	// back at its owner's turn start, so Juggler has two shots between refills. The ten cards here
	// at three copies each make 30, just the deckSize, so dropping one means lowering that number
	// too.
	static const GameData records(R"({
		"Rules": {"kind": "DeckData", "deckSize": 30},

		"@Is": {
			"kind": "CompareVariableToValue", "$whose": "Owner", "$how": "EqualTo",
			"actualVariableOwner": "$whose", "actualVariableName": "$variable", "valueCondition": "$how", "targetValue": "$value"
		},
		"@Reduce": {
			"kind": "ReduceVariableValue", "$whose": "Owner",
			"variableOwner": "$whose", "variableToReduce": "$variable", "variableReductionOwner": "Owner",
				"variableReduceAmount": "$by"
		},
		"@Copy": {
			"kind": "CopyVariableFromAnother",
			"variableToCopy": "$from", "variableToCopyOwner": "Owner", "variableToCopyInto": "$to", "variableTargetOwner": "Owner"
		},
		"@Hit": {
			"kind": "DoDamage", "$at": "TargetSelected",
			"targetGatherer": "$at", "variableOwner": "Owner", "damageVariable": "BasicDamage"
		},
		"@HitAnEnemyPlimp": {"extends": "@Hit", "conditions": {"kind": "TargetIsOfType", "types": "OpponentPlimp"}},
		"@Shot": ["@HitAnEnemyPlimp", {"kind": "SpendAmmo", "ammoAmountOwner": "Owner", "ammoAmount": "ConstantValueOne"}],

		"@Hero": {
			"extends": "@BareHero",
			"variables": {
				"CurrentTurnGold": 0, "MaxTurnGold": 10, "StartingHandCount": 4, "BasicDamage": 2,
				"FirstAbilityPlimptoniumCap": 3, "FirstAbilityPlimptoniumCost": 3,
				"IsSecondAbilityPassive": true, "IsThirdAbilityPassive": true
			},
			"coreTriggers": [
				{"kind": "MatchStartTrigger",
					"actions": {"kind": "DrawCard", "cardVariable": "StartingHandCount", "instant": true}},
				{"kind": "TurnStartTrigger", "ownerOnly": true, "actions": [
					{
						"kind": "IncreaseVariableValue", "variableToIncrease": "CurrentTurnGold",
						"variableIncreaseAmount": "ConstantValueOne", "capAtMax": true, "variableMaxAmount": "MaxTurnGold"
					},
					{"extends": "@Copy", "$from": "CurrentTurnGold", "$to": "CurrentGold"},
					{"kind": "IncreaseVariableValue", "variableToIncrease": "CurrentPlimptonium",
						"variableIncreaseAmount": "ConstantValueOne"},
					{"kind": "DrawCard", "cardVariable": "ConstantValueOne"}
				]},
				{"kind": "HeroAbilityUsedTrigger", "ownerOnly": true, "abilityIndex": 1, "actions": [
					"@HitAnEnemyPlimp", {"extends": "@Reduce", "$variable": "CurrentPlimptonium",
						"$by": "FirstAbilityPlimptoniumCost"}
				]}
			]
		},
		"Harrow": {"extends": "@Hero"},
		"Pyralis": {"extends": "@Hero"},

		"@Card": {
			"$cost": 1, "$damage": 1, "$needs": [],
			"variables": {"CardPlayCharges": 1, "CostToPlayCard": "$cost", "BasicDamage": "$damage"},
			"coreCardTriggers": {
				"kind": "CardPlayedTrigger", "ownerOnly": true,
				"conditions": [{"kind": "AndConditionGroup", "andConditions": "$needs"}, {
					"kind": "CompareVariables", "actualVariableName": "CurrentGold", "valueCondition": "GreaterThanOrEqual",
					"targetVariableOwner": "Owner", "targetVariableName": "CostToPlayCard"
				}],
				"actions": [{"extends": "@Reduce", "$whose": "OwnerHero", "$variable": "CurrentGold", "$by": "CostToPlayCard"},
					"$effect"]
			}
		},
		"@Power": {"extends": "@Card", "kind": "PowerCard"},
		"@Plimp": {
			"extends": "@Card", "kind": "PlimpCard", "$health": 2, "$delay": 2,
			"$effect": "CreatePlimp", "$needs": {"kind": "PlaySpaceAvailable", "checkType": "PlayerPlimps"},
			"variables": {"CurrentHealth": "$health", "MaxHealth": "$health", "CurrentDelay": "$delay"},
			"coreTriggers": [
				{
					"kind": "StartPlimpAttackSequenceTrigger", "ownerOnly": true,
					"actions": {"extends": "@Reduce", "$variable": "CurrentDelay", "$by": "ConstantValueOne", "capAtZero": true}
				},
				{"kind": "PlimpAttackTrigger", "ownerPlimpOnly": true,
					"conditions": {"extends": "@Is", "$variable": "CurrentDelay", "$value": 0}},
				{"kind": "PlimpLeakedTrigger", "ownerOnly": true, "actions": {"extends": "@Hit", "$at": "TargetOpponentHero"}}
			]
		},
		"@Monkey": {
			"extends": "@Card", "kind": "MonkeyCard", "$effect": "CreateMonkey", "$ammo": 1, "$defends": false,
			"variables": {"IsAttacker": true, "IsDefender": "$defends", "CurrentAmmo": "$ammo", "MaxAmmo": "$ammo"},
			"coreTriggers": [
				{"kind": "MonkeyAttackTrigger", "ownerOnly": true, "actions": "@Shot"},
				{"kind": "MonkeyDefendTrigger", "ownerOnly": true, "actions": "@Shot"},
				{"kind": "TurnStartTrigger", "ownerOnly": true,
					"actions": {"extends": "@Copy", "$from": "MaxAmmo", "$to": "CurrentAmmo"}}
			]
		},

		"Puffling": {"extends": "@Plimp", "$damage": 2},
		"Drizzlet": {"extends": "@Plimp", "$cost": 2, "$health": 3, "$damage": 3},
		"Zephyrling": {"extends": "@Plimp", "$cost": 2, "$delay": 1, "$damage": 2},
		"Hailstone": {"extends": "@Plimp", "$cost": 3, "$health": 5, "$delay": 3, "$damage": 5},
		"Stormwhale": {"extends": "@Plimp", "$cost": 5, "$health": 9, "$delay": 3, "$damage": 8},
		"Lookout": {"extends": "@Monkey", "$cost": 2},
		"Juggler": {"extends": "@Monkey", "$cost": 3, "$ammo": 2},
		"NightWatch": {"extends": "@Monkey", "$cost": 3, "$damage": 2, "$defends": true},
		"PinPrick": {"extends": "@Power", "$damage": 3, "$effect": "@HitAnEnemyPlimp"},
		"FreshInk": {"extends": "@Power", "$cost": 2, "$effect": {"kind": "DrawCard", "cardVariable": "ConstantValueTwo"}}
	})",
		BareRecords());
	// The static is built once, on the first call, and lives until the program ends, so callers
	// may keep the reference.
	return records;
}

// The effects here remove, move or replace objects while other triggers are still being handled. A
// destroyed Broodcloud brings three Pufflings, a destroyed Puppeteer two Lookouts. A destroyed
// Sneezle hits the Plimps of both sides for 1, so another Sneezle with 1 health left dies as well
// and hits them all again. Targets are often drawn from both sides, so a card may strike its own
// owner's units.
const GameData& BrawlRecords()
{
	// Cards add their effects under customTriggers, beside the coreTriggers that their templates
	// use for attacks, delays and ammo. HatpinVolley and SpyglassPeek work through a child object,
	// which carries the variables that its actions read: Aim lets the player pick up to 2 Plimps
	// for 2 damage each, and Glimpse offers three cards from the deck. DestroyChild stands last in
	// both, after the action that needs the child. In this raw string, a closing parenthesis right
	// before a double quote would end the text early.
	static const GameData records(R"({
		"Rules": {"kind": "DeckData", "deckSize": 40},
		"Rubble": {"kind": "Blocker"},

		"@All": {"kind": "AllTargetsOfTypes", "targetTypes": "$of"},
		"@Any": {"kind": "RandomTargets", "targetTypes": "$of", "numOfTargetsVariable": "ConstantValueOne"},
		"@AnyMonkey": {"extends": "@Any", "$of": ["PlayerMonkey", "OpponentMonkey"]},
		"@AnyPlimp": {"extends": "@Any", "$of": ["PlayerPlimp", "OpponentPlimp"]},
		"@AllPlimps": {"extends": "@All", "$of": ["PlayerPlimp", "OpponentPlimp"]},
		"@On": {"kind": "$event", "ownerOnly": true, "actions": "$do"},
		"@SummonMonkeys": {"kind": "CreateMonkeyToken", "monkeyData": "Lookout", "monkeyCount": "ConstantValueTwo"},
		"@SummonPlimps": {"kind": "CreatePlimpToken", "plimpData": "Puffling", "plimpCount": "ConstantValueThree"},

		"Puppeteer": {"extends": "@Monkey", "customTriggers": {"extends": "@On", "$event": "MonkeyDestroyedTrigger",
			"$do": "@SummonMonkeys"}},
		"Understudy": {"extends": "@Monkey", "customTriggers": {"extends": "@On", "$event": "MonkeyRemovedTrigger",
			"$do": "@SummonMonkeys"}},
		"Prompter": {"extends": "@Monkey", "customTriggers": {
			"extends": "@On", "$event": "MonkeyReplacedTrigger", "$do": {"kind": "DestroyMonkey", "targetGatherer": "@AnyMonkey"}
		}},
		"Drummer": {"extends": "@Monkey", "$defends": true, "customTriggers": {
			"extends": "@On", "$event": "MonkeyDefendTrigger",
				"$do": {"kind": "SwapPlimp", "targetGatherer": "@AnyPlimp", "plimpData": "Sneezle"}
		}},
		"Whistler": {"extends": "@Monkey", "customTriggers": {
			"extends": "@On", "$event": "MonkeyPreAttackTrigger",
				"$do": {"kind": "ReturnCardToHand", "targetGatherer": "@AnyMonkey"}
		}},

		"Broodcloud": {"extends": "@Plimp", "customTriggers": {"extends": "@On", "$event": "PlimpDestroyedTrigger",
			"$do": "@SummonPlimps"}},
		"Sneezle": {"extends": "@Plimp", "customTriggers": {
			"extends": "@On", "$event": "PlimpDestroyedTrigger", "$do": {"extends": "@Hit", "$at": "@AllPlimps"}
		}},
		"Hiccup": {"extends": "@Plimp", "customTriggers": {
			"extends": "@On", "$event": "PlimpPreLeakTrigger", "$do": {"kind": "ReturnCardToHand", "targetGatherer": "@AnyPlimp"}
		}},
		"Mimicloud": {"extends": "@Plimp", "customTriggers": {
			"extends": "@On", "$event": "PlimpPlacedTrigger",
				"$do": {"kind": "SwapPlayerController", "targetGatherer": "@AnyMonkey"}
		}},
		"Doldrum": {"extends": "@Plimp", "$delay": 9, "variables": {"Immobile": true}, "customTriggers": {
			"extends": "@On", "$event": "PlimpDamagedTrigger", "$do": {"kind": "DestroyPlimp", "targetGatherer": "@AnyPlimp"}
		}},

		"LooseCog": {"extends": "@Power", "$effect": {"kind": "DestroyMonkey", "targetGatherer": "@AnyMonkey"}},
		"PlotTwist": {"extends": "@Power", "$effect": {
			"kind": "SwapMonkey", "targetGatherer": {"extends": "@All", "$of": "PlayerMonkey"}, "monkeyData": "Puppeteer"
		}},
		"TallTale": {"extends": "@Power", "$effect": {"kind": "SwapPlayerController", "targetGatherer": "@AnyPlimp"}},
		"DroppedAnchor": {"extends": "@Power", "$cost": 4, "$effect": {"kind": "ActionGroup", "actions": [
			{"kind": "CreateMonkeyBlocker", "targetGatherer": "TargetOpponentHero", "blockerData": "Rubble", "index": -1},
			{"kind": "CreatePlimpBlocker", "targetGatherer": "TargetOpponentHero", "blockerData": "Rubble", "index": -1}
		]}},

		"Aim": {
			"kind": "ChildObject", "variables": {"TargetCount": 2, "BasicDamage": 2},
			"coreTriggers": {"extends": "@On", "$event": "TargetPickedTrigger", "$do": [
				{"kind": "PickTarget", "targetType": ["OpponentPlimp", "PlayerPlimp"], "maxTargetCount": "TargetCount",
					"actions": "@Hit"},
				"DestroyChild"
			]}
		},
		"HatpinVolley": {"extends": "@Power",
			"$effect": {"kind": "CreateChild", "targetGatherer": "TargetOwnerHero", "childData": "Aim"}},

		"Glimpse": {
			"kind": "ChildObject", "variables": {"TriggerCount": 1},
			"coreTriggers": {"kind": "CardPickedTrigger", "actions": [
				{
					"kind": "GivePreviewCard", "targetGatherer": "TargetFrom",
					"cardSource": "PlayerDeck", "cardDrawCount": "ConstantValueThree", "drawCharges": "TriggerCount"
				},
				"DestroyChild"
			]}
		},
		"SpyglassPeek": {"extends": "@Power",
			"$effect": {"kind": "CreateChild", "targetGatherer": "TargetOwnerHero", "childData": "Glimpse"}}
	})",
		SkirmishRecords());
	// Calling SkirmishRecords for the base builds that set first, so it is also destroyed after
	// this one.
	return records;
}
