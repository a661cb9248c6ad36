/*
 * Follows the reward panel from its first stage to the summary and its closing. Stages come one
 * after another in stageContainer, and the summary's items lie in rewardContainer. NewestStage and
 * Summary read these two, so a test can compare what is shown by name and text. ShowRewardsPanel
 * gives a task that ends with the panel, also when it is destroyed early. Further tests cover
 * rewards found at the start of the game, voice packs and the preview of a group.
 */
#include "menus/rewards/reward_panel.h"

#include "common/assets/test_assets.h"
#include "data/all_data.h"
#include "data/card_id.h"
#include "engine/sound/audio_source.h"
#include "menus/framework/menu_popups.h"
#include "support/game/game_test.h"
#include "support/game/mode_setup.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using User::RewardGroup;

namespace {

// Out of the order in which it is shown. Nobody has a record for the last hero.
const Vessa::Wallets kGrant = {
	{"Cards", {{"Lookout", 3}, {"CumulusRex", 1}}},
	{"Cosmetics", {{"AltHarrowHeroCard01", 1}, {"CardBackDefault", 1}, {"EmoteThanks", 1}}},
	{"Misc", {{"DeckSlot", 2}}},
	{"Heroes", {{"Pyralis", 1}, {"Harrow", 1}, {"None", 1}}},
	{"Currencies", {{"MagicToken", 1234}}},
};
// As the second argument of ShowRewardsPanel these are cards beyond the limit, which are traded
// for Universal Tokens. They get the stage maxCardStage at the end and no line in the summary.
const Vessa::Wallets kSpares = {{"Cards", {{"Deckhand", 1}}}};

class Rewards : public GameTest {
protected:
	void SetUp() override { BootToMainMenu(); }

	static RewardPanel& Panel() { return Find<RewardPanel>("rewardPanel"); }
	static bool IsAtSummary() { return IsShown("summary/confirmButton"); }

	// Empty while there is none.
	static std::string NewestStage()
	{
		const auto& stages = Panel().stageContainer->Children();
		return stages.empty() ? "" : stages.back()->name;
	}

	// "Lookout 3"
	static std::vector<std::string> Summary()
	{
		std::vector<std::string> lines;
		for (const RewardItem* item : Panel().rewardContainer->Object().FindAllBelow<RewardItem>()) {
			const std::string count = item->count->PlainText();
			// A reward without a number, such as a hero, gives its caption alone, with no space
			// after it.
			lines.push_back(item->caption->PlainText() + (count.empty() ? "" : " " + count));
		}
		return lines;
	}
};

TEST_F(Rewards, AreRevealedByThemselvesInOrderAndThenSummedUp)
{
	// With delayed assets the stages have to wait for their contents and still keep their order.
	const TestAssets assets;
	assets.Install(AssetStore::Delayed);
	const Task<> shown = MenuPopups::ShowRewardsPanel(kGrant, kSpares);
	WaitUntil([] { return IsShown("rewardPanel"); });
	std::vector<std::string> stages;
	Ref<SceneObject> last;
	WaitUntil([&] {
		const auto& children = Panel().stageContainer->Children();
		// The exchange stores the newest child and gives back the one before. Comparing objects
		// instead of names is what counts two heroStages in a row as two.
		if (!children.empty() && std::exchange(last, children.back()) != children.back())
			stages.push_back(last->name);
		return IsAtSummary();
	});
	// The hero "None" is left out, so two hero stages remain of three. Magic tokens, the emote and
	// the deck slots have no stage and appear in the summary alone.
	EXPECT_THAT(stages,
		ElementsAre("heroStage", "heroStage", "cardBackStage", "heroCardStage", "cardStage", "cardStage", "maxCardStage"));
	// The summary has its own order, with currencies first and heroes last. Two deck slots make
	// two lines, while three Lookouts make one line with a count.
	EXPECT_THAT(Summary(),
		ElementsAre("Magic Token 1,234", "Cumulus Rex 1", "Lookout 3", testing::_, testing::_, "Cosmetic", "Deck Slot",
			"Deck Slot", "Pyralis", "Harrow"));
	EXPECT_FALSE(IsShown("skipAll"));

	Wait(1s);
	Hover("rewardContainer/rewardItem");
	EXPECT_TRUE(ShowsText("Crafts Magic monkeys"));

	int closings = 0;
	Panel().closePanel.Add([&] { ++closings; });
	const Vector2 button = PositionOf("summary/confirmButton");
	// Both clicks go to the same point, so the second meets a panel that is already closing. It
	// must neither close it twice nor fall through to the menu below.
	player.Click(button);
	player.Click(button);
	WaitFor(shown);
	EXPECT_EQ(closings, 1);
	EXPECT_FALSE(MenuPopups::IsPopupActive()) << "the second click reached the menu";
	Press("inventoryBtn");
	Wait(2s);
	EXPECT_FALSE(IsShown("rewardPanel"));
}

TEST_F(Rewards, ADoubleClickSkipsOneStageAndEscapeTheRest)
{
	const Task<> shown = MenuPopups::ShowRewardsPanel(kGrant, kSpares);
	Wait(4s);
	Click("skip");
	// So close together, the two clicks count as one skip. Two skips would pass both heroes and
	// lead to cardBackStage.
	Click("skip");

	// By now the first stage would have ended by itself, which must not end the second.
	Wait(1s);
	EXPECT_EQ(NewestStage(), "heroStage");
	// Both heroes use the name heroStage, so the text tells that this is the second.
	EXPECT_TRUE(ShowsText("The captain of the harbour watch"));

	PressKey(Key::Escape);
	Wait(5s);
	EXPECT_TRUE(IsAtSummary());
	EXPECT_EQ(NewestStage(), "");
	// One currency, two cards, three cosmetics, two deck slots and two heroes make 10. Skipping
	// the stages must not lose any of them.
	EXPECT_EQ(Summary().size(), 10u);
	PressKey(Key::Escape);
	WaitFor(shown);
}

// Nearly all cards have 22 words at most, of which people read 250 a minute.
TEST_F(Rewards, ACardStaysUntilItIsRead)
{
	MenuPopups::ShowRewardsPanel({{"Cards", {{"HappilyEverAfter", 1}}}}, kSpares);
	WaitForText("Ends every earlier");
	// 22 words at 250 a minute take 22 / 250 * 60 = 5.28 seconds, so after 5.3 seconds the card
	// must still be there.
	Wait(5300ms);
	EXPECT_EQ(NewestStage(), "cardStage");

	WaitUntil([] { return NewestStage() == "maxCardStage"; });
	Wait(4500ms);
	EXPECT_TRUE(ShowsText("traded for Universal Tokens"));
}

TEST_F(Rewards, ACurrencyAtItsLimitSaysSoUnlessItWasBought)
{
	const Vessa::Wallets grant = {{"Currencies", {{"DuziviRudid", 50}, {"UniversalToken", 5}, {"ClassicCardPack", 1}}}};
	Give({{"Currencies", {{"DuziviRudid", 999'999}, {"ClassicCardPack", 999}}}});
	for (const bool isIAP : {false, true}) {
		MenuPopups::ShowRewardsPanel(grant, {}, {.isIAP = isIAP});
		WaitUntil(IsAtSummary);
		// Only the line of the coins depends on isIAP. The pack shows its 1 both times, even with
		// 999 in the wallet.
		EXPECT_THAT(
			Summary(), ElementsAre(isIAP ? "Duzivi Rudid 50" : "Duzivi Rudid Max", "Universal Token 5", "Classic Card Pack 1"));
		PressKey(Key::Escape);
		Wait(3s);
	}
}

TEST_F(Rewards, APanelThatIsDestroyedWhileAStageLoadsEndsQuietly)
{
	const TestAssets assets;
	assets.Install(AssetStore::Delayed);
	for (const Vessa::Wallets& grant : {kGrant, kSpares}) {
		const Task<> shown = MenuPopups::ShowRewardsPanel(grant, {});
		WaitUntil([] { return IsShown("rewardPanel"); });
		// Makes sure that the stage exists but is still empty, so that the panel really is
		// destroyed during the loading.
		ASSERT_TRUE(Panel().stageContainer->Children().at(0)->GetComponent<RewardStage>()->container->Children().empty());
		Panel().Object().Destroy();
		// The task must end although the panel is gone, or its caller would wait forever. The
		// second after it leaves time for the delayed assets to arrive without their stage.
		WaitFor(shown);
		Wait(1s);
	}
}

TEST_F(Rewards, AnAdventureComesBetweenTheHeroesAndTheCards)
{
	AddTestCampaigns();
	const auto group = RewardGroup::BuildRewards(Vessa::Wallets{{"Cards", {{"Lookout", 1}}}, {"Heroes", {{"Pyralis", 1}}}});
	group->adventures = {CampaignId::LunetTheAmazing};
	MenuPopups::ShowRewardsPanel(group, RewardGroup::EmptyRewards());
	// Waiting for one stage after the other checks their order as well. In the summary the same
	// three kinds come the other way round.
	for (const char* stage : {"heroStage", "adventureStage"})
		WaitUntil([&] { return NewestStage() == stage; });
	EXPECT_THAT(Find<Image>("stageContainer/adventureStage/picture").sprite.Address(), testing::HasSubstr("Juggler"));
	WaitUntil([] { return NewestStage() == "cardStage"; });
	WaitUntil(IsAtSummary);
	EXPECT_THAT(Summary(), ElementsAre("Lookout 1", "Juggler", "Pyralis"));
}

TEST_F(Rewards, WithoutTheBanksCatalogueACurrencyShowsItsAmount)
{
	const LogCapture log;
	Give({{"Currencies", {{"DuziviRudid", 999'999}}}});
	MoveToDevice("one without a stored copy");
	// Without a stored copy and with this request failing, the game has no catalogue to take the
	// limit from. It then has to show 50, although the same balance gives "Max" in the test above.
	wire->Fail("storage/static/appdocs/21/appdocs/bank_purchasable_items");
	BootToTitle();
	SignIn(account);
	PlayToMainMenu();
	MenuPopups::ShowRewardsPanel(Vessa::Wallets{{"Currencies", {{"DuziviRudid", 50}}}}, {});
	WaitUntil(IsAtSummary);
	Wait(1s);
	EXPECT_THAT(Summary(), ElementsAre("Duzivi Rudid 50"));
}

TEST_F(Rewards, AStageThatCannotBeBuiltIsPassedOver)
{
	const LogCapture log;
	auto& panel = *Templates::Instantiate("rewards/panel", MenuPopups::Instance()->popupContainer).GetComponent<RewardPanel>();
	// Both heroes now lack their stage. Each is passed over with one line in the log, and the card
	// back comes first.
	panel.stages[UnlockKind::Hero]->Object().Destroy();

	// As one that lies in a screen's own scene, it is in nobody's way until it is needed.
	Press("inventoryBtn");
	panel.ShowAsync("Received", RewardGroup::BuildRewards(kGrant), RewardGroup::EmptyRewards(), false);
	Wait(1s);
	EXPECT_EQ(NewestStage(), "cardBackStage");
	EXPECT_TRUE(IsShown("cardBackStage/cardBack"));
	EXPECT_EQ(log.Count("cannot be revealed"), 2);
}

TEST_F(Rewards, ALevelIsShownOnceAndKept)
{
	const auto coins = [] { return Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"); };
	const int before = coins();
	// The XP is added at the services behind the game's back, so the level shows up at the next
	// start.
	GiveOnService({{"Levels", {{"XP", 80}}}});
	QuitAndStartAgain();
	WaitUntil(IsAtSummary);
	EXPECT_THAT(Summary(), testing::UnorderedElementsAre("Duzivi Rudid 100", "Universal Token 100", "Classic Card Pack 1"));
	PressKey(Key::Escape);

	// Another start must neither show the level nor pay it again: the balance stays at 100 more,
	// not 200.
	QuitAndStartAgain();
	Wait(3s);
	EXPECT_FALSE(IsShown("rewardPanel"));
	EXPECT_EQ(coins(), before + 100);
}

TEST_F(Rewards, AVoicePackSpeaksWhenThePointerComesOverIt)
{
	const auto speaks = [] {
		// Searches from the root, because the source that plays need not lie in the panel. "Music
		// Slot" merely serves to get there.
		return std::ranges::any_of(Find("Music Slot").Root().FindAllBelow<AudioSource>(), [](const AudioSource* source) {
			return source->IsPlaying() && source->clip->name.find("AltVoiceHarrow01") != std::string::npos;
		});
	};
	MenuPopups::ShowRewardsPanel({{"Cosmetics", {{"AltVoiceHarrow01", 1}}}}, {});
	WaitUntil(IsAtSummary);
	Wait(1s);
	EXPECT_FALSE(speaks());
	Hover("rewardContainer/rewardItem");
	EXPECT_TRUE(speaks());
}

TEST_F(Rewards, AVoicePackIsHeardOnceItIsOwned)
{
	// The greeting at index 1 belongs to a cosmetic and must not count as purchased before that is
	// owned.
	const AudioData& line =
		*AllData::Get().allHeroesData.GetHero(HeroId::Harrow)->heroArtData->heroAudioData->heroVoiceGreetData[1];
	EXPECT_FALSE(line.IsPurchased(line.cosmeticId));
	Give({{"Cosmetics", {{"AltVoiceHarrow01", 1}}}});
	EXPECT_TRUE(line.IsPurchased(line.cosmeticId));
}

TEST_F(Rewards, APreviewShowsWhatIsPromised)
{
	const auto group = RewardGroup::BuildRewards(kGrant);
	group->randomRewards = {{"RandomRareCard", 2}};
	group->cards[CardId::Stormwhale] = 1;
	std::vector<std::string> lines;
	for (const RewardEntry& entry : PreviewOf(*group))
		lines.push_back(entry.Title() + " " + std::to_string(entry.amount));
	// Unlike the summary, the preview gives two deck slots as one entry with the amount 2 and
	// leaves the cards in another order. Heroes carry the amount 0, and the random cards come
	// last.
	EXPECT_THAT(lines,
		ElementsAre("Magic Token 1234", "Lookout 3", "Cumulus Rex 1", "Stormwhale 1", testing::_, "Deck Slot 2", "Cosmetic 0",
			"Pyralis 0", "Harrow 0", "Rare Card 2"));
	EXPECT_EQ(PreviewOf(*group)[2].Description(), "Super Rare - Large");
}

} // namespace
