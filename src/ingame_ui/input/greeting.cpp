/*
 * Lets the player's hero speak a greeting and the opponent's hero answer it, in one coroutine that
 * waits out each line. Two heroes with the same data take their lines from the mirror lists
 * instead. The running task is kept at file scope, so that HearGreetingOut can wait for what
 * PlayGreetingSound began; a new greeting takes its place.
 */
#include "ingame_ui/input/greeting.h"

#include "audio/audio.h"
#include "audio/audio_components.h"
#include "common/basics/debug.h"
#include "common/random/random.h"
#include "data/art.h"
#include "data/heroes.h"
#include "engine/core/global_state.h"
#include "engine/sound/audio_clip.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/units/hero_ui.h"

namespace {

Task<> latest;
const GlobalState reset([] { latest = {}; });

constexpr int kOpeningMilliseconds = 2500;
constexpr int kUsualLineMilliseconds = 3000;

// From the listener to each speaker.
constexpr Vector3 kToTheRight = {2, 0, 0};

const HeroData* HeroOf(const PlayerUI* half)
{
	return half && half->heroUI ? half->heroUI->GetData() : nullptr;
}

const AudioHeroData* VoiceOf(const HeroData* hero)
{
	return hero && hero->heroArtData ? hero->heroArtData->heroAudioData : nullptr;
}

Vector3 ListenerPosition()
{
	const AudioUpdater* listener = AudioUpdater::GetAudioUpdater();
	return listener ? listener->Object().WorldPosition() : Vector3();
}

// A line has no clip yet while that loads, or when the sound is off.
int MillisecondsOf(Audio::AudioId line)
{
	// The length is in seconds: a clip of 1.25 gives 1250.
	if (const std::shared_ptr<AudioClip> clip = Audio::GetAudioClip(line))
		return static_cast<int>(clip->length * 1000);
	QM_VERBOSE(QMDebug::LogWarning(fmt::format("Audioclip not found for hero greeting. AudioId: {}", line)));
	return kUsualLineMilliseconds;
}

// The Refs are taken by value because the coroutine reads them again after its waits, when a
// caller's own may be gone.
Task<> Greet(Ref<PlayerUI> player, Ref<PlayerUI> opponent)
{
	co_await TaskUtils::DelayBasedOnGameTime(kOpeningMilliseconds);
	const AudioHeroData* ownVoice = VoiceOf(HeroOf(player));
	const AudioHeroData* otherVoice = VoiceOf(HeroOf(opponent));
	if (!ownVoice)
		co_return;

	const bool isMirror = HeroOf(player) == HeroOf(opponent);
	// The frame number serves as the line's id, by which MillisecondsOf finds the clip again.
	const auto lineId = static_cast<Audio::AudioId>(Clock::FrameCount());
	const int greeting = Audio::PlayFromAudioDataList(
		isMirror ? ownVoice->heroVoiceMirrorGreetData : ownVoice->heroVoiceGreetData, ListenerPosition() - kToTheRight, lineId);
	// A negative index means that no line was played, so there is nothing to answer.
	if (greeting < 0 || !otherVoice)
		co_return;

	// In a mirror match each greeting has its own answer.
	const VoiceLines& replies = isMirror ? ownVoice->heroVoiceMirrorResponseData : otherVoice->heroVoiceGreetData;
	const int count = static_cast<int>(replies.size());
	// In a mirror match greeting 2 gets reply 2. Otherwise the choice is random, except that an
	// empty list keeps the greeting's index, which the next test then rejects.
	const int reply = isMirror || count == 0 ? greeting : GlobalRandom().Next(count);
	if (reply >= count)
		co_return;

	// The timer shifts the reply from the end of the greeting: 1800 ms with a timer of -300 waits
	// 1500.
	co_await TaskUtils::DelayBasedOnGameTime(MillisecondsOf(lineId) + replies[reply]->replyInterruptTimer);
	if (!player || !opponent)
		co_return;
	std::optional<std::span<const CosmeticId>> voicePacks;
	// Mirror replies come from the player's own voice data, so the opponent's cosmetics are passed
	// only with the opponent's lines.
	if (!isMirror)
		voicePacks = opponent->GetActiveCosmetics();
	const auto replyId = static_cast<Audio::AudioId>(Clock::FrameCount());
	Audio::PlayFromAudioDataList(replies, ListenerPosition() + kToTheRight, replyId, reply, voicePacks);
	// Without this wait the task would end as the reply begins, and HearGreetingOut with it.
	co_await TaskUtils::DelayBasedOnGameTime(MillisecondsOf(replyId));
}

} // namespace

Task<> PlayGreetingSound(Ref<PlayerUI> player, Ref<PlayerUI> opponent)
{
	return latest = Greet(std::move(player), std::move(opponent));
}

Task<> HearGreetingOut()
{
	// With the voices off there is nothing to hear.
	return Audio::VoiceVolume.Get() > 0 ? latest : Task<>();
}
