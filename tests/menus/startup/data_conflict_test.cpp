/*
 * Checks what happens when the save on the device and the one in the cloud differ: whether the
 * player is asked, which save wins and whether the game restarts. The first of the Conflicts tests
 * takes the whole way, with two devices that sync through the services. The others call Raise,
 * which hands the game two copies of the current save, changed as the test needs, and then read
 * the answer from the conflict. While the lobby is open no question is shown, so those tests close
 * it to see what was put off.
 */
#include "menus/startup/data_conflict.h"

#include "menus/framework/menu_manager.h"
#include "menus/startup/data_conflict_popup.h"
#include "menus/startup/stand_in_screens.h"
#include "support/game/game_test.h"
#include "support/game/sent_events.h"
#include "user/game.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

namespace {

class Conflicts : public GameTest {
protected:
	// Between two copies of the player's save, after the change.
	SaveConflict Raise(const std::function<void(SaveConflict&)>& change = {}, Task<> resolution = {})
	{
		// Both sides start equal, so whatever change does is the whole difference between them.
		SaveConflict conflict = {Vessa::Client::DataConflictBase(resolution), Save(), Save()};
		// Calling an empty std::function would throw, and leaving out the change is allowed.
		if (change)
			change(conflict);
		Game::Instance()->HandleConflictAsync(conflict);
		Wait(1s);
		// An answer that comes later can still be read from the returned conflict. The lobby tests
		// use this: "none" at first, "cloud" after the lobby is closed.
		return conflict;
	}

	static std::string AnswerTo(const SaveConflict& conflict)
	{
		// IsDone is asked first, because an open question has no result to read.
		return !conflict.WhenAnswered().IsDone() ? "none" : conflict.WhenAnswered().Result() ? "cloud" : "device";
	}

	void Open(const char* scene)
	{
		standIns.Add(scene);
		WaitFor(MenuManager::Instance()->OpenMenu(scene));
	}

	void Close(const char* scene) { WaitFor(MenuManager::Instance()->CloseScene(scene)); }

	const StandInScreens standIns;
};

} // namespace

TEST(SaveAges, AreToldInWholeUnits)
{
	using enum DataConflictPopupSaveInfo::TimeFormat;
	// Units are cut off, not rounded: 3599 seconds are 59 minutes, and one second more makes 1
	// hour. A save from the future, here -5 minutes, counts as 0 seconds old.
	const std::tuple<TimeSpan, const char*, DataConflictPopupSaveInfo::TimeFormat> cases[] = {{-5min, "0", Seconds},
		{59s, "59", Seconds}, {61s, "1", Minutes}, {3599s, "59", Minutes}, {3600s, "1", Hours}, {86400s, "1", Days}};
	for (const auto& [age, number, format] : cases)
		EXPECT_EQ(DataConflictPopupSaveInfo::TimeSpanToText(age), std::pair(std::string(number), format));
}

TEST_F(Conflicts, PlayGoesOnFromAnotherDeviceAndAsksOnlyAboutWhatThatOneLacks)
{
	MoveToDevice("home");
	BootToMainMenu();
	Save().dailyRewardSaveData.dailyRewardIndex = 6;
	Save().bossBattleSaveData.SetLastCompletedStage("last week's", 2);
	Player().SaveAndSync();
	MoveToDevice("away");
	BootToMainMenu();
	Player().AddNewDeck().heroId = HeroId::Harrow;
	// These values are lower than those saved at home, as when the days and the weekly battle
	// begin again. That must not count as lost progress, so at home play goes on without a
	// question.
	Save().dailyRewardSaveData.dailyRewardIndex = 0;
	Save().bossBattleSaveData.SetLastCompletedStage("this week's", 0);
	Player().SaveAndSync();

	MoveToDevice("home");
	BootToTitle();
	Press("playBtn");
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_EQ(Save().savedDecks.size(), 2);
	// The cloud now has one deck less than the other device still holds, which is worth a question
	// there.
	Save().savedDecks.pop_back();
	Player().SaveAndSync();

	MoveToDevice("away");
	BootToTitle();
	// The reference becomes empty when the game is destroyed, so it shows at the end whether there
	// was a restart.
	const Ref<Game> game = Game::Instance();
	Press("playBtn");
	WaitForText("Two logbooks");
	EXPECT_EQ(Find<Text>("localDataInfo/deckCount").GetText(), "Decks: 2");
	EXPECT_EQ(Find<Text>("remoteDataInfo/deckCount").GetText(), "Decks: 1");
	EXPECT_EQ(Find<Text>("remoteDataInfo/age").GetText(), "Saved 1 hour ago");
	EXPECT_TRUE(IsShown("remoteDataInfo/latestSaveObj") && !IsShown("localDataInfo/latestSaveObj"));

	Press("remoteDataInfo/selectBtn");
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_EQ(Save().savedDecks.size(), 1);
	EXPECT_TRUE(game) << "the first sync needs no restart";
}

TEST_F(Conflicts, TheQuestionOutlastsEscapeItsScreenAndAFailure)
{
	BootToMainMenu();
	Open(MenuNames::Quests);
	const TaskCompletionSource<> failing;
	failing.SetFailure(std::make_exception_ptr(Vessa::NetworkException("url", "down")));
	// Without a save in the cloud there is nothing to select on that side and no later one to
	// mark.
	const SaveConflict conflict = Raise([](SaveConflict& c) { c.remoteData.reset(); }, failing.GetTask());
	EXPECT_FALSE(IsShown("remoteDataInfo/selectBtn") || IsShown("latestSaveObj"));
	PressKey(Key::Escape);
	Wait(1s);
	EXPECT_TRUE(IsOnScreen(MenuNames::Quests));

	// The question has to outlive the screen over which it was asked.
	Close(MenuNames::Quests);
	// The resolution fails each time, so after the error is closed the same question must be there
	// to be answered again.
	for (int attempt = 0; attempt < 2; ++attempt) {
		Press("localDataInfo/selectBtn");
		Press("genericPopup/rightButton");
	}
	EXPECT_EQ(AnswerTo(conflict), "device");
}

TEST_F(Conflicts, TheCloudsSaveRestartsARunningGame)
{
	BootToMainMenu();
	const Ref<Game> game = Game::Instance();
	// A deck that the cloud alone has makes the two saves different enough to ask.
	const auto addDeck = [](SaveConflict& c) { c.remoteData->savedDecks.emplace_back(); };
	Raise(addDeck);
	Press("localDataInfo/selectBtn");
	Wait(1s);
	EXPECT_FALSE(IsShown("dataConflict") || MenuManager::Instance()->IsShowingDataConflict);
	// Keeping the device's save leaves the game running. Choosing the cloud's, as below, leads
	// back to the title.
	EXPECT_TRUE(game);

	const SaveConflict conflict = Raise(addDeck);
	Press("remoteDataInfo/selectBtn");
	WaitForScreen(MenuNames::Title);
	EXPECT_EQ(AnswerTo(conflict), "cloud");
}

TEST_F(Conflicts, NobodyIsAskedAboutTwoSavesOfTheSameProgressButTheWalletsAreRead)
{
	BootToMainMenu();
	// The running game does not hear of this hero. That he is unlocked at the end shows that the
	// wallets were read again, although nobody was asked.
	GiveOnService({{"Heroes", {{"Pyralis", 1}}}});
	EXPECT_EQ(AnswerTo(Raise([](SaveConflict& c) {
		++c.remoteData->gameIndex;
		++c.remoteData->seenDailyChallengeId;
		++c.localData->lastSeenDailyStoreDay;
	})),
		"device");
	Wait(3s);
	EXPECT_TRUE(Player().IsHeroUnlocked(HeroId::Pyralis));
}

TEST_F(Conflicts, InTheLobbyTheDeviceWinsUnlessItsSaveHoldsLess)
{
	BootToMainMenu();
	Open(MenuNames::Lobby);
	// The device's save has no time at all, yet it holds a deck, a tutorial step and a game more.
	// What a save holds decides here, not its age.
	EXPECT_EQ(AnswerTo(Raise([](SaveConflict& c) {
		c.localData->timeStamp = {};
		c.localData->savedDecks.emplace_back();
		c.localData->tutorialSaveData.CompleteStep(CampaignStepId::StarterCampaign1_Step1);
		++c.localData->gameIndex;
	})),
		"device");
	// Each change gives the cloud one thing that the device lacks: a deck, another name for one, a
	// game or a campaign step. Any one of them must keep the conflict unanswered while the lobby
	// is open.
	const std::function<void(PlayerSaveData&)> gains[] = {[](PlayerSaveData& save) { save.savedDecks.emplace_back(); },
		[](PlayerSaveData& save) { save.savedDecks.at(0).deckName += "!"; }, [](PlayerSaveData& save) { ++save.gameIndex; },
		[](PlayerSaveData& save) { save.lunetSaveData.CompleteStep(CampaignStepId::StarterCampaign1_Step1); }};
	// The difference of the pointers prints the index of the gain that failed, 0 to 3.
	for (const auto& gain : gains)
		EXPECT_EQ(AnswerTo(Raise([&](SaveConflict& c) { gain(*c.remoteData); })), "none") << &gain - gains;
	Close(MenuNames::Lobby);
	WaitForText("Two logbooks");
}

TEST_F(Conflicts, InTheLobbyNoSaveOfAnotherAccountWins)
{
	BootToMainMenu();
	Open(MenuNames::Lobby);
	const SaveConflict conflict = Raise([](SaveConflict& c) { c.localData->miscId = "somebody else"; });
	EXPECT_EQ(AnswerTo(conflict), "none");

	// Once the lobby is closed, the cloud's save is taken without a question, and the game goes
	// back to the title.
	Close(MenuNames::Lobby);
	WaitForScreen(MenuNames::Title);
	EXPECT_EQ(AnswerTo(conflict), "cloud");
}

TEST_F(Conflicts, ANewerGamesSaveInTheCloudIsNeverReplaced)
{
	const SentEvents sent;
	BootToMainMenu();
	Open(MenuNames::Lobby);
	const SaveConflict conflict = Raise([](SaveConflict& c) { c.remoteData->savedByGameVersion = DottedVersion{{99, 0}}; });
	EXPECT_FALSE(MenuPopups::IsPopupActive());

	Close(MenuNames::Lobby);
	WaitForText("saved by a newer version");
	// The message must come back when its popup is lost, because the conflict is still unanswered.
	MenuPopups::ActivePopup()->Object().Destroy();
	WaitForText("saved by a newer version");
	EXPECT_EQ(AnswerTo(conflict), "none");
	EXPECT_EQ(sent.Named("dataversionmissm").at(0)["source"], "conflict");
}
