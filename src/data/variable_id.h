#pragma once

#include "engine/core/enum.h"
#include "engine/core/ordered_map.h"

// Names every number that the rules work with. Card texts use the same names as placeholders.
// clang-format off
NAMED_ENUM(VariableId, int16_t,
	UNDEFINED = -1,

	// Attack and defence
	BasicDamage = 1, CurrentAttackCount = 3, IsDefender = 8, IsAttacker = 10, MaxAttackCount = 15, AttackCountCost = 18,
	DamageAmount = 54, IsAutoAttacking = 96, DefenderDamage = 97, CanAttack = 99, IsAttacking = 101, ArmorPierce = 117,
	IsDefending = 146,

	// Ammunition and reload
	CurrentAmmo = 4, MaxAmmo = 5, MaxReloadDelay = 7, ReloadDelayReduceAmount = 13, CurrentReloadDelay = 16,
	AmmoCostAmount = 36, ReloadAmount = 88, AmmoAmount = 91, SpendsAmmo = 139, TempAmmo = 142,

	// Health, shield, armour, protection
	CurrentHealth = 14, MaxHealth = 19, CurrentShield = 24, HealthModifier = 50, HealthAmount = 52, HealAmount = 55,
	ShieldAmount = 58, IsInvulnerable = 67, IsProtected = 68, ProtectionAmount = 69, CurrentArmor = 118, ArmorAmount = 119,

	// Status and keyword flags
	IsFrozen = 6, IsStunned = 9, IsTemporary = 12, IsLarge = 30, UnFreezeCost = 45, IsUnique = 46, FireAmount = 75,
	HasCamo = 89, TemporaryAmount = 93, IsOnFire = 94, FireDamageAmount = 95, AbilityStun = 105, StunReduce = 106,
	StunFlag = 110, MustPop = 122, Immobile = 123, NoDamageOnLeak = 145, Detect = 148, RegrowAmount = 149, Revive = 152,
	ReviveCount = 153, Regrow = 154, IsUndead = 155,

	// Plimp row and movement
	PlimpDelayAmount = 17, CurrentDelay = 20, PlimpLimit = 21, PlimpCount = 51, DelayReduction = 53, DelayAmount = 57,
	IncomingPlimpDamage = 98, IsPlimpHero = 121, SpawnsStormPlimp = 135, SpawnAmount = 136, PlimpType = 143,
	TurnsSinceSummoned = 150,

	// Cards, hand, deck, graveyard
	CostToPlayCard = 2, TurnDrawCount = 31, CardPlayCharges = 35, StartingHandCount = 37, MaxHandSize = 40, CardDrawAmount = 48,
	CardCostAmount = 63, CurrentHandCount = 78, CurrentDeckCount = 79, CurrentPlimpGraveyardCount = 80,
	CurrentMonkeyGraveyardCount = 81, CurrentPowersGraveyardCount = 82, DoublePowers = 83, MulliganMax = 84,
	MaxCardPlayCharges = 100, UsesGraveyard = 158, CardIndex = 161,

	// Gold
	MaxTurnGold = 23, CurrentGold = 32, CurrentTurnGold = 33, MaxGold = 34, GoldAmount = 38, TurnGoldIncrease = 44,
	GoldThreshold = 49,

	// Hero resource and abilities
	CurrentPlimptonium = 11, SecondAbilityPlimptoniumCap = 22, ThirdAbilityPlimptoniumCost = 25,
	FirstAbilityPlimptoniumCap = 26, FirstAbilityPlimptoniumCost = 27, ThirdAbilityPlimptoniumCap = 28, ThirdAbilityDamage = 39,
	FirstAbilityDamage = 41, SecondAbilityDamage = 43, SecondAbilityPlimptoniumCost = 47, PlimptoniumAmount = 56,
	IsFirstAbilityPassive = 59, IsSecondAbilityPassive = 60, IsThirdAbilityPassive = 61, ThirdAbilityAmount = 70,
	SecondAbilityAmount = 71, FirstAbilityAmount = 72, PlimptoniumModifier = 76, PlimptoniumIncrease = 102,
	PlimptoniumReduce = 103, CostsPlimptonium = 116, PlimptoniumOffset = 128, AbilityCount = 141,

	// Board
	MonkeyLimit = 42, MonkeyCount = 65, AdjacencyDistance = 77,

	// Turn and match flow
	TurnTime = 29, ShortTurnTime = 73, Round = 144, ProcessingDelay = 147, ShowEndTurn = 156, AllowEndTurn = 157,
	EnableStorm = 159, FakeEndTurn = 160,

	// Parameters and counters of behaviours
	TargetCount = 62, RandomCount = 64, RepeatCount = 66, TriggerCount = 85, TriggerMax = 86, TriggerAmount = 87,
	GenericAmount = 90, StatRequirementCount = 107, TriggerCountOpponent = 108, TriggerAmountOpponent = 109,
	TriggerAudioCount = 111, RadCounter = 112, CustomValueOne = 132, CustomValueTwo = 133, CustomValueThree = 134,
	RandomChance = 151,

	// Bosses and score
	CurrentBossPhase = 124, MaxBossPhase = 125, TargetBossPhase = 126, PlayerScore = 127, BossValueOne = 129,
	BossValueTwo = 130, BossValueThree = 131, CurrentBossStage = 137, NextBossPhase = 140,

	// Constants
	ConstantValueOne = 104, ConstantValueZero = 113, ConstantValueTwo = 114, ConstantValueThree = 115);
// clang-format on

// One more than the highest VariableId: the size of a table indexed by it.
constexpr int kVariableIdLimit = 162;

// Booleans are 0 and 1; fractions are scaled by FloatVariableModifier.
using VariableMap = OrderedMap<VariableId, int>;

constexpr float FloatVariableModifier = 10000.0f;
