/*
 * Tells which parts of a deck are chosen, counts its cards, and puts checks around the field list:
 * after reading, but before writing.
 */
#include "simbridge/model/deck_save_data.h"

#include "data/card_id.h"

#include <fmt/core.h>

namespace {

bool IsChosen(CosmeticId id)
{
	return id != CosmeticId::NoCosmetic && id != CosmeticId::UNDEFINED;
}

} // namespace

bool DeckSaveData::HasValidHero() const
{
	return heroId != HeroId::None;
}

bool DeckSaveData::HasValidCardBack() const
{
	return IsChosen(cardBackId);
}

bool DeckSaveData::HasValidHeroPlatform() const
{
	return IsChosen(heroPlatformId);
}

bool DeckSaveData::HasValidHeroPet() const
{
	return IsChosen(heroPetId);
}

int DeckSaveData::GetCardCount() const
{
	// Adds up copies, not different cards: one card with 3 copies and another with 1 give 4.
	int count = 0;
	for (const auto& [card, copies] : Cards)
		count += copies;
	return count;
}

void DeckSaveData::ReadBinary(BinaryReader& reader)
{
	ReadFields(reader, Fields());
	// The ids are known only after the read, so a throw here leaves the deck already overwritten.
	for (const auto& [card, copies] : Cards) {
		if (!IsDefined(card) || card == CardId::UNDEFINED || card == CardId::EmptyCard)
			throw BinaryError(fmt::format("Invalid Card ID '{}'!", static_cast<int>(card)));
	}
}

void DeckSaveData::WriteBinary(BinaryWriter& writer) const
{
	// Checked before the first field goes out, so a refused deck writes nothing.
	for (const auto& [card, copies] : Cards) {
		if (copies < 0 || copies > std::numeric_limits<uint8_t>::max())
			throw BinaryError(fmt::format("Invalid deck '{}'! Has {} of card ID {}...", deckName, copies, ToString(card)));
	}
	WriteFields(writer, Fields());
}
