/*
 * Names the groups by which cards are sorted, and the sources of damage, as int32_t enumerations.
 */
#pragma once

#include "engine/core/enum.h"

NAMED_ENUM(CardType, int32_t, None, Power, Monkey, Plimp);
NAMED_ENUM(CardSet, int32_t, None, CoreSet_2024 = 1000, Ironveil = 2000, Shadeveil = 3000);
NAMED_ENUM(Rarity, int32_t, None, Common, UnCommon, Rare, SuperRare, UltraRare);
// GetClassIcon turns a member into an icon index by taking 1 off: Primary, as 1, has the first
// icon and Util, as 5, the fifth. A member put in between shifts the icons of those behind it.
NAMED_ENUM(MonkeyType, int32_t, None, Primary, Military, Magic, Support, Util);
NAMED_ENUM(PlimpType, int32_t, None, Basic, Advanced, Large);
NAMED_ENUM(PowerType, int32_t, None, Basic, Advanced, Exotic);

// What dealt a damage.
NAMED_ENUM(DamageSource, int32_t, Monkey, Plimp, Power, HeroAbilityOne, HeroAbilityTwo, HeroAbilityThree, Fire, Map);

// A monkey's trade, shown on its card after its type.
// clang-format off
NAMED_ENUM(MonkeyClass, int32_t,
	None, Tinker, Lamplighter, Cartographer, Cook, Ringer, Herbalist, Storyteller, Performer, Glassblower, Stargazer,
	Musician, Gardener, Keeper, Watch, Sweep, Docker, Rigger, Courier, Fisher, Merchant, Scholar, Clockwork, Papercraft,
	Smith, Forecaster, Apprentice, Druid, Wolf);
// clang-format on
