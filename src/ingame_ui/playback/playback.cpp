#include "ingame_ui/playback/playback.h"

#include "engine/core/global_state.h"
#include "ingame_ui/screen/in_game_ui.h"

#include <array>
#include <limits>

namespace {

Playback::Step& StepOf(SimEventType type)
{
	static std::array<Playback::Step, 256> steps = {};
	return steps[static_cast<uint8_t>(type)];
}

double pauseEnd = 0;
const GlobalState kPause([] { pauseEnd = 0; });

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
	while (pauseEnd - Clock::Time() > LeadOf(event->Type()))
		co_await NextFrame();
	if (screen.Exists())
		co_await StepOf(event->Type())(*event, screen);
}

bool Playback::IsRegistered(SimEventType type)
{
	return StepOf(type) != nullptr;
}

void Playback::BeginPause(int milliseconds)
{
	pauseEnd = std::max(pauseEnd, Clock::Time() + milliseconds / 1000.0);
}

void Playback::EndPause()
{
	pauseEnd = 0;
}

bool Playback::IsPausing()
{
	return Clock::Time() < pauseEnd;
}

void Playback::Register(SimEventType type, Step step)
{
	StepOf(type) = step;
}
