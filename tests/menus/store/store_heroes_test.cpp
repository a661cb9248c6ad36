/*
 * Hires heroes through the store and checks the price, the number of purchases and whether the
 * hero can be played. The usual path is to press the hero, confirm in the popup and close the
 * reveal. A hero costs 1000 coins, so the coins left tell how many were paid. Later tests break
 * the connection at the purchase, or have it refused, and look for a hero paid twice or lost.
 */
#include "common/assets/resource_loader.h"
#include "data/all_data.h"
#include "menus/store/store_test.h"

namespace {

class HeroesForHire : public StoreTest {
protected:
	void SetUp() override
	{
		StoreTest::SetUp();

		// Its loads take frames.
		ResourceLoader::InitializeAsync(std::make_unique<ResourceProviderCatalog>(ResourceLoader::LoadAssetManifest()));
		// Purchases made while the game starts must not count, so Purchases() gives the difference
		// from here.
		purchasesBefore = wire->CountOf(kPurchase);
	}

	int Purchases() const { return wire->CountOf(kPurchase) - purchasesBefore; }

	// The hero, and a whole deck that can be chosen for a match.
	static bool CanPlay(HeroId hero)
	{
		return Player().IsHeroUnlocked(hero) &&
			std::ranges::any_of(Player().GetDecks(ZuvPlayer::DeckFilter::Valid), [&](const SavedDeck* deck) {
				// Being in a valid deck isn't enough: an entry that asks for 2 copies fails when
				// the player holds 1.
				return deck->heroId == hero && std::ranges::all_of(deck->Cards, [](const auto& entry) {
					return Player().GetCardCount(entry.first) >= entry.second;
				});
			});
	}

	int purchasesBefore = 0;
};

TEST_F(HeroesForHire, CostWhatTheySayAndCanPlayAtOnce)
{
	HaveCoins(999);
	Open(StoreTab::Heroes);
	Press("Lunet");
	Press("purchasePopup/confirm");
	WaitForText("A little short");
	PressKey(Key::Escape);
	// Escape closes only the message about the shortage. The popup stays, and the same button is
	// pressed again below.
	EXPECT_TRUE(IsShown("purchasePopup"));
	EXPECT_EQ(Purchases(), 0);

	HaveCoins(1'000);
	wire->Hold(kPurchase);
	Press("purchasePopup/confirm");
	Click("purchasePopup/confirm");
	// While the purchase is held, neither a second click nor Escape may have an effect.
	PressKey(Key::Escape);
	EXPECT_TRUE(IsShown("purchasePopup"));
	wire->Release();
	CloseReveal();
	EXPECT_EQ(Purchases(), 1);
	EXPECT_EQ(Coins(), 0);
	EXPECT_TRUE(IsShown("Lunet/hasPurchasedSash"));

	QuitAndStartAgain();
	EXPECT_TRUE(CanPlay(HeroId::Lunet));
	Open(StoreTab::Heroes);
	Press("Lunet");
	EXPECT_TRUE(IsShown("purchasePopup/hasPurchasedObject"));
	EXPECT_FALSE(IsShown("purchasePopup/confirm"));
}

TEST_F(HeroesForHire, TellOfTheTokensForCardsThatThePlayerHas)
{
	HaveCoins(1'000);
	Vessa::Wallet all;
	// Fills up each card to its limit, for example 2 more where 3 are allowed and 1 is held. The
	// cards that come with the hero are then too many and turn into tokens.
	for (const CardData* card : AllData::Get().allCardsData.allCards)
		all[ToString(card->DataId)] = card->MaxOwneable() - Player().GetCardCount(card->DataId);
	Give({{"Cards", all}});
	// Read after the gift, so that only what the hire pays is counted.
	const int tokens = Player().PlayerCurrencyManager->GetUniversalTokens();
	Open(StoreTab::Heroes);
	Press("Lunet");
	Press("purchasePopup/confirm");
	// CloseReveal would also close the summary, and the text is looked for there.
	Press("rewardPanel/skipAll");
	const int paid = Player().PlayerCurrencyManager->GetUniversalTokens() - tokens;
	EXPECT_GT(paid, 0);
	WaitForText(LocalizationManager::Instance().FormatInt(paid));
	EXPECT_TRUE(ShowsText("Universal Token"));
}

TEST_F(HeroesForHire, AllButTheFirstTwoFindRoomOnTheShelf)
{
	const auto forHire = HeroIdExtensions::PlayerFacingHeroes | std::views::drop(2);
	// Exactly enough for all of them, so that 0 coins at the end means each was paid once.
	HaveCoins(1'000 * static_cast<int>(forHire.size()));
	Open(StoreTab::Heroes);
	for (const HeroId hero : forHire) {
		Press(ToString(hero));
		Press("purchasePopup/confirm");
		CloseReveal();
		EXPECT_TRUE(CanPlay(hero)) << ToString(hero);
	}
	EXPECT_EQ(Coins(), 0);
}

TEST_F(HeroesForHire, AreNeverPaidTwiceNorLostWithAReplyOrAScreen)
{
	const LogCapture log;
	HaveCoins(3'000);
	Open(StoreTab::Heroes);
	wire->LoseReplies(kPurchase);
	Press("Solenne");
	Press("purchasePopup/confirm");
	CloseReveal();
	EXPECT_TRUE(CanPlay(HeroId::Solenne));
	EXPECT_EQ(Coins(), 2'000);

	wire->Mend();
	wire->Hold(kPurchase);
	Press("Kestrel");
	Press("purchasePopup/confirm");
	// Closes the store while the purchase is held. The hero must still arrive, 2000 - 1000 = 1000,
	// but without a reveal in the main menu.
	Find<Store>("Store").CloseAsync();
	WaitForScreen(MenuNames::MainMenu);
	wire->Release();
	Wait(2s);
	EXPECT_TRUE(CanPlay(HeroId::Kestrel));
	EXPECT_EQ(Coins(), 1'000);
	EXPECT_FALSE(IsShown("rewardPanel"));
}

TEST_F(HeroesForHire, WhoseArrivalNobodyHeardOfBringTheirDeckLater)
{
	const LogCapture log;
	HaveCoins(1'000);
	Open(StoreTab::Heroes);
	// The connection breaks at the purchase and stays away, so the game can't find out how it
	// ended. The coins are gone all the same, as the 0 below shows.
	wire->breaksAt = kPurchase;
	Press("Nocturna");
	Press("purchasePopup/confirm");
	Press("purchaseFailed/confirm");
	EXPECT_FALSE(CanPlay(HeroId::Nocturna));

	wire->offline = false;
	QuitAndStartAgain();
	EXPECT_TRUE(CanPlay(HeroId::Nocturna));
	EXPECT_EQ(Coins(), 0);
	const size_t decks = Player().Decks().size();
	QuitAndStartAgain();
	// The deck was added by the start before this one. Another start must not add it again.
	EXPECT_EQ(Player().Decks().size(), decks);
}

TEST_F(HeroesForHire, ARefusalCostsNothingAndIsTold)
{
	const LogCapture log;
	HaveCoins(1'000);
	Open(StoreTab::Heroes);
	wire->Refuse(kPurchase, "ERR_BANK_PURCHASE_ITEM_NOT_FOUND");
	Press("Fernwald");
	Press("purchasePopup/confirm");
	WaitForText("no longer for sale");
	EXPECT_FALSE(IsShown("purchasePopup"));
	EXPECT_EQ(Coins(), 1'000);
	// The refusal has already closed the purchase popup, so this Escape must close the message and
	// leave the store open.
	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("purchaseFailed"));
	EXPECT_TRUE(IsOnScreen(MenuNames::Store));
}

} // namespace
