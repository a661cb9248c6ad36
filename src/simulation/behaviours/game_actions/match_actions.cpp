// Actions that steer a match from above: abilities used by rule, the phases of a boss, steps of a campaign, the win.

#include "data/campaigns.h"
#include "simbridge/events/announcement_events.h"
#include "simbridge/events/tutorial_events.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

namespace GameActions {
namespace {

// The owner's hero uses an ability on the target, as if its player had.
struct PerformHeroAbilityUseData : EachTargetActionData {
	int abilityIndex = 0;

	FIELDS_WITH_BASE(GameActionData, abilityIndex)

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		action.sim.PerformHeroAbilityUse(action.owner.player, abilityIndex, &target);
	}
};

// Announces that a passive ability of the target, a hero, has gone off.
struct TriggeredHeroAbilityData : EachTargetActionData {
	int abilityIndex = 0;

	FIELDS_WITH_BASE(GameActionData, abilityIndex)

	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		Expect<Hero>(target, "a hero").TriggerAbility(abilityIndex);
	}
};

// The target's side is sent what it may do now.
struct UpdateActionsData : EachTargetActionData {
	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		target.player.CompileAndSendAvailableActions();
	}
};

// A hero wins at the next check for the end of the match.
struct ForceHeroWinData : EachTargetActionData {
	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		if (target.Is<Hero>())
			target.player.WinGame();
	}
};

// Tells the rules which phase the target is in. Another action has to set it before.
struct ChangeBossPhaseData : EachTargetActionData {
	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		action.sim.onBossPhaseChangeActions.Fire(target.As<Hero>(), target.GetInt(VariableId::CurrentBossPhase));
	}
};

// Shows the players the owner's phase, with the effects that either hero carries for it.
struct AnnounceeBossPhaseChangeData : GameActionData {
	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		const Player& player = action.owner.player;
		const int phase = action.owner.GetInt(VariableId::CurrentBossPhase);
		std::vector<int> effectIds;
		for (const Hero* hero : {player.hero, player.Opponent().hero}) {
			for (const ChildObject* child : hero->children) {
				const auto* effect = dynamic_cast<const PhaseEffectData*>(child->data);
				if (effect && child->GetInt(VariableId::TargetBossPhase) == phase &&
					!std::ranges::count(effectIds, effect->uniqueId))
					effectIds.push_back(effect->uniqueId);
			}
		}
		action.sim.AddSimEvent(BossPhaseChangeEvent{.phaseNumber = phase, .phaseEffectIds = std::move(effectIds)});
		return true;
	}
};

// Shows the players the match effects of the owner's hero.
struct AnnounceFinalBattleData : GameActionData {
	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		FinalBattleAnnouncementEvent announcement;
		for (const ChildObject* child : action.owner.player.hero->children) {
			if (dynamic_cast<const MatchEffectData*>(child->data))
				announcement.battleEffects.push_back(child->data->uniqueId);
		}
		action.sim.AddSimEvent(std::move(announcement));
		return true;
	}
};

// Marks a step of a campaign as done.
struct CompleteCampaignStepData : GameActionData {
	const CampaignData* campaign = nullptr;
	const CampaignStepData* campaignStep = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(campaign), Required(campaignStep))

	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		const CampaignId campaignId = Need(campaign, "a campaign").campaignId;
		const CampaignStepId stepId = Need(campaignStep, "a campaign step").campaignStepId;
		action.sim.AddSimEvent(CompleteCampaignStepEvent{.campaignId = campaignId, .campaignStepId = stepId});
		action.sim.onTutorialStepCompleteActions.Fire(action.owner.player, campaignId, stepId);
		return true;
	}
};

REGISTER_KINDS(PerformHeroAbilityUseData, TriggeredHeroAbilityData, UpdateActionsData, ForceHeroWinData, ChangeBossPhaseData,
	AnnounceeBossPhaseChangeData, AnnounceFinalBattleData, CompleteCampaignStepData);

} // namespace
} // namespace GameActions
