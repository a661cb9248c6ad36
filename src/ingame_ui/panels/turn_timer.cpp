/*
 * Drives the turn clock and the damage figures from numbers the caller hands in. StartTurn stores
 * whose turn it is, and ShowTime reads that to decide on the countdown and its sounds, so
 * StartTurn has to come first. The ring follows each call of ShowTime, while texts and sounds
 * change only with the whole second.
 */
#include "ingame_ui/panels/turn_timer.h"

#include "audio/audio.h"
#include "common/localisation/localization_manager.h"

namespace {

constexpr int kWarningSeconds = 30;
constexpr int kCountdownSeconds = 10;
constexpr float kLongestTime = 3600;

// -1 for no time at all, whatever a server may send for that.
int WholeSeconds(float seconds)
{
	// Rounds up, so 9.2 gives 10, and 0 appears only once nothing is left. NaN fails both
	// comparisons and becomes -1, and the upper bound keeps the cast within what an int holds.
	return seconds > -1 && seconds < kLongestTime ? static_cast<int>(std::ceil(seconds)) : -1;
}

void ShowDamage(SceneObject& indicator, Text& text, int damage)
{
	indicator.SetActive(damage > 0);
	text.SetText(std::to_string(damage));
}

} // namespace

void TurnTimer::StartTurn(bool isOwnTurn)
{
	ownTurn = isOwnTurn;
	turnOwnerText->SetText(LocalizationManager::Instance().GetText(ownTurn ? "YourTurn" : "OpponentsTurn"));
	playerTurnTimerAnimator->Object().SetActive(true);
	playerTurnTimerAnimator->SetBool("OwnTurn", ownTurn);
	playerTurnTimerAnimator->SetTrigger("NewTurn");
}

void TurnTimer::ShowTime(float secondsLeft, bool hasEndedTurn)
{
	const int seconds = WholeSeconds(secondsLeft);
	const bool countsDown = ownTurn && !hasEndedTurn && seconds > 0 && seconds <= kCountdownSeconds;
	countdown->Object().SetActive(countsDown);
	// Uses the unrounded time to shrink smoothly: with 4.5 left the ring is at 0.45 while the text
	// says 5.
	countdownRing->fillAmount = countsDown ? secondsLeft / kCountdownSeconds : 0;
	playerTurnTimerAnimator->Object().SetActive(!hasEndedTurn);
	// shownSeconds starts empty, which equals no number, so the first call gets through. Later
	// calls within the same second stop here, or each would tick again.
	if (hasEndedTurn || std::exchange(shownSeconds, seconds) == seconds)
		return;

	playerTurnTimerTxt->SetText(seconds < 0 ? "-" : FormatValue(TimeSpan(std::chrono::seconds(seconds)), "m\\:ss"));
	playerTurnTimerAnimator->SetBool("Untimed", seconds < 0);
	if (seconds >= 0)
		SetWarnings(seconds);
	if (ownTurn && seconds == kWarningSeconds)
		Audio::Play("TimerWarning");
	if (countsDown) {
		countdownText->SetText(std::to_string(seconds));
		countdown->SetTrigger("Tick");
		Audio::Play("TimerTick");
	}
}

void TurnTimer::SetWarnings(int seconds)
{
	// At 8 both bools are true; 0 clears both, which is what Stop relies on.
	playerTurnTimerAnimator->SetBool("30Seconds", seconds > 0 && seconds <= kWarningSeconds);
	playerTurnTimerAnimator->SetBool("10Seconds", seconds > 0 && seconds <= kCountdownSeconds);
}

void TurnTimer::Stop()
{
	SetWarnings(0);
	playerTurnTimerAnimator->Object().SetActive(false);
	countdown->Object().SetActive(false);
}

void DamageIndicators::Show(int incoming, int outgoing)
{
	ShowDamage(*incomingDamageIndicator, *incomingDamageText, incoming);
	ShowDamage(*outgoingDamageIndicator, *outgoingDamageText, outgoing);
}

REGISTER_KINDS(TurnTimer, DamageIndicators);
