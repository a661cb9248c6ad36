/*
 * Plays the abilities, animations, effects, sounds and pauses that the rules ask for by id.
 * Animations and effects look for a target on the board first and then for a card in either hand,
 * and an id found nowhere gives a finished task. The next record waits for a view's task, but not
 * for a sound.
 */
#include "audio/audio.h"
#include "data/all_data.h"
#include "ingame_ui/animation/effect.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/input/greeting.h"
#include "ingame_ui/playback/hand_cards.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/units/target.h"
#include "simbridge/events/presentation_events.h"

namespace {

Task<> DoAction(const TargetUsedAbilityEvent& event, InGameUI& screen)
{
	Target* source = screen.GetTarget(event.sourceId);
	if (!source)
		return {};
	return source->UseAbility(event.abilityId, event.animationKey, event.effectKey, screen.GetTarget(event.targetId));
}

Task<> DoAction(const TargetPlayAnimationEvent& event, InGameUI& screen)
{
	if (Target* target = screen.GetTarget(event.id))
		return target->PlayAnimation(event.animationKey);
	Cards::Card* card = FindInHands(screen, event.id);
	return card ? card->PlayAnimation(event.animationKey) : Task<>();
}

Task<> DoAction(const TargetPlayEffectEvent& event, InGameUI& screen)
{
	// The default id names no object, so the effect belongs to the local play field as a whole.
	if (event.id == ObjectId::Default)
		return screen.clientUI->playFieldUI->PlayEffect(ShownRecords::FindEffect(event.effectId));
	if (Target* target = screen.GetTarget(event.id))
		return target->PlayEffect(event.effectId);
	Cards::Card* card = FindInHands(screen, event.id);
	return card ? card->PlayEffect(event.effectId) : Task<>();
}

Task<> DoAction(const PlayAudioEvent& event, InGameUI&)
{
	// While the heroes greet each other, neither cries out at a blow.
	const AudioData* sound = AllData::Get().allAudio.GetSoundAudioDataFromId(event.audioId);
	// A voice line during the greeting is dropped, not put off. Other kinds of sound still play,
	// and an unknown id is silent.
	if (sound && (sound->audioType != Audio::AudioType::Voice || HearGreetingOut().IsDone()))
		Audio::Play(*sound);
	return {};
}

Task<> DoAction(const DelayEvent& event, InGameUI&)
{
	// The task itself is done at once. Playback::Play serves the pause before the next record,
	// which lets a hover or an emote through meanwhile.
	Playback::BeginPause(event.delayMilliseconds);
	return {};
}

REGISTER_PLAYBACK(TargetUsedAbilityEvent, TargetPlayAnimationEvent, TargetPlayEffectEvent, PlayAudioEvent, DelayEvent);

} // namespace
