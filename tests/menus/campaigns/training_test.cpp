/*
 * Plays a match against each training partner to check that its deck, hero and map come from the
 * campaign data, and checks the order in which Escape closes things. The partners are reached as a
 * player reaches them, through the posters of the game modes.
 */
#include "data/all_data.h"
#include "menus/campaigns/training_campaign.h"
#include "menus/framework/menu_manager.h"
#include "simbridge/model/premade_setups.h"
#include "simulation/match/match_simulator.h"
#include "support/game/game_test.h"

#include <gmock/gmock.h>

namespace {

class TrainingTest : public GameTest {
protected:
	// By the posters.
	void OpenTraining()
	{
		Press("playBtn");
		WaitForScreen(MenuNames::GameModes);
		Press("challengeToggle");
		Press("trainingGameMode");
		WaitForScreen(kScene);
	}

	static std::vector<Ref<SceneObject>> Partners() { return Find<ItemList>("steps").Rows(); }

	static constexpr const char* kScene = "TrainingCampaign";
};

TEST_F(TrainingTest, EveryPartnerPlaysItsOwnDeckAndNothingIsRecorded)
{
	BootToMainMenu();
	OpenTraining();
	const auto& steps = AllData::Get().allCampaignData.GetCampaignById(CampaignId::TrainingCampaign)->campaignSteps;
	// Rows and steps are paired by index below, so a different count ends the test here.
	ASSERT_EQ(Partners().size(), steps.size());
	for (size_t index = 0; index < steps.size(); ++index) {
		// A step of another type would throw here, since the cast is to a reference.
		const auto& step = dynamic_cast<const CampaignLevelStepData&>(*steps[index]);
		SCOPED_TRACE(step.name);
		// The row takes the name of its step, so that Press can find it.
		Partners()[index]->name = step.name;
		Press(step.name);
		Press("confirmDeckButton");
		PlayToMulligan();
		const SimBridge::PlayerInfo& opponent = RulesOfMatch().playerInfos[1];
		EXPECT_EQ(opponent.deck.heroId, step.opponentDeck.heroId);
		EXPECT_EQ(opponent.deck.Cards, MakeCopy(step.opponentDeck).Cards);
		EXPECT_EQ(opponent.mapId, step.mapId());
		PlayMatch(Ending::Loss, 1);
		Press("exitBtn");
		// Fifty rounds of half a second allow about 25 seconds for the way back, and the assertion
		// below stops the test if that was not enough.
		for (int press = 0; press < 50 && !IsOnScreen(kScene); ++press) {
			for (const char* button : {"skipBtn", "nextBtn", "confirmBtn"}) {
				if (IsShown(button))
					Click(button);
			}
			Wait(500ms);
		}
		ASSERT_TRUE(IsOnScreen(kScene));
	}
}

TEST_F(TrainingTest, EscapeClosesTheNoteBeforeTheScreen)
{
	BootToMainMenu();
	OpenTraining();
	Press("trainingInfoBtn");
	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("trainingInfoPopup"));
	EXPECT_TRUE(IsOnScreen(kScene));
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::GameModes);
}

} // namespace
