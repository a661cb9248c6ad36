/*
 * Checks what becomes of progress when the player quits, logs out, restarts or loses the session.
 * A typical test changes gameIndex, leaves at once, often with the server made to fail or keep
 * silent, and then looks for the same number after a new start or on a device that has only the
 * cloud to ask. Two tests repeat the leaving one frame later each round, so that no moment of the
 * sequence goes untried, and the last one measures the memory that restarts leave behind.
 */
#include "app/zuv_game.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "engine/system/workers.h"
#include "menus/framework/menu_manager.h"
#include "settings/application.h"
#include "support/game/game_test.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"
#include "vessa/client/local_storage/player_storage_paths.h"

#include <filesystem>
#include <gmock/gmock.h>
#include <malloc.h>

namespace {

// While this path fails, a log out cannot finish its sync and shows kNotBackedUp.
constexpr const char* kUpload = "storage/save/buffer";
constexpr const char* kNotBackedUp = "Not everything is backed up";

class Leaving : public GameTest {
protected:
	// Without a frame between this and what the test does next.
	void MakeProgress()
	{
		// A new account has 0 here, so finding 41 later shows that this very save came through.
		Save().gameIndex = 41;
		Player().SaveAndSync();
	}

	static std::string SaveFolder()
	{
		const Vessa::Client::PlayerStoragePaths paths = {UserFolders::Persistent(), QMApplication::Current().ENVIRONMENT};
		return paths.GetFile("", nullptr);
	}

	void ExpectSignedOut()
	{
		WaitForScreen(MenuNames::Title);
		EXPECT_TRUE(IsShown("logIn"));
	}

	// As a new device finds it, which has nothing but the cloud.
	int ProgressInCloud()
	{
		MoveToDevice("new");
		BootToTitle();
		SignIn(account);
		return Save().gameIndex;
	}
};

} // namespace

TEST_F(Leaving, QuittingWaitsForTheCloud)
{
	BootToMainMenu();
	MakeProgress();
	// Moving to the new device is what ends the running game here. No frame passes after the save,
	// so the 41 is in the cloud only if quitting waited for it.
	EXPECT_EQ(ProgressInCloud(), 41);
}

TEST_F(Leaving, QuittingGivesUpOnASilentServerAndKeepsTheSave)
{
	BootToMainMenu();
	MakeProgress();
	// A held request gets no answer at all, not even an error, so only a time limit of the game's
	// own can end the wait.
	wire->Hold("storage/load");
	const DateTime before = Clock::UtcNow();
	// Runs beside the quit and looks at the screen one second into it. The lambda captures
	// nothing, because the lambda object is gone after this statement while the coroutine still
	// runs.
	const Task<bool> wasCovered = []() -> Task<bool> {
		co_await Delay(1s);
		co_return ShowsText("Backing up your progress");
	}();
	QuitGame();
	EXPECT_LT(Clock::UtcNow() - before, 6s);
	EXPECT_TRUE(wasCovered.Result());

	wire->Release();
	BootToTitle();
	PlayToMainMenu();
	EXPECT_EQ(Save().gameIndex, 41);
}

TEST_F(Leaving, WhatCannotBeSavedIsToldAndQuittingAsksFirst)
{
	// Has to be started before the quit, which returns only when its question is answered. The
	// answer is taken by value so that it lives in the coroutine until it is needed.
	const auto whenAsked = [](std::function<void()> answer) -> Task<> {
		while (!ShowsText("If you quit now"))
			co_await NextFrame();
		co_await Delay(1s);
		answer();
	};
	// Does the asking and saving of a quit and tells whether it may go on, but leaves the game
	// running, so one test can try it three times.
	const auto quit = [this] { return ZuvGame::FlushBeforeQuit(application, ZuvGame::IfUnsaved::Ask); };

	BootToMainMenu();
	Wait(2s);
	const LogCapture log;
	const std::string obstacle = SaveFolder() + "/Profile.temp";
	// A folder under this name keeps a file from being written there, so saving fails until the
	// folder is removed.
	Files::CreateFolder(obstacle);
	MakeProgress();
	WaitForText("Your progress is not saved");
	Press("rightButton");
	// The failure has been told once. Ten more seconds must not bring the message back.
	Wait(10s);
	EXPECT_FALSE(MenuPopups::IsPopupActive());

	whenAsked([] { Find<Button>("leftButton").Click(); });
	EXPECT_TRUE(quit());
	whenAsked([] { MenuPopups::TryClosePopup(); });
	EXPECT_FALSE(quit());
	WaitForScreen(MenuNames::MainMenu);

	std::filesystem::remove(obstacle);
	// No answer is prepared this time, so the quit has to succeed without asking.
	EXPECT_TRUE(quit());
	EXPECT_EQ(ProgressInCloud(), 41);
}

TEST_F(Leaving, LoggingOutSyncsFirstAndHappensOnce)
{
	BootToMainMenu();
	MakeProgress();
	// Instance() becomes empty during the log out, so the object is kept here to ask it for one
	// more restart afterwards.
	const Ref<Game> game = Game::Instance();
	game->LogoutAndRestartGameAsync();
	game->LogoutAndRestartGameAsync();
	WaitUntil([] { return !Game::Instance(); });
	game->RestartGameAsync();
	ExpectSignedOut();
	EXPECT_EQ(wire->CountOf("appdocs/21/appdocs/UpdateSettings"), 2);
	EXPECT_EQ(ProgressInCloud(), 41);
}

TEST_F(Leaving, WhenTheSyncFailsThePlayerMayStayOrTryAgain)
{
	BootToMainMenu();
	// Set before the progress is made, so that no upload can slip through first.
	wire->Fail(kUpload);
	MakeProgress();
	Game::Instance()->LogoutAndRestartGameAsync();
	WaitForText(kNotBackedUp);
	// Escape means staying: the menu comes back and the account is still signed in.
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_EQ(Player().ID(), account.id);

	Game::Instance()->LogoutAndRestartGameAsync();
	// The right button tries again. The first press meets the upload that still fails and brings
	// the message back; the press after Mend gets through.
	Press("rightButton");
	WaitForText(kNotBackedUp);
	wire->Mend();
	Press("rightButton");
	ExpectSignedOut();
	EXPECT_EQ(ProgressInCloud(), 41);
}

TEST_F(Leaving, LoggingOutAnywayKeepsTheProgressForThatAccountAlone)
{
	BootToMainMenu();
	Give({{"Currencies", {{"MagicToken", 777}}}});
	const TestAccount first = account;
	wire->Fail(kUpload);
	MakeProgress();
	Game::Instance()->LogoutAndRestartGameAsync();
	WaitForText(kNotBackedUp);
	// The left button logs out all the same, so the 41 is now kept on this device and not in the
	// cloud.
	Press("leftButton");
	ExpectSignedOut();
	wire->Mend();

	SignIn(SignUp("Next"));
	Player().Setup();
	// The next account on the same device must see neither the 41 nor the 777 tokens of the first.
	EXPECT_EQ(Save().gameIndex, 0);
	EXPECT_EQ(Player().PlayerCurrencyManager->GetCurrency("MagicToken"), 0);
	Game::Instance()->LogoutAndRestartGameAsync();
	WaitUntil([] { return !Game::Instance(); });
	ExpectSignedOut();

	// Taking the kept save back restarts the game, and Play goes on all the same.
	Press("playBtn");
	WaitForScreen(MenuNames::AccountManagement);
	EXPECT_THROW(SignIn(first), TaskCancelled);
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_EQ(Save().gameIndex, 41);
}

TEST_F(Leaving, AnInvalidSessionIsToldOnceAndLogsOut)
{
	BootToMainMenu();
	const auto failure = std::make_exception_ptr(Vessa::InvalidSessionException("url"));
	// Two places learn of the same failure, the popup of a request and the session handler, and
	// only one message may come of it.
	const Task<bool> again = MenuPopups::ShowInternetErrorTryAgainPopup(failure);
	const Task<> other = Game::Instance()->OnInvalidSession();
	WaitForText("You have been signed out");
	// Escape must not close this message, or the press that follows would find no button.
	PressKey(Key::Escape);
	Press("rightButton");
	ExpectSignedOut();
	EXPECT_FALSE(again.Result());
	EXPECT_TRUE(other.Succeeded());
	EXPECT_FALSE(MenuPopups::IsPopupActive());
}

// Each round breaks in one frame later, until the play sequence and the opening of the main menu have been crossed.
TEST_F(Leaving, ARestartInAnyFrameEndsAtAWorkingTitle)
{
	BootToTitle();
	SignIn(SignUp());
	const LogCapture log;
	for (int frames = 0, arrived = false; !arrived; ++frames) {
		SCOPED_TRACE(frames);
		Find<Button>("playBtn").Click();
		Step(frames);
		// Read before the restart, so the loop ends only after a round in which the restart came
		// with the main menu already open.
		arrived = IsOnScreen(MenuNames::MainMenu);
		Game::Instance()->RestartGameAsync();
		WaitForScreen(MenuNames::Title);
		// Gives leftovers of the interrupted sequence time to show up as another screen, an extra
		// scene or a popup.
		Step(20);
		ASSERT_TRUE(IsOnScreen(MenuNames::Title));
		ASSERT_EQ(Scenes::Loaded().size(), 2);
		ASSERT_FALSE(MenuPopups::IsPopupActive());
		ASSERT_LT(frames, 300);
	}
	PlayToMainMenu();
	// However often the first play was cut short, the new account must end with one deck, not with
	// none or a second.
	EXPECT_EQ(Save().savedDecks.size(), 1);

	// A pack whose purchase was cut off is asked for again.
	EXPECT_THAT(log.Messages(LogSeverity::Error), testing::Each(testing::HasSubstr("MAXIMUM_PURCHASE_LIMIT")));
	EXPECT_THAT(log.Messages(LogSeverity::Exception), testing::IsEmpty());
}

TEST_F(Leaving, AQuitInAnyFrameOfALogOutLosesNothing)
{
	BootToMainMenu();
	for (int frames = 0, arrived = false; !arrived; ++frames) {
		SCOPED_TRACE(frames);
		// Differs in each round, 1 in the first and 2 in the next, so a save left over from the
		// round before cannot pass for this one.
		Save().gameIndex = frames + 1;
		Player().SaveAndSync();
		Game::Instance()->LogoutAndRestartGameAsync();
		Step(frames);
		arrived = IsOnScreen(MenuNames::Title);
		MoveToDevice("device" + std::to_string(frames));
		BootToMainMenu();
		ASSERT_EQ(Save().gameIndex, frames + 1);
		ASSERT_LT(frames, 100);
	}
}

TEST_F(Leaving, TwentyRestartsDoNotGrowTheMemory)
{
	const auto bytesAfterRestarts = [&](int count) {
		for (int round = 0; round < count; ++round) {
			// Watches the old player without keeping it alive, so it expires only if nothing else
			// still holds on to it.
			const std::weak_ptr<ZuvPlayer> old = Game::Player();
			Game::Instance()->RestartGameAsync();
			WaitForScreen(MenuNames::Title);
			PlayToMainMenu();
			Wait(2s);
			EXPECT_TRUE(old.expired());
		}

		// The time-outs of answered requests run out, and the test's own notes go.
		Wait(40s);
		Workers().WaitUntilIdle();
		wire->calls.clear();
		// Clearing alone would keep the capacity, which would count as growth.
		wire->calls.shrink_to_fit();
		// Large blocks are mapped on their own and are missing from uordblks, so hblkhd is added.
		return static_cast<int64_t>(mallinfo2().uordblks + mallinfo2().hblkhd);
	};
	BootToMainMenu();
	// The first five restarts fill whatever is filled only once. The limit of 100,000 bytes over
	// the next twenty then allows about 5,000 for each restart.
	const int64_t warm = bytesAfterRestarts(5);
	const int64_t growth = bytesAfterRestarts(20) - warm;
	RecordProperty("bytesOfGrowth", growth);
	EXPECT_LT(growth, 100'000);
}
