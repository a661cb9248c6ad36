#pragma once

// Pure show. The time that these take on the screen holds back every later record, which is how the rules set the pace.

#include "simbridge/events/sim_event.h"

// An object shows the use of an ability; a key of -1 means no animation or no effect.
struct TargetUsedAbilityEvent {
	int playerNumber = 0;
	ObjectId sourceId;
	int64_t animationKey = -1;
	int64_t effectKey = -1;
	ObjectId targetId;
	int abilityId = 0;

	static constexpr auto kType = SimEventType::TargetUsedAbility;
	FIELDS(AsPlayer(playerNumber), sourceId, animationKey, effectKey, targetId, abilityId)
};

// An object on the board or in a hand plays an animation.
struct TargetPlayAnimationEvent {
	ObjectId id;
	int64_t animationKey = 0;

	static constexpr auto kType = SimEventType::TargetPlayAnimation;
	FIELDS(id, animationKey)
};

// An effect plays on an object or, without one, in the middle of the board.
struct TargetPlayEffectEvent {
	ObjectId id;
	int64_t effectId = 0;

	static constexpr auto kType = SimEventType::TargetPlayEffect;
	FIELDS(id, effectId)
};

// Messages that the player reads one after another.
struct ShowMessageEvent {
	std::vector<int> messageId;

	static constexpr auto kType = SimEventType::ShowMessage;
	FIELDS(messageId)
};

// A sound, for one player or for both.
struct PlayAudioEvent {
	int audioId = 0;
	int sendToPlayerId = 0;

	static constexpr auto kType = SimEventType::PlayAudio;
	int SendToPlayerId() const { return sendToPlayerId; }
	FIELDS(audioId, Unsent(sendToPlayerId))
};

// A pause in game time.
struct DelayEvent {
	int delayMilliseconds = 0;

	static constexpr auto kType = SimEventType::Delay;
	FIELDS(delayMilliseconds)
};
