#pragma once

#include "engine/core/task.h"
#include "vessa/models/bank.h"

class ZuvPlayer;

namespace User {

using Vessa::Wallet;
using Vessa::Wallets;

// The player's copy of one wallet of the bank. It is read from the device when first needed, and only ever replaced as a whole,
// by what the bank says. It is a part of its player: an open request keeps both in memory, and its reply changes nothing once the
// player has left.
template <class Key, class Count = int32_t>
class CachedWallet {
public:
	using Table = OrderedMap<Key, Count>;

	CachedWallet(const CachedWallet&) = delete;
	virtual ~CachedWallet() = default;

	// Null while neither the device nor the bank has told. The table lasts until the next one is set.
	const Table* Cached() const;

	// Counts beyond the range of Count stop at its ends. Where Key is an enumeration, the table has each of its real members
	// and nothing else.
	void SetCache(const Wallet& wallet);

	// Reads the wallet from the bank again.
	Task<> Refresh();

	// The same, but a failure is logged and gives false. So does the player's leaving, without a word.
	Task<bool> TryRefresh();

	const std::string walletName;

protected:
	// The failure's text takes the place of "{0}" in the log line.
	CachedWallet(ZuvPlayer& player, std::string walletName, const char* refreshFailureLine);

	std::optional<Count> Find(const Key& key) const;
	bool Holds(const Key& key) const { return Find(key) > 0; }

	// The previous table is empty when none was in memory.
	virtual void OnReplaced(const Table& /*previous*/) {}
	virtual void OnRefreshFailed() {}

	ZuvPlayer& player;

private:
	const char* const refreshFailureLine;
	mutable std::optional<Table> table;
};

// The members of an enumeration that a wallet can hold: those above 0, in order of declaration.
template <NamedEnum Id>
std::vector<Id> WalletKeysOf()
{
	std::vector<Id> ids = EnumValues<Id>();
	std::erase_if(ids, [](Id id) { return static_cast<int>(id) <= 0; });
	return ids;
}

} // namespace User
