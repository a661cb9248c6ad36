/*
 * Manages the list of decks in the save and gathers the cosmetics that go into a match. The number
 * of slots and the pre-built decks come from PlayerMiscManager, owned cosmetics from
 * PlayerCosmeticManager. New decks pass through NewDeck, which gives each its own id. Adding or
 * removing one can move the others in memory, so look them up again by id.
 */
#include "common/records/text_source.h"
#include "data/all_data.h"
#include "engine/system/guid.h"
#include "simbridge/model/premade_setups.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

namespace {

// In the order of CosmeticId.
template <class Kind>
std::vector<CosmeticId> OwnedOf(const User::PlayerCosmeticManager& wallet)
{
	std::vector<CosmeticId> owned;
	for (const CosmeticId id : User::PlayerCosmeticManager::kAllCosmeticIds) {
		// The wallet must have it and the catalogue must list it as this Kind, so one loop serves
		// voice packs and hero cards.
		if (wallet.HasPurchasedCosmetic(id) && AllData::Get().allCosmeticData.Get<Kind>(id))
			owned.push_back(id);
	}
	return owned;
}

bool Passes(const DeckSaveData& deck, ZuvPlayer::DeckFilter filter)
{
	return filter == ZuvPlayer::DeckFilter::All || ZuvPlayer::ValidateDeck(deck);
}

// In the default cosmetics, under a new id.
SavedDeck NewDeck(const StarterDeckData& content)
{
	// A copy, so that the player's edits do not reach the shared starting data.
	SavedDeck deck = {MakeCopy(content)};
	deck.deckUniqueId = Guid::NewGuid().ToString();
	return deck;
}

} // namespace

std::vector<SavedDeck*> ZuvPlayer::GetDecks(DeckFilter filter) const
{
	const int slots = GetDeckCounts(filter).slots;
	std::vector<SavedDeck*> decks;
	for (SavedDeck& deck : Decks()) {
		// The filter comes before the limit. With two slots and the decks A (invalid), B and C,
		// Valid gives B and C, while All gives A and B.
		if (std::ssize(decks) < slots && Passes(deck, filter))
			decks.push_back(&deck);
	}
	return decks;
}

ZuvPlayer::DeckCounts ZuvPlayer::GetDeckCounts(DeckFilter filter) const
{
	// Not capped by the slots: five decks with three slots give 5 and 3. While the number of slots
	// is unknown, it is 1.
	const auto decks = std::ranges::count_if(Decks(), [&](const SavedDeck& deck) { return Passes(deck, filter); });
	return {.decks = static_cast<int>(decks),
		.slots = PlayerMiscManager->TryGetMiscItem(User::PlayerMiscManager::kDeckSlotKey).value_or(1)};
}

SavedDeck* ZuvPlayer::FindDeck(std::string_view deckUniqueId) const
{
	const auto found = std::ranges::find(Decks(), deckUniqueId, &SavedDeck::deckUniqueId);
	return found == Decks().end() ? nullptr : &*found;
}

bool ZuvPlayer::ValidateDeck(const DeckSaveData& deck)
{
	// Only the number of cards counts, and one too many is as invalid as one too few.
	return deck.GetCardCount() == AllData::Get().deckData.deckSize;
}

SavedDeck& ZuvPlayer::AddNewDeck()
{
	SavedDeck& deck = Decks().emplace_back(NewDeck({}));
	Data().savedDeckWins[deck.deckUniqueId] = 0;
	SaveAndSync();
	return deck;
}

void ZuvPlayer::RemoveDeck(const DeckSaveData& deck)
{
	const auto found = std::ranges::find_if(Decks(), [&](const DeckSaveData& saved) { return &saved == &deck; });
	// After this the caller's reference no longer leads to the removed deck.
	if (found != Decks().end())
		Decks().erase(found);
	SaveAndSync();
}

void ZuvPlayer::GiveStarterDeck(const StarterDeckData& starter)
{
	// The name is stored as text in the language of this moment, and does not follow a later
	// change of language.
	Decks().emplace_back(NewDeck(starter)).deckName = ILocProvider::Active().GetText(starter.deckName);
}

void ZuvPlayer::GiveHarrowStarterDeck()
{
	GiveStarterDeck(AllData::Get().startingData.harrowStarterDeck);
}

void ZuvPlayer::GivePyrelStarterDeck()
{
	GiveStarterDeck(AllData::Get().startingData.pyrelStarterDeck);
}

void ZuvPlayer::GivePreBuiltDecks()
{
	for (const StarterDeckData& deck : AllData::Get().deckData.defaultDecks) {
		// The order matters: insert notes the deck as received, so it may run only once the bank
		// has granted it. A deck noted before is not given again, even if the player has removed
		// it.
		if (PlayerMiscManager->HasPreBuiltDeck(deck.deckName) && Data().receivedPreBuiltDecks.insert(deck.deckName)) {
			GiveStarterDeck(deck);
			SaveAndSync();
		}
	}
}

std::vector<CosmeticId> ZuvPlayer::BuildPlayerCosmetics() const
{
	// A set, so a cosmetic that is both selected and purchased goes in once.
	OrderedSet<CosmeticId> cosmetics = {Data().selectedAvatarId};
	cosmetics.InsertAll(Data().selectedEmotes);
	cosmetics.InsertAll(GetPurchasedVOCosmetics());
	cosmetics.InsertAll(GetPurchasedHeroCards());
	return {cosmetics.begin(), cosmetics.end()};
}

std::vector<CosmeticId> ZuvPlayer::GetPurchasedVOCosmetics() const
{
	return OwnedOf<VoicePackCosmeticObject>(*PlayerCosmeticManager);
}

std::vector<CosmeticId> ZuvPlayer::GetPurchasedHeroCards() const
{
	std::vector<CosmeticId> cards = OwnedOf<HeroCardCosmeticObject>(*PlayerCosmeticManager);

	// Nocturna's is only for her player.
	std::erase(cards, CosmeticId::AltNocturnaHeroCard01);
	return cards;
}
