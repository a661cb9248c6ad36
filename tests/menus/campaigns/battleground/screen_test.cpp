/*
 * Checks what the battleground screen offers, shows and unlocks at single points of a run. The
 * fixture boots to the main menu before each test, and most tests then write straight into the
 * saved run and open the screen again, since it takes up such changes on opening. Offers reads the
 * three titles of the open crate, and Take accepts the chosen one and waits for the next crate.
 * DrawThree repeats the drawing on its own, for comparison with what the screen shows.
 */
#include "menus/campaigns/battleground/battleground_test.h"

#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/card_id.h"
#include "engine/text/text.h"
#include "engine/ui/scroll_view.h"
#include "menus/campaigns/battleground/choice_roller.h"
#include "menus/campaigns/battleground/hero_picker.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

// The number of the deck GiantsAtTheGate in deckId and seenUnlockedDecks.
constexpr int kGiants = 2;

// The rule in its plainest form: a crate shuffles what is left, and then draws one thing for each of its places.
template <class Data>
std::vector<std::string> DrawThree(std::vector<const Data*> pool, Random& random)
{
	const int count = static_cast<int>(pool.size());
	// Each place is swapped with itself or a later one, as the upper bound is exclusive. The
	// number and order of the draws matter, because the offers are compared with this result from
	// the same seed.
	for (int place = 0; place < count; ++place)
		std::swap(pool[place], pool[random.Next(place, count)]);
	std::vector<std::string> titles;
	// What is drawn leaves the pool, so no entry comes twice. The pool needs at least three
	// entries.
	while (titles.size() < 3) {
		const auto drawn = pool.begin() + random.Next(0, static_cast<int>(pool.size()));
		titles.push_back(LocalizationManager::Instance().GetText(RunItem::Of(**drawn).titleKey));
		pool.erase(drawn);
	}
	return titles;
}

class BattlegroundScreenTest : public BattlegroundTest {
protected:
	void SetUp() override { BootToMainMenu(); }

	static std::string TextOf(std::string_view path) { return Find<Text>(path).PlainText(); }

	static std::vector<std::string> Offers()
	{
		std::vector<std::string> titles;
		// Cards keep their title under another path than items and potions, and the card hint
		// tells which kind of crate is open.
		for (const char* offer : {"offer0", "offer1", "offer2"})
			titles.push_back(TextOf(std::string(offer) + (IsShown("cardHint") ? "/titleText" : "/label/title")));
		return titles;
	}

	void Take()
	{
		Press("rollerPanel/confirmBtn");
		Wait(500ms);
	}

	// Arrives at the third place, whose drop is a card and then a potion, with these potions.
	void ArriveWithPotions(std::initializer_list<int> potions)
	{
		// A completed campaign leaves out the talk, so the card crate comes first. Taking it below
		// leaves the potion crate open.
		Run().campaignCompleted = true;
		Run().currentStepIndex = 2;
		Run().stageSeen = false;
		Run().potionIds = potions;
		Run().potionsActive = int(potions.size());
		OpenAgain();
		Take();
	}
};

TEST_F(BattlegroundScreenTest, ADropThatWasLeftOffersTheSameItemsAndPotionsAgain)
{
	StartRun();
	Wait(500ms);
	const auto items = Offers();
	EXPECT_EQ(TextOf("rollerPanel/title"), "Supply drop: crate 1 of 3");
	Take();
	const auto cards = Offers();
	Take();
	const auto potions = Offers();

	const auto& campaign = dynamic_cast<const CampaignLancersBattlegroundData&>(
		*AllData::Get().allCampaignData.GetCampaignById(CampaignId::LancersBattleground));
	Random random(Run().adventureSeed);
	// Both calls share one generator: the potions go on where the items stopped. The card crate
	// between them takes nothing from this sequence.
	EXPECT_EQ(items, DrawThree(campaign.itemPool, random));
	EXPECT_EQ(potions, DrawThree(campaign.potionPool, random));

	QuitAndStartAgain();
	Open();
	Wait(500ms);
	// The drop was broken off by the restart, so the item taken from its first crate is given back
	// and the crates begin again.
	EXPECT_TRUE(Run().itemIds.empty());
	EXPECT_EQ(Offers(), items);
	Take();
	// The cards are the exception and are drawn anew, unlike the items and potions around them.
	EXPECT_NE(Offers(), cards);
	Take();
	EXPECT_EQ(Offers(), potions);
	EXPECT_EQ(TextOf("rollerPanel/title"), "Supply drop: crate 3 of 3");
}

TEST_F(BattlegroundScreenTest, TheChosenPlaceStaysChosenInTheNextCrate)
{
	StartRun();
	Press("offer2");
	const std::string item = Offers().at(2);
	Take();
	EXPECT_TRUE(Find<CrateOffer>("offer2").toggle->IsOn());
	Press("dropBagBtn");
	EXPECT_TRUE(ShowsText(item));
	// The item taken a moment ago is already in the bag, although the drop is not finished.
	EXPECT_EQ(TextOf("itemCountTxt"), "Items: 1 of 4");
}

TEST_F(BattlegroundScreenTest, OnlyCardsAreOfferedThatTheDeckHasRoomFor)
{
	StartRun();
	// The deck is filled to the limit of every card, and then four are set to 2. The first crate
	// holds items, so one Take leads to the cards. Emberpuff must not be offered with its two
	// copies, which leaves the other three.
	for (const CardData* card : AllData::Get().allCardsData.allCards)
		Run().chosenDeck->Cards[card->DataId] = card->MaxOwneable();
	for (const CardId card : {CardId::Puffling, CardId::Deckhand, CardId::PinPrick, CardId::Emberpuff})
		Run().chosenDeck->Cards[card] = 2;
	OpenAgain();
	Take();
	EXPECT_THAT(Offers(), UnorderedElementsAre("Puffling", "Deckhand", "Pin Prick"));
}

TEST_F(BattlegroundScreenTest, WithTwoPotionsAThirdCanBeDeclinedOrOneThrownAway)
{
	StartRun();
	Arrive();
	ArriveWithPotions({10, 11});
	Press("skipBtn");
	EXPECT_EQ(Arrive(), "");
	EXPECT_THAT(Run().potionIds, ElementsAre(10, 11));

	ArriveWithPotions({10, 11});
	Press("dropBagBtn");
	// Two presses on the first potion throw it away. That makes room, so the new one no longer
	// needs the button for declining, and the run ends up with 11 and the new potion.
	Press("potions/button");
	Click("potions/button");
	Press("inventoryPanel/closeButton");
	EXPECT_FALSE(IsShown("skipBtn"));
	Take();
	EXPECT_EQ(Run().potionIds.size(), 2u);
	EXPECT_FALSE(Run().potionIds.contains(10));
	OpenAgain();
	EXPECT_FALSE(Run().potionUsed) << "a potion that was thrown away was not drunk";

	// A potion that is missing when the screen opens, without having been thrown away there,
	// counts as drunk.
	Run().potionIds.erase(11);
	OpenAgain();
	EXPECT_TRUE(Run().potionUsed);

	Run().potionIds = {10, 11, 12};
	OpenAgain();
	Press("kitBagBtn");
	// The third potion is shown as a surplus over the two that the bag has room for.
	EXPECT_EQ(TextOf("potionCountTxt"), "Potions: 2 of 2 +1");
}

TEST_F(BattlegroundScreenTest, LivesAreGivenOnceAndNeverBeyondThree)
{
	StartRun();
	Arrive();
	// From 1 the arrival leads to 2 lives, and from 3 it stays at 3. Opening the screen again must
	// not add another.
	for (const int lives : {1, 3}) {
		Run().currentStepIndex = 3;
		Run().stageSeen = false;
		Run().lives = lives;
		OpenAgain();
		Arrive();
		EXPECT_EQ(Run().lives, std::min(lives + 1, 3));
		OpenAgain();
		EXPECT_EQ(Run().lives, std::min(lives + 1, 3));
	}
}

TEST_F(BattlegroundScreenTest, DecksAreEarnedAndTheirNewsIsToldOnce)
{
	Open();
	Press("talkingHeads/skipButton");
	Find<ScrollView>("cardList").SetNormalizedPosition({0, 0});
	Press("GiantsAtTheGate");
	// Choosing another deck puts the card list back to its start, after it was moved to the other
	// end above.
	EXPECT_EQ(Find<ScrollView>("cardList").NormalizedPosition().y, 1);
	EXPECT_FALSE(Find<Button>("heroPicker/confirmBtn").IsInteractable());
	EXPECT_EQ(TextOf("unlockProgress/value"), "0/40");

	GoBack();
	// The deck needs 40 pops, so 41 earn it.
	Give({{"Stats", {{"LBPopWithHarrow", 41}}}});
	Open();
	Press("talkingHeads/skipButton");
	EXPECT_TRUE(IsShown("Harrow/notificationPip"));
	Press("GiantsAtTheGate");
	// Looking at the new deck is enough to end the news, and the run remembers the deck as seen.
	EXPECT_FALSE(IsShown("Harrow/notificationPip"));
	EXPECT_TRUE(Run().seenUnlockedDecks.contains(kGiants));
	Press("heroPicker/confirmBtn");
	EXPECT_EQ(Run().deckId, kGiants);
}

TEST_F(BattlegroundScreenTest, AMissionIsClaimedOnceAndThatShowsOnTheBadge)
{
	GiveOnService({{"Stats", {{"LBPopPlimp", 150}, {"LBPlayPowers", 50}}}});
	Open();
	Press("talkingHeads/skipButton");
	WaitUntil([] { return IsShown("missionPip"); });
	// Both stats have reached the goal of a mission, so the badge counts two rewards to collect.
	EXPECT_EQ(TextOf("missionPip/text"), "2");
	Press("missionBtn");

	// The reply to the first claim is lost, and the second one gets it.
	const LogCapture log;
	const int coins = Player().PlayerCurrencyManager->GetCurrency("DuziviRudid");
	wire->LoseReplies("achievements/claim");
	Press("collectFeatReward");
	Press("purchaseFailed/confirm");
	wire->Mend();
	Press("collectFeatReward");
	CloseReveal();
	// The repeated claim takes one mission off the badge, and the coins have risen by 150 once,
	// not twice.
	EXPECT_EQ(TextOf("missionPip/text"), "1");
	EXPECT_EQ(Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"), coins + 150);
	Press("collectFeatReward");
	CloseReveal();
	EXPECT_FALSE(IsShown("missionPip"));
	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("missionPanel"));
}

TEST_F(BattlegroundScreenTest, WithoutTheAdventureOnlyTheFreeDeckPlays)
{
	// Giving -1 takes back the purchase that the player starts with.
	Give({{"Adventure", {{"Purchased_LancersBattleground", -1}}}});
	Open();
	Press("talkingHeads/skipButton");
	EXPECT_TRUE(IsShown("Pyralis/lockPip"));
	EXPECT_FALSE(IsShown("Harrow/lockPip"));
	Press("Pyralis");
	EXPECT_TRUE(IsShown("storeMessage"));
	EXPECT_FALSE(Find<Button>("heroPicker/confirmBtn").IsInteractable());
	Press("Harrow");
	Press("heroPicker/confirmBtn");
	Arrive();
	// The free deck can be played, but the missions stay behind a lock.
	Press("missionBtn");
	EXPECT_TRUE(IsShown("lockPanel"));
}

} // namespace
