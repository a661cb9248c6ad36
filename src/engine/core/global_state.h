#pragma once

// Process-wide state says here how it returns to its start, so that every test begins alike:
//     const GlobalState reset([] { channels.clear(); });
// The game's own restart does not use this.
class GlobalState {
public:
	// The order in which ResetAll goes: what may still run code first, what that code uses last.
	enum class Stage { Objects, Tasks, Services, Foundation };

	explicit GlobalState(void (*reset)(), Stage stage = Stage::Services);

	static void ResetAll();
};
