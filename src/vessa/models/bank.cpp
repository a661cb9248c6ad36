/*
 * Turns bank replies into wallets and answers lookups in them. A lookup narrows down from holder
 * to wallet to currency, and a miss at any step gives null or nothing instead of a zero. Results
 * for several holders also keep the failures, which ToSingleWallet carries along when it narrows
 * them to one wallet name.
 */
#include "vessa/models/bank.h"

namespace Vessa {
namespace {

// Gives nothing for a null wallet as well as for a currency it lacks, so an amount of 0 always
// means a balance that is really there.
std::optional<int64_t> AmountIn(const Wallet* wallet, std::string_view currencyName)
{
	const int64_t* amount = wallet ? wallet->Find(currencyName) : nullptr;
	return amount ? std::optional(*amount) : std::nullopt;
}

} // namespace

BankWalletResponse::BankWalletResponse(bool success, const BankModel& bankModel) : success(success)
{
	for (const auto& [name, wallet] : bankModel)
		newBalances[name] = wallet ? wallet->currencies : Wallet();
}

std::optional<int64_t> BankWalletResponse::TryGetCurrency(std::string_view walletName, std::string_view currencyName) const
{
	return AmountIn(TryGetWallet(walletName), currencyName);
}

Wallets BankPurchaseModel::GetMergedWalletRewards() const
{
	Wallets merged;
	for (const Reward& reward : rewards) {
		for (const auto& [name, wallet] : reward.finalRewards) {
			// Skipped before merged is touched, so such a reward leaves no empty wallet behind.
			if (name.empty() || !wallet)
				continue;
			Wallet& total = merged[name];
			for (const auto& [currency, amount] : *wallet) {
				// Rewards of 100 and 50 in the same currency and wallet end up as 150. A sum that
				// does not fit int64_t throws, and no partial total is returned.
				if (__builtin_add_overflow(total[currency], amount, &total[currency]))
					throw std::overflow_error("The rewards of " + currency + " are too large to add up");
			}
		}
	}
	return merged;
}

MaybeText FailedPlayers::DidRequestFailForPlayer(std::string_view playerID) const
{
	const MaybeText* reason = failedPlayers.Find(playerID);
	// A failure without a reason gives an empty text, and nothing means that no failure is listed.
	// Test whether there is a value, not whether the text is empty.
	return reason ? MaybeText(reason->value_or("")) : std::nullopt;
}

std::optional<int64_t> MultiplePlayersWalletsModel::SingleWallet::TryGetCurrency(
	std::string_view playerID, std::string_view currencyName) const
{
	return AmountIn(TryGetWallet(playerID), currencyName);
}

MultiplePlayersWalletsModel MultiplePlayersWalletsModel::FromReply(const JsonValue& reply)
{
	MultiplePlayersWalletsModel model;
	model.failedPlayers = reply["failed"].As<decltype(failedPlayers)>();
	for (const auto& [playerID, bank] : reply["accountHolders"].As<OrderedMap<std::string, std::optional<BankModel>>>()) {
		// The entry is made before the check, so a holder with a null bank stays listed, but
		// without wallets.
		std::optional<Wallets>& wallets = model.playersWallets[playerID];
		if (!bank)
			continue;
		wallets.emplace();
		for (const auto& [name, wallet] : *bank) {
			// Null wallets are left out here, so looking one up gives null and not an empty wallet
			// as in BankWalletResponse.
			if (wallet)
				(*wallets)[name] = wallet->currencies;
		}
	}
	return model;
}

const Wallets* MultiplePlayersWalletsModel::TryGetWallets(std::string_view playerID) const
{
	const auto* wallets = playersWallets.Find(playerID);
	// Null covers both an unknown holder and one whose bank was null. The result points into this
	// model and must not outlive it.
	return wallets && *wallets ? &**wallets : nullptr;
}

const Wallet* MultiplePlayersWalletsModel::TryGetWallet(std::string_view playerID, std::string_view walletName) const
{
	const Wallets* wallets = TryGetWallets(playerID);
	return wallets ? wallets->Find(walletName) : nullptr;
}

std::optional<int64_t> MultiplePlayersWalletsModel::TryGetCurrency(
	std::string_view playerID, std::string_view walletName, std::string_view currencyName) const
{
	return AmountIn(TryGetWallet(playerID, walletName), currencyName);
}

MultiplePlayersWalletsModel::SingleWallet MultiplePlayersWalletsModel::ToSingleWallet(std::string_view walletName) const
{
	// The inner braces fill the FailedPlayers base with a copy of the failures.
	SingleWallet single{{failedPlayers}};
	for (const auto& entry : playersWallets) {
		const Wallet* wallet = TryGetWallet(entry.first, walletName);
		single.playerWallets[entry.first] = wallet ? *wallet : Wallet();
	}
	return single;
}

} // namespace Vessa
