/*
 * Lets the player pick a hero and one of the hero's decks, then stores a copy of that deck as the
 * run's own. Open groups the campaign's decks by hero, ShowPanel lists those of one hero, and
 * DeckSelected sets `selected`, on which the buttons, the unlock panel and ChooseDeck depend.
 * Markers are worked out anew from the player's data at each update, so a change in the save has
 * to come before UpdateMarkers.
 */
#include "menus/campaigns/battleground/hero_picker.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "engine/system/guid.h"
#include "engine/ui/scroll_view.h"
#include "user/game.h"
#include "user/zuv_player.h"

REGISTER_KINDS(HeroOptions, DeckOption, HeroPicker);

namespace {

DeckStanding StandingOf(const PlayableDeckData* deck)
{
	return DeckStanding::Of(*deck, *Game::Player());
}

OrderedMap<CardId, int> CardsOf(const PlayableDeckData& deck)
{
	OrderedMap<CardId, int> cards;
	for (const auto& [card, copies] : deck.cards)
		cards[card] = copies;
	return cards;
}

} // namespace

void HeroOptions::Init(const HeroData& hero, Decks newDecks)
{
	Object().name = hero.name;
	heroId = hero.heroId;
	decks = std::move(newDecks);
	ResourceLoader::LoadSpriteFromSpriteReference(hero.heroArtData->heroPortrait, heroIcon.Get());
	UpdateMarkers();
}

void HeroOptions::UpdateMarkers()
{
	const bool hasNews = std::ranges::any_of(decks, &DeckStanding::HasNews, StandingOf);
	// The lock shows only if the hero has no owned deck at all; a single owned one removes it.
	lockPip->SetActive(std::ranges::none_of(decks, &DeckStanding::isOwned, StandingOf));
	notificationPip->SetActive(hasNews);
	// News goes before completion: a hero whose decks have all won still shows only the
	// notification while one of them has news.
	completed->SetActive(!hasNews && std::ranges::all_of(decks, &DeckStanding::hasWon, StandingOf));
}

void DeckOption::Init(const PlayableDeckData& newDeck)
{
	Object().name = newDeck.name;
	deck = &newDeck;
	deckName->SetText(TextOf(deck->deckName));
	if (deck->deckCosmetics)
		ResourceLoader::LoadSpriteFromSpriteReference(deck->deckCosmetics->largeIcon, icon.Get());
	UpdateMarkers();
}

void DeckOption::UpdateMarkers()
{
	const DeckStanding standing = StandingOf(deck);
	deckLocked->SetActive(!standing.CanPlay());
	completed->SetActive(standing.hasWon && standing.CanPlay() && !standing.HasNews());
	pip->SetActive(standing.HasNews());
}

void HeroPicker::OnCreate()
{
	Listen(confirmBtn->onClick, &HeroPicker::ChooseDeck);
	// Reads `selected` at the time of the click, so a deck must have been selected by then.
	Listen(claimRewardBtn->onClick, [this] { onClaim(*selected); });
}

void HeroPicker::Open(const CampaignLancersBattlegroundData& campaign)
{
	// An entry arises only together with its first deck, so the lists are never empty and
	// ShowPanel can rely on front().
	OrderedMap<HeroId, HeroOptions::Decks> decksOf;
	for (const PlayableDeckData* deck : campaign.playableDecks)
		decksOf[deck->heroId].push_back(deck);

	Object().SetActive(true);
	heroOptions->Clear();
	HeroOptions* first = nullptr;
	for (const auto& [heroId, decks] : decksOf) {
		const HeroData* hero = AllData::Get().allHeroesData.GetHero(heroId);
		// A hero without data gets no tab, and ShowPanel can look up the hero of any tab without a
		// check.
		if (!hero)
			continue;
		HeroOptions& option = heroOptions->Add<HeroOptions>();
		option.Init(*hero, decks);
		first = first ? first : &option;
		// The listener keeps a reference to the row, which therefore must stay in place as long as
		// its toggle can report.
		Listen(option.heroToggle->onValueChanged, [this, &option](bool isOn) {
			if (!isOn)
				return;
			Audio::Play("Select");
			ShowPanel(option);
		});
	}
	if (!first)
		return;
	// Set without notice to avoid the sound, so the panel has to be shown by an explicit call.
	first->heroToggle->SetIsOnWithoutNotify(true);
	ShowPanel(*first);
}

void HeroPicker::ShowPanel(const HeroOptions& option)
{
	const HeroData& hero = *AllData::Get().allHeroesData.GetHero(option.heroId);
	heroName->SetText(TextOf(hero.heroArtData->heroName));
	ResourceLoader::LoadSpriteFromSpriteReference(hero.heroArtData->heroBanner, heroBanner.Get());
	heroAbilities->ShowHeroAbilities(option.heroId);

	deckOptions->Clear();
	for (const PlayableDeckData* deck : option.decks) {
		DeckOption& tile = deckOptions->Add<DeckOption>();
		tile.Init(*deck);
		// The front deck starts switched on, matching the DeckSelected call after the loop.
		tile.toggle->SetIsOnWithoutNotify(deck == option.decks.front());
		Listen(tile.toggle->onValueChanged, [this, deck](bool isOn) {
			if (!isOn)
				return;
			Audio::PlayClick();
			DeckSelected(*deck);
		});
	}
	DeckSelected(*option.decks.front());
}

void HeroPicker::DeckSelected(const PlayableDeckData& deck)
{
	// Set before anything else, because the standing and the markers below are read through it.
	selected = &deck;
	cardList->Show(CardsOf(deck));
	cardList->Object().GetComponent<ScrollView>()->ScrollToTop();
	deckWords->SetText(TextOf(deck.name + ".Description"));
	const auto player = Game::Player();
	// Only an owned deck is marked as seen. One that is still locked keeps its news for the time
	// it is unlocked.
	if (StandingOf(selected).isNew && StandingOf(selected).isOwned) {
		player->Data().lancersBattlegroundSaveData.seenUnlockedDecks.insert(deck.uniqueId);
		player->Save();
	}
	UpdateMarkers();
}

void HeroPicker::UpdateMarkers()
{
	for (const Ref<SceneObject>& row : heroOptions->Rows())
		row->GetComponent<HeroOptions>()->UpdateMarkers();
	for (const Ref<SceneObject>& row : deckOptions->Rows())
		row->GetComponent<DeckOption>()->UpdateMarkers();
	ShowDeckState();
}

void HeroPicker::ShowDeckState()
{
	const DeckStanding standing = StandingOf(selected);
	confirmBtn->interactable = standing.CanPlay();
	claimRewardBtn->Object().SetActive(standing.canClaim);
	storeMessage->SetActive(!standing.isOwned);

	const int goal = selected->statRequiredAmount;
	// A goal of 0 means there is nothing to reach, and the panel stays hidden. With a goal of 10,
	// a progress of 13 is shown as 10 of 10.
	unlockPanel->SetActive(goal > 0);
	if (goal > 0) {
		unlockRequirementsTxt->SetText(TextOf(selected->unlockRequirementLocs));
		unlockProgress->Show(std::clamp(selected->GetProgress(), 0, goal), goal);
	}
}

void HeroPicker::ChooseDeck()
{
	Audio::PlayClick();
	const auto player = Game::Player();
	PlayerSaveData& save = player->Data();
	SavedDeck deck;
	deck.deckUniqueId = Guid::NewGuid().ToString();
	deck.deckName = selected->deckName;
	deck.heroId = selected->heroId;
	deck.cardBackId = selected->deckCosmetics ? selected->deckCosmetics->cosmeticId : CosmeticId::CardBackDefault;
	deck.heroPlatformId = CosmeticId::HeroBaseDefault;
	deck.heroPetId = CosmeticId::NoCosmetic;
	// The run gets its own counts, so cards added later do not change the campaign's deck.
	deck.Cards = CardsOf(*selected);
	save.lancersBattlegroundSaveData.chosenDeck = std::move(deck);
	save.lancersBattlegroundSaveData.deckId = selected->uniqueId;
	// The counter is raised before the save below, so the new value is stored along with the deck.
	AnalyticsManager::AdventureDeckSelected(selected->deckName, ToString(selected->heroId), ++save.analyticAdventureChoiceCount);
	player->SaveAndSync();
	// Comes last, so that listeners find the chosen deck already in the player's data.
	onPickDeck();
}
