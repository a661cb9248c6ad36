/*
 * Shows the opening video in a scene of its own and lets the player cut it short. Run loads the
 * scene, waits for Play to say whether the video was shown, fades it if so, and unloads the scene.
 * Clicks and keys take one path: QMSplashScreen turns a key into a click on the skip button, and
 * Play listens to that button.
 */
#include "app/splash/splash_screen.h"

#include "app/splash/video_player.h"
#include "audio/audio_settings.h"
#include "common/assets/resource_loader.h"
#include "engine/input/input.h"
#include "menus/startup/quit_popup.h"
#include "settings/application.h"

namespace {

constexpr float kFadeSeconds = 0.3f;

// The click that started the program must not skip it.
constexpr float kUnskippableSeconds = 0.3f;

Task<> FadeOut(Ref<VideoPlayer> video)
{
	// The video is tested again after each frame, as it may go while the fade waits. Halfway, at
	// 0.15 of 0.3 seconds, the share is 0.5: half the opacity and half the volume that the player
	// has set.
	for (float counter = 0; video && counter < kFadeSeconds; co_await NextFrame()) {
		counter += Clock::DeltaTime();
		const float share = std::clamp(1 - counter / kFadeSeconds, 0.0f, 1.0f);
		video->SetAlpha(share);
		video->SetSound(Audio::SoundVolume.Get() * share, Audio::SoundMuted.Get());
	}
}

// True when the video was shown, to its end or until it was skipped.
Task<bool> Play(VideoPlayer& video)
{
	const TaskCompletionSource<bool> shown;
	const auto start = [&video] {
		video.SetSound(Audio::SoundVolume.Get(), Audio::SoundMuted.Get());
		video.Play();
	};
	// The listeners must be in place before Prepare, which may report its end or an error inside
	// the call.
	video.Listen(video.onPrepared, start);
	video.Listen(video.onEnd, [shown] { shown.SetResult(true); });
	video.Listen(video.onError, [&video, shown] {
		video.Stop();
		shown.SetResult(false);
	});
	if (Button* skip = video.Object().GetComponent<Button>()) {
		video.Listen(skip->onClick, [&video, shown] {
			// Time counts from the start of the film, so a click at 0.2 seconds is ignored and one
			// at 0.4 ends the wait.
			if (video.IsPlaying() && video.Time() > kUnskippableSeconds)
				shown.SetResult(true);
		});
	}

	if (video.url.empty())
		video.onError("invalid video path");
	else if (video.IsPrepared())
		start();
	else
		video.Prepare();
	return shown.GetTask();
}

} // namespace

Task<> QMSplashScreenManager::Run(std::function<void()> onSceneLoaded)
{
	const Ref<Scene> scene = co_await ResourceLoader::LoadSceneAsync("QMSplashScreen", LoadMode::Additive);
	co_await NextFrame();
	if (onSceneLoaded)
		onSceneLoaded();

	const Ref<VideoPlayer> video = scene->Find<VideoPlayer>();
	if (video && co_await Play(*video))
		co_await FadeOut(video);
	co_await ResourceLoader::UnloadSceneAsync(scene);
}

void QMSplashScreen::OnUpdate()
{
	// Returns at once, so that the same press does not also skip the video.
	if (QMApplication::Current().IsAndroid && Input::WasPressed(Key::Escape))
		return QuitPopup::CloseGame();

	Button* skip = Object().FindBelow<Button>();
	if (skip &&
		std::ranges::any_of(std::array{Key::Escape, Key::Enter, Key::Space}, [](Key key) { return Input::WasPressed(key); }))
		skip->Click();
}

REGISTER_KINDS(QMSplashScreen);
