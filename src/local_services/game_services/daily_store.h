#pragma once

#include "local_services/bank/bank.h"
#include "orvel/models/store.h"

struct Sku;

namespace Local {

// Sells each player three bundles of cards and three of tokens a day, and opens card packs.
class DailyStore final : public Module {
public:
	explicit DailyStore(LocalServices& services);

	void BringBackDays(DateTime now) override;

private:
	// What one player is offered. A reroll makes a new one for the same day.
	struct Stock {
		// The period of the claim on a slot.
		std::string NameOf(Orvel::DailyStoreClaimType type, int64_t slot) const;

		int64_t day = 0;
		int32_t rerolls = 0;
		Vessa::Texts tokens;

		// False when this very request has drawn it. A refusal undoes that, so one could name a token until it is drawn.
		bool wasShown = false;
	};

	Json Reroll(const Call& call);
	Json Buy(const Call& call);
	Json OpenPack(const Call& call);

	Stock StockOfToday(const Call& call);
	Stock Restock(const Call& call, int64_t day, int32_t rerolls);
	Json InfoOf(const Stock& stock, const Call& call) const;
	Wallets GoodsIn(const Stock& stock, Orvel::DailyStoreClaimType type, int64_t slot);

	Database& database;
	const Sku& sku;
	const Orvel::DailyStoreSettings& settings;
	Bank& bank;
};

} // namespace Local
