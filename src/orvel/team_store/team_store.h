#pragma once

#include "orvel/guilds/event_requests.h"
#include "orvel/models/responses.h"
#include "orvel/web_requests.h"

namespace Orvel {

struct Cost {
	int32_t trophies = 0;

	// What funds the item completely.
	int32_t maxTeamTrophies = 0;

	FIELDS(trophies, maxTeamTrophies)
};

struct TrophyStoreBankItem {
	std::string description;
	std::optional<Cost> cost;
	OrderedMap<std::string, int32_t> reward;

	FIELDS(description, cost, reward)
};

// The store's catalogue.
struct TrophyStoreBankData {
	std::optional<OrderedMap<std::string, std::optional<TrophyStoreBankItem>>> items;

	FIELDS(items)
};

// How far the guild has paid for one item.
struct TeamStoreItemContributions {
	bool IsFunded() const { return Balance >= Price; }

	// From 0 to 100, with halves going to the even neighbour.
	int32_t PercentageFunded() const;
	bool operator==(const TeamStoreItemContributions&) const = default;

	int32_t Balance = 0;
	int32_t Price = 0;
};

struct TeamStoreContributionRequest : BaseEventRequest {
	std::string ItemId;
	int32_t Amount = 0;

	FIELDS_WITH_BASE(BaseEventRequest, ItemId, Amount)
};

struct ContributionResponse : EndpointResponseBase {
	int32_t PlayerBalance = -1;
	int32_t ItemBalance = -1;

	FIELDS_WITH_BASE(EndpointResponseBase, PlayerBalance, ItemBalance)
};

} // namespace Orvel

// The store in which a guild's members pay for items together, in team trophies.
namespace Orvel::TeamWebRequests {

using WebRequests::Player;
using WalletSource = std::function<Task<Wallet>(const std::string& ownerId, const std::string& walletName)>;
using ContributionsByItem = OrderedMap<std::string, TeamStoreItemContributions>;

inline constexpr std::string_view kDefaultEmptyEventId = "NO_EVENT";

// Wallets are read through this instead of from the account service, until it is set to null.
void OverrideBankFunction(WalletSource getBankFunc);
Task<Wallet> GetBankWallet(const Player& player, std::string ownerId, std::string walletName);

// An empty item id fails with std::invalid_argument. The event id may be empty.
Task<ContributionResponse> Team_ContributeTrophies(const Player& player, std::string itemId, int32_t amount, std::string eventId);

// Every item that has a price; nothing when the catalogue has no items. The daily power is listed once more for each daily
// relic, with that relic's number.
Task<std::optional<ContributionsByItem>> Team_GetItemsContributions(
	const Player& player, std::string guildId, std::string eventId, TrophyStoreBankData bankData, int32_t dailyRelicCount);

} // namespace Orvel::TeamWebRequests
