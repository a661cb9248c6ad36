/*
 * Opens the store on a given tab with a known sum of coins and follows some purchases through to
 * their end. OpenStore does the common part, and Tab and Pressed wrap it into functions for the
 * table. The creator row goes its own way, since it has to change the store settings before the
 * menu opens. Purchases wait for a visible sign that the store has moved on.
 */
#include "engine/ui/scroll_view.h"
#include "menus/common/open_records.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "menus/framework/menu_names.h"
#include "settings/document/sku_settings.h"
#include "user/nexus_code_manager.h"
#include "user/zuv_player.h"

namespace {

void OpenStore(EveryScreen& game, StoreTab tab, int coins)
{
	game.BootToMainMenu();
	// Granted before the store opens, so that it is built with the coins already there.
	game.Give({{"Currencies", {{"DuziviRudid", coins}}}});
	game.WaitFor(
		MenuManager::Instance()->OpenMenu(MenuNames::Store, std::make_shared<StoreMenuData>(tab), {.unloadCurrentScene = true}));
	game.Wait(1s);
}

auto Tab(StoreTab tab)
{
	return [=](EveryScreen& game) { OpenStore(game, tab, 5'000); };
}

auto Pressed(StoreTab tab, const char* button)
{
	return [=](EveryScreen& game) {
		OpenStore(game, tab, 5'000);
		game.Press(button);
	};
}

void OpenForCreators(EveryScreen& game)
{
	game.BootToMainMenu();
	// Works on a copy and then puts that in place of the current settings, so the object others
	// may hold is not altered under them. This and the creator id both precede the opening of the
	// menu.
	const auto settings = std::make_shared<Sku>(SkuSettings::Current());
	settings->settings.nexus.isEnabled = true;
	SkuSettings::SetInstance(settings);
	NexusCodeManager::SetValidCreatorId("kitemaker");
	game.WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::Store, nullptr, {.unloadCurrentScene = true}));
	game.Wait(1s);
}

void BuyACrate(EveryScreen& game)
{
	OpenStore(game, StoreTab::DailyItems, 5'000);
	game.Press("cardContainer/crate");
	game.Press("skipAll");
	game.Press("summary/confirmButton");
	// The sold crate is seen once the reward panel has gone, so its absence is awaited.
	game.WaitUntil([&] { return !game.IsShown("rewardPanel"); });
}

void BuyAnEmote(EveryScreen& game)
{
	OpenStore(game, StoreTab::BestDeals, 5'000);
	// The emote may lie outside the visible part of the list, so it is scrolled into view before
	// being pressed.
	game.Find<ScrollView>("deals/scrollView").ScrollTo(game.Find("EmoteHello"));
	game.Press("EmoteHello");
	game.Press("purchaseItemPopup/confirm");
	game.Press("summary/confirmButton");
	game.WaitUntil([&] { return game.IsShown("rightButton"); });
}

void FailToWatch(EveryScreen& game)
{
	// Pressed returns a function, called here at once, which leaves the cinema open just as the
	// StoreCinema row does. Leaving before the end counts as a failed purchase.
	Pressed(StoreTab::BestDeals, "AdWatch/button")(game);
	game.Press("leaveButton");
	game.WaitUntil([&] { return game.IsShown("purchaseFailed"); });
}

} // namespace

SCREEN_ROWS(Store, {"StoreDeals", "Store", Tab(StoreTab::BestDeals)}, {"StoreDaily", "Store", Tab(StoreTab::DailyItems)},
	{"StoreHeroes", "Store", Tab(StoreTab::Heroes)}, {"StoreHero", "purchasePopup", Pressed(StoreTab::Heroes, "Lunet")},
	{"StoreCosmetic", "purchaseItemPopup", Pressed(StoreTab::BestDeals, "CardBackLanterns")},
	{"StoreCrates", "infoPanel", Pressed(StoreTab::DailyItems, "infoBtn")}, {"StoreSold", "Store", BuyACrate},
	{"StoreCinema", "cinema", Pressed(StoreTab::BestDeals, "AdWatch/button")}, {"StoreNoFilm", "purchaseFailed", FailToWatch},
	{"StoreCreator", "Store", OpenForCreators}, {"StoreEmote", "genericPopup", BuyAnEmote});
