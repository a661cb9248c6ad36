/*
 * Holds each record back until the current pause allows it, then runs the step registered for its
 * type. Pauses and Linger are shortened by the number of acts the opponent has made, and a press
 * on the board cuts them off. The end of the pause and the act count are shared by all callers.
 */
#include "ingame_ui/playback/playback.h"

#include "engine/core/global_state.h"
#include "ingame_ui/input/input_controller.h"
#include "ingame_ui/screen/in_game_ui.h"

#include <algorithm>
#include <array>
#include <limits>

namespace {

Playback::Step& StepOf(SimEventType type)
{
	// Local to the function, so it is ready whichever source file registers first. The 256 places
	// cover every uint8_t index.
	static std::array<Playback::Step, 256> steps = {};
	return steps[static_cast<uint8_t>(type)];
}

double pauseEnd = 0;
int acts = 0;
const GlobalState kPause([] { pauseEnd = acts = 0; });

constexpr double kHastePerAct = 0.7;
constexpr double kMostHaste = 4;

// How long before the end of a pause a record may play, in seconds.
double LeadOf(SimEventType type)
{
	using enum SimEventType;
	switch (type) {
	case Delay:
	case HoveredOverCard:
	case PlayEmote:
	case EndPlayCard:
	case EndHeroAbility:
		// No remaining pause exceeds infinity, so these records never wait.
		return std::numeric_limits<double>::infinity();

	// The card is read for longer than that before it does anything, and the monkey aims as long before it shoots.
	case StartPlayCard:
		return 0.5;
	case StartMonkeyAttack:
		return 0.2;
	default:
		return 0;
	}
}

} // namespace

Task<> Playback::Play(SimEventPtr event, InGameUI& screen)
{
	if (!IsRegistered(event->Type()))
		throw std::logic_error("Nothing plays " + ToString(*event));
	// Read anew in each frame, so a press or a longer pause takes effect during the wait.
	while (pauseEnd - Clock::Time() > LeadOf(event->Type())) {
		HeedPress();
		co_await NextFrame();
	}
	if (screen.Exists())
		co_await StepOf(event->Type())(*event, screen);
}

bool Playback::IsRegistered(SimEventType type)
{
	return StepOf(type) != nullptr;
}

void Playback::BeginPause(int milliseconds)
{
	pauseEnd = std::max(pauseEnd, Clock::Time() + SecondsFor(milliseconds));
}

void Playback::EndPause()
{
	pauseEnd = 0;
}

bool Playback::IsPausing()
{
	return Clock::Time() < pauseEnd;
}

void Playback::HeedPress()
{
	if (IsPausing() && IsBoardPressed())
		EndPause();
}

Task<> Playback::Linger(int milliseconds)
{
	return LingerInFull(static_cast<int>(1000 * SecondsFor(milliseconds)));
}

Task<> Playback::LingerInFull(int milliseconds)
{
	const double end = Clock::Time() + milliseconds / 1000.0;
	while (Clock::Time() < end && !IsBoardPressed())
		co_await NextFrame();
}

void Playback::BeginOpponentsTurn()
{
	acts = 0;
}

void Playback::BeginOpponentsAct()
{
	++acts;
}

double Playback::SecondsFor(int milliseconds)
{
	// Up to one act gives 1, the second 1.7, the third 2.4. The sixth would give 4.5 and is held
	// at 4, so 1000 ms shrink to 250.
	const double haste = std::min(1 + kHastePerAct * std::max(acts - 1, 0), kMostHaste);
	return milliseconds / 1000.0 / haste;
}

bool Playback::IsBoardPressed()
{
	return InputController::IsInputDownThisFrame() && !InputController::IsPointerOverUIElement(Layers::kInterface);
}

void Playback::Register(SimEventType type, Step step)
{
	StepOf(type) = step;
}
