/*
 * Fills and opens the panels that lie over the deck page. The shared base connects both the close
 * button and the background to one handler, which clicks and hides the object. Each showing writes
 * its content first and activates the panel last, so nothing stale is seen. The panels are kept
 * and filled again rather than rebuilt.
 */
#include "menus/collection/decks/deck_popups.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "menus/collection/decks/deck_rules.h"

REGISTER_KINDS(HeroAbilityPopup, DeckInspectPopup);

void DeckPanel::OnCreate()
{
	Listen(closeButton->onClick, &DeckPanel::Close);
	Listen(backgroundButton->onClick, &DeckPanel::Close);
}

void DeckPanel::Close()
{
	Audio::PlayClick();
	Object().SetActive(false);
}

void HeroAbilityPopup::Show(HeroId hero)
{
	Audio::PlayClick();
	heroAbilityInfo->ShowHeroAbilities(hero);
	Object().SetActive(true);
}

void DeckInspectPopup::ShowDeck(const DeckSaveData& deck)
{
	Audio::PlayClick();
	deckName->SetText(deck.deckName);
	// Without data for the hero, the three pictures stay as they were, while the name and the
	// cards are still shown.
	if (const HeroData* hero = AllData::Get().allHeroesData.GetHero(deck.heroId)) {
		ResourceLoader::LoadSpriteFromSpriteReference(hero->heroArtData->heroBackground, background.Get());
		ResourceLoader::LoadSpriteFromSpriteReference(hero->heroArtData->heroBanner, heroBanner.Get());
		ResourceLoader::LoadSpriteFromSpriteReference(hero->heroArtData->heroPortrait, heroIcon.Get());
	}

	// Counts, types and columns share one index, so the columns must be set up in the order
	// monkey, Plimp, power.
	const std::array counts = {monkeyCount, plimpCount, powerCount};
	constexpr std::array kTypes = {CardType::Monkey, CardType::Plimp, CardType::Power};
	const std::vector<DeckEntry> entries = ListCards(deck.Cards);
	for (size_t index = 0; index < kTypes.size(); ++index) {
		counts[index]->SetText(LocalizationManager::Instance().FormatInt(DeckRules::CopiesOf(deck, kTypes[index])));
		// The rows of the deck shown before would otherwise stay above the new ones.
		columns.at(index)->Clear();
		for (const auto& [card, copies] : entries) {
			if (card->Type() != kTypes[index])
				continue;
			auto& row = columns[index]->Add<DeckCardButton>();
			row.Init(*card,
				{.ShowCardInfo = [](const CardData& shown) { TaskExtensions::RunAsync(MenuPopups::ShowCardInfo(shown)); }});
			row.SetAmount(copies);
		}
	}
	Object().SetActive(true);
}
