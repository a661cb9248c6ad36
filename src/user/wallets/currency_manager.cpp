/*
 * Reports the balances that differ between the old and the new wallet, and sums the card packs.
 * When SetCache in the base class replaces the table, OnReplaced compares the two tables, but only
 * if somebody listens.
 */
#include "user/wallets/currency_manager.h"

#include "common/basics/saturate.h"

namespace User {

PlayerCurrencyManager::PlayerCurrencyManager(ZuvPlayer& player)
	: CachedWallet(player, WalletKeys::kCurrencies, "Error retrieving currencies wallet: ({0})")
{}

int32_t PlayerCurrencyManager::GetTotalCardPacks() const
{
	int64_t total = 0;
	for (const char* pack : CurrencyNames::CardPackCurrencies)
		total += GetCurrency(pack);
	return Saturate<int32_t>(total);
}

void PlayerCurrencyManager::OnReplaced(const Table& previous)
{
	// A copy, since a listener may set the wallet anew.
	if (Messaging<CurrencyBalanceChanged>::HasListeners())
		CheckAndReportBalanceChanges(previous, GetCurrencies());
}

void PlayerCurrencyManager::CheckAndReportBalanceChanges(const Table& previousValues, const Table& currentValues)
{
	for (const auto& [name, previous] : previousValues) {
		const int32_t* found = currentValues.Find(name);
		// A currency that has vanished counts as 0: a former balance of 5 is sent as 0 now, 5
		// before.
		if (const int32_t current = found ? *found : 0; current != previous)
			Messaging<CurrencyBalanceChanged>::Send(name, current, previous);
	}
	// Names in the old table were handled above, so this pass takes just the new ones. A new name
	// at 0 is not announced.
	for (const auto& [name, current] : currentValues) {
		if (current != 0 && !previousValues.contains(name))
			Messaging<CurrencyBalanceChanged>::Send(name, current, 0);
	}
}

} // namespace User
