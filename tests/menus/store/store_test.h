/*
 * The common ground of the store's tests: it starts each in the main menu, leads into the store
 * and back, and sets and reads the player's coins. HaveCoins gives the difference to what Coins()
 * finds, so going from 119 to 800 gives 681, and a lower target takes coins away. After a purchase
 * CloseReveal has to run before anything else is pressed.
 */
#pragma once

#include "common/localisation/localization_manager.h"
#include "common/time/timer.h"
#include "local_services/bank/bank.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_manager.h"
#include "menus/store/store.h"
#include "settings/game_time.h"
#include "support/game/game_test.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

// A player of the main menu who goes shopping.
class StoreTest : public GameTest {
protected:
	static constexpr const char* kPurchase = "bank/purchase/item";
	static constexpr const char* kClaim = "zuv/dailyStore/claim";
	static constexpr const char* kStock = "zuv/dailyStore/get";

	void SetUp() override { BootToMainMenu(); }

	void Open(StoreTab tab)
	{
		GoTo(MenuNames::Store, std::make_shared<StoreMenuData>(tab));
		WaitForScreen(MenuNames::Store);
		// The screen is there before its prices are, so the tests go on only when loading has
		// ended.
		WaitUntil([] { return !Find<Store>("Store").loadingWheel->IsBusy(); });
	}

	void GoBack()
	{
		Press("backButton");
		WaitForScreen(MenuNames::MainMenu);
	}

	// Leaves the player with just so much.
	void HaveCoins(int coins) { Give({{"Currencies", {{"DuziviRudid", coins - Coins()}}}}); }

	// The game's time follows the services', not the device's.
	void TravelBy(TimeSpan time)
	{
		PassTime(time);
		// The clock is moved first. The forced refresh then makes the game ask for the new time
		// and not use the one it remembers.
		WaitFor(QMTimer::RefreshServerDateTime(ZuvTimeUtil::GetServerTime({.forceRefresh = true})));
	}

	// As the services know it. The game and the screen must agree.
	int Coins()
	{
		const auto held = Services().Get<Local::Bank>().WalletsOf(Player().ID()).Amount("Currencies", "DuziviRudid");
		EXPECT_EQ(Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"), held);
		if (IsShown("topBar/DuziviRudid"))
			EXPECT_EQ(TextOf("topBar/DuziviRudid/text"), LocalizationManager::Instance().FormatInt(held));
		return int(held);
	}

	void CloseReveal()
	{
		// Some reveals can be skipped and others begin with the summary, so either button will do.
		WaitUntil([] { return IsShown("rewardPanel/skipAll") || IsShown("rewardPanel/summary/confirmButton"); });
		if (IsShown("rewardPanel/skipAll"))
			Press("rewardPanel/skipAll");
		Press("summary/confirmButton");
		WaitUntil([] { return !IsShown("rewardPanel"); });
	}

	static std::string TextOf(std::string_view path) { return Find<Text>(path).PlainText(); }
};
