/*
 * Plays a short film from a scene template and reports it through the callbacks of a rewarded
 * video service; the reward hangs on onWatched, and onClosed follows however the screening ends.
 */
#include "menus/store/harbour_cinema.h"

#include "audio/audio.h"
#include "common/random/random.h"
#include "engine/input/input.h"
#include "engine/scene/templates.h"
#include "user/game.h"

REGISTER_KINDS(CinemaScreening);

void CinemaScreening::OnCreate()
{
	Listen(skipButton->onClick, &CinemaScreening::End);
	Listen(leaveButton->onClick, [this] { Object().Destroy(); });
	// Undone in OnDestroy, which the buttons, Escape and the end of the film all lead to.
	Audio::MuteMusicDuringAd(true);
	Audio::Play("UIWooshShort");
	reels.at(GlobalRandom().Next(int(reels.size())))->SetActive(true);
	Play();
}

void CinemaScreening::OnUpdate()
{
	if (Input::WasPressed(Key::Escape))
		Object().Destroy();
}

void CinemaScreening::OnDestroy()
{
	Audio::MuteMusicDuringAd(false);
	onClosed();
}

Task<> CinemaScreening::Play()
{
	// The player may have left during the wait, and then there must be no reward.
	co_await Delay(FromSeconds(seconds));
	if (Exists())
		End();
}

void CinemaScreening::End()
{
	onWatched();
	Object().Destroy();
}

HarbourCinema::~HarbourCinema()
{
	if (!screening)
		return;
	// The handlers hold a bare pointer to this object, so a screening that outlives it must lose
	// them.
	screening->onWatched.Clear();
	screening->onClosed.Clear();
}

void HarbourCinema::Start(const AdAccount& ownAccount, const std::string&)
{
	account = ownAccount;
	onStarted(true);
}

void HarbourCinema::LoadAd()
{
	isReady = Templates::CanLoad("store/cinema");
	onLoaded(isReady);
}

void HarbourCinema::ShowAd()
try {
	screening = Templates::Instantiate("store/cinema", &Game::Instance()->Object()).GetComponent<CinemaScreening>();
	screening->onWatched.Add([this] { onRewarded({.adUnitName = account.adUnitId, .adNetwork = "HarbourCinema"}); });
	screening->onClosed.Add([this] { onClosed(); });
} catch (const std::exception& error) {
	onDisplayFailed(0, error.what());
}
