#include "ingame_ui/playback/playback.h"

#include <array>

namespace {

Playback::Step& StepOf(SimEventType type)
{
	static std::array<Playback::Step, 256> steps = {};
	return steps[static_cast<uint8_t>(type)];
}

} // namespace

Task<> Playback::Play(SimEventPtr event, InGameUI& screen)
{
	if (!IsRegistered(event->Type()))
		throw std::logic_error("Nothing plays " + ToString(*event));
	co_await StepOf(event->Type())(*event, screen);
}

bool Playback::IsRegistered(SimEventType type)
{
	return StepOf(type) != nullptr;
}

void Playback::Register(SimEventType type, Step step)
{
	StepOf(type) = step;
}
