#pragma once

#include "engine/core/task.h"
#include "settings/remote/bank_catalogue.h"

namespace User {

// One grant, sorted by kind for showing. Products of the bank that stand in it are replaced by what they hold, and whatever
// cannot be shown is left out. Await ParseAndValidate() before reading the lists.
class RewardGroup : public KeptByTasks {
public:
	using Ptr = std::shared_ptr<RewardGroup>;

	static constexpr const char* kRandomRewardDummyWalletId = Orvel::kRandomRewardsWallet;

	// A count above 32 bits is a std::out_of_range, thrown at once. No rewards give EmptyRewards().
	static Ptr BuildRewards(const Orvel::RewardTable& rewards);
	static Ptr BuildRewards(const Vessa::Wallets& rewards);
	static Ptr BuildRewards(const std::optional<Vessa::Wallets>& rewards);
	static Ptr BuildEmptyRewards();
	static const Ptr& EmptyRewards();

	// What the catalogue's entries give, with the products in them opened. A product that holds itself is not opened again.
	static Task<Orvel::RewardTable> GetDictionaryFromReward(BankItem::Rewards rewardArray);
	static Task<Orvel::RewardTable> GetDictionaryFromProduct(std::string productId);

	// Fails when the bank's catalogue was needed and could not be had.
	Task<> ParseAndValidate() const { return parseAndValidate; }

	// Waits for the same.
	Task<bool> Any() const;

	// In the order of the grant.
	std::vector<CraftingCost> currency;
	OrderedMap<CardId, int32_t> cards;
	std::vector<CosmeticId> cardBacks;
	std::vector<CosmeticId> avatars;
	std::vector<CosmeticId> pets;
	std::vector<CosmeticId> platforms;
	std::vector<CosmeticId> emotes;
	std::vector<CosmeticId> voicePacks;
	std::vector<HeroId> heroCards;
	std::vector<CampaignId> adventures;
	std::vector<HeroId> heroes;
	std::vector<std::string> preMadeDecks;
	Orvel::ItemCounts randomRewards;
	int32_t DeckSlots = 0;
	int32_t NoAds = 0;

private:
	Task<> Parse(Orvel::RewardTable rewards);
	void Add(const std::string& wallet, const std::string& item, int32_t count);
	void AddCosmetic(const std::string& item);
	void AddMisc(const std::string& item, int32_t count);

	Task<> parseAndValidate;
};

} // namespace User
