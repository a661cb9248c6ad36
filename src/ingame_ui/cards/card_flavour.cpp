/*
 * Finds a card's flavour text under its localisation key, first in the active language, then in
 * English, and otherwise gives an empty string.
 */
#include "ingame_ui/cards/card_flavour.h"

#include "common/localisation/localization_manager.h"
#include "data/card_text_converter.h"

std::string CardFlavour::Of(const CardData& card)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	const std::string key = card.cardArtData->cardlocsKey + ".Flavor";
	const auto flavour = texts.TryGetText(texts.ActiveLanguage(), key);
	return flavour ? *flavour : texts.TryGetText(Language::English, key).value_or("");
}

bool CardFlavour::IsOnFace(const CardData& card)
{
	// Judged by the card's printed variables, not by its present ones.
	return CardTextConverter::ConvertDescription(card.cardArtData->DescriptionKey(), card.AllVariables()).empty();
}
