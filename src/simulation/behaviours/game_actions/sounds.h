#pragma once

#include "common/records/audio_data.h"
#include "simbridge/events/sim_event.h"
#include "simulation/forward.h"

struct EmoteCosmeticObject;

// Draws one of the lines, and takes it if it belongs to a voice pack that the hero has active; else the first line.
// Null for an empty list. Sounds are no rule, so the draw does not come from the match's generator.
const AudioData* ChooseSound(const VoiceLines& lines, const Hero& hero);

// Sends nothing without a sound.
void PlaySound(MatchSimulator& sim, const AudioData* sound, int recipient = ISimEvent::SendToAllPlayersId);

// The side shows the emote by rule rather than by a person's choice, in its hero's voice if there is a line for that.
void SendEmote(const Simulation::Player& player, const EmoteCosmeticObject& emote);
