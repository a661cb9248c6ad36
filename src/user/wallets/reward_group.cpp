/*
 * Turns a grant, given as counts by wallet and item, into lists by kind. BuildRewards hands out
 * the group together with the task that fills it: products are first opened through the bank's
 * catalogue, then each resulting item is sorted by its wallet. The lists can be relied on only
 * after that task has finished, which is why Any waits for it. The two GetDictionary functions use
 * the same expansion without building a group.
 */
#include "user/wallets/reward_group.h"

#include "common/basics/saturate.h"
#include "common/basics/strings.h"
#include "data/all_data.h"
#include "data/wallet_keys.h"
#include "settings/remote/bank_data.h"

#include <fmt/core.h>

namespace User {
namespace {

using Orvel::ItemCounts;
using Orvel::RewardTable;

void AddTo(int32_t& sum, int64_t amount)
{
	// The sum is formed in 64 bits. Even a product of two 32-bit counts leaves room there for one
	// more, so only the result needs clamping.
	sum = Saturate<int32_t>(sum + amount);
}

// Adds up entries of the catalogue, and those of the products that they name.
class Expansion {
public:
	explicit Expansion(std::shared_ptr<const VessaBankData> bank) : bank(std::move(bank)) {}

	void Add(const BankItem::Rewards& entries, int32_t times = 1)
	{
		for (const BankItem::Reward& entry : entries) {
			if (entry.isSubItemReward)
				AddProducts(entry.reward, times);
			else
				AddItems(total[entry.wallet], entry.reward, times);
		}
	}

	// Counts multiply on the way down: 2 of a product that holds 3 of another, which gives 10 of
	// an item, add 2 * 3 * 10 = 60.
	void AddProducts(const ItemCounts& products, int32_t times = 1)
	{
		for (const auto& [productId, count] : products) {
			// Only the products on the current path are skipped, which ends a cycle. A product
			// reached by two separate branches is counted for both.
			if (std::ranges::count(opened, productId) > 0)
				continue;
			// The view points at a key of the table being walked, and is removed again before that
			// table can go.
			opened.push_back(productId);
			Add(bank->GetProductReward(productId), Saturate<int32_t>(int64_t{count} * times));
			opened.pop_back();
		}
	}

	RewardTable total;

private:
	static void AddItems(ItemCounts& sums, const ItemCounts& items, int32_t times)
	{
		for (const auto& [item, count] : items)
			AddTo(sums[item], int64_t{count} * times);
	}

	// Null when no entry names a product.
	const std::shared_ptr<const VessaBankData> bank;

	// The way from the outermost product to the one being added.
	std::vector<std::string_view> opened;
};

Task<RewardTable> ValidateRewardDictionary(const RewardTable& rewards)
{
	BankItem::Rewards entries;
	// Items in a container wallet are names of products, so their entry is marked to be opened
	// instead of added.
	for (const auto& [wallet, items] : rewards)
		entries.push_back({.wallet = wallet, .reward = items, .isSubItemReward = IsContainerWallet(wallet)});
	return RewardGroup::GetDictionaryFromReward(std::move(entries));
}

// "PreBuilt_Name_more" gives "Name".
std::string NameBehindPrefix(const std::string& item)
{
	return Strings::Split(item, '_').at(1);
}

template <class Id>
void AppendParsed(std::vector<Id>& list, std::string_view name)
{
	// A name that is no known id is left out without an error.
	if (const auto id = ParseEnum<Id>(name))
		list.push_back(*id);
}

} // namespace

RewardGroup::Ptr RewardGroup::BuildRewards(const RewardTable& rewards)
{
	const Ptr group = BuildEmptyRewards();
	// The task is stored before the pointer is returned, so whoever receives the group can wait
	// for it.
	group->parseAndValidate = group->Parse(rewards);
	return group;
}

RewardGroup::Ptr RewardGroup::BuildRewards(const Vessa::Wallets& rewards)
{
	RewardTable narrowed;
	for (const auto& [wallet, items] : rewards) {
		for (const auto& [item, count] : items) {
			// Checked before narrowing, which would otherwise clamp silently: 2147483647 passes,
			// one more throws. No group has been built at that point.
			if (count > INT32_MAX)
				throw std::out_of_range(fmt::format("{} doesn't fit in an int", count));
			narrowed[wallet][item] = Saturate<int32_t>(count);
		}
	}
	return BuildRewards(narrowed);
}

RewardGroup::Ptr RewardGroup::BuildRewards(const std::optional<Vessa::Wallets>& rewards)
{
	// Only an absent table gives the shared group. A present but empty one gets a group of its
	// own.
	return rewards ? BuildRewards(*rewards) : EmptyRewards();
}

RewardGroup::Ptr RewardGroup::BuildEmptyRewards()
{
	return std::make_shared<RewardGroup>();
}

const RewardGroup::Ptr& RewardGroup::EmptyRewards()
{
	// One object for all callers, so a change made to it would show up everywhere.
	static const Ptr empty = BuildEmptyRewards();
	return empty;
}

Task<RewardTable> RewardGroup::GetDictionaryFromReward(BankItem::Rewards rewardArray)
{
	std::shared_ptr<const VessaBankData> bank;
	// The catalogue is fetched only when an entry names a product. Otherwise the pointer stays
	// null, and the expansion never reaches the code that uses it.
	if (std::ranges::any_of(rewardArray, &BankItem::Reward::isSubItemReward))
		bank = co_await BankData::GetVessaBankData();

	Expansion expansion(bank);
	expansion.Add(rewardArray);
	// A member is not moved from on return by itself, so without the move the whole table would be
	// copied.
	co_return std::move(expansion.total);
}

Task<RewardTable> RewardGroup::GetDictionaryFromProduct(std::string productId)
{
	// The product is wrapped as an entry with a count of 1. Its wallet stays empty because entries
	// that name products do not use it.
	return GetDictionaryFromReward({{.reward = {{std::move(productId), 1}}, .isSubItemReward = true}});
}

// The table is taken by value so that it lives in the coroutine, whatever becomes of the caller's.
Task<> RewardGroup::Parse(RewardTable rewards)
{
	for (const auto& [wallet, items] : co_await ValidateRewardDictionary(rewards)) {
		for (const auto& [item, count] : items)
			Add(wallet, item, count);
	}
}

void RewardGroup::Add(const std::string& wallet, const std::string& item, int32_t count)
{
	// Items of wallets not named here are dropped. Heroes, adventures and cosmetics ignore the
	// count: 2 of the same still make one entry.
	if (wallet == WalletKeys::kHeroes) {
		AppendParsed(heroes, item);
	} else if (wallet == WalletKeys::kCards) {
		if (const auto card = ParseEnum<CardId>(item))
			cards[*card] = count;
	} else if (wallet == WalletKeys::kCurrencies) {
		if (const CurrencyObject* record = AllData::Get().allCurrencyData.GetCurrencyFromName(item))
			currency.push_back({.currency = record, .cost = count});
	} else if (wallet == WalletKeys::kCosmetics) {
		AddCosmetic(item);
	} else if (wallet == WalletKeys::kAdventure) {
		if (item.starts_with(WalletKeys::kPurchasedPrefix))
			AppendParsed(adventures, NameBehindPrefix(item));
	} else if (wallet == WalletKeys::kMisc) {
		AddMisc(item, count);
	} else if (wallet == kRandomRewardDummyWalletId) {
		randomRewards[item] = count;
	}
}

void RewardGroup::AddCosmetic(const std::string& item)
{
	const std::optional<CosmeticId> id = ParseEnum<CosmeticId>(item);
	if (!id)
		return;

	const AllCosmeticData& all = AllData::Get().allCosmeticData;
	// The first kind that knows the id takes it, and an id that none knows is dropped. Hero cards
	// are listed by their hero, not by the cosmetic id.
	if (all.GetAvatarFromId(*id))
		avatars.push_back(*id);
	else if (all.GetCardBackFromId(*id))
		cardBacks.push_back(*id);
	else if (all.GetPetFromId(*id))
		pets.push_back(*id);
	else if (all.GetPlatformFromId(*id))
		platforms.push_back(*id);
	else if (all.GetEmoteFromId(*id))
		emotes.push_back(*id);
	else if (all.GetVoicePackFromId(*id))
		voicePacks.push_back(*id);
	else if (const HeroCardCosmeticObject* heroCard = all.GetHeroCardFromId(*id))
		heroCards.push_back(heroCard->heroSpecific);
}

void RewardGroup::AddMisc(const std::string& item, int32_t count)
{
	// Several items may share a prefix, so slots and ad removals are added up instead of
	// overwritten.
	if (item.starts_with(WalletKeys::kDeckSlot))
		AddTo(DeckSlots, count);
	else if (item.starts_with(WalletKeys::kPreBuiltPrefix))
		preMadeDecks.push_back(NameBehindPrefix(item));
	else if (item.starts_with(WalletKeys::kRemoveAds))
		AddTo(NoAds, count);
}

Task<bool> RewardGroup::Any() const
{
	// Without this wait a group still being filled would look empty.
	co_await parseAndValidate;
	const auto anyFilled = [](const auto&... lists) { return (!lists.empty() || ...); };
	co_return DeckSlots > 0 || NoAds > 0 ||
		anyFilled(currency, cards, cardBacks, avatars, pets, platforms, emotes, voicePacks, heroCards, adventures, heroes,
			preMadeDecks, randomRewards);
}

} // namespace User
