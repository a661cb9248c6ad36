/*
 * Keeps the player's local copies of server wallets up to date. Readings go through FetchWallets,
 * which asks the bank by wallet name, while balances that arrive with another reply enter through
 * UpdateWalletCaches; both end in RouteWallets, which passes them to the setters in
 * mirroredWallets. The counter walletMoments and the stamps in walletHistories decide which of two
 * overlapping answers counts. The last methods keep JSON copies in a storage named after the
 * player's id.
 */
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/strings.h"
#include "common/storage/storage_manager.h"
#include "data/wallet_keys.h"
#include "settings/application.h"
#include "user/wallets/rank_season_manager.h"
#include "user/zuv_player.h"
#include "vessa/api.h"
#include "vessa/utils/texture_material.h"

namespace {

Vessa::Texts WalletsChangedBy(GameType gameType)
{
	using namespace WalletKeys;
	switch (gameType) {
	case GameType::RankedSeason:
		return {kLevels, kStats, User::PlayerRankSeasonManager::WalletId};
	case GameType::DailyChallenge:
		return {kLevels, kStats, kDailyChallenge};
	case GameType::BossBattle:
		return {kLevels, kStats, kCurrencies};
	default:
		return {kLevels, kStats};
	}
}

StorageManager OpenWalletCache(const std::string& id)
{
	return {"WalletCache_" + id, QMApplication::PersistentStorage()};
}

// On the file worker: waiting for the disk once for each wallet would hold up several frames.
Task<> StoreCopy(ZuvPlayer& player, std::string key, std::string json)
{
	// WriteWalletCache does not wait for this task, so a failure has to end here, where it can
	// still be logged with its key.
	try {
		const std::string scrambled = Vessa::TextureMaterial::change(json);
		co_await player.WalletCacheStorage().WriteBytesAsync(Bytes(scrambled.begin(), scrambled.end()), key);
	} catch (...) {
		QMDebug::LogErrorFormat("Failed writing {} to cache storage: {}", key, FullTextOf(std::current_exception()));
	}
}

} // namespace

Task<> ZuvPlayer::RefreshWalletCaches(Vessa::WithoutReply withoutReply)
{
	try {
		co_await MakeUpForFailedReading(withoutReply);
		SaveAndSync();
	} catch (...) {
		if (!IsDeactivated())
			QMDebug::LogErrorFormat("Failed refreshing wallet caches! {}", FullTextOf(std::current_exception()));
	}
}

Task<> ZuvPlayer::RefreshStatsAndXp(GameType gameType)
{
	// Until the reply is there: the ranked screen may open before it.
	if (gameType == GameType::RankedSeason)
		PlayerRankSeasonManager->IsDirty = true;

	const auto season = [this] {
		const auto* standing = PlayerRankSeasonManager->CachedRankSeason();
		// A missing standing or season id counts as season 0, so going from unknown to season 12
		// starts the full refresh just as going from 11 to 12 does.
		const int64_t* id = standing ? standing->Find(User::PlayerRankSeasonManager::SeasonIdKey) : nullptr;
		return id ? *id : 0;
	};
	const int64_t lastSeason = season();
	const Vessa::Texts wallets = WalletsChangedBy(gameType);
	try {
		co_await FetchWallets(wallets, IfAbsent::Keep);
		SaveAndSync();

		// The first match of a season also pays what the last one still owed, which can be anything.
		if (season() != lastSeason)
			co_await RefreshWalletCaches();
	} catch (...) {
		if (IsDeactivated())
			co_return;
		QMDebug::LogErrorFormat(
			"Failed refreshing wallets {}! {}", Strings::Join(wallets, ","), FullTextOf(std::current_exception()));
	}
}

Task<> ZuvPlayer::MakeUpForFailedReading(Vessa::WithoutReply withoutReply)
{
	// Cleared before the request: FetchWallets sets it again on a network failure, and clearing it
	// afterwards would wipe out that mark.
	IsPendingWallets = false;
	Vessa::Texts all;
	for (const auto& [name, setCache] : mirroredWallets)
		all.push_back(name);
	return FetchWallets(std::move(all), IfAbsent::Keep, withoutReply);
}

Task<> ZuvPlayer::FetchWallets(Vessa::Texts names, IfAbsent ifAbsent, Vessa::WithoutReply withoutReply)
{
	while (!names.empty() && !IsDeactivated()) {
		// Taken before the wait, from the counter that also stamps changes. With sent = 5, a
		// balance pushed while the reply is under way gets 6.
		const int64_t sent = ++walletMoments;
		Vessa::Wallets reply;
		try {
			reply = (co_await GetVessa().bank_GetWallet.Call(ID(), names, withoutReply)).newBalances;
		} catch (const Vessa::InternetException&) {
			IsPendingWallets = true;
			throw;
		}

		Vessa::Wallets current;
		// Empties names, so the loop ends unless a wallet is put back for another round.
		for (const std::string& name : std::exchange(names, {})) {
			WalletHistory& history = walletHistories[name];
			// A later request has already answered for this wallet: read = 6 against sent = 5
			// makes this reply the older one.
			if (history.read > sent)
				continue;

			// Nothing tells whether the bank made that change before this reading or after it.
			if (history.changed > sent) {
				// With changed = 6 and sent = 5 the wallet is asked for again; that request may be
				// number 7, and its answer is taken unless a further change overtakes it.
				names.push_back(name);
			} else if (reply.contains(name) || ifAbsent == IfAbsent::Empty) {
				// Under Empty, a wallet missing from the reply becomes an empty one; under Keep,
				// its cache and its read stamp stay as they were.
				current[name] = std::move(reply[name]);
				history.read = sent;
			}
		}
		RouteWallets(current);
	}
}

void ZuvPlayer::UpdateWalletCaches(const Vessa::Wallets& newBalances)
{
	// Stamped before routing, so that a reading already under way cannot put an older balance over
	// these.
	for (const auto& [name, wallet] : newBalances)
		walletHistories[name].changed = ++walletMoments;
	RouteWallets(newBalances);
	SaveAndSync();
}

void ZuvPlayer::RouteWallets(const Vessa::Wallets& wallets)
{
	// Walks the mirrored names, not the reply: setters run in the order of mirroredWallets, and
	// wallets without a mirror are ignored.
	for (const auto& [name, setCache] : mirroredWallets) {
		if (const Vessa::Wallet* wallet = wallets.Find(name))
			setCache(*wallet);
	}
}

Task<> ZuvPlayer::UpdateWalletCaches(std::optional<Vessa::BankPurchaseModel> response)
{
	// Without a response the new balances are unknown, so the mirrored wallets are read again.
	if (response)
		UpdateWalletCaches(response->newBalances);
	else
		co_await RefreshWalletCaches();
}

StorageManager& ZuvPlayer::WalletCacheStorage()
{
	if (!walletCacheStorage)
		walletCacheStorage = std::make_shared<StorageManager>(OpenWalletCache(ID()));
	return *walletCacheStorage;
}

void ZuvPlayer::TryClearWalletCacheStorage(const std::string& id)
try {
	OpenWalletCache(id).PurgeAllFiles();
} catch (...) {
	QMDebug::LogError("Failed clearing wallet cache storage! " + GetTypeAndMessage(std::current_exception()));
}

bool ZuvPlayer::ReadWalletCache(const std::string& key, const ValueType& type, void* value)
try {
	const std::optional<Bytes> stored = WalletCacheStorage().GetBytes(key);
	// False stands for nothing stored as well as for a failed reading, which is logged below.
	if (!stored)
		return false;
	JsonReader reader(key, JsonReader::Mode::Lenient);
	ReadJsonText(type, value, Vessa::TextureMaterial::Change(std::string(stored->begin(), stored->end())), reader);
	return true;
} catch (...) {
	QMDebug::LogErrorFormat("Failed loading {} from storage: {}", key, FullTextOf(std::current_exception()));
	return false;
}

void ZuvPlayer::WriteWalletCache(const std::string& key, const ValueType& type, const void* value)
{
	// The JSON is made here, before the write is handed over, so later changes to the value do not
	// reach it.
	if (!IsDeactivated())
		StoreCopy(*this, key, WriteJsonText(type, value));
}
