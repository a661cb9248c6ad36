/*
 * Puts the cards that have a type through one deck row in each supported language and checks that
 * the name fits. The row is used again for each card, so Init has to replace the last name, and
 * Step comes before the measuring so that the new text is laid out.
 */
#include "menus/common/deck_card_button.h"

#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/game_data.h"
#include "support/display/fixture.h"

namespace {

// The row is as wide as beside the collection on a screen of 4:3, where it is narrowest.
TEST_F(DisplayTest, ARowOfADeckHasRoomForEveryNameInEveryLanguage)
{
	GameData::Shipped().Install();
	LocalizationManager& texts = LocalizationManager::Instance();
	texts.Initialise();
	Finish(texts.LoadAsync());
	LoadInterface(R"({"template": "kit/deck_card", "size": [335, 38]})");
	DeckCardButton& row = Find<DeckCardButton>("deckCard");
	for (const Language language : texts.SupportedLanguages()) {
		Finish(texts.UpdateLanguageAsync(language));
		for (const CardData* card : AllData::Get().allCardsData.allCards) {
			if (card->Type() == CardType::None)
				continue;
			row.Init(*card, {.IsEditingDeck = [] { return true; }});
			Step();
			EXPECT_FALSE(row.cardName->Overflows()) << ToString(language) << ": " << row.cardName->GetText();
		}
	}
}

} // namespace
