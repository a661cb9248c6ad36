/*
 * Runs the ribbon, one announcement after another, and the plate with the round's number. Announce
 * waits until busyUntil has passed, then sets it anew for its own showing.
 */
#include "ingame_ui/panels/announcer.h"

#include "common/localisation/localization_manager.h"
#include "ingame_ui/playback/playback.h"

namespace {

constexpr int kRibbonMilliseconds = 1000;
constexpr int kPauseMilliseconds = 400;

} // namespace

Task<> Announcer::Announce(std::string locsKey, Tone tone)
{
	co_await UntilFree();
	// The component may have gone during the wait.
	if (!Exists())
		co_return;

	turnText->SetText(LocalizationManager::Instance().GetText(locsKey));
	ribbon->SetInt("Tone", static_cast<int>(tone));
	ribbon->SetTrigger("Show");
	busyUntil = Clock::Time() + Playback::SecondsFor(kRibbonMilliseconds);
	Playback::BeginPause(kPauseMilliseconds);
}

Task<> Announcer::UntilFree() const
{
	// A press on the board cuts the wait short.
	while (Clock::Time() < busyUntil && !Playback::IsBoardPressed())
		co_await NextFrame();
}

void Announcer::ShowRound(int round)
{
	const std::string number = std::to_string(round);
	roundAnimator->Object().SetActive(true);
	if (roundText->GetText() != number)
		roundAnimator->SetTrigger("RoundChange");
	roundText->SetText(number);
}

REGISTER_KINDS(Announcer);
