/*
 * Checks which campaigns the adventure menu lists, which one it selects and whether it can be
 * started. The fixture hands the menu one record that carries the selection in and back out, and
 * List() turns the visible state into a single string. Tests that need a known set of campaigns
 * add it before the menu opens.
 */
#include "menus/campaigns/adventure_select.h"

#include "menus/framework/menu_manager.h"
#include "support/game/game_test.h"
#include "support/game/mode_setup.h"

namespace {

class AdventureSelectTest : public GameTest {
protected:
	void SetUp() override { BootToMainMenu(); }

	void Open(CampaignId selected)
	{
		// Set before the menu opens, since the menu takes its starting selection from the record.
		record->selectedCampaign = selected;
		WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::AdventureSelect, record, {.unloadCurrentScene = true}));
		Wait(500ms);
	}

	// The campaigns in the list, with a star at the one whose panel is open.
	static std::string List()
	{
		std::string list;
		for (const AdventureButton* button : Find(MenuNames::AdventureSelect).FindAllBelow<AdventureButton>())
			list += button->title->GetText() + (button->panel->IsActive() ? "* " : " ");
		return list;
	}

	const std::shared_ptr<AdventureSelect::AdventureSelectMenuData> record =
		std::make_shared<AdventureSelect::AdventureSelectMenuData>();
};

TEST_F(AdventureSelectTest, ATabShowsItsCampaignsAndSelectsTheFirst)
{
	AddTestCampaigns();
	Open(CampaignId::NoCampaign);
	EXPECT_EQ(List(), "");
	Press("starterToggle");
	EXPECT_EQ(List(), "Deckhand* Kite Courier Bell Ringer ");
	// A second press closes the tab and empties the list, but the selection in the record stays.
	Press("starterToggle");
	EXPECT_EQ(List(), "");
	EXPECT_EQ(record->selectedCampaign, CampaignId::Campaign1);

	Press("trainingToggle");
	EXPECT_EQ(List(), "Drummer* ");
	Press("adventureToggle");
	Press("battleground/toggle");
	EXPECT_EQ(List(), "Juggler Gate Warden* ");
	// Going to another tab and back forgets Gate Warden and selects the first campaign again.
	Press("trainingToggle");
	Press("adventureToggle");
	EXPECT_EQ(List(), "Juggler* Gate Warden ");
}

TEST_F(AdventureSelectTest, TheWayBackEndsOnTheSameCampaign)
{
	Open(CampaignId::NoCampaign);
	Press("trainingToggle");
	Press("training/playButton");
	WaitForScreen("TrainingCampaign");
	Press("backButton");
	WaitForScreen(MenuNames::AdventureSelect);
	// The panel is open again without a press, so the selection outlived the visit to the
	// campaign.
	EXPECT_EQ(List(), "Training* ");
	EXPECT_TRUE(Find<Toggle>("trainingToggle").IsOn());
}

TEST_F(AdventureSelectTest, OnlyACampaignThatIsOwnedSetsOut)
{
	AddTestCampaigns();

	// The first pack has both adventures, and these records make no campaign free.
	Open(CampaignId::LunetTheAmazing);
	EXPECT_TRUE(IsShown("lunet/playButton"));
	EXPECT_FALSE(IsShown("lunet/lockedObject"));
	// Its first campaign is not owned, so a locked button stands where play would be.
	Press("starterToggle");
	EXPECT_FALSE(IsShown("campaign1/playButton"));
	EXPECT_TRUE(IsShown("campaign1/lockedButton"));
}

} // namespace
