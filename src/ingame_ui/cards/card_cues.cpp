/*
 * Gives handled cards their sounds, their pose on the board and their drawing order. Cards whose
 * art has no audio data stay silent.
 */
#include "ingame_ui/cards/card_cues.h"

#include "audio/audio.h"
#include "data/all_data.h"
#include "engine/graphics/graphic.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "ingame_ui/screen/match_screen_services.h"

namespace CardCues {

namespace {

constexpr Vector3 kLyingLift = {0, 0.01f, 0};
constexpr float kLyingScale = 0.5f;

const AudioCardData* SoundsOf(const Cards::Card& card)
{
	return card.cardData->cardArtData->cardAudioData;
}

} // namespace

void PlaySelectSound(const Cards::Card& card)
{
	if (const AudioCardData* sounds = SoundsOf(card))
		Audio::PlayFromAudioData(sounds->selectCardData);
}

void PlayCastSounds(const Cards::Card& card)
{
	if (const AudioCardData* sounds = SoundsOf(card)) {
		Audio::PlayFromAudioData(sounds->playCardData);
		Audio::PlayFromAudioData(sounds->effectCardData);
	}
}

void LayDown(Cards::Card& card, Vector3 boardPosition, float turn)
{
	// The card must already have a spacer. At half scale, a card of 1.16 by 1.62 covers 0.58 by
	// 0.81 of the board.
	card.handSpacer->SetLockedPosition(
		{boardPosition + kLyingLift, Quaternion::FromEuler({-90, turn, 0}), Vector3::kOne * kLyingScale});
}

void BringForward(const Cards::Card& card, int queues)
{
	// The shift is relative and adds up over repeated calls; the negative amount takes it back.
	// Inactive groups are included, so parts that appear later keep their place.
	for (DrawGroup* group : card.Object().FindAllBelow<DrawGroup>(Search::IncludeInactive))
		group->queue += queues;
}

float RaisedScale()
{
	return MatchScreenServices::Get().UseMobileSettings() ? InGameUI::kMobilHoverScale : 1;
}

} // namespace CardCues
