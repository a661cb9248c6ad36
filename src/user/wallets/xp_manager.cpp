/*
 * Reads levels and experience from the levels wallet, and raises levels by buying one product for
 * each from the bank. Inside, HeroId::None stands for the player, so one set of functions serves
 * both, and the public hero functions reject None before it gets that far. LevelUp repeats a
 * purchase, a check that the level rose and, if asked to go on, a check of the next cost. What was
 * gained is gathered on the way and announced in one message at the end.
 */
#include "user/wallets/xp_manager.h"

#include "analytics/events/analytics_manager.h"
#include "common/basics/saturate.h"
#include "settings/remote/bank_data.h"
#include "user/zuv_player.h"

#include <fmt/core.h>

namespace User {
namespace {

HeroId RealHero(HeroId heroId)
{
	// Without this check, None would quietly give the player's own level or experience.
	if (heroId == HeroId::None)
		throw std::invalid_argument("HeroId.None");
	return heroId;
}

int32_t CapOf(HeroId who)
{
	return who == HeroId::None ? PlayerXPManager::kLevelCap : PlayerXPManager::kHeroLevelCap;
}

std::string LevelProduct(HeroId who, int32_t level)
{
	return who == HeroId::None ? ProductIds::PlayerLevel(level) : ProductIds::HeroLevel(who, level);
}

} // namespace

// Both lists grow together, so entries at the same index belong to the same purchase.
struct PlayerXPManager::Gathered {
	RewardList rewards;
	RewardList sharedRewards;
};

PlayerXPManager::PlayerXPManager(ZuvPlayer& player)
	: CachedWallet(player, kLevelsWalletId, "Error retrieving levels wallet: ({0})")
{}

int32_t PlayerXPManager::LevelOf(HeroId who) const
{
	// A missing key reads as 0, so the first purchase for a new hero is level 1.
	return Find(who == HeroId::None ? PlayerLevels::level : PlayerLevels::HeroLevel(who)).value_or(0);
}

int32_t PlayerXPManager::XpOf(HeroId who) const
{
	return Find(who == HeroId::None ? PlayerLevels::XP : PlayerLevels::HeroXP(who)).value_or(0);
}

int32_t PlayerXPManager::GetHeroLevel(HeroId heroId) const
{
	return LevelOf(RealHero(heroId));
}

int32_t PlayerXPManager::GetHeroXp(HeroId heroId) const
{
	return XpOf(RealHero(heroId));
}

Task<> PlayerXPManager::LevelUpPlayer(Recursive isRecursive)
{
	return LevelUp(HeroId::None, isRecursive);
}

Task<> PlayerXPManager::LevelUpHero(HeroId heroId, Recursive isRecursive)
{
	// Being a coroutine, this reports a bad hero to whoever awaits the task, not at the call.
	co_await LevelUp(RealHero(heroId), isRecursive);
}

// It goes on only while the level rises, so the cap bounds the number of requests whatever the bank answers.
Task<> PlayerXPManager::LevelUp(HeroId who, Recursive isRecursive)
{
	// Keeps the player alive across the waits below.
	const auto owner = player.Shared();
	if (LevelOf(who) >= CapOf(who))
		throw LevelUpException(fmt::format("Max level reached! ({})", LevelOf(who)));

	Gathered gathered;
	bool goesOn = true;
	// The first purchase is tried without looking at the cost. The order of the conditions
	// matters: the catalogue is asked only after the level rose and only when more levels are
	// wanted.
	while (goesOn && !player.IsDeactivated())
		goesOn = co_await BuyNextLevel(who, gathered) && isRecursive == Recursive::Yes && co_await CanAffordNextLevel(who);

	// Reaching only level 1 gathers nothing, and so sends no message.
	if (gathered.rewards.empty() || player.IsDeactivated())
		co_return;
	if (who == HeroId::None)
		Messaging<PlayerLevelChanged>::Send(false, gathered.rewards, gathered.sharedRewards);
	else
		Messaging<HeroLevelChanged>::Send(gathered.rewards, gathered.sharedRewards, who);
}

// True when the level has risen.
Task<bool> PlayerXPManager::BuyNextLevel(HeroId who, Gathered& gathered)
{
	// Taken before the wait, because the cached level may change during the purchase and is
	// compared with this one afterwards.
	const int32_t before = LevelOf(who);
	const VessaPurchaseResult result = co_await player.TryPurchaseProduct(LevelProduct(who, before + 1), 1);
	if (player.IsDeactivated())
		co_return false;

	// Level 1 comes without ceremony, and its failure without complaint.
	const bool isFirstLevel = before < 1;
	// A reached purchase limit means that the bank has sold this level already, so it leads to a
	// refresh and not to an exception.
	const bool wasBoughtEarlier = result.purchaseFailedReason == VessaPurchaseFailedReason::AppMaximumPurchaseLimit;
	if (!isFirstLevel && !result.success && !wasBoughtEarlier)
		throw LevelUpException(ToString(result.purchaseFailedReason));

	// This copy may be behind, as when another device bought the level.
	if (LevelOf(who) <= before)
		co_await TryRefreshLevels();
	// A failed refresh leaves the old level in place, which reads as not risen and ends the loop.
	const bool hasRisen = LevelOf(who) > before;
	if (isFirstLevel)
		co_return hasRisen;

	// A purchase that succeeded counts even if the copy still shows the old level. From level 4
	// its rewards are kept, but the loop stops until 5 is seen.
	if (result.success || hasRisen) {
		gathered.rewards.push_back(result.rewards);
		gathered.sharedRewards.push_back(result.sharedRewards);
	}
	if (result.success)
		AnalyticsManager::LevelAchieved(GetPlayerLevel());
	co_return hasRisen;
}

Task<bool> PlayerXPManager::CanAffordNextLevel(HeroId who) const
{
	// The wait comes first, so that level and experience are read as they stand after it.
	const auto bank = co_await BankData::GetVessaBankData();
	if (LevelOf(who) >= CapOf(who))
		co_return false;
	const int32_t next = LevelOf(who) + 1;
	const int32_t cost = who == HeroId::None ? bank->GetPlayerLevelXpCost(next) : bank->GetHeroLevelXpCost(who, next);
	// A cost below 1 is not taken as free but as nothing to buy, which stops the loop.
	co_return cost >= 1 && XpOf(who) >= cost;
}

Wallets PlayerXPManager::GetMergedRewards(const RewardList& rewards)
{
	Wallets merged;
	for (const Wallets& ofOneLevel : rewards) {
		for (const auto& [wallet, items] : ofOneLevel) {
			Wallet& sums = merged[wallet];
			// Equal items add up: 100 from one level and 150 from the next give 250. The wider
			// type lets the sum be clamped instead of overflowing.
			for (const auto& [item, count] : items)
				sums[item] = Saturate<int64_t>(__int128{sums[item]} + count);
		}
	}
	return merged;
}

} // namespace User
