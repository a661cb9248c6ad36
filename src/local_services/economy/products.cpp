/*
 * Turns the price rules and the game's records into a map of products, and that map into the
 * catalogue that the game reads. MakeProducts runs ProductMaker once over levels, cards, heroes,
 * cosmetics and campaigns. Products refer to each other by id alone: a hero names its first level,
 * a deck names its hero, so the prefixes must agree wherever an id is built. AddDeck works on a
 * finished map, as it looks up what the hero's own product already brings. MakeCatalogue copies
 * the products, so a later change to the map does not reach the catalogue.
 */
#include "local_services/economy/products.h"

#include "data/game_data.h"
#include "settings/remote/bank_catalogue.h"
#include "user/stats/stat_wrapper.h"

namespace Local {
namespace {

using namespace WalletKeys;

constexpr std::string_view kCosmeticPrefix = "Cosmetic_";

// An amount of 0 still writes the entry, which is how level 1 names its XP and asks none of it.
Wallets Just(const char* wallet, const std::string& item, int64_t amount = 1)
{
	return {{wallet, {{item, amount}}}};
}

Wallets Coins(int64_t amount)
{
	return Just(kCurrencies, kDuziviRudid, amount);
}

// Plimp and power cards are tried first. What is left must be a monkey, because the cast to a
// reference throws std::bad_cast for any other kind.
std::string CraftingTokenOf(const CardData& card)
{
	if (const auto* plimp = dynamic_cast<const PlimpCardData*>(&card))
		return ToString(plimp->plimpType) + "PlimpToken";
	if (const auto* power = dynamic_cast<const PowerCardData*>(&card))
		return ToString(power->powerType) + "PowerToken";

	// Utility monkeys have no token of their own.
	const MonkeyType type = dynamic_cast<const MonkeyCardData&>(card).monkeyType;
	return ToString(type == MonkeyType::Util ? MonkeyType::Support : type) + "Token";
}

void AddCards(Product& product, const StarterDeckData& deck)
{
	// Adds to the count that is there, so a card that is listed twice, or is already among the
	// rewards, ends up with the sum.
	for (const StarterCardData& card : deck.cards)
		product.rewards[kCards][ToString(card.cardId)] += card.cardCount;
}

// The constructor does all the work and leaves the result in products. The prices and the data are
// only referred to, so they must live as long as the maker.
class ProductMaker {
public:
	ProductMaker(const Prices& prices, const GameData& data) : prices(prices), data(data)
	{
		for (int level = 1; level <= kPlayerLevelCap; ++level)
			products[ProductIds::PlayerLevel(level)] = LevelProduct(prices.playerLevels, {kPlayerLevel, level}, kPlayerXp);
		for (const CardData* card : data.All().allCardsData.allCards) {
			if (card->availableToPlayer)
				AddCard(*card);
		}
		for (const HeroData* hero : data.All().allHeroesData.allHeroes) {
			if (hero->availableToPlayer)
				AddHero(*hero);
		}
		for (const CosmeticObject* cosmetic : data.All().allCosmeticData.allCosmetics) {
			if (cosmetic->purchased)
				AddCosmetic(*cosmetic);
		}
		AddCampaigns();
	}

	Products products;

private:
	void AddCard(const CardData& card)
	{
		const Wallets copy = Just(kCards, ToString(card.DataId));
		// The plain card is only given, never sold; the crafted one below is its way to be bought.
		// A rarity without a spareCard entry gets nothing in place of a spare copy.
		Product& given = products[ProductIds::Card(card.DataId)] = {.forSale = false, .rewards = copy};
		if (const int32_t* tokens = prices.spareCard.Find(card.cardRarity))
			given.overMaximum = Just(kCurrencies, kUniversalToken, *tokens);

		// A rarity without a crafting price can't be crafted, and adds no product that converts
		// tokens for it either.
		const int32_t* price = prices.crafting.Find(card.cardRarity);
		if (!price)
			return;
		const std::string token = CraftingTokenOf(card);
		Product& crafted = products[ProductIds::CraftCard(card.DataId)] = {
			.limit = PurchaseLimit::WhileThereIsRoom, .costs = Just(kCurrencies, token, *price), .rewards = copy};
		// Only crafting counts towards the stat of the rarity. The plain card product has its own
		// copy of the rewards and stays without it.
		crafted.rewards[kStats][IStatWrapper({StatType::CraftCard, card.cardRarity}).StatKey()] = 1;
		// Cards that share a token write the same product again with equal values, so the order of
		// the cards does not matter.
		products["Convert_" + token] = {.limit = PurchaseLimit::WhileThereIsRoom,
			.costs = Just(kCurrencies, kUniversalToken),
			.rewards = Just(kCurrencies, token)};
	}

	void AddHero(const HeroData& hero)
	{
		const HeroId id = hero.heroId;
		// Level 1 comes along as a product of its own. The half is rounded down: a hero for 1001
		// gives 500 to a player who has it already.
		Product& hired = products[ProductIds::Hero(id)] = {.limit = PurchaseLimit::WhileThereIsRoom,
			.costs = Coins(prices.hero),
			.rewards = Just(kHeroes, ToString(id)),
			.products = {{ProductIds::HeroLevel(id, 1), 1}},
			.overMaximum = Coins(prices.hero / 2)};
		AddOwnDeck(hired, id);

		for (int level = 1; level <= kHeroLevelCap; ++level) {
			Product& product = products[ProductIds::HeroLevel(id, level)];
			product = LevelProduct(prices.heroLevels, {HeroLevel(id), level}, HeroXp(id));
			// A cosmetic that no level of this hero earns yields 0, which matches no level here
			// because they start at 1.
			for (const CosmeticObject* cosmetic : data.All().allCosmeticData.allCosmetics) {
				if (cosmetic->purchased && LevelThatEarns(*cosmetic, hero) == level)
					product.rewards[kCosmetics][ToString(cosmetic->cosmeticId)] = 1;
			}
		}
	}

	// So that a hero can be played at once. The decks of a new player have packs of their own.
	void AddOwnDeck(Product& hired, HeroId hero)
	{
		const StartingData& first = data.All().startingData;
		const auto& decks = data.All().deckData.defaultDecks;
		const auto deck = std::ranges::find(decks, hero, &StarterDeckData::heroId);
		if (deck == decks.end() || hero == first.harrowStarterDeck.heroId || hero == first.pyrelStarterDeck.heroId)
			return;
		// The name is kept so that AddDeck can see that these cards come with the hero, and does
		// not add them a second time.
		hired.decks = {deck->deckName};
		AddCards(hired, *deck);
		hired.rewards[kMisc] = {{kPreBuiltPrefix + deck->deckName, 1}, {kDeckSlot, 1}};
	}

	// 0 when no level of this hero does.
	int LevelThatEarns(const CosmeticObject& cosmetic, const HeroData& hero) const
	{
		// The default avatar is known by its id and not by its kind, so it is tested before the
		// casts.
		if (cosmetic.cosmeticId == hero.GetDefaultAvatar())
			return prices.heroAvatarLevel;
		if (const auto* voice = dynamic_cast<const VoicePackCosmeticObject*>(&cosmetic))
			return voice->heroSpecific == hero.heroId ? prices.heroVoiceLevel : 0;
		if (const auto* card = dynamic_cast<const HeroCardCosmeticObject*>(&cosmetic))
			return card->heroSpecific == hero.heroId ? prices.heroCardLevel : 0;
		return 0;
	}

	bool IsEarnedByLevel(const CosmeticObject& cosmetic) const
	{
		return std::ranges::any_of(data.All().allHeroesData.allHeroes,
			[&](const HeroData* hero) { return hero->availableToPlayer && LevelThatEarns(cosmetic, *hero) > 0; });
	}

	static Product LevelProduct(const Prices::Levels& rules, const Product::Level& level, const std::string& xpItem)
	{
		Product product = {.limit = PurchaseLimit::NextLevel, .rewards = Just(kLevels, level.item), .level = level};
		// Level 1 is free, level 2 costs firstXp, and each further level moreXp more. With 100 and
		// 50, level 4 costs 100 + 50 * 2 = 200.
		product.costs = Just(kLevels, xpItem, level.number == 1 ? 0 : rules.firstXp + rules.moreXp * (level.number - 2));
		// Rules add up: with entries for 5 and 10, level 10 gets both and level 15 only the first.
		// Level 1 gets none, even from an entry for 1.
		for (const auto& [every, rewards] : rules.rewardsEvery) {
			if (level.number > 1 && level.number % every == 0)
				AddTo(product.rewards, rewards);
		}
		return product;
	}

	void AddCosmetic(const CosmeticObject& cosmetic)
	{
		const std::string name = ToString(cosmetic.cosmeticId);
		Product& product = products[ProductIdOf(kCosmetics, name)] = {.forSale = false, .rewards = Just(kCosmetics, name)};
		// A kind without a price keeps a product that can be given but not bought, and a spare one
		// brings nothing.
		const int32_t* price = prices.cosmetics.Find(Kinds::NameOf(cosmetic));
		if (!price)
			return;
		product.limit = PurchaseLimit::WhileThereIsRoom;
		// Not sold for coins: what belongs to a season, what a level of an available hero earns,
		// and what is hidden without a limited time key. The price still stands for these, since
		// the half for a spare one comes from it.
		product.forSale = cosmetic.seasonIndex <= 0 && (!cosmetic.hideFromPlayer || !cosmetic.limitedTimeKey.empty()) &&
			!IsEarnedByLevel(cosmetic);
		product.costs = Coins(*price);
		product.overMaximum = Coins(*price / 2);
		product.offerKey = cosmetic.limitedTimeKey;
	}

	// Only the save knows how far a player has come, so all steps but lessons are paid on trust.
	void AddCampaigns()
	{
		for (const CampaignStepData* step : data.store.All<CampaignStepData>()) {
			const bool isChest = dynamic_cast<const CampaignRewardStepData*>(step) != nullptr;
			if (!step->bankId.empty())
				products[step->bankId] = {
					.limit = PurchaseLimit::Once, .rewards = isChest ? prices.rewardStep : prices.matchStep};
		}
		for (const PlayableDeckData* deck : data.store.All<PlayableDeckData>()) {
			if (deck->rewardBankId.empty())
				continue;
			// The cost is one claim token named after the same bank id. RewardChecker accepts such
			// names by their prefix, as the currency records need not have them.
			products[kBattlegroundRewardPrefix + deck->rewardBankId] = {.limit = PurchaseLimit::Once,
				.costs = Just(kCurrencies, kBattlegroundClaimPrefix + deck->rewardBankId),
				.rewards = prices.battlegroundRun};
		}
	}

	const Prices& prices;
	const GameData& data;
};

// The cast does not look at the range, so amounts must fit into 32 bits. RewardChecker holds the
// written products to that.
Orvel::ItemCounts Narrowed(const Wallet& wallet)
{
	Orvel::ItemCounts counts;
	for (const auto& [item, amount] : wallet)
		counts[item] = static_cast<int32_t>(amount);
	return counts;
}

BankItem::Rewards ListOf(const Wallets& rewards)
{
	BankItem::Rewards list;
	for (const auto& [wallet, items] : rewards)
		list.push_back({.wallet = wallet, .reward = Narrowed(items), .isSubItemReward = IsContainerWallet(wallet)});
	return list;
}

} // namespace

void AddTo(Wallets& sum, const Wallets& more)
{
	for (const auto& [wallet, items] : more) {
		for (const auto& [item, amount] : items)
			sum[wallet][item] += amount;
	}
}

std::string ProductIdOf(std::string_view wallet, std::string_view item)
{
	if (wallet == kCards)
		return std::string(ProductIds::kCardPrefix).append(item);
	if (wallet == kHeroes)
		return std::string(ProductIds::kHeroPrefix).append(item);
	// The empty id tells callers that the wallet has no products of its own, and IsItem then goes
	// on to its other rules.
	return wallet == kCosmetics ? std::string(kCosmeticPrefix).append(item) : "";
}

Products MakeProducts(const Prices& prices, const GameData& data)
{
	return ProductMaker(prices, data).products;
}

const StarterDeckData* FindPremadeDeck(std::string_view name, const GameData& data)
{
	const auto& decks = data.All().deckData.defaultDecks;
	const auto found = std::ranges::find(decks, name, &StarterDeckData::deckName);
	// Points into the game data's own list, so it is valid only as long as that list is unchanged.
	return found == decks.end() ? nullptr : &*found;
}

void AddDeck(Product& product, const StarterDeckData& deck, const Products& products)
{
	const std::string hero = ProductIds::Hero(deck.heroId);
	// Set and not added, so two decks of one hero still bring the hero once.
	product.products[hero] = 1;
	const auto hired = products.find(hero);
	// The cards are left out only if the hero's own product lists this very deck. Another deck of
	// the same hero adds its cards here.
	if (hired == products.end() || std::ranges::count(hired->second.decks, deck.deckName) == 0)
		AddCards(product, deck);
}

VessaBankData MakeCatalogue(const Products& products, const Wallets& limits)
{
	VessaBankData catalogue = {.currencyLimits = limits};
	for (const auto& [id, product] : products) {
		BankItem& item = catalogue.items[id] = {
			.rewards = ListOf(product.rewards), .overMaximumReward = ListOf(product.overMaximum), .forSale = product.forSale};
		for (const auto& [wallet, amounts] : product.costs)
			item.costs.push_back({.wallet = wallet, .cost = Narrowed(amounts)});
		// The included products become one more reward, in a wallet whose items are product ids.
		if (!product.products.empty())
			item.rewards.push_back({.wallet = kProductsWallet, .reward = Narrowed(product.products), .isSubItemReward = true});
		// Only these two limits are written to the catalogue. OncePerDay and WhileThereIsRoom
		// leave purchaseLimit at its default, since such a product can be had more than once.
		if (product.limit == PurchaseLimit::Once || product.limit == PurchaseLimit::NextLevel)
			item.purchaseLimit = 1;
	}
	return catalogue;
}

} // namespace Local
