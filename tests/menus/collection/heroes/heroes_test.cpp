/*
 * Drives the heroes' part of the card collection through the running game as a player would:
 * buttons are pressed by name and screens are read back as text. Experience is put in the wallet
 * first, and the levels it pays for are bought on the way into the collection, so wallets and
 * refusals have to be arranged before it is opened. OpenHeroes starts from the main menu. Levels
 * sums up a hero's page as three counts, to be compared with the level that was given or bought.
 */
#include "menus/collection/heroes/hero_info_controller.h"

#include "data/all_data.h"
#include "menus/collection/heroes/hero_stats_row.h"
#include "menus/framework/menu_names.h"
#include "settings/remote/bank_data.h"
#include "support/game/game_test.h"
#include "support/game/mode_setup.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

namespace {

class HeroesTest : public GameTest {
protected:
	void SetUp() override { BootToMainMenu(); }

	void OpenHeroes()
	{
		Press("cardCollectionBtn");
		WaitForScreen(MenuNames::CardCollection);
		Press("showHeroes");
	}

	static std::string TextOf(std::string_view path) { return Find<Text>(path).PlainText(); }

	void CloseReveal()
	{
		Press("summary/confirmButton");
		WaitUntil([] { return !IsShown("rewardPanel"); });
	}

	// How many levels are claimed, next and locked.
	static std::vector<int> Levels()
	{
		// The slots are claimed, next and locked. A row that showed two states at once would be
		// counted twice and push the sum above the number of rows.
		std::vector<int> counts(3);
		for (const HeroLevelRewardsItem* row : Find("heroInfoPanel").FindAllBelow<HeroLevelRewardsItem>()) {
			counts[0] += row->claimed->IsActive();
			counts[1] += row->active->IsActive();
			counts[2] += row->locked->IsActive();
		}
		return counts;
	}
};

} // namespace

TEST_F(HeroesTest, ExperienceBuysEachLevelOnceAndTheRestStays)
{
	// With the price of two levels and 20 more, levels 2 and 3 can be bought and exactly 20 must
	// be left.
	const int price =
		WaitFor(BankData::GetHeroLevelXpCost(HeroId::Harrow, 2)) + WaitFor(BankData::GetHeroLevelXpCost(HeroId::Harrow, 3));
	Give({{"Levels", {{"Harrow_XP", price + 20}}}});
	// Read before the collection opens, because the levels bought there pay out tokens.
	const int tokens = Player().PlayerCurrencyManager->GetCurrency("UniversalToken");
	Press("cardCollectionBtn");
	CloseReveal();
	Press("showHeroes");
	EXPECT_EQ(TextOf("hero/heroLevel"), "3");
	EXPECT_EQ(Player().PlayerXPManager->GetHeroXp(HeroId::Harrow), 20);
	const int paid = Player().PlayerCurrencyManager->GetCurrency("UniversalToken") - tokens;
	EXPECT_GT(paid, 0);

	QuitAndStartAgain();
	// The same sum after a restart shows that the levels did not pay a second time.
	EXPECT_EQ(Player().PlayerCurrencyManager->GetCurrency("UniversalToken"), tokens + paid);
	OpenHeroes();
	EXPECT_EQ(TextOf("hero/heroLevel"), "3");
	EXPECT_FALSE(IsShown("rewardPanel"));

	Press("hero");
	// The rows begin at level 2. At level 3 the rows for 2 and 3 are claimed, 4 is next, and 5 to
	// 15 are locked, which gives 2, 1 and 11.
	EXPECT_THAT(Levels(), testing::ElementsAre(2, 1, 11));
}

TEST_F(HeroesTest, AFailedLevelLeavesTheHeroAsItWas)
{
	const LogCapture log;
	Give({{"Levels", {{"Harrow_XP", 5000}}}});
	// This has to stand before the collection opens, as that is when levels are bought. However
	// many levels 5,000 XP would pay for, one logged failure is expected, so the first refusal
	// must end the buying.
	wire->Refuse("bank/purchase/item", "CLOSED");
	OpenHeroes();
	EXPECT_EQ(TextOf("hero/heroLevel"), "1");
	EXPECT_EQ(log.Count("Failed leveling up Harrow: "), 1);
}

TEST_F(HeroesTest, ThePageGoesRoundTheHeroesAndLeadsToADeckOrToTheStore)
{
	const std::string last = ToString(HeroIdExtensions::PlayerFacingHeroes.back());
	const LocalizationManager& texts = LocalizationManager::Instance();
	Give({{"Levels", {{last + "_Lvl", 15}}}});
	OpenHeroes();
	Press("hero");
	EXPECT_EQ(TextOf("heroInfoPanel/heroName"), "Harrow");
	EXPECT_TRUE(IsShown("heroInfoPanel/createDeck") && !IsShown("getHeroButton"));
	// Index 0 is level 2, so index 8 is level 10.
	const auto* tenth = Find("heroInfoPanel/scrollRect").FindAllBelow<HeroLevelRewardsItem>().at(8);
	EXPECT_EQ(tenth->rewardContainer->Rows().size(), 3u) << "tokens, a pack and the voice";

	// Harrow comes first, so one step back goes round to the last hero, whose level 15 means that
	// all 14 rows are claimed.
	Press("prevHeroButton");
	EXPECT_EQ(TextOf("heroInfoPanel/heroName"), texts.GetText(last + ".Name"));
	EXPECT_TRUE(IsShown("getHeroButton") && IsShown("maxXpObj"));
	EXPECT_THAT(Levels(), testing::ElementsAre(14, 0, 0));
	Press("prevHeroButton");
	EXPECT_EQ(Find<ScrollView>("heroInfoPanel/scrollRect").NormalizedPosition().x, 0);
	Press("nextHeroButton");

	Press("getHeroButton");
	WaitForScreen(MenuNames::Store);
	Press("backButton");
	WaitForScreen(MenuNames::CardCollection);
	EXPECT_EQ(TextOf("heroInfoPanel/heroName"), texts.GetText(last + ".Name"));
	EXPECT_EQ(TextOf("screenTitle"), texts.GetText(last + ".BigName"));
	EXPECT_FALSE(IsShown("tabRow"));

	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("heroInfoPanel"));
	Press("hero");
	Press("heroInfoPanel/createDeck");
	WaitUntil([] { return IsShown("createDeckPopup") && !IsShown("heroInfoPanel"); });

	// The hero who was wanted for a deck is chosen again on the way back, and has no page open.
	player.Click(ScriptedPlayer::PositionOf(*Find<ItemList>("createDeckPopup/heroContainer").Rows().back()));
	EXPECT_FALSE(IsShown("createDeckPopup/confirmButton"));
	Press("createDeckPopup/storeButton");
	WaitForScreen(MenuNames::Store);
	Press("backButton");
	WaitForScreen(MenuNames::CardCollection);
	PressKey(Key::Escape);
	Press("showHeroes");
	EXPECT_FALSE(IsShown("heroInfoPanel"));
	Press("hero");
	Press("heroInfoPanel/createDeck");
	EXPECT_EQ(TextOf("createDeckPopup/heroName"), "Harrow");
}

TEST_F(HeroesTest, PyralisIsMetInTheLessonsThatAreNext)
{
	// Pyralis follows Harrow, so one step on from the first page is enough. The same button must
	// lead to another campaign once the first is completed.
	const auto meetPyralis = [this](const std::string& campaign) {
		OpenHeroes();
		Press("hero");
		Press("nextHeroButton");
		Press("getHeroButton");
		WaitForScreen(campaign);
	};
	meetPyralis("Campaign1");
	CompleteCampaign(*this, CampaignId::Campaign1);
	QuitAndStartAgain();
	WaitForText("Received");
	Press("confirmButton");
	meetPyralis("Campaign2");
}
