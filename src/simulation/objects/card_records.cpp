/*
 * Looks up cards by name and answers questions about a card's record, treating gaps in the data as
 * a plain no.
 */
#include "simulation/objects/card_records.h"

#include "data/all_data.h"
#include "simbridge/events/presentation_events.h"

bool HasKeyword(const CardData& data, int64_t infoId)
{
	return std::ranges::any_of(data.keywordInfo, [&](const InfoObjectData* info) { return info && info->uniqueId == infoId; });
}

void PlayCardSound(MatchSimulator& sim, const CardData& data, const AudioData* AudioCardData::* sound)
{
	// The art, its audio record and the single sound can each be missing; then no event is sent.
	const AudioCardData* sounds = data.cardArtData ? data.cardArtData->cardAudioData : nullptr;
	if (sounds && sounds->*sound)
		sim.AddSimEvent(PlayAudioEvent{(sounds->*sound)->uniqueId, ISimEvent::SendToAllPlayersId});
}

const CardData* FindCardNamed(std::string_view cardIdName)
{
	// A name outside the enum gives null, just as an id without a card does.
	const std::optional<CardId> cardId = ParseEnum<CardId>(cardIdName);
	return cardId ? AllData::Get().allCardsData.allCards.Find(*cardId) : nullptr;
}
