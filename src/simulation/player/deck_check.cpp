/*
 * Judges the deck that a player reports and strips the cosmetics he does not own. Exempt matches
 * return at once; otherwise the composition is checked against the game data, and on a dedicated
 * server the wallets are then fetched to check ownership. Findings are reported to the services as
 * they turn up and gathered in one verdict, which later checks can only make worse.
 */
#include "simulation/player/deck_check.h"

#include "common/basics/exceptions.h"
#include "data/all_data.h"
#include "simulation/match/match_simulator.h"

#include <fmt/core.h>

namespace {

constexpr int kWalletAttempts = 3;
constexpr TimeSpan kWalletRetryDelay = 100ms;

// These matches hand out their decks themselves.
bool SkipsDeckCheck(const GameInfo& game)
{
	return game.GameType == GameType::Training || game.GameType == GameType::DailyChallenge ||
		game.CampaignId == CampaignId::LancersBattleground;
}

int64_t CountIn(const Wallet& wallet, auto itemId)
{
	const auto found = wallet.find(ToString(itemId));
	return found != wallet.end() ? found->second : 0;
}

bool NeedsOwnership(CosmeticId cosmeticId)
{
	const CosmeticObject* cosmetic = AllData::Get().allCosmeticData.allCosmetics.Find(cosmeticId);
	// A cosmetic without a record must be owned too, so an unknown id is dropped unless the wallet
	// lists it.
	return !cosmetic || cosmetic->purchased || cosmetic->hideFromPlayer;
}

Task<PlayerWalletsResult> GetPlayerWallets(MatchServices& services, std::string vessaId, CancellationToken matchLifetime)
{
	for (int attempt = 1;; ++attempt) {
		try {
			co_return co_await services.RequestWallets(vessaId);
		} catch (const std::exception&) {
			// The first two failures are each followed by a wait of 100 ms; the third goes to the
			// caller.
			if (attempt == kWalletAttempts)
				throw;
		}
		// Stands outside the handler because C++ allows no co_await inside a catch block.
		co_await Delay(kWalletRetryDelay);
		// The match may have ended during the wait, and then no further request is made.
		matchLifetime.ThrowIfCancellationRequested();
	}
}

// One run through the checks. None of them stops the others.
class DeckCheck {
public:
	// The deck is held by reference, so the setup must outlive the check, including the wait for
	// the wallets.
	DeckCheck(Simulation::Player& player, const SimBridge::PlayerInfo& setup)
		: verdict{.cosmetics = setup.activeCosmetics}, player(player), services(player.sim.services), deck(setup.deck),
		  context(SetupContextOf(player))
	{}

	void CheckComposition()
	{
		if (!deck.HasValidHero())
			Fail("Hero: " + ToString(deck.heroId));
		if (!deck.HasValidCardBack())
			Fail("Cardback: " + ToString(deck.cardBackId));
		if (deck.GetCardCount() != AllData::Get().deckData.deckSize)
			Fail(fmt::format("Deck size: {}", deck.GetCardCount()));
		for (const auto& [cardId, copies] : deck.Cards)
			CheckCard(cardId, copies);
	}

	void CheckOwnership(const PlayerWalletsResult& wallets)
	{
		// Losing cosmetics is reported but leaves the deck valid.
		DropUnownedCosmetics(wallets.cosmeticsWallet);
		// Fails the deck whether or not valid decks are enforced; that setting only matters for
		// cards.
		if (CountIn(wallets.herosWallet, deck.heroId) < 1)
			Fail(fmt::format("Player doesn't own hero: ({})", ToString(deck.heroId)));
		if (!OwnsAllCards(wallets.cardsWallet))
			verdict.valid = false;
	}

	DeckVerdict verdict;

private:
	void Fail(const std::string& reason)
	{
		services.DeckValidationFailed(context, reason);
		verdict.valid = false;
	}

	// The tests are independent, so one card can be reported more than once. With a maximum of 2,
	// a third copy fails the first. An unknown card fails only the second, because the others need
	// its record.
	void CheckCard(CardId cardId, int copies)
	{
		const CardData* card = AllData::Get().allCardsData.allCards.Find(cardId);
		if (card && copies > card->MaxOwneable())
			Fail(fmt::format("Too many cards: {} of {} (max: {})", copies, ToString(cardId), card->MaxOwneable()));
		if (!card || !card->availableToPlayer || copies < 0)
			Fail(fmt::format("Invalid card added to deck: ({})", ToString(cardId)));
		if (card && !card->IsUsableBy(deck.heroId))
			Fail(fmt::format("Wrong hero card card added to deck: ({}), hero: ({})", ToString(cardId), ToString(deck.heroId)));
	}

	void DropUnownedCosmetics(const Wallet& wallet)
	{
		std::string unowned;
		std::erase_if(verdict.cosmetics, [&](CosmeticId cosmetic) {
			if (!NeedsOwnership(cosmetic) || CountIn(wallet, cosmetic) > 0)
				return false;
			unowned += (unowned.empty() ? "" : ",") + ToString(cosmetic);
			return true;
		});
		if (!unowned.empty())
			services.DeckValidationFailed(context, "Player doesn't own cosmetics: " + unowned);
	}

	bool OwnsAllCards(const Wallet& wallet)
	{
		constexpr std::string_view kTag = "Deck Validation";

		std::vector<MissingCopies> missing;
		for (const auto& [cardId, copies] : deck.Cards) {
			const int64_t owned = CountIn(wallet, cardId);
			// Three copies in the deck with one in the wallet count as missing; a card absent from
			// the wallet counts as 0 owned.
			if (owned >= copies)
				continue;
			player.LogTag(kTag,
				fmt::format("Invalid card! User ID {} has {} {} cards in his deck, but owns {}!", player.vessaID, copies,
					ToString(cardId), owned));
			missing.push_back({cardId, copies, owned});
		}
		if (missing.empty())
			return true;

		const bool enforced = services.EnforcesValidDecks();
		// Sent in both cases, with the flag telling whether the deck is being refused for it.
		services.DeckCountValidationFailed(context, missing, enforced);
		if (!enforced) {
			player.LogTag(kTag,
				"Player's deck is invalid but SKU settings isn't enforcing valid decks. Allowing " + player.vessaID +
					" to play with it's reported deck...");
		}
		return !enforced;
	}

	Simulation::Player& player;
	MatchServices& services;
	const DeckSaveData& deck;
	const SetupContext context;
};

} // namespace

SetupContext SetupContextOf(const Simulation::Player& player)
{
	return {player.vessaID, player.sim.gameInfo, player.sim.matchId};
}

Task<DeckVerdict> ValidateDeck(Simulation::Player& player, const SimBridge::PlayerInfo& setup)
{
	MatchSimulator& sim = player.sim;
	DeckCheck check(player, setup);
	if (SkipsDeckCheck(sim.gameInfo))
		co_return check.verdict;

	check.CheckComposition();
	// Anywhere else the verdict rests on the composition alone, and the cosmetics stay as
	// reported.
	if (!sim.services.IsDedicatedServer())
		co_return check.verdict;

	const CancellationToken matchLifetime = sim.Lifetime();
	std::optional<PlayerWalletsResult> wallets;
	std::string failure;
	try {
		wallets = co_await GetPlayerWallets(sim.services, player.vessaID, matchLifetime);
	} catch (const std::exception&) {
		failure = GetTypeAndMessage(std::current_exception());
	}
	// The handler above may also have caught a cancellation from GetPlayerWallets. Asking again
	// keeps an ended match from passing for one whose wallets could not be fetched.
	matchLifetime.ThrowIfCancellationRequested();

	// Without wallets only the ownership is taken on trust.
	if (wallets) {
		check.CheckOwnership(*wallets);
	} else {
		player.LogTag("ValidateDeck",
			fmt::format("Error during validation! Assuming player {} has a valid deck.... {}", player.vessaID, failure));
	}
	co_return check.verdict;
}
