#pragma once

#include "engine/core/enum.h"

// The statistics kept for a player. A name is the first part of the statistic's key in the wallet.
// clang-format off
NAMED_ENUM(StatType, int32_t,
	Unkown = 0, PlayCard = 1, PlayGame = 2, DrawGame = 3, LoseGame = 4, PlayPlimpCardType = 5, PlayMonkeyCardType = 6,
	PlayPowerCardType = 7, GainPlimptonium = 8, UseHeroAbility = 9, WinGame = 10, WinGameWithLowHealth = 11, WinGameOnMap = 12,
	WinGameWithHero = 13, WinGameWithCustomDeck = 14, WinDailyChallenge = 15, CraftCard = 16, PopRedPlimp = 17, PopPlimp = 18,
	PopWithHeroAbility = 19, PopWithPrimaryMonkey = 20, PopWithMilitaryMonkey = 21, PopWithMagicMonkey = 22,
	DealHeroDamage = 23, MaxOverkillHeroDamage = 24, GainGold = 25, DrawCard = 26, SetPlimpOnFire = 27, UsePlimptonium = 28,
	MaxDamageInOneTurn = 29, MaxHeroDamageInOneTurn = 30, MaxPlayedCardsInOneTurn = 31, RankedWinStreak = 32, RankedWin = 33,
	RankedLoss = 34, RankedDraw = 35, RankedSeasonWinStreak = 36, RankedSeasonWin = 37, RankedSeasonLoss = 38,
	RankedSeasonDraw = 39, WinStreak = 40, LossStreak = 41, AddACardToDeck = 42, LunetPrologueCompleted = 43,
	LBCampaignCompleted = 44, LBPopWithHarrow = 45, LBSetPlimpOnFire = 46, LBPopWithWolf = 47, LBHealWithDruid = 48,
	LBMaxWizardDamage = 49, LBGivePlimpShield = 50, LBMaxDamageInTurn = 51, LBMaxAmmo = 52, LBPlayPlimp = 53,
	LBUseRadToken = 54, LBSolenneSacrifice = 55, LBGainPlimptonium = 56, LBBeatHarrow = 57, LBPopPlimp = 58,
	LBBeatFinalMinion = 59, LBPlayZeroCostPower = 60, LBPlimpSnipe = 61, LBWinWithoutPotion = 62, LBPickleReload = 63,
	LBWinWithIdol = 64, LBBeatWithHero = 65, LBPyrelBuffMonkeyAmmo = 66, BossDamage = 67, BeatBossPhase = 68,
	PlayGameWithHero = 69, LoseGameWithHero = 70, WinBossBattle = 71, TurnProgress = 72, LBPlayPowers = 73,
	CompleteTutorialOneStep = 74, CompleteTutorialTwoStep = 75, RankedSeasonWinWithHero = 76, UseHeroAbilityWithHero = 77);
// clang-format on
