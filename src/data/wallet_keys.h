#pragma once

#include "data/ids.h"

// The names of the wallets and of the items in them that both the game and the services know by heart.
// Those of medals are in MedalKeys, and those of the ranked season in RankedSeasonSettings::WalletKeys.
namespace WalletKeys {

constexpr const char* kCards = "Cards";
constexpr const char* kHeroes = "Heroes";
constexpr const char* kCosmetics = "Cosmetics";
constexpr const char* kStats = "Stats";

constexpr const char* kCurrencies = "Currencies";
constexpr const char* kDuziviRudid = "DuziviRudid";
constexpr const char* kUniversalToken = "UniversalToken";
constexpr const char* kDailyBossBattleToken = "DailyBossBattleToken";
constexpr const char* kBattlegroundClaimPrefix = "Claim_LB_";

// Of the product that such a claim is spent on.
constexpr const char* kBattlegroundRewardPrefix = "Purchase_LB_";

constexpr const char* kAdventure = "Adventure";
constexpr const char* kPurchasedPrefix = "Purchased_";

// Of the step that a lesson is.
constexpr const char* kWonPrefix = "Won_";

// Of a product that the bank sells but once, or once a day. Then the amount is the latest day.
constexpr const char* kPaidPrefix = "Paid_";
constexpr const char* kDailyAdReward = "DailyAdReward";
constexpr const char* kDailyReward = "DailyReward";

constexpr const char* kMisc = "Misc";
constexpr const char* kDeckSlot = "DeckSlot";
constexpr const char* kRemoveAds = "RemoveAds";
constexpr const char* kPreBuiltPrefix = "PreBuilt_";

constexpr const char* kDailyChallenge = "DailyChallenge";
constexpr const char* kDailyChallengeIndex = "DailyChallengeIndex";
constexpr const char* kDailyChallengeToken = "DCRewardToken";

constexpr const char* kLevels = "Levels";
constexpr const char* kPlayerLevel = "CurrentLvl";
constexpr const char* kPlayerXp = "XP";
constexpr int32_t kPlayerLevelCap = 60;
constexpr int32_t kHeroLevelCap = 15;

inline std::string HeroLevel(HeroId hero)
{
	return ToString(hero) + "_Lvl";
}

inline std::string HeroXp(HeroId hero)
{
	return ToString(hero) + "_XP";
}

} // namespace WalletKeys
