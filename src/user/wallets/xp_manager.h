#pragma once

#include "common/basics/messaging.h"
#include "data/wallet_keys.h"
#include "user/wallets/cached_wallet.h"

namespace User {

// The keys of the wallet of levels.
struct PlayerLevels {
	static constexpr const char* level = WalletKeys::kPlayerLevel;
	static constexpr const char* XP = WalletKeys::kPlayerXp;

	static std::string HeroLevel(HeroId hero) { return WalletKeys::HeroLevel(hero); }
	static std::string HeroXP(HeroId hero) { return WalletKeys::HeroXp(hero); }
};

// No level could be bought. The message is the name of the bank's reason, where it gave one.
struct LevelUpException : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// The level and experience of the player and of each hero. A level is bought from the bank, with experience.
// HeroId::None is a std::invalid_argument throughout.
class PlayerXPManager : public CachedWallet<std::string> {
public:
	// One entry for each level that was bought.
	using RewardList = std::vector<Wallets>;

	// Whether to show nothing, the rewards, and those that the bank held back.
	struct PlayerLevelChanged : Message<bool, const RewardList&, const RewardList&> {};
	struct HeroLevelChanged : Message<const RewardList&, const RewardList&, HeroId> {};

	// Whether to go on buying while the experience covers the next level.
	enum class Recursive { No, Yes };

	static constexpr const char* kLevelsWalletId = WalletKeys::kLevels;
	static constexpr int32_t kLevelCap = WalletKeys::kPlayerLevelCap;
	static constexpr int32_t kHeroLevelCap = WalletKeys::kHeroLevelCap;
	static constexpr int32_t PlayerLevelCap = kLevelCap;
	static constexpr int32_t HeroLevelCap = kHeroLevelCap;

	explicit PlayerXPManager(ZuvPlayer& player);

	const Table* CachedLevels() const { return Cached(); }
	void SetLevelsCache(const Wallet& serverLevels) { SetCache(serverLevels); }
	Task<bool> TryRefreshLevels() { return TryRefresh(); }

	int32_t GetPlayerLevel() const { return LevelOf(HeroId::None); }
	int32_t GetPlayerXp() const { return XpOf(HeroId::None); }
	int32_t GetHeroLevel(HeroId heroId) const;
	int32_t GetHeroXp(HeroId heroId) const;

	// The caller decides that a level is due. One message announces all that were bought. The level may be unchanged afterwards:
	// whoever repeats this must stop then.
	Task<> LevelUpPlayer(Recursive isRecursive);
	Task<> LevelUpHero(HeroId heroId, Recursive isRecursive);

	static Wallets GetMergedRewards(const RewardList& rewards);

private:
	struct Gathered;

	// Here HeroId::None stands for the player.
	int32_t LevelOf(HeroId who) const;
	int32_t XpOf(HeroId who) const;
	Task<> LevelUp(HeroId who, Recursive isRecursive);
	Task<bool> BuyNextLevel(HeroId who, Gathered& gathered);
	Task<bool> CanAffordNextLevel(HeroId who) const;
};

} // namespace User
