/*
 * Buys at most once per call, and lets the wallets decide whether it worked. They are read first,
 * so a purchase that has already arrived ends as a success without paying again.
 */
#include "menus/collection/buy_once.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "user/zuv_player.h"

using Reason = VessaPurchaseFailedReason;

namespace {

// False when the bank cannot be reached.
Task<bool> ReadWallets(ZuvPlayer& player, std::vector<std::string> wallets)
try {
	co_await player.FetchWallets(std::move(wallets), ZuvPlayer::IfAbsent::Keep);
	co_return !player.IsDeactivated();
} catch (const std::exception&) {
	QMDebug::LogError("Failed reading the wallets for a purchase! " + FullTextOf(std::current_exception()));
	co_return false;
}

} // namespace

Task<Reason> BuyOnce(ZuvPlayer& player, const OncePurchase& purchase)
{
	if (!co_await ReadWallets(player, purchase.wallets))
		co_return Reason::NetworkException;
	if (purchase.HasArrived())
		co_return Reason::None;
	if (!purchase.CanPay())
		co_return Reason::NotEnoughFunds;

	const Reason failure = co_await purchase.Buy();
	if (failure == Reason::None)
		co_return failure;
	// The result of this read is not needed: if it fails, HasArrived judges by the wallets as last
	// known, and without an arrival the first failure is reported.
	co_await ReadWallets(player, purchase.wallets);
	co_return purchase.HasArrived() ? Reason::None : failure;
}
