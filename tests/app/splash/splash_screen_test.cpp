/*
 * Runs the splash screen and measures how soon it ends: after the whole video, shortly after a
 * click or key, or almost at once when the video cannot be played. Start leaves the task in run,
 * and TimeToEnd waits for it and checks that the scene is gone, so the tests call it before they
 * start another.
 */
#include "app/splash/splash_screen.h"

#include "app/splash/video_player.h"
#include "audio/audio_settings.h"
#include "settings/application.h"
#include "support/display/fixture.h"

namespace {

class Splash : public DisplayTest {
protected:
	void Start(std::function<void()> onSceneLoaded = {})
	{
		run = QMSplashScreenManager::Run(std::move(onSceneLoaded));
		Step(3);
	}

	// In seconds from now.
	double TimeToEnd()
	{
		const double start = Clock::RealTime();
		EXPECT_TRUE(player.Await([&] { return run.IsDone(); }, 10s));
		run.Result();
		EXPECT_EQ(Scenes::FindLoaded("QMSplashScreen"), nullptr);
		return Clock::RealTime() - start;
	}

	static AnimationPlayer& Video() { return Find<AnimationPlayer>("video"); }

	Task<> run;
};

} // namespace

TEST_F(Splash, PlaysToItsEndAtThePlayersVolumeAndIgnoresAnEarlyClick)
{
	Audio::SoundMuted.Set(true);
	Audio::SoundVolume.Set(0.25f);
	Start();
	Click("video");
	EXPECT_TRUE(Video().speaker->IsPlaying() && Video().speaker->mute);
	EXPECT_EQ(Video().speaker->volume, 0.25f);

	// The end is due 0.3 seconds after the rest of the video. Had the early click counted, it
	// would come far sooner.
	const double left = Video().seconds - Video().Time();
	EXPECT_NEAR(TimeToEnd(), left + 0.3, 0.1);
}

TEST_F(Splash, AClickOrAKeyFadesItOut)
{
	for (const auto& skip :
		std::vector<std::function<void()>>{[&] { Click("video"); }, [&] { player.PressKeys({Key::Escape}); }}) {
		Start();
		// A skip in the first frames is ignored, so this waits until one counts.
		Wait(500ms);
		skip();
		Step(6);
		EXPECT_NEAR(Video().screen->alpha, 0.55, 0.2);
		EXPECT_FLOAT_EQ(Video().speaker->volume, Video().screen->alpha * Audio::SoundVolume.Get());
		// A second skip during the fade must not start it over, so less than 0.25 seconds may
		// remain.
		skip();
		EXPECT_LT(TimeToEnd(), 0.25);
	}
	EXPECT_FALSE(application.ExitCode());

	QMApplication::Current().SwitchToMobile();
	Start();
	player.PressKeys({Key::Escape});
	// On a phone Escape leaves the application, while on the desktop it only skips the video.
	EXPECT_EQ(application.ExitCode(), 0);
}

TEST_F(Splash, AVideoThatCannotBePlayedIsPassedOver)
{
	// The plus turns each lambda into a plain function pointer, which gives the list a single
	// type.
	for (const auto spoil : {+[] { Video().url = ""; }, +[] { Video().url = "startup/lost"; }, +[] { Video().Destroy(); }}) {
		Start(spoil);
		EXPECT_LT(TimeToEnd(), 0.1);
	}
}
