#pragma once

#include "local_services/bank/bank.h"
#include "support/player/player_test.h"

// A player whose wallets a test can change at the bank, behind the game's back.
class WalletTest : public PlayerTest {
protected:
	static constexpr const char* kBalances = "bank/balances";
	static constexpr const char* kPurchase = "bank/purchase/item";

	void PutInBank(const TestAccount& holder, const std::string& wallet, const Vessa::Wallet& amounts)
	{
		Local::AccountWallets wallets = Services().Get<Local::Bank>().WalletsOf(holder.id);
		for (const auto& [item, amount] : amounts)
			wallets.Set(wallet, item, amount);
	}

	// The same for the player, whose game then learns of it.
	void Give(const std::string& wallet, const Vessa::Wallet& amounts)
	{
		PutInBank(account, wallet, amounts);
		Await(player->RefreshWalletCaches());
	}
};
