/*
 * Holds a wallet in memory as a typed table, with a copy on the device. The constructor registers
 * a callback with the player that hands a wallet to SetCache, which swaps the table, writes it to
 * the device and then calls OnReplaced. Readers go through Cached, which loads from the device
 * when memory has no table.
 */
#include "user/wallets/cached_wallet.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/saturate.h"
#include "common/text/format.h"
#include "user/zuv_player.h"

namespace User {
namespace {

template <class Key, class Count>
OrderedMap<Key, Count> TableOf(const Wallet& wallet)
{
	OrderedMap<Key, Count> table;
	if constexpr (NamedEnum<Key>) {
		for (const Key id : WalletKeysOf<Key>()) {
			// A name missing from the wallet gives 0, and a wallet entry with an unknown name is
			// dropped.
			const int64_t* count = wallet.Find(ToString(id));
			table[id] = count ? Saturate<Count>(*count) : 0;
		}
	} else {
		for (const auto& [item, count] : wallet)
			table[item] = Saturate<Count>(count);
	}
	return table;
}

} // namespace

template <class Key, class Count>
CachedWallet<Key, Count>::CachedWallet(ZuvPlayer& player, std::string walletName, const char* refreshFailureLine)
	: walletName(std::move(walletName)), player(player), refreshFailureLine(refreshFailureLine)
{
	// The parameter has been moved from by now, hence this->walletName.
	player.mirroredWallets[this->walletName] = [this](const Wallet& wallet) { SetCache(wallet); };
}

template <class Key, class Count>
auto CachedWallet<Key, Count>::Cached() const -> const Table*
{
	// While the device has no copy, each call asks it again.
	if (!table)
		table = player.TryGetWalletStorageCache<Table>(walletName);
	return table ? &*table : nullptr;
}

template <class Key, class Count>
std::optional<Count> CachedWallet<Key, Count>::Find(const Key& key) const
{
	const Table* cached = Cached();
	const Count* count = cached ? cached->Find(key) : nullptr;
	return count ? std::optional(*count) : std::nullopt;
}

template <class Key, class Count>
void CachedWallet<Key, Count>::SetCache(const Wallet& wallet)
{
	if (player.IsDeactivated())
		return;
	const std::optional<Table> previous = std::exchange(table, TableOf<Key, Count>(wallet));
	player.TryWriteWalletStorageCache(walletName, *table);
	// Comes last, so that overrides already read the new table.
	OnReplaced(previous.value_or(Table()));
}

template <class Key, class Count>
Task<> CachedWallet<Key, Count>::Refresh()
{
	return player.FetchWallets({walletName}, ZuvPlayer::IfAbsent::Empty);
}

template <class Key, class Count>
Task<bool> CachedWallet<Key, Count>::TryRefresh()
{
	const auto owner = player.Shared();
	try {
		co_await Refresh();
		co_return !player.IsDeactivated();
	} catch (const std::exception&) {
		if (!player.IsDeactivated())
			QMDebug::LogError(StringFormat(refreshFailureLine, FullTextOf(std::current_exception())));
		// Runs even when the player has left and nothing was logged.
		OnRefreshFailed();
		co_return false;
	}
}

// The definitions live in this file, so a new pair of key and count must be listed here to link.
template class CachedWallet<std::string>;
template class CachedWallet<std::string, int64_t>;
template class CachedWallet<CardId>;
template class CachedWallet<HeroId>;
template class CachedWallet<CosmeticId>;

} // namespace User
