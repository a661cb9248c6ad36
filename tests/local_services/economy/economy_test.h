#pragma once

#include "common/basics/strings.h"
#include "data/game_data.h"
#include "local_services/bank/bank.h"
#include "local_services/claims.h"
#include "local_services/economy/content.h"
#include "local_services/economy/economy.h"
#include "support/player/player_test.h"

#include <gmock/gmock.h>

using namespace WalletKeys;
using std::chrono::days;
using Vessa::Wallet;
using Vessa::Wallets;

// The first occurrence of a text in one of the shipped files, and what to put in its place.
struct Edit {
	std::string file;
	std::string from;
	std::string to;
};

inline std::shared_ptr<const Local::EconomyContent> EditedContent(
	const std::vector<Edit>& edits, const GameData& data = GameData::Shipped())
{
	Local::EconomyContent::Files files = Local::EconomyContent::ShippedFiles();
	for (const Edit& edit : edits) {
		std::string& text = files[edit.file];
		text.replace(text.find(edit.from), edit.from.size(), edit.to);
	}
	return std::make_shared<const Local::EconomyContent>(files, data);
}

// Services on other content than the shipped, with one account. They are asked directly.
struct EditedServices : TestServices {
	explicit EditedServices(const std::vector<Edit>& edits, const GameData& data = GameData::Shipped())
		: TestServices([&] {
			  Local::Options options = QuickOptions();
			  options.economy = EditedContent(edits, data);
			  return options;
		  }())
	{}

	ServiceReply Buy(const std::string& product)
	{
		return Ask(account, "bank/purchase/item", {{"accountHolder", account.id}, {"item", product}, {"quantity", 1}});
	}

	const TestAccount account = SignUp();
	Local::AccountWallets held = Services().Get<Local::Bank>().WalletsOf(account.id);
};

// A player with the real clients, and a hand in the services' wallets and on their clock.
class EconomyTest : public PlayerTest {
protected:
	const Local::Economy& Economy() const { return Services().Get<Local::Economy>(); }
	const Sku& Settings() const { return Economy().settings; }
	Local::AccountWallets Held() const { return Services().Get<Local::Bank>().WalletsOf(account.id); }
	int64_t Coins() const { return Held().Amount(kCurrencies, kDuziviRudid); }

	// Puts its product on sale for the player.
	void WinLesson(CampaignStepId step)
	{
		std::ignore = Local::Claims::Take(Services().database, account.id, Local::Bank::kLessonWon, ToString(step));
	}

	DateTime Now() const { return Services().Now(); }
	void GoTo(DateTime time) { servicesAhead += time - Now(); }

	static int64_t Total(const Wallet& wallet)
	{
		int64_t total = 0;
		for (const auto& entry : wallet)
			total += entry.second;
		return total;
	}

	// The request is refused with the code, and no wallet or claim has changed.
	void ExpectRefusal(const std::function<Vessa::MaybeText()>& request, const std::string& code)
	{
		const auto state = [this] {
			return Services().database.All<std::string, std::string, std::string>(
				"SELECT wallet, item, amount FROM wallets UNION ALL SELECT account, kind, period FROM claims");
		};
		const auto before = state();
		EXPECT_EQ(request(), code);
		EXPECT_EQ(state(), before) << code;
	}
};
