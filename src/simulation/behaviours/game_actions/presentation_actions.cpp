// Actions that change nothing in the match, and only give the screens something to show or to play.

#include "data/all_data.h"
#include "simbridge/events/announcement_events.h"
#include "simbridge/events/combat_events.h"
#include "simbridge/events/hand_events.h"
#include "simbridge/events/play_events.h"
#include "simbridge/events/presentation_events.h"
#include "simulation/behaviours/game_actions/shared_steps.h"
#include "simulation/behaviours/game_actions/sounds.h"

namespace GameActions {
namespace {

// The screens pause, once for each target. The rules do not.
struct DelayData : EachTargetActionData {
	float delaySeconds = 0;

	FIELDS_WITH_BASE(GameActionData, delaySeconds)

	void PerformOn(GameAction& action, VariableObject&, const ActionParameterPackage&) const override
	{
		SendDelay(action.sim, delaySeconds);
	}
};

// The camera shakes, once for each target.
struct CameraShakeData : EachTargetActionData {
	float magnitude = 0;
	float duration = 0;

	FIELDS_WITH_BASE(GameActionData, magnitude, duration)

	void PerformOn(GameAction& action, VariableObject&, const ActionParameterPackage&) const override
	{
		action.sim.AddSimEvent(CameraShakeEvent::Of(magnitude, duration));
	}
};

// The target plays an animation.
struct PlayAnimationData : EachTargetActionData {
	const AnimationObject* animationKey = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(animationKey))

	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		PlayAnimationOn(target, animationKey);
	}
};

// An effect plays on each target, or once in the middle of the board.
struct PlayEffectData : GameActionData {
	const EffectData* effectData = nullptr;
	bool playEffectToMiddle = false;

	FIELDS_WITH_BASE(GameActionData, Required(effectData), playEffectToMiddle)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		if (playEffectToMiddle) {
			action.sim.AddSimEvent(
				TargetPlayEffectEvent{.id = ObjectId::Default, .effectId = Need(effectData, "an effect").uniqueId});
			return true;
		}
		for (VariableObject* target : action.GetTargets(parameters))
			PlayEffectOn(*target, effectData);
		return true;
	}
};

// A projectile flies to each target, or one to the middle of the board. Refuses when it has nothing to fly to.
struct CreateProjectileData : GameActionData {
	VariableOwner from = VariableOwner::Owner;
	const ProjectileArtData* projectile = nullptr;
	bool fireToMiddle = false;

	FIELDS_WITH_BASE(GameActionData, from, Required(projectile), fireToMiddle)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		VariableObject& owner = action.owner;
		const auto fire = [&](const Player& player, VariableObject* target) {
			action.sim.AddSimEvent(CreateProjectileEvent{
				.playerNumber = player.playerIndex,
				.fromId = GetVariableObject(from, owner, target ? target : &owner, parameters).id,
				.targetId = IdOrNone(target),
				.projectileId = Need(projectile, "a projectile").uniqueId,
			});
		};

		if (fireToMiddle) {
			fire(parameters.from ? parameters.from->player : owner.player, nullptr);
			return true;
		}
		const Targets targets = action.GetTargets(parameters);
		for (VariableObject* target : targets)
			fire(owner.player, target);
		return !targets.empty();
	}
};

// The owner is seen to use an ability on the target of the event.
struct UsedAbilityData : GameActionData {
	const AnimationObject* animation = nullptr;
	const EffectData* effect = nullptr;
	int abilityIndex = 0;

	FIELDS_WITH_BASE(GameActionData, animation, effect, abilityIndex)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		action.sim.AddSimEvent(TargetUsedAbilityEvent{
			.playerNumber = action.owner.player.playerIndex,
			.sourceId = action.owner.id,
			.animationKey = UniqueIdOrNone(animation),
			.effectKey = UniqueIdOrNone(effect),
			.targetId = IdOrNone(parameters.target),
			.abilityId = abilityIndex,
		});
		return true;
	}
};

// A sound plays, once for each target.
struct PlayAudioData : GameActionData {
	// Who hears it, seen from the target's side.
	NESTED_ENUM(PlayerType, int32_t, Both, Player, Opponent);

	VoiceLines audioDataList;
	PlayerType playerType = PlayerType::Both;

	// When set, the action refuses for a side with another hero.
	HeroId heroId = HeroId::None;

	FIELDS_WITH_BASE(GameActionData, audioDataList, playerType, heroId)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		const Hero& hero = *action.owner.player.hero;
		if (heroId != HeroId::None && heroId != hero.data->heroId)
			return false;

		for (const VariableObject* target : action.GetTargets(parameters))
			PlaySound(action.sim, ChooseSound(audioDataList, hero), RecipientFor(target->player));
		return true;
	}

private:
	int RecipientFor(const Player& player) const
	{
		if (playerType == PlayerType::Both)
			return ISimEvent::SendToAllPlayersId;
		return playerType == PlayerType::Player ? player.playerIndex : player.Opponent().playerIndex;
	}
};

// The second side, which in a scripted match is the opponent, shows an emote.
struct PlayEmoteOnPlayerTwoData : GameActionData {
	static constexpr int kSide = 1;

	CosmeticId cosmeticId = CosmeticId::NoCosmetic;

	FIELDS_WITH_BASE(GameActionData, Required(cosmeticId))

	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		const EmoteCosmeticObject& emote = Need(AllData::Get().allCosmeticData.GetEmoteFromId(cosmeticId), "an emote");
		SendEmote(action.sim.GetPlayer(kSide), emote);
		return true;
	}
};

// Warns the owner's player that the track is full.
struct ShowTrackFullWarningData : GameActionData {
	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		const int side = action.owner.player.playerIndex;
		action.sim.AddSimEvent(PlayerPlimpTrackFullEvent{.playerNumber = side, .sendtoPlayerId = side});
		return true;
	}
};

REGISTER_KINDS(DelayData, CameraShakeData, PlayAnimationData, PlayEffectData, CreateProjectileData, UsedAbilityData,
	PlayAudioData, PlayEmoteOnPlayerTwoData, ShowTrackFullWarningData);

} // namespace
} // namespace GameActions
