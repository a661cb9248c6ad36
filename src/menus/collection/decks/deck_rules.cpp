/*
 * Answers questions about decks without changing any deck or player. The screens call these
 * functions before they add a card, delete a deck or offer a slot, and to fill their counters.
 * Limits come from the game data, the player's wallet and the bank; only the last has to be
 * awaited.
 */
#include "menus/collection/decks/deck_rules.h"

#include "data/all_data.h"
#include "menus/common/deck_card_button.h"
#include "settings/remote/bank_data.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

namespace DeckRules {
namespace {

// The dearest card of each group but the last.
constexpr std::array kGroupLimits = {2, 5, 8, 11};

} // namespace

// The first reason that applies wins. With 2 copies owned, 2 in the deck and a limit of 3, the
// answer is AllIn; with a limit of 2 it is Limit.
Refusal RefusalOf(const ZuvPlayer& player, const DeckSaveData& deck, const CardData& card)
{
	const int owned = player.GetCardCount(card.DataId);
	const int* found = deck.Cards.Find(card.DataId);
	const int inDeck = found ? *found : 0;
	if (owned <= 0)
		return Refusal::NotOwned;
	if (inDeck > 0 && card.StartingValue(VariableId::IsUnique) > 0)
		return Refusal::Unique;
	if (inDeck > 0 && inDeck >= AllData::Get().deckData.individualCardLimit)
		return Refusal::Limit;
	return inDeck >= owned ? Refusal::AllIn : Refusal::None;
}

bool CanDelete(const ZuvPlayer& player, const DeckSaveData& deck)
{
	const auto isValid = [](const DeckSaveData& other) { return ZuvPlayer::ValidateDeck(other); };
	// Two complete decks allow any deck to go. With one complete deck among three, the other two
	// can go but that one cannot.
	if (std::ranges::count_if(player.Decks(), isValid) > 1)
		return true;
	return player.Decks().size() > 1 && !isValid(deck);
}

bool HasFreeSlot(const ZuvPlayer& player)
{
	const int slots = player.PlayerMiscManager->TryGetMiscItem(User::PlayerMiscManager::kDeckSlotKey).value_or(0);
	return std::ssize(player.GetDecks(ZuvPlayer::DeckFilter::All)) < slots;
}

Task<bool> CanBuySlot(std::shared_ptr<const ZuvPlayer> player)
{
	const std::optional<int64_t> limit = co_await BankData::GetDeckSlotLimit();
	// No limit means that a sale is possible. The slots owned are compared, not the decks that
	// fill them.
	co_return !limit || player->GetDeckCounts(ZuvPlayer::DeckFilter::All).slots < *limit;
}

int MissingCards(const DeckSaveData& deck)
{
	return AllData::Get().deckData.deckSize - deck.GetCardCount();
}

std::array<int, 5> CostGroups(const DeckSaveData& deck)
{
	std::array<int, 5> groups = {};
	for (const auto& [card, copies] : ListCards(deck.Cards)) {
		const int cost = card->StartingValue(VariableId::CostToPlayCard);
		// The lower bound finds the first limit that is not below the cost: 2 gives group 0, 3
		// gives group 1, and 12 passes all four limits into group 4.
		groups[std::ranges::lower_bound(kGroupLimits, cost) - kGroupLimits.begin()] += copies;
	}
	return groups;
}

int CopiesOf(const DeckSaveData& deck, CardType type)
{
	int total = 0;
	for (const auto& [card, copies] : ListCards(deck.Cards))
		total += card->Type() == type ? copies : 0;
	return total;
}

} // namespace DeckRules
