/*
 * Checks actions that concern the match as a whole, such as hero abilities, boss phases, campaign
 * steps and a forced win, mostly by the events they send.
 */
#include "simulation/behaviours/game_actions/action_board.h"

namespace {

// The abilityIndex selects which cost variable of the hero is reported: 2 reads
// SecondAbilityPlimptoniumCost, here 4, and 3 reads ThirdAbilityPlimptoniumCost, here 6. A Plimp
// as owner makes the ability action log an error, whereas ChangeBossPhase on a monkey reports
// "none 0" instead.
TEST(MatchActions, AbilitiesPhasesAndSteps)
{
	// clang-format off
	ExpectCases({
		{"hero: Harrow(SecondAbilityPlimptoniumCost=4); their row: Puffling",
			R"({"kind": "PerformHeroAbilityUse", "targetGatherer": "@TheirPlimps", "abilityIndex": 2})",
			"", "HeroStartUseAbility 0 Puffling, used Harrow Puffling 2 4, EndHeroAbility, UpdateActions"},
		{"hero: Harrow(ThirdAbilityPlimptoniumCost=6)",
			R"({"kind": "TriggeredHeroAbility", "abilityIndex": 3})",
			"", "triggered Harrow 3 6"},
		{"row: Puffling(owner)",
			R"({"kind": "TriggeredHeroAbility", "abilityIndex": 3})",
			"", "error Puffling: a rule needs a hero"},
		{"row: Puffling(owner)", R"("UpdateActions")", "", "UpdateActions"},
		{"hero: Harrow(CurrentBossPhase=2)", R"("ChangeBossPhase")", "", "phase Harrow 2"},
		{"slots: Lookout(owner)", R"("ChangeBossPhase")", "", "phase none 0"},
		{"hero: Harrow(CurrentBossPhase=2); effects: Fog(TargetBossPhase=2) Gale(TargetBossPhase=3) Hail; "
			"their effects: Gale Hail",
			R"("AnnounceeBossPhaseChange")",
			"", "BossPhaseChange 2 [4 3]"},
		{"effects: Curse Gale Fog; their effects: Hail", R"("AnnounceFinalBattle")", "", "FinalBattleAnnouncement [3 2]"},
		{"",
			R"({"kind": "CompleteCampaignStep", "campaign": "Campaign1", "campaignStep": "Act2"})",
			"", "CompleteCampaignStep Campaign1 Act2, completed 0 Campaign1 Act2"},
	});
	// clang-format on
}

TEST(MatchActions, OnlyAHeroCanBeMadeToWin)
{
	for (const bool isHero : {false, true}) {
		ActionBoard board(isHero ? "their hero: Pyralis(owner)" : "their slots: Lookout(owner)");
		board.Attach(R"("ForceHeroWin")").PerformAction({});
		EXPECT_EQ(board.Side(1).HasWon(), isHero);
		// Winning is a mark on the side; the action does not end the match by itself, so this
		// holds for the hero too.
		EXPECT_FALSE(board.sim.matchEnded);
	}
}

} // namespace
