#pragma once

#include "data/card_enums.h"
#include "data/wallet_keys.h"
#include "vessa/models/bank.h"

#include <map>

class GameData;
struct StarterDeckData;
struct VessaBankData;

namespace Local {

using Vessa::Texts;
using Vessa::Wallet;
using Vessa::Wallets;

// WhileThereIsRoom looks at the product's first reward.
NAMED_ENUM(PurchaseLimit, int32_t, None, Once, OncePerDay, WhileThereIsRoom, NextLevel);

// Something that the bank sells, or only gives.
struct Product {
	// The level that a product raises a player or a hero to. It does nothing for anybody who is not just below it.
	struct Level {
		std::string item;
		int64_t number = 0;
	};

	PurchaseLimit limit = PurchaseLimit::None;
	bool forSale = true;
	Wallets costs;
	Wallets rewards;

	// Other products that come with it, free of their costs.
	Wallet products;

	// Premade decks, whose heroes and cards are added to the two above when the content is loaded.
	Texts decks;

	// For a card, a hero or a cosmetic: what is given in its place to whoever has enough of it.
	Wallets overMaximum;

	// If set, it is for sale only while the calendar has this key on offer.
	std::string offerKey;
	std::optional<Level> level;

	// The steps of starter campaigns that bring it. If there are any, it is for sale only to whoever has won one of them.
	Texts lessons;

	FIELDS(limit, forSale, costs, rewards, products, decks, overMaximum, offerKey)
};

using Products = std::map<std::string, Product, std::less<>>;

// The rules that give a product to every card, hero, level, cosmetic and campaign step. prices.json explains them.
struct Prices {
	struct Levels {
		int32_t firstXp = 0;
		int32_t moreXp = 0;
		OrderedMap<int32_t, Wallets> rewardsEvery;

		FIELDS(Required(Within(1, 1'000'000, firstXp)), Within(0, 1'000'000, moreXp), rewardsEvery)
	};

	OrderedMap<Rarity, int32_t> crafting;
	OrderedMap<Rarity, int32_t> spareCard;
	int32_t hero = 0;

	// By the name of the record's kind.
	OrderedMap<std::string, int32_t> cosmetics;

	Levels playerLevels;
	Levels heroLevels;
	int32_t heroAvatarLevel = 0;
	int32_t heroVoiceLevel = 0;
	int32_t heroCardLevel = 0;

	Wallets matchStep;
	Wallets rewardStep;
	Wallets battlegroundRun;
	Wallets limits;

	FIELDS(Required(crafting), Required(spareCard), Required(Within(1, INT32_MAX, hero)), cosmetics, Required(playerLevels),
		Required(heroLevels), heroAvatarLevel, heroVoiceLevel, heroCardLevel, matchStep, rewardStep, battlegroundRun, limits)
};

void AddTo(Wallets& sum, const Wallets& more);

// The id of the product that is this card, hero or cosmetic. Empty for an item of another wallet.
std::string ProductIdOf(std::string_view wallet, std::string_view item);

Products MakeProducts(const Prices& prices, const GameData& data);

// Null when there is none.
const StarterDeckData* FindPremadeDeck(std::string_view name, const GameData& data);

// The game swaps a deck whose hero or cards the player lacks, so a product brings both. Most heroes come with their own deck.
void AddDeck(Product& product, const StarterDeckData& deck, const Products& products);

// The products as the game reads them.
VessaBankData MakeCatalogue(const Products& products, const Wallets& limits);

} // namespace Local
