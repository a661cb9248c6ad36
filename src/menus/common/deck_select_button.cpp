/*
 * Shows one of the player's decks and keeps in step with it. Only the id is kept, and Deck looks
 * up the record each time, so a deleted deck gives null and not a stale pointer. FollowDeck runs
 * on every update and redraws name, hero and cosmetics when they differ from the look last shown.
 * The banned and incomplete marks change only in UpdateDeck, which has to be called when the cards
 * change.
 */
#include "menus/common/deck_select_button.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

namespace {

// This writes into the deck it is given, which for FollowDeck is the player's own record and not a
// copy. Nothing is saved here.
void ChooseDefaultCosmetics(DeckSaveData& deck)
{
	if (!deck.HasValidCardBack())
		deck.cardBackId = CosmeticId::CardBackDefault;
	if (!deck.HasValidHeroPlatform())
		deck.heroPlatformId = CosmeticId::HeroBaseDefault;
	if (!deck.HasValidHeroPet())
		deck.heroPetId = CosmeticId::NoCosmetic;
}

const CosmeticObject* FindCosmetic(CosmeticId id)
{
	return AllData::Get().allCosmeticData.GetCosmeticFromId(id);
}

void ShowUnlessPlain(Image* icon, CosmeticId id, CosmeticId plain)
{
	if (!icon)
		return;
	const CosmeticObject* cosmetic = id == plain ? nullptr : FindCosmetic(id);
	// The parent is switched, so whatever frames the icon goes with it. That happens for the plain
	// choice and for an id without a record.
	icon->Object().Parent()->SetActive(cosmetic != nullptr);
	if (cosmetic)
		ResourceLoader::LoadSpriteFromSpriteReference(cosmetic->smallIcon, icon);
}

} // namespace

bool HasBannedCard(const DeckSaveData& deck, const std::vector<CardId>& bannedCards)
{
	return std::ranges::any_of(bannedCards, [&](CardId card) { return deck.Cards.contains(card); });
}

void DeckSelectButton::OnCreate()
{
	if (!editDeckBtn)
		return;
	Listen(editDeckBtn->onClick, [this] {
		// Looking the deck up at the click passes on its present state, and a deck deleted since
		// then does nothing.
		if (const DeckSaveData* deck = Deck(); deck && OnEditDeck)
			OnEditDeck(*deck);
	});
}

void DeckSelectButton::Init(const DeckSaveData& deck, BannedCardsSource getBannedCards, DeckCallback onEditDeck)
{
	deckId = deck.deckUniqueId;
	GetBannedCards = std::move(getBannedCards);
	OnEditDeck = std::move(onEditDeck);
	if (editDeckBtn)
		editDeckBtn->Object().SetActive(bool(OnEditDeck));
	FollowDeck();
	UpdateDeck();
}

void DeckSelectButton::UpdateDeck()
{
	const DeckSaveData* deck = Deck();
	if (!deck)
		return;
	bannedDeckObject->SetActive(GetBannedCards && HasBannedCard(*deck, GetBannedCards()));
	if (incompleteDeck)
		incompleteDeck->SetActive(!ZuvPlayer::ValidateDeck(*deck));
	if (incompleteText) {
		// With a deck size of 20, 22 cards give a surplus of 2 and the text that names it. With 18
		// it is -2, which gives the general text.
		const int surplus = deck->GetCardCount() - AllData::Get().deckData.deckSize;
		const LocalizationManager& texts = LocalizationManager::Instance();
		incompleteText->SetText(surplus > 0 ? texts.Format("Deck.TooMany", surplus) : texts.GetText("Deck.Incomplete"));
	}
}

DeckSaveData* DeckSelectButton::Deck() const
{
	const auto player = Game::Player();
	return player ? player->FindDeck(deckId) : nullptr;
}

void DeckSelectButton::FollowDeck()
{
	DeckSaveData* deck = Deck();
	if (!deck)
		return;
	ChooseDefaultCosmetics(*deck);
	const Look look = {.name = deck->deckName,
		.hero = deck->heroId,
		.cardBack = deck->cardBackId,
		.platform = deck->heroPlatformId,
		.pet = deck->heroPetId};
	// Stores the new look and compares the one before it. At first there is none, which equals no
	// look, so the first call draws.
	if (std::exchange(shown, look) == look)
		return;

	deckName->SetText(look.name);
	ShowHero(look.hero);
	if (const CosmeticObject* cardBack = FindCosmetic(look.cardBack))
		ResourceLoader::LoadSpriteFromSpriteReference(cardBack->largeIcon, deckBack.Get());
	ShowUnlessPlain(platformIcon.Get(), look.platform, CosmeticId::HeroBaseDefault);
	ShowUnlessPlain(petIcon.Get(), look.pet, CosmeticId::NoCosmetic);
}

void DeckSelectButton::ShowHero(HeroId hero)
{
	const HeroData* record = AllData::Get().allHeroesData.GetHero(hero);
	heroIcon->Object().SetActive(record != nullptr);
	if (!record)
		return;
	const HeroArtData& art = *record->heroArtData;
	// The player is not checked here, because FollowDeck gets this far only after Deck has found a
	// record through one.
	const bool hasAltCard =
		Game::Player()->PlayerCosmeticManager->HasUnlockedHeroCardCosmetic(hero) && art.heroAltCard.RuntimeKeyIsValid();
	ResourceLoader::LoadSpriteFromSpriteReference(hasAltCard ? art.heroAltCard : art.heroLargePortrait, heroIcon.Get());
}

REGISTER_KINDS(DeckSelectButton);
