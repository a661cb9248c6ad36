/*
 * Tests the store as a whole: which tab it opens on, how it waits for its prices, the daily gift,
 * cosmetics and the offers that change. Tests that need other settings put a changed copy in place
 * of the current ones, before or while the store is open. DailyGift adds the film that is watched
 * for the gift. Purchases are compared with a count taken earlier in the same test, and coins are
 * read after the reveal is closed.
 */
#include "menus/store/store_test.h"

#include "engine/input/pointer.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "engine/ui/scroll_view.h"
#include "menus/store/store_deals.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"

namespace {

void ChangeSettings(const std::function<void(Sku&)>& change)
{
	// The change is made to a copy and then installed whole, so nobody sees settings that are half
	// changed. Changes add up within a test, because each starts from the current settings.
	const auto changed = std::make_shared<Sku>(SkuSettings::Current());
	change(*changed);
	SkuSettings::SetInstance(changed);
}

TEST_F(StoreTest, OpensOnTheTabOfItsRecordOrElseOnTheFirst)
{
	// Joins the names of all sections on screen, so two at once would give "dealsdaily" and match
	// no case.
	const auto section = [] {
		return std::string(IsShown("deals") ? "deals" : "") + (IsShown("dailyItems") ? "daily" : "") +
			(IsShown("heroes") ? "heroes" : "");
	};
	const std::pair<StoreTab, std::string> cases[] = {{StoreTab::BestDeals, "deals"}, {StoreTab::DailyItems, "daily"},
		{StoreTab::Heroes, "heroes"}, {StoreTab::DuziviRudid, "deals"}};
	for (const auto& [tab, shown] : cases) {
		Open(tab);
		EXPECT_EQ(section(), shown);
		GoBack();
	}

	ChangeSettings([](Sku& sku) { sku.DailyStore->IsEnabled = false; });
	Open(StoreTab::DailyItems);
	EXPECT_EQ(section(), "deals");
	EXPECT_FALSE(IsShown("dailyItemsToggle"));
	Press("heroesToggle");
	EXPECT_EQ(section(), "heroes");
	GoBack();

	// The daily section is still off from the change above. Without any deals the heroes are the
	// first tab left.
	ChangeSettings([](Sku& sku) { sku.storeSettings.storeItems.clear(); });
	Open(StoreTab::BestDeals);
	EXPECT_EQ(section(), "heroes");
}

TEST_F(StoreTest, ShowsTheSacksOfTokensToWhoeverComesForTokens)
{
	Press("cardCollectionBtn");
	WaitForScreen(MenuNames::CardCollection);
	Press("topBar/UniversalToken");
	WaitForScreen(MenuNames::Store);
	WaitUntil("the tokens", [] { return IsShown("tokenContainer"); });
}

// Press needs it in view.
TEST_F(StoreTest, ACosmeticThatLeadsHereIsInViewAndForSale)
{
	for (const CosmeticId wanted :
		{CosmeticId::CardBackTeatime, CosmeticId::PetOwlet, CosmeticId::HeroBaseCloud, CosmeticId::EmoteEureka}) {
		// The record carries a cosmetic here and not a tab, so the store itself has to find the
		// section and scroll to it.
		GoTo(MenuNames::Store, std::make_shared<StoreMenuData>(wanted));
		WaitForScreen(MenuNames::Store);
		Press("deals/" + ToString(wanted));
		// No coins were given, so a cosmetic that is too dear may bring up another popup than the
		// one for buying. Either shows that the press was taken.
		WaitUntil(ToString(wanted), [] { return IsShown("purchaseItemPopup") || MenuPopups::IsPopupActive(); });
		PressKey(Key::Escape);
		Wait(1s);
		GoBack();
	}
}

TEST_F(StoreTest, SaysBeforeTheSaleWhoseACosmeticIs)
{
	HaveCoins(2000);
	GoTo(MenuNames::Store, std::make_shared<StoreMenuData>(CosmeticId::PetSkyMinnow));
	WaitForScreen(MenuNames::Store);
	Press("deals/PetSkyMinnow");
	EXPECT_THAT(TextOf("purchaseItemPopup/note"), testing::EndsWith("\nOnly for Harrow."));
}

TEST_F(StoreTest, ShowsNothingBeforeThePricesAreKnownAndClosesWithoutThem)
{
	const LogCapture log;
	constexpr const char* kCatalogue = "storage/static/appdocs/21/appdocs/bank_purchasable_items";
	// Held before the store opens, so that it has to wait for its prices.
	wire->Hold(kCatalogue);
	GoTo(MenuNames::Store);
	Wait(2s);
	EXPECT_FALSE(IsShown("deals"));
	PressKey(Key::Escape);
	// Escape must not close a store that is still loading. The same key works once the deals are
	// there.
	EXPECT_TRUE(IsShown("loadingWheel"));
	wire->Release();
	WaitUntil([] { return IsShown("deals"); });
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);

	// The device has a copy, and without that there are no prices.
	wire->Fail(kCatalogue);
	Files::DeleteWithContents(UserFolders::Persistent() + "/kvs/www-cache");
	GoTo(MenuNames::Store);
	WaitUntil(MenuPopups::IsPopupActive);
	EXPECT_FALSE(IsShown("deals"));
	wire->Mend();
	// Closes the message. The store has nothing to show and must then go back by itself.
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
}

// The day's gift.

class DailyGift : public StoreTest {
protected:
	static constexpr int kGift = 150;

	// The film, and the reward if the player stays.
	void Watch(const char* wayOut)
	{
		// The way out decides: "leaveButton" gives up the gift, "skipButton" still earns it.
		// Closing the reveal is left to the caller.
		Press("AdWatch/button");
		Press(wayOut);
	}
};

TEST_F(DailyGift, IsGivenOnceADayForAFilmThatIsNotLeft)
{
	Open(StoreTab::BestDeals);
	const int coins = Coins();
	const int purchases = wire->CountOf(kPurchase);
	Watch("leaveButton");
	WaitForText("before the end");
	Press("purchaseFailed/confirm");
	EXPECT_EQ(wire->CountOf(kPurchase), purchases);

	// No button ends the film this time, so it runs to its end, and CloseReveal waits for that.
	Press("AdWatch/button");
	CloseReveal();
	EXPECT_EQ(Coins(), coins + kGift);
	EXPECT_FALSE(IsShown("AdWatch/canClaim"));

	QuitAndStartAgain();
	Open(StoreTab::BestDeals);
	EXPECT_TRUE(IsShown("AdWatch/hasClaimed"));
	TravelBy(24h);
	// The store is opened anew after the day has passed, and the gift can be had a second time: 2
	// * 150 = 300 coins in all.
	GoBack();
	Open(StoreTab::BestDeals);
	Watch("skipButton");
	CloseReveal();
	EXPECT_EQ(Coins(), coins + 2 * kGift);
}

TEST_F(DailyGift, ThatWasPaidWithoutAReplyIsNotPaidTwice)
{
	const LogCapture log;
	Open(StoreTab::BestDeals);
	const int coins = Coins();
	// The gift is paid and only the reply is lost. The game must find that out, show the gift as
	// claimed and add the 150 once.
	wire->LoseReplies(kPurchase);
	Watch("skipButton");
	CloseReveal();
	EXPECT_TRUE(IsShown("AdWatch/hasClaimed"));
	EXPECT_EQ(Coins(), coins + kGift);
}

TEST_F(DailyGift, TakesNoSecondFilmWhenTheConnectionBrokeAfterTheFirst)
{
	const LogCapture log;
	Open(StoreTab::BestDeals);
	const int coins = Coins();
	wire->breaksAt = kPurchase;
	Watch("skipButton");
	Press("purchaseFailed/confirm");

	wire->offline = false;
	QuitAndStartAgain();
	Open(StoreTab::BestDeals);
	// The restarted store still offers the film. The press must be answered with the message at
	// once, without a film to leave or skip.
	Press("AdWatch/button");
	WaitForText("Paid already");
	EXPECT_TRUE(IsShown("AdWatch/hasClaimed"));
	EXPECT_EQ(Coins(), coins + kGift);
}

TEST_F(DailyGift, NeedsNoFilmForWhoeverIsFreeOfAdverts)
{
	Open(StoreTab::BestDeals);
	const int coins = Coins();
	// Given while the store is open. The film can still be started and left, and after that the
	// free gift takes the place of the advert without reopening the store.
	Give({{"Misc", {{"RemoveAds", 1}}}});
	Watch("leaveButton");
	Press("purchaseFailed/confirm");
	EXPECT_FALSE(IsShown("AdWatch"));
	Press("FreeReward/button");
	CloseReveal();
	EXPECT_EQ(Coins(), coins + kGift);

	Press("dailyItemsToggle");
	Press("refreshDailies");
	Wait(1s);
	EXPECT_FALSE(IsShown("genericPopup"));
}

TEST_F(DailyGift, IsStillThereAfterARestartInMidFilm)
{
	Open(StoreTab::BestDeals);
	const int coins = Coins();
	Press("AdWatch/button");
	// The film is cut off before anything is paid, so the gift must still be there afterwards and
	// the cinema must not stay over the title.
	Game::Instance()->RestartGameAsync();
	WaitForScreen(MenuNames::Title);
	EXPECT_FALSE(IsShown("cinema"));
	PlayToMainMenu();
	Open(StoreTab::BestDeals);
	Watch("skipButton");
	CloseReveal();
	EXPECT_EQ(Coins(), coins + kGift);
}

TEST_F(StoreTest, DealsThatAreUnknownOrOffAreLeftOutAndNeighboursShareALayout)
{
	ChangeSettings([](Sku& sku) {
		// Each entry has a name, a layout and whether it is on. Moon is unknown and drops out, so
		// Pets and Emotes become neighbours and share one Row. Avatars and Platforms drop out too,
		// but Shelves stands between, so FreeReward gets a second Row.
		sku.storeSettings.storeItems = {{"Pets", "Row", true}, {"Moon", "Row", true}, {"Emotes", "Row", true},
			{"CardBacks", "Shelves", true}, {"Avatars", "Attic", true}, {"Platforms", "Row", false}, {"FreeReward", "Row", true}};
	});
	const LogCapture log;
	Open(StoreTab::BestDeals);
	std::vector<std::string> shown;
	for (const SceneObject* layout : Find("deals/content").Children()) {
		shown.push_back(layout->name + ":");
		for (const SceneObject* deal : layout->Children())
			shown.back() += " " + deal->name;
	}
	EXPECT_THAT(shown, testing::ElementsAre("Row: Pets Emotes", "Shelves: CardBacks", "Row: FreeReward"));
	EXPECT_EQ(log.Count("The store has no deal 'Moon'!"), 1);
	EXPECT_EQ(log.Count("The store has no layout 'Attic' for its deal 'Avatars'!"), 1);
	// It has its place in the layout but stays hidden, since this player still sees adverts.
	EXPECT_FALSE(IsShown("FreeReward"));
}

// Cosmetics.

TEST_F(StoreTest, ACosmeticCostsWhatItSaysAndIsTheirsForGood)
{
	// One coin less than the card back costs.
	HaveCoins(799);
	Open(StoreTab::BestDeals);
	const int purchases = wire->CountOf(kPurchase);
	Press("CardBackTeatime");
	WaitForText("A little short");
	PressKey(Key::Escape);
	HaveCoins(800);
	EXPECT_EQ(wire->CountOf(kPurchase), purchases);

	Press("CardBackTeatime");
	Press("purchaseItemPopup/cancel");
	EXPECT_EQ(Coins(), 800);
	Press("CardBackTeatime");
	wire->Hold(kPurchase);
	Press("purchaseItemPopup/confirm");
	Wait(500ms);
	const SceneObject& sign = Find("purchaseItemPopup/sign");
	// The first hit is the topmost object, so the sign must lie above the goods at its own
	// position.
	EXPECT_EQ(Pointer::InterfaceHits(ScriptedPlayer::PositionOf(sign)).front(), &sign) << "The goods hide that it takes a while";
	Click("purchaseItemPopup/confirm");
	wire->Release();
	CloseReveal();
	EXPECT_EQ(Coins(), 0);
	// One purchase, although the button was clicked again while the first was held.
	EXPECT_EQ(wire->CountOf(kPurchase), purchases + 1);

	QuitAndStartAgain();
	Open(StoreTab::BestDeals);
	EXPECT_TRUE(IsShown("CardBackTeatime/owned"));
	EXPECT_TRUE(Player().PlayerCosmeticManager->HasPurchasedCosmetic(CosmeticId::CardBackTeatime));
}

TEST_F(StoreTest, ADoubleClickOnTheGoodsBuysNothing)
{
	HaveCoins(1'000);
	Open(StoreTab::BestDeals);

	// The "Buy" button comes up right there.
	Press("CardBackRaindrops");
	Click("CardBackRaindrops");
	Wait(1s);
	EXPECT_TRUE(IsShown("purchaseItemPopup/confirm"));
	EXPECT_EQ(Coins(), 1'000);
}

TEST_F(StoreTest, ACosmeticWhoseReplyWasLostIsShownAsBought)
{
	const LogCapture log;
	HaveCoins(1'000);
	Open(StoreTab::BestDeals);
	wire->LoseReplies(kPurchase);
	Press("CardBackTeatime");
	Press("purchaseItemPopup/confirm");
	CloseReveal();
	EXPECT_FALSE(IsShown("purchaseFailed"));
	EXPECT_TRUE(IsShown("CardBackTeatime/owned"));
	// Paid once, 1000 - 800.
	EXPECT_EQ(Coins(), 200);
}

TEST_F(StoreTest, ANewEmoteLeadsToTheChoiceOfThoseForMatches)
{
	HaveCoins(1'000);
	Open(StoreTab::BestDeals);
	// Press works only on what is in view, and this emote may lie further down.
	Find<ScrollView>("deals/scrollView").ScrollTo(Find("EmoteHello"));
	Press("EmoteHello");
	Press("purchaseItemPopup/confirm");
	CloseReveal();
	Press("rightButton");
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_TRUE(IsShown("emotesTab"));
}

TEST_F(StoreTest, OffersComeInTurnAndAreMarkedAsNew)
{
	const auto offers = [] {
		// Names are copied, because the rows themselves are gone after the restart below.
		std::vector<std::string> names;
		for (const auto& row : Find<ItemList>("Offers/shelf").Rows())
			names.push_back(row->name);
		return names;
	};
	HaveCoins(5'000);
	Open(StoreTab::BestDeals);
	const std::vector<std::string> thisWeek = offers();
	ASSERT_EQ(thisWeek.size(), 4);
	EXPECT_FALSE(IsShown("newPip")) << "on the first visit";
	Press(thisWeek[0]);
	Press("purchaseItemPopup/confirm");
	CloseReveal();

	QuitGame();
	// The week passes while the game is shut, so what the player has already seen must have been
	// saved.
	PassTime(std::chrono::days(7));
	BootToTitle();
	PlayToMainMenu();
	// A visit to another tab must not count as having seen the new offers.
	Open(StoreTab::Heroes);
	GoBack();
	Open(StoreTab::BestDeals);
	const std::vector<std::string> nextWeek = offers();
	ASSERT_EQ(nextWeek.size(), 4);
	for (const std::string& name : nextWeek) {
		EXPECT_EQ(std::ranges::count(thisWeek, name), 0) << name;
		EXPECT_TRUE(IsShown(name + "/newPip")) << name;
	}
	EXPECT_FALSE(IsShown("CardBackTeatime/newPip"));
}

TEST_F(StoreTest, AnOfferLeavesTheOpenScreenWhenItEnds)
{
	// The next one begins early, and comes first in the document.
	ChangeSettings([](Sku& sku) {
		// Puts the later events first, so a store that took only the first match would be caught.
		std::ranges::reverse(sku.events);
		for (EventPtr<BaseServerEvent>& event : sku.events) {
			const auto* next = dynamic_cast<const LimitedTimeStoreItems*>(event.get());
			if (!next || next->startDate <= ZuvTimeUtil::OnlineTime())
				continue;
			// The copied settings still point to the same events as the old ones, so the event is
			// replaced and not changed in place.
			const auto early = std::make_shared<LimitedTimeStoreItems>(*next);
			early->startDate = ZuvTimeUtil::OnlineTime();
			event = early;
		}
	});
	const auto offers = [] { return Find<ItemList>("Offers/shelf").Rows().size(); };
	Open(StoreTab::BestDeals);
	// Two offers of 4 run side by side. Two days later the older one has ended and 4 are left,
	// without the store being reopened.
	EXPECT_EQ(offers(), 8);
	TravelBy(std::chrono::days(2));
	Wait(1s);
	EXPECT_EQ(offers(), 4);
	ChangeSettings([](Sku& sku) { sku.events.clear(); });
	Wait(1s);
	EXPECT_FALSE(IsShown("Offers"));
}

} // namespace
