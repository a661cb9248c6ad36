/*
 * Gives campaigns and their steps fixed numbers, with zero in both lists standing for none. The
 * campaigns are numbered by their place, from 0 for NoCampaign to 9 for Campaign4, so a new one
 * belongs at the end; put in the middle, it would shift all that follow.
 */
#pragma once

#include "engine/core/enum.h"

// clang-format off
NAMED_ENUM(CampaignId, uint8_t,
	NoCampaign, LunetTheAmazing, LunetPrologue, TrainingCampaign, TutorialCampaign, LancersBattleground,
	Campaign1, Campaign2, Campaign3, Campaign4);

// Steps are grouped by campaign, not by number, and each number is written out, so lines can move
// without changing a value. The numbers have gaps, such as 33 to 37 and 69 to 77, and a group need
// not be contiguous: TestNocturna has 88, the highest, though it stands among the training steps.
NAMED_ENUM(CampaignStepId, uint16_t,
	NoCampaignStep = 0,

	// Lunet's adventure
	Act1 = 1, Act2 = 2, Act3 = 3, Act4 = 4, LunetReward1 = 5, LunetReward2 = 6, PlimpStudiesAct1 = 7, PlimpStudiesAct2 = 8,
	PlimpStudiesAct3 = 9, PlimpStudiesAct4 = 10, PlimpStudiesReward1 = 11, PlimpStudiesReward2 = 12, MagicianAct1 = 13,
	MagicianAct2 = 14, MagicianAct3 = 15, MagicianAct4 = 16, MagicianReward1 = 17, MagicianReward2 = 18, SleightOfHandAct1 = 19,
	SleightOfHandAct2 = 20, SleightOfHandAct3 = 21, SleightOfHandAct4 = 22, SleightOfHandReward1 = 23,
	SleightOfHandReward2 = 24, Battle1 = 25, Battle2 = 26, Battle3 = 27, PrologueReward = 28,

	// Training
	TestLunet = 29, TestPyralis = 30, TestFernwald = 31, TestHarrow = 32, TestSolenne = 38, TestKestrel = 39,
	TestDreadPlimp = 40, TestLancerVane = 41, TestMountainFernwald = 57, TestNocturna = 88,

	// Lancer's battleground
	LancersBattleEasy = 45, LancersBattleMedium = 46, LancersBattleHard = 47, LancersBattleHarrow = 48,
	LancersBattleRandomHero = 55, LancersBattleFinal = 56,

	// Starter campaigns
	StarterCampaign1_Step1 = 58, StarterCampaign1_Step2 = 59, StarterCampaign1_Step3 = 60, StarterCampaign1_Step4 = 61,
	StarterCampaign2_Step1 = 62, StarterCampaign2_Step2 = 63, StarterCampaign2_Step3 = 64, StarterCampaign2_Step4 = 65,
	StarterCampaign2_Step5 = 66, StarterCampaign2_Step6 = 67, StarterCampaign2_Step7 = 68, StarterCampaign3_Step1 = 78,
	StarterCampaign3_Step2 = 79, StarterCampaign3_Step3 = 80, StarterCampaign3_Step4 = 81, StarterCampaign3_Step5 = 82,
	StarterCampaign3_Step6 = 83, StarterCampaign4_Step1 = 84, StarterCampaign4_Step2 = 85, StarterCampaign4_Step3 = 86,
	StarterCampaign4_Step4 = 87);
// clang-format on
