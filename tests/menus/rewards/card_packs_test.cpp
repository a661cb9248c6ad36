/*
 * Plays the opening of card packs, from the button in the collection to the panel where cards are
 * dealt, turned over and closed. Some tests open real packs through the services and count
 * requests, packs and cards; others hand chosen cards straight to the panel to check order, sound
 * and input. Much of it is about impatient players: repeated clicks and Escape must not spend a
 * second pack or close cards that weren't seen. Failed, lost and late replies are tested against
 * the wallets.
 */
#include "menus/rewards/card_packs.h"

#include "common/assets/resource_loader.h"
#include "common/assets/test_assets.h"
#include "data/cards.h"
#include "engine/sound/audio_source.h"
#include "engine/ui/canvas_group.h"
#include "menus/framework/menu_names.h"
#include "menus/framework/menu_popups.h"
#include "menus/rewards/card_pack_panel.h"
#include "support/game/game_test.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

namespace {

constexpr const char* kOpen = "cardPack/open";
constexpr const char* kClassic = "ClassicCardPack";

class CardPacks : public GameTest {
protected:
	// The account starts with two classic packs.
	void SetUp() override
	{
		BootToMainMenu();
		Press("cardPackButton");
		WaitForScreen(MenuNames::CardCollection);
		Wait(500ms);
	}

	static CardPackOpenPanel& Panel() { return Find<CardPackOpenPanel>("cardPackPanel"); }
	static int Packs() { return Player().PlayerCurrencyManager->GetTotalCardPacks(); }

	static int CardsOwned()
	{
		int total = 0;
		for (const auto& [card, copies] : Player().PlayerCardManager->GetAllCardCounts())
			total += copies;
		return total;
	}

	static bool IsHeard(const std::string& file)
	{
		const AudioClipPtr clip = ResourceLoader::LoadAsync<AudioClipPtr>("sounds/" + file + ".ogg").Result();
		// Clips are compared by their length, so two sounds of equal length can't be told apart
		// here.
		return std::ranges::any_of(Find("Music Slot").Root().FindAllBelow<AudioSource>(),
			[&](const AudioSource* source) { return source->IsPlaying() && source->clip->length == clip->length; });
	}

	void WaitUntilDealt()
	{
		// The order matters: the panel is looked up only once it is shown.
		WaitUntil([] { return IsShown("cardPackPanel") && !Panel().IsDealing(); });
	}

	void Deal(const Vessa::Wallets& cards, const Vessa::Wallets& spares = {})
	{
		// No pack is spent. The cards are given, so slots and names are known in advance, which a
		// pack from the services wouldn't allow.
		MenuPopups::ShowCardPackPanel(kClassic, cards, spares);
		WaitUntilDealt();
	}

	void DoubleClick(std::string_view path)
	{
		// The position is taken once, so the second click lands on the same spot even if the first
		// has moved or removed the button.
		const Vector2 point = PositionOf(path);
		player.Click(point);
		Wait(100ms);
		player.Click(point);
	}
};

TEST_F(CardPacks, AreOpenedOneAfterAnotherAndTheirCardsAreKept)
{
	const int owned = CardsOwned();
	DoubleClick("openPackButton");
	WaitUntilDealt();
	EXPECT_EQ(Panel().slots.size(), 5u);
	DoubleClick("openAllBtn");
	WaitUntil([] { return IsShown("openNextBtn"); });
	// The two double clicks opened one pack: the second one only turned its cards over.
	EXPECT_EQ(wire->CountOf(kOpen), 1);

	DoubleClick("openNextBtn");
	Press("openAllBtn");
	WaitUntil([] { return IsShown("confirmButton"); });
	EXPECT_FALSE(IsShown("openNextBtn"));
	Press("confirmButton");
	Wait(2100ms);
	EXPECT_FALSE(IsShown("cardPackPanel"));
	// Both packs are spent, so the collection has no button left to open one.
	EXPECT_FALSE(IsShown("openPackButton"));
	EXPECT_EQ(wire->CountOf(kOpen), 2);

	const int ownedNow = CardsOwned();
	EXPECT_GT(ownedNow, owned);
	QuitAndStartAgain();
	EXPECT_EQ(CardsOwned(), ownedNow);
	EXPECT_EQ(Packs(), 0);
}

TEST_F(CardPacks, LieFromTheCommonestToTheRarestWithTheTokensOfSpares)
{
	Deal({{"Cards", {{"CumulusRex", 1}, {"AnchorHauler", 2}, {"Lookout", 1}}}}, {{"Cards", {{"Deckhand", 1}, {"Lookout", 1}}}});
	std::vector<std::string> lying;
	for (const Ref<CardPackSlot>& slot : Panel().slots)
		lying.push_back(slot->item.card->name + " " + slot->overTokenCount->PlainText());
	// A card with two copies takes two slots, and spares take their own, with the tokens paid for
	// them in place of the dashes. Kept and spare cards are merged before they are laid out: 4 + 2
	// make six slots.
	EXPECT_THAT(lying,
		testing::ElementsAre("Lookout --", "Deckhand 20", "Lookout 20", "AnchorHauler --", "AnchorHauler --", "CumulusRex --"));
	EXPECT_TRUE(IsShown("slot1/maxCopies"));
	EXPECT_FALSE(IsShown("slot0/maxCopies"));
	// Position plus half the width is the right edge of the last card, which must stay within the
	// 1280 wide screen.
	EXPECT_LT(PositionOf("slot5").x + Find("slot5").Size().x / 2, 1280);
}

TEST_F(CardPacks, EachCardIsHeardAsItIsDealtOnASlowMachineToo)
{
	MenuPopups::ShowCardPackPanel(kClassic, {{"Cards", {{"Lookout", 4}}}}, {});
	const auto isHeard = [](const AudioSource* source) {
		return source->IsPlaying() && source->clip->name.starts_with("sounds/card_draw");
	};
	ptrdiff_t heardAtOnce = 0;
	// Forty coarse steps cover 2.4 seconds. The highest number of sounds playing together is kept,
	// and it reaches 4 only if no card's sound is skipped or cut off by the next.
	for (int frame = 0; frame < 40; ++frame) {
		application.Step(60ms);
		heardAtOnce = std::max(heardAtOnce, std::ranges::count_if(Scenes::FindAll<AudioSource>(), isHeard));
	}
	EXPECT_EQ(heardAtOnce, 4);
}

TEST_F(CardPacks, ACardHintsAtItsRarityThenTurnsOverThenShowsItsDetails)
{
	Deal({{"Cards", {{"CumulusRex", 1}, {"Lookout", 1}}}});
	Hover("slot1");
	Wait(1s);
	EXPECT_EQ(Find<CanvasGroup>("slot1/hint").alpha, 1);
	EXPECT_EQ(Find<CanvasGroup>("slot0/hint").alpha, 0);
	// The cards are still face down here: the auras differ by rarity, but the name isn't shown
	// yet.
	EXPECT_NE(Find<CanvasGroup>("slot0/aura").tint, Find<CanvasGroup>("slot1/aura").tint);
	EXPECT_FALSE(ShowsText("Cumulus"));

	// A double click turns the card over and stops there. The details need a separate click later,
	// so a hasty one doesn't open them by accident.
	DoubleClick("slot1");
	Wait(500ms);
	EXPECT_TRUE(IsHeard("flourish_super_rare"));
	EXPECT_TRUE(ShowsText("Cumulus"));
	EXPECT_FALSE(Panel().slots[0]->IsRevealed());
	EXPECT_FALSE(MenuPopups::IsPopupActive());

	Click("slot1");
	WaitUntil([] { return IsShown("cardInfo/card"); });
	PressKey(Key::Escape);
	EXPECT_FALSE(MenuPopups::IsPopupActive());
	EXPECT_FALSE(Panel().slots[0]->IsRevealed());
}

TEST_F(CardPacks, AClickEndsTheDealingAndEachEscapeTakesOneStep)
{
	// The task is kept because it finishes when the panel closes, which tells the two Escapes
	// below apart.
	const Task<> shown = MenuPopups::ShowCardPackPanel(kClassic, Vessa::Wallets{{"Cards", {{"Lookout", 3}}}}, Vessa::Wallets());
	Wait(400ms);
	ASSERT_TRUE(IsShown("wrapper"));
	player.Click({640, 360});
	Step();
	EXPECT_FALSE(IsShown("wrapper"));
	// With three cards the middle one lies at 640, so the last is one spacing to its right. The
	// click has put the cards in their final places at once.
	EXPECT_EQ(PositionOf("slot2").x, 640 + Panel().slotSpacing);
	EXPECT_FALSE(Panel().slots[1]->IsRevealed());

	PressKey(Key::Escape);
	EXPECT_TRUE(Panel().slots[1]->IsRevealed());
	EXPECT_FALSE(shown.IsDone());
	PressKey(Key::Escape);
	EXPECT_TRUE(shown.IsDone());
}

TEST_F(CardPacks, QuickClicksEndTheDealingAndCloseNothingUnseen)
{
	const auto clickOn = [this](Vector2 point) {
		for (int click = 0; click < 8; ++click) {
			player.Click(point);
			Wait(150ms);
		}
	};
	clickOn(PositionOf("openPackButton"));
	ASSERT_TRUE(IsShown("cardPackPanel"));
	EXPECT_FALSE(Panel().IsDealing());

	// "Done" comes up under the pointer.
	clickOn(PositionOf("openAllBtn") - Vector2(70, 0));
	// The remaining clicks fell on this button, yet the panel is still open: they were not taken
	// as a wish to close it.
	EXPECT_TRUE(IsShown("confirmButton"));
	EXPECT_EQ(wire->CountOf(kOpen), 1);
}

TEST_F(CardPacks, AFailureIsToldAndLeavesTheButtonWorking)
{
	const LogCapture log;
	const std::pair<std::function<void()>, std::string> failures[] = {
		{[&] { wire->Fail(kOpen); }, "connection"},
		{[&] { wire->Refuse(kOpen, "OUT_OF_GLUE"); }, "OUT_OF_GLUE"},
		{[&] { wire->Refuse(kOpen, "NOT_ENOUGH_CARD_PACKS"); }, "not have enough"},
	};
	for (const auto& [cause, words] : failures) {
		cause();
		Press("openPackButton");
		WaitForText(words);
		PressKey(Key::Escape);
		Wait(1s);
		// The connection is restored before the next round, so that each failure is the one its
		// row sets up.
		wire->Mend();
	}
	EXPECT_EQ(Packs(), 2);
	Press("openPackButton");
	WaitUntil([] { return IsShown("cardPackPanel"); });
}

TEST_F(CardPacks, TheCardsArriveAlsoWhenTheReplyWasLost)
{
	const LogCapture log;
	const int owned = CardsOwned();
	wire->LoseReplies(kOpen);
	Press("openPackButton");
	WaitForText("connection");
	PressKey(Key::Escape);
	Wait(1s);
	// The services had spent the pack although the reply was lost. The wallets catch up after the
	// message is closed, though these cards are not dealt on a panel.
	EXPECT_EQ(Packs(), 1);
	EXPECT_GT(CardsOwned(), owned);
	EXPECT_EQ(Find<Text>("ClassicCardPack/packCount").PlainText(), "x1");
}

TEST_F(CardPacks, ALostReplyIsAskedForAgainSoThatItsCardsAreShown)
{
	wire->LoseReplies(kOpen);
	Press("openPackButton");
	// The first request has arrived and its reply is lost. The connection is then mended early
	// enough for a repeated request to bring the cards, still for a single pack.
	WaitUntil([this] { return wire->CountOf(kOpen) == 1; });
	Wait(100ms);
	wire->Mend();
	WaitUntil([] { return IsShown("cardPackPanel"); });
	EXPECT_EQ(Packs(), 1);
}

TEST_F(CardPacks, OneIsSpentAtATimeAlsoWhileItsPanelLoads)
{
	const TestAssets assets;
	assets.Install(AssetStore::Delayed);
	const Vector2 button = PositionOf("openPackButton");
	Press("openPackButton");
	WaitUntil([&] {
		// Clicks again on every check until the panel appears, which covers the time in which its
		// assets load.
		player.Click(button);
		return IsShown("cardPackPanel");
	});

	// Turned over and closed before any card has loaded.
	for (int step = 0; step < 3; ++step)
		PressKey(Key::Escape);
	Wait(3s);
	EXPECT_EQ(wire->CountOf(kOpen), 1);
	EXPECT_FALSE(IsShown("cardPackPanel"));
}

TEST_F(CardPacks, AReplyThatOutlivesItsScreenOnlyUpdatesTheWallets)
{
	wire->Hold(kOpen);
	Press("openPackButton");
	WaitUntil([&] { return wire->held == 1; });
	// Escape doesn't leave the screen while the request is under way, so the waiting cover is
	// destroyed directly to let the reply come too late.
	PressKey(Key::Escape);
	EXPECT_TRUE(IsOnScreen(MenuNames::CardCollection));
	Find("processing").Destroy();
	wire->Release();
	Wait(1s);
	EXPECT_EQ(Packs(), 1);
	EXPECT_FALSE(IsShown("cardPackPanel"));
}

TEST_F(CardPacks, TheBadgeCountsThePacksThatCameMeanwhile)
{
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
	const CardPackButton& button = Find<CardPackButton>("cardPackButton");
	const auto change = [&](const char* currency, int amount) {
		Give({{"Currencies", {{currency, amount}}}});
		const bool hasBadge = button.notificationPip->Object().IsActive();
		return button.cardPackCountTxt->PlainText() + (hasBadge ? " +" + button.notificationPip->text->PlainText() : "");
	};
	EXPECT_EQ(change("MagicToken", 9), "2");
	EXPECT_EQ(change(kClassic, 3), "5 +3");
	EXPECT_EQ(change("IronveilCardPack", 2), "7 +5");
	// The game learns of this loss with the next change: 7 falls to 6 and the badge disappears.
	// Its count isn't reset, though, so one more pack makes 5 + 1 = 6 beside a total of 7.
	GiveOnService({{"Currencies", {{kClassic, -1}}}});
	EXPECT_EQ(change("MagicToken", 1), "6");
	EXPECT_EQ(change(kClassic, 1), "7 +6");
}

} // namespace
