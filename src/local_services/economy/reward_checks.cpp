/*
 * Walks through what the content pays or charges, and compares the items with the records,
 * products and tables that define them. CheckRewards builds one RewardChecker, whose constructor
 * runs the checks in turn; a mistake is noted in the shared reader and the walk goes on, until the
 * end throws them all together. Check tests items and amounts, and CheckFixed and CheckPromised
 * add the rules for rewards that the game shows beforehand. Settings are looked up by key and used
 * without a test for null, so the keys that the calendar and the quests rely on must already
 * resolve.
 */
#include "common/basics/strings.h"
#include "data/medals.h"
#include "local_services/economy/content_checker.h"
#include "local_services/economy/content_checks.h"
#include "local_services/economy/rewards.h"
#include "settings/remote/bank_catalogue.h"

#include <numeric>

namespace Local {
namespace {

using namespace WalletKeys;

// A claim draws one by one, inside a frame.
constexpr int64_t kMostDraws = 20;

// Lives only for its constructor. The member made is filled before the constructor's body runs, so
// each check can compare a written product with the one that the prices alone would give.
class RewardChecker : ContentChecker {
public:
	explicit RewardChecker(const EconomyContent& content) : ContentChecker(content)
	{
		CheckPrices();
		// Only the ids come from the written products. What is checked is the product that a
		// lookup finds under that id.
		for (const auto& [id, written] : content.writtenProducts)
			CheckProduct(id, *content.FindProduct(id));
		// Goes over all products and not just the written ones, because a lesson may pay one that
		// was made from the prices.
		for (const auto& [id, product] : content.products)
			Expect(product.lessons.size() < 2, "Products." + id, "is paid once, so it can be the reward of only one lesson");
		CheckTables();
		CheckQuests("QuestSettings.Daily", settings.QuestSettings->Daily);
		CheckQuests("QuestSettings.Weekly", settings.QuestSettings->Weekly);
		CheckFeats();
		CheckDays();
		CheckSeasons();
		CheckBosses();
		for (const auto& [code, gift] : content.gifts) {
			// Spelt out as ranges, so small letters, spaces and dashes fail: AB12 passes, Ab12
			// does not. An empty code needs its own test, since all_of holds for no letters.
			const auto isPlain = [](char letter) { return (letter >= 'A' && letter <= 'Z') || (letter >= '0' && letter <= '9'); };
			Expect(!code.empty() && std::ranges::all_of(code, isPlain), "Gifts." + code, "a code is made of capitals and digits");
			Check(fmt::format("Gifts.{}.rewards", code), gift.rewards);
		}
		// Must stay last: a check after it would note mistakes that nobody throws.
		mistakes.ThrowIfFailed();
	}

private:
	// Each wallet has its own rule for what an item is. A wallet without a rule has no items, so a
	// new one must be added here before content can use it.
	bool IsItem(const std::string& wallet, const std::string& item) const
	{
		// Cards, heroes and cosmetics exist if they have a product, which leaves out those that
		// players can't get. For a card that is not enough: the records must know its name too.
		if (const std::string product = ProductIdOf(wallet, item); !product.empty())
			return content.FindProduct(product) && (wallet != kCards || records.allCardsData.allCards.Find(item));
		if (IsContainerWallet(wallet))
			return content.FindProduct(item);
		if (wallet == Orvel::kRandomRewardsWallet)
			return settings.RandomItems.contains(item);
		if (wallet == kCurrencies)
			return IsCurrency(item);
		if (wallet == MedalKeys::kMedalWalletId)
			return records.allMedalData.allMedals.Find(item);
		if (wallet == kStats)
			return StatOf(item).has_value();
		// What follows the first underscore must be the name of a campaign.
		if (wallet == kAdventure)
			return item.starts_with(kPurchasedPrefix) && ParseEnum<CampaignId>(item.substr(item.find('_') + 1));
		if (wallet == kMisc)
			return item == kDeckSlot || item == kRemoveAds || item.starts_with(kPreBuiltPrefix);
		return (wallet == kDailyChallenge && item == kDailyChallengeToken) || (wallet == kLevels && item == kPlayerXp);
	}

	bool IsCurrency(const std::string& name) const
	{
		// A pack of a set without cards could never be opened.
		if (content.cardRolls.contains(name) && !settings.CardPacks->Packs.contains(name))
			return false;
		// The last two are accepted without a record. For the claim tokens of battlegrounds only
		// the prefix is tested, not whether a deck has the rest of the name.
		return records.allCurrencyData.GetCurrencyFromName(name) || name == kDailyBossBattleToken ||
			name.starts_with(kBattlegroundClaimPrefix);
	}

	void Check(const std::string& place, const Wallets& amounts)
	{
		for (const auto& [wallet, items] : amounts) {
			// Other amounts end at INT32_MAX because the catalogue holds them in 32 bits. So 20
			// draws pass and 21 fail, and 0 fails in any wallet.
			const int64_t most = wallet == Orvel::kRandomRewardsWallet ? kMostDraws : INT32_MAX;
			for (const auto& [item, amount] : items) {
				Expect(IsItem(wallet, item), place, fmt::format(R"(the wallet "{}" has no item "{}")", wallet, item));
				Expect(
					amount >= 1 && amount <= most, place, fmt::format(R"(the amount of "{}" must be from 1 to {})", item, most));
			}
		}
	}

	// The game names these before anything is drawn.
	void CheckPromised(const std::string& place, const Wallets& rewards)
	{
		Check(place, rewards);
		// Only random rewards need texts of their own here, a name and a description for each
		// table. Without such a wallet the loop has nothing to do.
		const Wallet* random = rewards.Find(Orvel::kRandomRewardsWallet);
		for (const auto& [key, count] : random ? *random : Wallet())
			ExpectTexts(place, {key + ".Name", key + ".Description"});
	}

	// The game reads a product's rewards off the catalogue, and takes what it was not given for spare.
	void CheckFixed(const std::string& place, const Wallets& amounts)
	{
		Check(place, amounts);
		// Looks at the wallets and not at their items, so even an empty random wallet is a
		// mistake.
		const auto isIndirect = [](const auto& wallet) {
			return wallet.first == Orvel::kRandomRewardsWallet || IsContainerWallet(wallet.first);
		};
		Expect(std::ranges::none_of(amounts, isIndirect), place, "must name its items: nothing random, and no products");
	}

	void CheckPrices()
	{
		const Prices& prices = content.prices;
		for (const auto& [every, rewards] : prices.playerLevels.rewardsEvery)
			CheckFixed(fmt::format("Prices.playerLevels.rewardsEvery.{}", every), rewards);
		for (const auto& [every, rewards] : prices.heroLevels.rewardsEvery)
			CheckFixed(fmt::format("Prices.heroLevels.rewardsEvery.{}", every), rewards);
		for (const auto& [place, rewards] : {std::pair("Prices.matchStep", &prices.matchStep),
				 {"Prices.rewardStep", &prices.rewardStep}, {"Prices.battlegroundRun", &prices.battlegroundRun}}) {
			CheckFixed(place, *rewards);
			// Only these three must not be empty. A rule for levels may be, since a level is a
			// reward in itself.
			Expect(!rewards->empty(), place, "must bring something, as the game promises it");
		}
		// The limits are checked like rewards, so each must name a real item and be at least 1.
		CheckFixed("Prices.limits", prices.limits);
	}

	void CheckProduct(const std::string& id, const Product& product)
	{
		const std::string place = "Products." + id;
		CheckFixed(place + ".costs", product.costs);
		CheckFixed(place + ".rewards", product.rewards);
		CheckFixed(place + ".overMaximum", product.overMaximum);
		// Put into the products wallet so that Check takes the ids for items, and tests that they
		// exist and their amounts.
		Check(place + ".products", {{kProductsWallet, product.products}});
		Texts visited;
		Expect(!Contains(id, id, visited), place + ".products", "it comes with itself");

		// Looks at the first wallet alone, because WhileThereIsRoom goes by the first reward.
		const bool hasReward = !product.rewards.empty() && !product.rewards.begin()->second.empty();
		const bool isLimited = product.limit == PurchaseLimit::Once || product.limit == PurchaseLimit::OncePerDay;
		// Something free and for sale without such a limit could be taken again and again.
		Expect(!product.forSale || !product.costs.empty() || isLimited, place, "what is free must be Once or OncePerDay");
		const auto replaced = made.find(id);
		const bool bringsSomething = hasReward || !product.products.empty() || !product.decks.empty();
		// Costs are fine without a reward if the product brings other products or a deck. What
		// overMaximum gives does not count.
		Expect(product.costs.empty() || bringsSomething, place, "it costs something and brings nothing");
		// Among the made products only those of campaigns are Once, so this finds the ids that a
		// campaign step or a battleground pays.
		const bool isPaidOnce = replaced != made.end() && replaced->second.limit == PurchaseLimit::Once;
		Expect(!isPaidOnce || product.limit == PurchaseLimit::Once, place, "what a campaign pays must be Once");
		Expect(!isPaidOnce || (product.forSale && bringsSomething), place,
			"what a campaign pays must be forSale and bring something");
		Expect(product.limit != PurchaseLimit::WhileThereIsRoom || hasReward, place, "its limit needs a reward to look at");
		// A written product can't stand in for a level, neither by its limit nor by its id.
		Expect(product.limit != PurchaseLimit::NextLevel && !IsLevel(id), place, "levels are made from the Prices only");
		CheckPayment(place, id, product);
	}

	// The game pays for these in one way only. Any other would be refused at every try.
	void CheckPayment(const std::string& place, const std::string& id, const Product& product)
	{
		// Holds for a product without costs as well, so the branches that need a price ask for one
		// separately.
		const auto costsOnly = [&product](auto isRight) {
			return std::ranges::all_of(product.costs,
				[&](const auto& wallet) { return std::ranges::all_of(wallet.second, isRight, &Wallet::value_type::first); });
		};
		const auto isCoin = [](const auto& item) { return item == kDuziviRudid; };
		// A token counts if a Convert product was made for it, which is so for the tokens of cards
		// that can be crafted.
		const auto isToken = [this](const auto& item) { return item == kUniversalToken || made.contains("Convert_" + item); };

		// Nobody has to buy a hero that comes with a pack.
		const auto brings = [&id](const auto& entry) { return entry.second.products.contains(id); };
		const bool isHeroToBuy =
			id.starts_with(ProductIds::kHeroPrefix) && made.contains(id) && std::ranges::none_of(content.products, brings);

		// The first branch that fits decides, and an id that fits none may be paid for in any way.
		// A cosmetic or a crafted card that is not for sale may have any costs.
		if (id == ProductIds::kDeckSlot || isHeroToBuy)
			Expect(
				product.forSale && !product.costs.empty() && costsOnly(isCoin), place, "must be for sale, for DuziviRudid alone");
		else if (id.starts_with("Cosmetic_"))
			Expect(!product.forSale || costsOnly(isCoin), place, "must cost DuziviRudid alone");
		else if (id.starts_with("CraftCard_"))
			Expect(!product.forSale || costsOnly(isToken), place, "must cost tokens alone");
		else if (id.starts_with("Convert_") && made.contains(id))
			Expect(product.forSale && product.costs == made.at(id).costs, place, "must be for sale, for one UniversalToken");
		else if (id == "DailyChallengeReward")
			Expect(product.forSale && product.limit == PurchaseLimit::None &&
					product.costs == Wallets{{kDailyChallenge, {{kDailyChallengeToken, 1}}}},
				place, "must be for sale without a limit, for one DCRewardToken, as the next challenge waits for it");
		else if (id == "InitialPack" || id == "AdventurePack")
			Expect(product.forSale && product.costs.empty(), place, "must be for sale and free, or nobody new gets in");
	}

	static bool IsLevel(const std::string& id)
	{
		// Both parts are needed: LevelX_7 is a level, while LevelX_seven is not and may be
		// written.
		return id.starts_with("Level") && Strings::Parse<int>(id.substr(id.rfind('_') + 1));
	}

	// Searches depth first through the products that come with outer. If A brings B and B brings
	// A, the search from A finds A among the products of B.
	bool Contains(const std::string& outer, const std::string& wanted, Texts& visited) const
	{
		const Product* product = content.FindProduct(outer);
		// A product seen before is not entered again, so the search ends even when B and C bring
		// each other and neither brings the wanted one.
		if (!product || std::ranges::count(visited, outer) > 0)
			return false;
		visited.push_back(outer);
		return std::ranges::any_of(product->products,
			[&](const auto& inner) { return inner.first == wanted || Contains(inner.first, wanted, visited); });
	}

	void CheckTables()
	{
		for (const auto& [key, products] : settings.RandomItems) {
			// The settings hold the tables of both sections together, so the place is chosen by
			// where the table was written.
			const std::string place =
				fmt::format("{}.{}", content.randomCards.contains(key) ? "RandomCards" : "RandomItems", key);
			Expect(!products.empty(), place, "has nothing to draw");
			// One message covers both mistakes, an unknown product and a weight of 0 or less.
			for (const auto& [id, weight] : products)
				ExpectKnown(content.FindProduct(id) && weight > 0, place, "product with a weight above 0 named", id);
		}
		for (const auto& [id, roll] : settings.CardRollWeights) {
			Expect(content.cardRolls.contains(id), "CardRollWeights." + id, "rolls are made from the CardRolls");
			// A roll picks a card within a rarity, so a rarity without cards would leave nothing
			// to pick.
			for (const auto& [rarity, cards] : roll)
				Expect(!cards.empty(), "CardRolls." + id, fmt::format("has no {} card to draw", ToString(rarity)));
		}
		for (const auto& [key, reward] : settings.QuestSettings->RandomRewards) {
			// Each currency is tested with the full count, as any of them may be the one that is
			// drawn.
			for (const std::string& item : reward.PossibleCurrencies)
				CheckFixed("QuestSettings.RandomRewards." + key, {{reward.WalletId, {{item, reward.Count}}}});
		}
	}

	void CheckQuests(const std::string& kindPlace, const Orvel::QuestTypeSettings& kind)
	{
		for (const auto& [id, quest] : kind.Quests) {
			const std::string place = fmt::format("{}.Quests.{}", kindPlace, id);
			// Plain rewards win: the milestones are not looked at beside them. A quest without
			// plain rewards must have milestones, since they are read without a test.
			if (quest->Rewards) {
				Check(place + ".Rewards", RewardsOf(*quest->Rewards));
				continue;
			}
			for (const auto& [percentage, rewards] : *quest->MilestoneRewards) {
				Expect(percentage >= 1 && percentage <= 100, place + ".MilestoneRewards", "percentages go from 1 to 100");
				Check(fmt::format("{}.MilestoneRewards.{}", place, percentage), RewardsOf(rewards));
			}
		}
	}

	void CheckFeats()
	{
		for (const auto& [id, feat] : settings.AchievementsSettings->Achievements)
			CheckPromised("AchievementsSettings.Achievements." + id, RewardsOf(*feat));
	}

	void CheckDays()
	{
		const auto& days = settings.DailyRewards->Rewards;
		// Days count from 0 in the message, as they do in the JSON array.
		for (size_t day = 0; day < days.size(); ++day)
			CheckPromised(fmt::format("DailyRewards.Rewards[{}]", day), RewardsOf(days[day]));
		for (const std::string& token : settings.DailyStore->PossibleDailyTokens)
			ExpectKnown(IsCurrency(token), "DailyStore.PossibleDailyTokens", "currency", token);
		for (const int32_t amount : settings.DailyStore->TokenRewards)
			Expect(amount > 0, "DailyStore.TokenRewards", "must be above 0");
	}

	void CheckSeasons()
	{
		const std::vector<RankedSeasonMetadata>& turns = content.calendar.seasons.turns;
		// Turns and seasons repeat at their own pace, and the least common multiple covers each
		// pairing that can occur. With 4 turns and 6 seasons that is 12 steps, and index 7 pairs
		// turn 7 % 4 = 3 with season 7 % 6 + 1 = 2. If there are no turns it is 0, and the loop
		// divides by nothing.
		for (int64_t index = 0; index < std::lcm(std::ssize(turns), content.seasonCount); ++index) {
			const std::string& key = turns[index % turns.size()].tierSettings;
			for (const auto& [number, tier] : *settings.RankedSeason->TierSettings.Find(key))
				CheckTier(fmt::format("RankedSeason.TierSettings.{}.{}", key, number), tier, index % content.seasonCount + 1);
		}
	}

	void CheckTier(const std::string& place, const Orvel::RankedSeasonTierSettings& tier, int season)
	{
		// The lines may hold placeholders that stand for something else in each season, so the
		// same tier is checked anew for every season that it meets.
		Wallets rewards = RewardsOf(tier.CompletionRewards.value_or(Orvel::RewardLines()), SeasonReplacements(season));
		CheckPromised(place + ".CompletionRewards", rewards);
		// The index adds an empty wallet if the tier pays no cosmetics. That is harmless only
		// because CheckPromised has already seen the rewards.
		for (const auto& [item, amount] : rewards[kCosmetics]) {
			const auto* prize = content.data.store.Find<CosmeticObject>(item);
			// An unknown cosmetic passes here, since CheckPromised has reported it. An index of 0
			// or less belongs to no season and may be paid in any.
			Expect(!prize || prize->seasonIndex <= 0 || prize->seasonIndex == season, "Calendar.seasons.turns",
				fmt::format("season {} would pay {}, the prize of another. Each needs its art and its turn", season, item));
		}

		// The ranked screens show a step's lines as they stand.
		for (const Orvel::RankedSeasonStepRewards& step : tier.StepRewards)
			CheckFixed(place + ".StepRewards", RewardsOf(step.Rewards, SeasonReplacements(season)));
	}

	void CheckBosses()
	{
		const Orvel::BossEventSettings& bosses = settings.GameEvents.Bosses;
		// Goes by the calendar's events and not by the tables, because an event joins rewards with
		// the settings that fill in their items. Rewards that no event uses are not checked here.
		for (const BossBattleMetadata& event : content.calendar.bosses.turns) {
			const std::string place = "GameEvents.Bosses.Rewards." + event.bossRewards;
			const Orvel::BossRewards& rewards = *bosses.Rewards.Find(event.bossRewards);
			const Vessa::TextMap replacements = bosses.Settings.Find(event.bossSettings)->GetItemIdReplacements();
			for (const auto& [stage, lines] : rewards.StageIdRewards)
				CheckPromised(fmt::format("{}.StageIdRewards.{}", place, stage), RewardsOf(lines, replacements));
			for (const Orvel::WalletLeaderboardReward& bracket : *rewards.FinalRewards)
				CheckPromised(place + ".FinalRewards", RewardsOf(*bracket.Rewards, replacements));
		}
	}

	// Which the written ones replace.
	const Products made = MakeProducts(content.prices, content.data);
};

} // namespace

void CheckRewards(const EconomyContent& content)
{
	// The checker is not used afterwards: building it either succeeds or throws the mistakes.
	const RewardChecker checker(content);
}

} // namespace Local
