// What an aura can keep on its targets, and how it can show that it reached new ones.

#include "data/art.h"
#include "data/effects.h"
#include "simbridge/events/combat_events.h"
#include "simbridge/events/presentation_events.h"
#include "simulation/behaviours/game_actions/shared_steps.h"
#include "simulation/behaviours/game_actions/sounds.h"
#include "simulation/behaviours/statuses/aura.h"

namespace {

using namespace GameActions;

// Kinds whose IsLasting is true give back an id from ApplyAura, here the one from AddStatus.
// RemoveAura needs that same id, so it must reach RemoveStatus unchanged.
struct StatusAuraData : AuraActionData {
	std::shared_ptr<const StatusData> status;

	FIELDS(Required(status))

	bool IsLasting() const override { return true; }
	std::optional<VariableId> Variable() const override { return Need(status.get(), "a status").Variable(); }

	int ApplyAura(GameAction& aura, VariableObject& target) const override
	{
		// The aura's owner goes in as the applier, so a status that reads its amounts from
		// variables reads the owner's, not the target's.
		return target.AddStatus(Need(status.get(), "a status"), aura.owner);
	}

	void RemoveAura(VariableObject& target, int id, bool silent) const override { target.RemoveStatus(id, silent); }
};

// Leaves Variable() at the base's nullopt, because an info rewrites no variable.
struct InfoAuraData : AuraActionData {
	const InfoObjectData* info = nullptr;

	FIELDS(Required(info))

	bool IsLasting() const override { return true; }
	int ApplyAura(GameAction&, VariableObject& target) const override
	{
		// The id of the new info is cut down to its int to fit ApplyAura's result, and RemoveAura
		// wraps it in an ObjectId again.
		return target.AddInfo(Need(info, "an info").uniqueId).value;
	}
	// The silent flag is dropped, since RemoveInfo is given nothing but the id.
	void RemoveAura(VariableObject& target, int id, bool) const override { target.RemoveInfo(ObjectId(id)); }
};

// Once for each new target.

struct CreateProjectileAuraData : AuraActionData {
	// Looked up again for each newcomer, with that newcomer at hand, so the source may differ from
	// one projectile to the next.
	VariableOwner from = VariableOwner::Owner;
	const ProjectileArtData* projectile = nullptr;

	FIELDS(from, Required(projectile))

	void AppliedAuraToTargets(GameAction& aura, const Targets& newcomers) const override
	{
		for (VariableObject* target : newcomers) {
			// An aura has no event: its owner stands for the source.
			const VariableObject& source = GetVariableObject(from, aura.owner, target, {target, &aura.owner});
			aura.sim.AddSimEvent(CreateProjectileEvent{
				source.player.playerIndex, source.id, target->id, Need(projectile, "a projectile").uniqueId});
		}
	}
};

// Keeps no id, so nothing is taken back when a target leaves. It needs a lasting kind in the same
// aura, or there are no newcomers to play on.
struct PlayAnimationAuraData : AuraActionData {
	const AnimationObject* animation = nullptr;

	FIELDS(Required(animation))

	void AppliedAuraToTargets(GameAction&, const Targets& newcomers) const override
	{
		for (VariableObject* target : newcomers)
			PlayAnimationOn(*target, animation);
	}
};

struct PlayEffectAuraData : AuraActionData {
	const EffectData* effect = nullptr;

	FIELDS(Required(effect))

	void AppliedAuraToTargets(GameAction&, const Targets& newcomers) const override
	{
		for (VariableObject* target : newcomers)
			PlayEffectOn(*target, effect);
	}
};

struct PlayAudioAuraData : AuraActionData {
	VoiceLines audioDataList;

	FIELDS(audioDataList)

	void AppliedAuraToTargets(GameAction& aura, const Targets& newcomers) const override
	{
		// Only the number of newcomers matters. The sound is chosen inside the loop, so three
		// newcomers make three separate choices, each for the hero of the aura's owner.
		for (size_t played = 0; played < newcomers.size(); ++played)
			PlaySound(aura.sim, ChooseSound(audioDataList, Need(aura.owner.player.hero, "a hero")));
	}
};

// Once for all of them.

struct DelayAuraData : AuraActionData {
	// Not multiplied by the newcomers: 0.5 is sent once as 0.5, whether one target or five were
	// reached.
	float delaySeconds = 0;

	FIELDS(delaySeconds)

	void AppliedAuraToTargets(GameAction& aura, const Targets&) const override { SendDelay(aura.sim, delaySeconds); }
};

struct HeroAbilityTriggeredAuraData : AuraActionData {
	int abilityIndex = 0;

	FIELDS(abilityIndex)

	void AppliedAuraToTargets(GameAction& aura, const Targets&) const override
	{
		// The hero is that of the aura's owner, whichever side the newcomers are on.
		Need(aura.owner.player.hero, "a hero").TriggerAbility(abilityIndex);
	}
};

struct UseAbilityAuraData : AuraActionData {
	int abilityIndex = 0;
	// Unlike in the kinds above, animation and effect are not Required: a null one is sent as the
	// key for none.
	const AnimationObject* animation = nullptr;
	const EffectData* effect = nullptr;

	FIELDS(abilityIndex, animation, effect)

	void AppliedAuraToTargets(GameAction& aura, const Targets&) const override
	{
		// One event stands for all the newcomers, so it names no single target and carries the
		// default id.
		aura.sim.AddSimEvent(TargetUsedAbilityEvent{.playerNumber = aura.owner.player.playerIndex,
			.sourceId = aura.owner.id,
			.animationKey = UniqueIdOrNone(animation),
			.effectKey = UniqueIdOrNone(effect),
			.targetId = ObjectId::Default,
			.abilityId = abilityIndex});
	}
};

REGISTER_KINDS(StatusAuraData, InfoAuraData, CreateProjectileAuraData, PlayAnimationAuraData, PlayEffectAuraData,
	PlayAudioAuraData, DelayAuraData, HeroAbilityTriggeredAuraData, UseAbilityAuraData);

} // namespace
