/*
 * Follows the starter campaigns from locked steps to the last reward and the invitation after it.
 * Most tests write progress straight into the player's data, open a campaign screen or start the
 * game anew, and watch what is claimed, shown and left undone. A step is first completed and then
 * claimed, and the interesting cases lie between the two, where save and bank may disagree.
 * Rewards must then arrive exactly once, and a refused claim must not trap the player.
 */
#include "menus/campaigns/starter_campaign.h"

#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "menus/framework/menu_manager.h"
#include "support/game/game_test.h"
#include "support/game/mode_setup.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

namespace {

using enum CampaignStepId;

class StarterCampaignTest : public GameTest {
protected:
	void SetUp() override { BootToMainMenu(); }

	void Open(const char* sceneName)
	{
		WaitFor(MenuManager::Instance()->OpenMenu(sceneName, nullptr, {.unloadCurrentScene = true}));
		WaitForScreen(sceneName);
		Wait(1s);
	}

	// One letter for each step: complete, open or locked.
	static std::string States()
	{
		// Seven steps of which the first is complete and the second open give "colllll". A lit row
		// counts as complete whatever its lock shows.
		std::string states;
		for (SceneObject* row : Find<ItemList>("stepContainer").Rows()) {
			const bool locked = row->FindDescendant("lock")->IsActive();
			states += row->FindDescendant("lit")->IsActive() ? 'c' : locked ? 'l' : 'o';
		}
		return states;
	}

	// All but the last step, which is complete and not claimed.
	void WinLastStepOf(CampaignId id)
	{
		CompleteCampaign(*this, id);
		const auto& steps = AllData::Get().allCampaignData.GetCampaignById(id)->campaignSteps;
		// Of seven steps the first six are claimed. Adding to the index, and not subtracting from
		// the unsigned size, keeps the loop from running when there are no steps.
		for (size_t index = 0; index + 1 < steps.size(); ++index)
			Player().ClaimRewardStep(id, steps[index]->campaignStepId);
	}

	static int CountPyralisDecks() { return std::ranges::count(Player().Decks(), HeroId::Pyralis, &SavedDeck::heroId); }
};

} // namespace

TEST_F(StarterCampaignTest, StepsOpenOneAfterTheOtherAndCampaignsToo)
{
	Open("Campaign2");
	// Not even the first step is open as long as Campaign1 is unfinished.
	EXPECT_EQ(States(), "lllllll");
	EXPECT_FALSE(Save().unlockedGameModes.HasUnlockedGame(CampaignId::Campaign2));
	Press("prevBtn");
	WaitForScreen("Campaign1");
	EXPECT_EQ(States(), "olll");
	EXPECT_FALSE(IsShown("prevBtn"));

	CompleteCampaign(*this, CampaignId::Campaign1);
	// Completed and claimed, so that the step is lit and the next one opens.
	Player().CompleteCampaignStep(CampaignId::Campaign2, StarterCampaign2_Step1);
	Player().ClaimRewardStep(CampaignId::Campaign2, StarterCampaign2_Step1);
	Press("nextBtn");
	WaitForScreen("Campaign2");
	EXPECT_EQ(States(), "colllll");
	EXPECT_TRUE(Save().unlockedGameModes.HasUnlockedGame(CampaignId::Campaign2));

	// The way here did not lead past the game modes, and the way back must not lead here again.
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::GameModes);
	EXPECT_TRUE(IsShown("campaignTab"));
	Wait(1s);
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
}

TEST_F(StarterCampaignTest, TheLessonsFollowTheLanguage)
{
	Open("Campaign1");
	// The language changes while the screen is open, so its labels must follow without a new
	// visit.
	WaitFor(LocalizationManager::Instance().UpdateLanguageAsync(Language::German));
	EXPECT_TRUE(ShowsText("Etappe 1") && !ShowsText("Stage"));
}

TEST_F(StarterCampaignTest, TheSecondHeroComesWithADeckAndOnlyThenTheInvitation)
{
	CompleteCampaign(*this, CampaignId::Campaign1);
	WinLastStepOf(CampaignId::Campaign2);
	Open("Campaign2");
	EXPECT_FALSE(IsShown("endOfCampaignPopup"));
	WaitUntil("the invitation", [this] {
		// How many rewards are shown before the invitation, and in which order, is left open, so
		// whichever button is there gets clicked.
		for (const char* button : {"summary/confirmButton", "skipAll"}) {
			if (IsShown(button))
				Click(button);
		}
		return IsShown("endOfCampaignPopup");
	});
	EXPECT_TRUE(Player().IsHeroUnlocked(HeroId::Pyralis));
	EXPECT_EQ(CountPyralisDecks(), 1);

	Press("endCampaignBtn");
	WaitForScreen(MenuNames::GameModes);
	EXPECT_TRUE(IsShown("multiplayerTab"));
	Open("Campaign2");
	// Gives a second invitation or a second reward the time to appear before their absence is
	// checked.
	Wait(2s);
	EXPECT_FALSE(IsShown("endOfCampaignPopup") || ShowsText("Received"));
	EXPECT_EQ(CountPyralisDecks(), 1);
}

TEST_F(StarterCampaignTest, ARewardWhoseReplyWasLostIsNeitherLostNorPaidTwice)
{
	CompleteCampaign(*this, CampaignId::Campaign1);
	WinLastStepOf(CampaignId::Campaign2);

	// The bank has paid, and the save knows nothing of it.
	const LogCapture log;
	WaitFor(Player().TryPurchaseProduct("PyralisStarter", 1));
	// Counted after the bank has paid, so an equal number at the end means that the visit brought
	// no further packs.
	const auto packs = Player().PlayerCurrencyManager->GetTotalCardPacks();
	Open("Campaign2");
	Press("skipAll");
	Press("confirmButton");
	EXPECT_FALSE(IsShown("processing/sign")) << "nothing is under way behind the rewards";
	WaitUntil("the invitation", [] { return IsShown("endOfCampaignPopup"); });
	// The visit has caught up on what was missing: the step is claimed in the player's data, and
	// the deck is there once.
	EXPECT_TRUE(Player().HasClaimedAdventureReward(CampaignId::Campaign2, StarterCampaign2_Step7));
	EXPECT_EQ(CountPyralisDecks(), 1);
	EXPECT_EQ(Player().PlayerCurrencyManager->GetTotalCardPacks(), packs);
}

TEST_F(StarterCampaignTest, WhoeverLeavesTheGameAtTheLastVictoryIsPaidAndInvitedAtTheNextStart)
{
	CompleteCampaign(*this, CampaignId::Campaign1);
	WinLastStepOf(CampaignId::Campaign2);
	// The last reward is unclaimed at this point and no campaign screen is opened before it is
	// paid, so the start of the game has to claim it.
	QuitAndStartAgain();
	Press("skipAll");
	WaitForText("Received");
	EXPECT_TRUE(Player().IsHeroUnlocked(HeroId::Pyralis));
	EXPECT_EQ(CountPyralisDecks(), 1);
	EXPECT_TRUE(Player().HasClaimedAdventureReward(CampaignId::Campaign1, StarterCampaign1_Step4));
	EXPECT_TRUE(Player().HasClaimedAdventureReward(CampaignId::Campaign2, StarterCampaign2_Step7));
	// The invitation does not come over the rewards, but after them.
	EXPECT_FALSE(IsShown("endOfCampaignPopup"));

	WaitUntil("the invitation", [this] {
		// Closes whatever lies in front, one thing at a time, until the invitation is reached.
		PressKey(Key::Escape);
		Wait(500ms);
		return IsShown("endOfCampaignPopup");
	});
	Press("endCampaignBtn");
	WaitForScreen(MenuNames::GameModes);
	EXPECT_TRUE(IsShown("multiplayerTab"));
	// Once answered, the invitation must not return with the next start.
	QuitAndStartAgain();
	Wait(2s);
	EXPECT_FALSE(IsShown("endOfCampaignPopup"));
}

TEST_F(StarterCampaignTest, WhoeverHasToWinTheLastLessonAgainIsNotSentAwayFromIt)
{
	WinLastStepOf(CampaignId::Campaign1);
	// The save holds the lesson as won, but without this row the bank refuses its reward.
	Services().database.Run("DELETE FROM claims WHERE period = 'StarterCampaign1_Step4'");
	const LogCapture log;
	Open("Campaign1");
	WaitUntil("the failure", [] { return IsShown("purchaseFailed"); });
	PressKey(Key::Escape);
	Wait(1s);
	// Closing the failure must leave the lesson within reach, without a second failure and without
	// the invitation that leads away.
	EXPECT_FALSE(IsShown("purchaseFailed") || IsShown("endOfCampaignPopup"));

	// The main menu claims what else was won, and does not ask for this one.
	QuitAndStartAgain();
	WaitForText("Received");
	// The one error is from the visit above. A second would mean that the start had asked for the
	// refused reward again.
	EXPECT_EQ(log.Count("Error purchasing"), 1);
}

TEST_F(StarterCampaignTest, ARefusedClaimIsToldAndTriedAgainOnTheNextVisit)
{
	WinLesson(*this, CampaignId::Campaign1, StarterCampaign1_Step1);
	const LogCapture log;
	// Purchases fail from here until the wire is mended.
	wire->Fail("bank/purchase/item");
	Open("Campaign1");
	WaitUntil("the failure", [] { return IsShown("purchaseFailed"); });
	EXPECT_FALSE(Player().HasClaimedAdventureReward(CampaignId::Campaign1, StarterCampaign1_Step1));
	// The first Escape closes the message and the one further down leaves the screen.
	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("purchaseFailed"));

	wire->Mend();
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::GameModes);
	// No claim is made by hand: opening the screen again is enough to try the reward once more.
	Open("Campaign1");
	WaitForText("Received");
	EXPECT_TRUE(Player().HasClaimedAdventureReward(CampaignId::Campaign1, StarterCampaign1_Step1));
}
