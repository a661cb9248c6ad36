#pragma once

// How event records are shown. The records are plain data that the rules link; what each does on the screen is a
// function in a source file of this folder:
//
//     Task<> DoAction(const DelayEvent& event, InGameUI& screen) { ... }
//     REGISTER_PLAYBACK(DelayEvent);
//
// The record and the screen's memory last until the task has ended, so both may be used after a wait. The screen may
// have been closed by then: ask screen.Exists().

#include "engine/core/task.h"
#include "simbridge/events/sim_event.h"

class InGameUI;

namespace Playback {

// A record that shows at once gives a task that is done. Throws std::logic_error for a kind without a playback.
Task<> Play(SimEventPtr event, InGameUI& screen);

bool IsRegistered(SimEventType type);

// The time that a person needs to take in what has just happened. The next record waits for its end, unless it changes
// nothing on the board. Pauses that begin during another pass beside it, and a press on the board ends them all.
void BeginPause(int milliseconds);
void EndPause();
bool IsPausing();

// In every frame in which nothing plays.
void HeedPress();

// Holds up the records that follow, until a press on the board. The second is for the player's own cards: it takes all its time
// whatever the opponent did before.
Task<> Linger(int milliseconds);
Task<> LingerInFull(int milliseconds);

// The opponent's first act of a turn has all the time that it asks for, in pauses and in lingering. Each further one has
// less, and so has what follows up to the opponent's next turn.
void BeginOpponentsTurn();
void BeginOpponentsAct();
double SecondsFor(int milliseconds);

// In this frame. It ends whatever is only there to be taken in.
bool IsBoardPressed();

using Step = Task<> (*)(const ISimEvent&, InGameUI&);
void Register(SimEventType type, Step step);

template <class Overloads, SimEventRecord... Events>
bool RegisterAll()
{
	(Register(Events::kType, [](const ISimEvent& event, InGameUI& screen) { return Overloads{}(*event.As<Events>(), screen); }),
		...);
	return true;
}

} // namespace Playback

// Once in a source file, after the DoAction of each record named.
#define REGISTER_PLAYBACK(...) \
	[[maybe_unused]] static const auto kDoAction = [](const auto& event, InGameUI& screen) -> Task<> { \
		return DoAction(event, screen); \
	}; \
	[[maybe_unused]] static const bool kPlaybackRegistered = Playback::RegisterAll<decltype(kDoAction), __VA_ARGS__>()
