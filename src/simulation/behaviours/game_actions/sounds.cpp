/*
 * Chooses a sound for a hero and queues sounds and emotes as events. A null from ChooseSound can
 * go straight into PlaySound, which then stays silent.
 */
#include "simulation/behaviours/game_actions/sounds.h"

#include "data/cosmetics.h"
#include "data/heroes.h"
#include "simbridge/events/play_events.h"
#include "simbridge/events/presentation_events.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

const AudioData* ChooseSound(const VoiceLines& lines, const Hero& hero)
{
	if (lines.empty())
		return nullptr;
	const AudioData* drawn = lines[GlobalRandom().Next(static_cast<int>(lines.size()))];
	// The first line is the fallback and is not checked itself. If only the second of three lines
	// is owned, draws of the first and third both end at the first.
	return drawn && drawn->IsPurchased(drawn->cosmeticId, hero.activeCosmetics) ? drawn : lines.front();
}

void PlaySound(MatchSimulator& sim, const AudioData* sound, int recipient)
{
	if (sound)
		sim.AddSimEvent(PlayAudioEvent{.audioId = sound->uniqueId, .sendToPlayerId = recipient});
}

void SendEmote(const Simulation::Player& player, const EmoteCosmeticObject& emote)
{
	using GameActions::UniqueIdOrNone;
	// For a hero without a line here the emote is still sent, with a voiceId of -1.
	const auto line = std::ranges::find(emote.voiceLines, player.hero->data->heroId, &HeroVoiceLine::hero);
	player.sim.AddSimEvent(PlayEmoteEvent{
		.playerNumber = player.playerIndex,
		.emoteId = static_cast<int>(emote.cosmeticId),
		.audioId = UniqueIdOrNone(emote.emoteSound),
		.voiceId = line == emote.voiceLines.end() ? -1 : UniqueIdOrNone(line->GetAudioData(0)),
	});
}
