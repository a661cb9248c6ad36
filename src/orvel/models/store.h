#pragma once

#include "orvel/models/rewards.h"
#include "orvel/utils/unix_dates.h"

namespace Orvel {

NAMED_ENUM(DailyStoreClaimType, int32_t, Card, Token);

using CardsByRarity = OrderedMap<ZuvCardRarity, int32_t>;

// The daily store has three slots for cards and three for tokens. The lists here have an entry for each.
struct DailyStoreSettings {
	using Prices = OrderedMap<DailyStoreClaimType, std::vector<int32_t>>;

	static Prices UsualCosts()
	{
		return {{DailyStoreClaimType::Card, {200, 250, 450}}, {DailyStoreClaimType::Token, {50, 50, 50}}};
	}
	static CardsByRarity Pack(int32_t common, int32_t unCommon, int32_t rare)
	{
		return {{ZuvCardRarity::Common, common}, {ZuvCardRarity::UnCommon, unCommon}, {ZuvCardRarity::Rare, rare}};
	}

	const std::vector<int32_t>* TokensDuziviRudidCosts() const { return Costs.Find(DailyStoreClaimType::Token); }
	const std::vector<int32_t>* CardsDuziviRudidCosts() const { return Costs.Find(DailyStoreClaimType::Card); }

	// The costs that a document leaves out stay the usual ones.
	void AfterRead(JsonReader&)
	{
		for (const auto& [type, prices] : std::exchange(Costs, UsualCosts()))
			Costs[type] = prices;
	}

	bool IsEnabled = false;
	Prices Costs = UsualCosts();
	std::vector<int32_t> TokenRewards = {600, 600, 600};
	Texts PossibleDailyTokens = {"PrimaryToken", "MilitaryToken", "MagicToken", "SupportToken", "BasicPlimpToken",
		"AdvancedPlimpToken", "LargePlimpToken", "BasicPowerToken", "AdvancedPowerToken", "ExoticPowerToken"};
	std::string CardRollWeightsId = "DailyCardCrate";
	bool HasDailyCardsLimit = true;
	bool HasDailyTokensLimit = true;
	int32_t MaxDailyRefresh = 1;

	// The store's day begins this long after midnight UTC.
	TimeSpan DailyUtcOffset = 8h;
	std::vector<CardsByRarity> CardPackContents = {Pack(1, 1, 1), Pack(2, 2, 1), Pack(2, 3, 2)};

	// In percent, by rarity.
	std::vector<int32_t> RareChances = {80, 15, 5};

	FIELDS(IsEnabled, Costs, TokenRewards, PossibleDailyTokens, CardRollWeightsId, HasDailyCardsLimit, HasDailyTokensLimit,
		MaxDailyRefresh, DailyUtcOffset, CardPackContents, RareChances)
};

// The player's store today.
struct DailyStoreInfo {
	// A vector of bool has no addresses for its elements, which reading needs.
	struct Availability {
		operator bool() const { return isAvailable; }
		void ReadJson(const Json& json, JsonReader& reader) { reader.Read(json, isAvailable); }
		void WriteJson(Json& json, JsonWriter& writer) const { writer.Write(isAvailable, json); }

		bool isAvailable;
	};

	bool CanRequestRefresh(const DailyStoreSettings& settings) const { return ReRollCount < settings.MaxDailyRefresh; }

	Texts DailyTokenNames;
	std::vector<Availability> TokenSlotsAvailable;
	std::vector<Availability> CardSlotsAvailable;
	int32_t ReRollCount = 0;
	UnixDateTime NextRefreshAt;

	FIELDS(DailyTokenNames, TokenSlotsAvailable, CardSlotsAvailable, ReRollCount, NextRefreshAt)
};

struct DailyRewardsSettings {
	bool IsEnabled = false;
	TimeSpan DailyUtcOffset = 8h;
	bool CanStagingInfiniteClaim = false;

	// One entry for each day.
	std::vector<RewardLines> Rewards;

	FIELDS(IsEnabled, DailyUtcOffset, CanStagingInfiniteClaim, Rewards)
};

struct CardPackSettings {
	int32_t DisplayPriority = 0;

	// Its balance is the number of unopened packs.
	std::string CurrencyName;

	FIELDS(DisplayPriority, CurrencyName)
};

struct CardPacksSettings {
	OrderedMap<std::string, CardPackSettings> Packs;
	CardsByRarity CardPackContents;

	FIELDS(Packs, CardPackContents)
};

} // namespace Orvel
