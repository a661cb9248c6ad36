/*
 * Starts the whole game against a simulated server and follows it to the title screen or to the
 * point where it must stop. The tests cover a restart, a server that is offline or silent,
 * required and suggested updates, and errors before and after the settings have loaded. The calls
 * recorded on the wire show how far a start got: as long as no settings were requested, it is
 * still held at the update check.
 */
#include "app/startup_settings.h"
#include "app/zuv_game.h"
#include "common/basics/task_extensions.h"
#include "engine/system/device.h"
#include "menus/framework/menu_names.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "settings/game_time.h"
#include "support/game/game_test.h"
#include "support/game/sent_events.h"

#include <gmock/gmock.h>

using testing::AllOf;
using testing::HasSubstr;

namespace {

constexpr const char* kUpdateDocument = "appdocs/21/appdocs/UpdateSettings";
constexpr const char* kCannotBeReached = "The harbour cannot be reached";

class Boot : public GameTest {
protected:
	// Builds the server's update document, with the rule's name as key: "RequiredVersion" gives
	// {"Default": {"RequiredVersion": "99.0"}, ...}. The two page addresses stand beside
	// "Default", not inside it.
	void ServeUpdate(const std::string& rule)
	{
		const std::string pages = R"("DefaultUrl": "https://shop.example/zuv", "InfoUrl": "https://news.example/")";
		wire->Answer(kUpdateDocument, {.status = 200, .body = "{\"Default\": {\"" + rule + "\": \"99.0\"}, " + pages + "}"});
	}

	// Compares only the beginning of the path, so whatever follows it does not matter.
	int SettingsRequests() const
	{
		return std::ranges::count_if(wire->calls, [](const auto& call) { return call.path.starts_with("qmapi/skusettings"); });
	}
};

Task<> FailLater()
{
	// Waits a frame first, so the error is thrown after RunAsync has returned to its caller.
	co_await NextFrame();
	throw std::runtime_error("The rope snapped");
}

} // namespace

TEST_F(Boot, ReachesTheTitleWithClockAndAnalyticsRunningAndRepeatsLittleOnARestart)
{
	// Puts the services' clock five hours ahead, so the check of OnlineTime below passes only if
	// the game follows the server's time.
	servicesAhead = 5h;
	StartupSettings::Current().showsSplash = true;
	int splashes = 0;
	// The listener changes a local variable, so it is removed again before the test ends.
	const ListenerId counting = Scenes::onLoaded.Add([&](Scene& scene) {
		if (scene.name != "QMSplashScreen")
			return;
		++splashes;
		EXPECT_TRUE(IsShown("waitingSign")) << "it covers the title's picture until then";
	});
	const SentEvents sent;
	BootToTitle();
	Wait(10s);

	EXPECT_LT(std::chrono::abs(ZuvTimeUtil::OnlineTime() - Services().Now()), 1s);
	EXPECT_EQ(wire->calls.front().request.headers.Get("User-Agent"), QMApplication::UserAgent());
	EXPECT_EQ(sent.CountOf("ftue_first_open"), 1);
	EXPECT_FALSE(IsShown("initialCamera"));

	Game::Instance()->RestartGameAsync();
	// The old game is gone as soon as the call returns; the new one is awaited through its title
	// screen.
	EXPECT_EQ(Game::Instance(), nullptr);
	WaitForScreen(MenuNames::Title);
	// A restart asks for the update document again, while the settings and the splash screen are
	// not repeated.
	EXPECT_EQ(wire->CountOf(kUpdateDocument), 2);
	EXPECT_EQ(SettingsRequests(), 1);
	EXPECT_EQ(splashes, 1);
	Scenes::onLoaded.Remove(counting);

	QuitGame();
	const SentEvents sentInNextRun;
	BootToTitle();
	// The first opening was recorded in the run before, so a second run on the same data reports
	// the title screen but no first opening.
	EXPECT_EQ(sentInNextRun.CountOf("ftue_first_open"), 0);
	EXPECT_EQ(sentInNextRun.CountOf("ftue_title_screen"), 1);
}

TEST_F(Boot, SaysThatTheServerIsDownAsksSparinglyAndGoesOnWhenItIsBack)
{
	const LogCapture log;
	wire->offline = true;
	StartGame();
	WaitForText(kCannotBeReached);
	PressKey(Key::Escape);
	EXPECT_TRUE(IsShown("quitBtn"));
	Wait(60s);
	EXPECT_TRUE(IsOnScreen(MenuNames::InitialLoadingUI));
	// Fewer than 30 calls in over a minute means that retries are on average more than two seconds
	// apart.
	EXPECT_LT(wire->calls.size(), 30);

	wire->offline = false;
	WaitForScreen(MenuNames::Title);
	EXPECT_EQ(log.Count("GAME CRASHED"), 0);
	EXPECT_FALSE(application.ExitCode());
}

TEST_F(Boot, AServerThatNeverAnswersIsNoSilentHang)
{
	const LogCapture log;
	// These requests are accepted but not answered, so no error arrives, and the game has to
	// notice the silence by itself.
	wire->Hold("utility/time");
	wire->Hold(kUpdateDocument);
	StartGame();
	Wait(4s);
	EXPECT_TRUE(IsShown("waitingSign"));
	// That makes 5.5 seconds in all. The message has to appear while both requests are still held.
	Wait(1500ms);
	EXPECT_TRUE(IsOnScreen(MenuNames::InitialLoadingUI));
	WaitForText(kCannotBeReached);

	wire->Release();
	WaitForScreen(MenuNames::Title);
}

TEST_F(Boot, ARequiredUpdateEndsTheStart)
{
	ServeUpdate("RequiredVersion");
	StartGame();
	Press("forceUpdateNowBtn");
	EXPECT_EQ(application.LastOpenedUrl(), "https://shop.example/zuv");
	Press("forceUpdateInfoBtn");
	EXPECT_EQ(application.LastOpenedUrl(), "https://news.example/");

	// Ten seconds are ample for a start to go on; no settings requested and no player service show
	// that it stopped here.
	Wait(10s);
	EXPECT_FALSE(IsShown("forceUpdateDismissBtn"));
	EXPECT_TRUE(IsOnScreen(MenuNames::InitialLoadingUI));
	EXPECT_EQ(SettingsRequests(), 0);
	EXPECT_EQ(Game::PlayerService(), nullptr);
	Press("quitBtn");
	EXPECT_EQ(application.ExitCode(), 0);
}

TEST_F(Boot, AnUpdateWithoutAPageShowsNoButtonForIt)
{
	wire->Answer(kUpdateDocument, {.status = 200, .body = R"({"Default": {"RequiredVersion": "99.0"}, "InfoUrl": ""})"});
	StartGame();
	// The panel has to be up before missing buttons mean anything.
	WaitUntil([] { return IsShown("quitBtn"); });
	EXPECT_FALSE(IsShown("forceUpdateNowBtn") || IsShown("forceUpdateInfoBtn"));
}

TEST_F(Boot, ASuggestedUpdateWaitsUntilItIsDismissed)
{
	ServeUpdate("SuggestedVersion");
	StartGame();
	// Opening the shop page does not count as an answer: the start goes on only after the
	// dismissal.
	Press("forceUpdateNowBtn");
	Wait(10s);
	EXPECT_EQ(SettingsRequests(), 0);

	Press("forceUpdateDismissBtn");
	EXPECT_FALSE(IsShown("forceUpdatePanel"));
	WaitForScreen(MenuNames::Title);
}

TEST_F(Boot, AnUnhandledErrorIsReportedOnceAndTheGameGoesOn)
{
	BootToTitle();
	// Signed in first, so that the report has an account id to contain.
	SignIn(SignUp());
	{
		const LogCapture log;
		// Two tasks fail in the same way, but the crash is logged once.
		for (int time = 0; time < 2; ++time)
			TaskExtensions::RunAsync(FailLater(), TaskExceptionHandling::Throw);
		// The tasks fail only after a frame has passed, so the frames must run while the log is
		// still being captured.
		Step(2);
		EXPECT_EQ(log.Count("GAME CRASHED"), 1);
	}
	EXPECT_THAT(Clipboard::Get(),
		AllOf(HasSubstr("The rope snapped"), HasSubstr("Build Number: 1922"), HasSubstr("Vessa ID: " + account.id)));
	EXPECT_FALSE(application.ExitCode());
	PlayToMainMenu();
}

TEST_F(Boot, AFailureBeforeTheSettingsAreThereEndsTheProgram)
{
	const LogCapture log;
	// Starting as a dedicated server makes the start fail in this setup. Unlike the error after
	// the title screen, it ends the program, with exit code 1.
	QMApplication::Current().IsDedicatedServer = true;
	StartGame();
	Step(2);
	EXPECT_EQ(log.Count("GAME CRASHED"), 1);
	EXPECT_EQ(application.ExitCode(), 1);
}
