/*
 * Works out how far a guild has funded the items of its store, and sends a player's contribution
 * towards one. Prices come from the catalogue, while balances come from two wallets, one of the
 * guild and one of the guild in a single event, and the two sides are joined by item id. Both
 * wallets are read through GetBankWallet, which uses the host's callback if one is set.
 */
#include "orvel/team_store/team_store.h"

#include "common/basics/saturate.h"
#include "engine/core/global_state.h"
#include "orvel/endpoint_paths.h"
#include "orvel/guilds/error_messages.h"
#include "orvel/territory/ct_web_request.h"
#include "vessa/client/player.h"

#include <cmath>

namespace Orvel {

int32_t TeamStoreItemContributions::PercentageFunded() const
{
	// Must come before IsFunded, which also holds for a price of 0 and would make this 100.
	if (Price == 0)
		return 0;
	if (IsFunded())
		return 100;
	// With the usual rounding mode, 1 of 8 is 12.5 and gives 12, while 3 of 8 is 37.5 and gives
	// 38. 999 of 1000 gives 100 before the item is paid, so ask IsFunded whether it is.
	return Saturate<int32_t>(std::llrint(static_cast<float>(Balance) * 100 / static_cast<float>(Price)));
}

} // namespace Orvel

namespace Orvel::TeamWebRequests {
namespace {

constexpr const char* kWalletName = "teamTrophyStore";

// These are paid for anew in each event.
constexpr std::string_view kDailyPower = "DailyTeamPower";
constexpr std::string_view kEventRelicPrefix = "EventTeamRelic";

WalletSource getBankWalletOverride;
const GlobalState reset([] { getBankWalletOverride = nullptr; });

int32_t BalanceOf(const Wallet& wallet, const std::string& itemId)
{
	const int64_t* count = wallet.Find(itemId);
	// An item that the wallet does not list has a balance of 0.
	return count ? static_cast<int32_t>(*count) : 0;
}

} // namespace

void OverrideBankFunction(WalletSource getBankFunc)
{
	getBankWalletOverride = std::move(getBankFunc);
}

Task<Wallet> GetBankWallet(const Player& player, std::string ownerId, std::string walletName)
{
	// A copy, since the host may replace its callback during the wait.
	if (const WalletSource source = getBankWalletOverride)
		co_return co_await source(ownerId, walletName);
	co_return co_await player.GetVessa().bank_GetWallet.Call(ownerId, walletName);
}

Task<ContributionResponse> Team_ContributeTrophies(const Player& player, std::string itemId, int32_t amount, std::string eventId)
{
	if (itemId.empty())
		throw std::invalid_argument("'itemId' cannot be null or empty.");
	// Answered as a reply with an error, not as an exception, and without sending a request.
	if (amount < 1)
		co_return ContributionResponse{{.Error = std::string(ErrorMessages::NotEnoughTrophies.Internal)}};

	if (eventId.empty())
		eventId = kDefaultEmptyEventId;
	co_return co_await CtWebRequest::GetFromCtApi<ContributionResponse>(
		EndpointPaths::Guilds::TeamStore::Contribute, TeamStoreContributionRequest{{eventId}, itemId, amount}, player.ID());
}

Task<std::optional<ContributionsByItem>> Team_GetItemsContributions(
	const Player& player, std::string guildId, std::string eventId, TrophyStoreBankData bankData, int32_t dailyRelicCount)
{
	if (!bankData.items)
		co_return std::nullopt;

	const Wallet guildWallet = co_await GetBankWallet(player, Constants::GetGuildWalletId(guildId), kWalletName);
	// Stays empty without an event, so the items of events are then listed with a balance of 0.
	Wallet eventWallet;
	if (!eventId.empty())
		eventWallet = co_await GetBankWallet(player, Constants::GetGuildEventWalletId(guildId, eventId), kWalletName);

	ContributionsByItem contributions;
	for (const auto& [itemId, item] : *bankData.items) {
		// An item without details or cost gets price 0 and is left out by the next test.
		const int32_t price = item && item->cost ? item->cost->maxTeamTrophies : 0;
		if (price < 1 || itemId.empty())
			continue;

		// With a dailyRelicCount of 2, this item is listed as "DailyTeamPower", "DailyTeamPower0"
		// and "DailyTeamPower1", at the same price but each with its own balance from the event's
		// wallet.
		const bool isDaily = itemId == kDailyPower;
		const Wallet& wallet = isDaily || itemId.starts_with(kEventRelicPrefix) ? eventWallet : guildWallet;
		const auto list = [&](const std::string& id) { contributions[id] = {.Balance = BalanceOf(wallet, id), .Price = price}; };
		list(itemId);
		for (int32_t relic = 0; isDaily && relic < dailyRelicCount; ++relic)
			list(itemId + std::to_string(relic));
	}
	co_return contributions;
}

} // namespace Orvel::TeamWebRequests
