/*
 * Collects reset functions in a multimap made at first use, since static objects register before
 * main, and runs them in order of stage.
 */
#include "engine/core/global_state.h"

#include <map>

namespace {

std::multimap<GlobalState::Stage, void (*)()>& Resets()
{
	static std::multimap<GlobalState::Stage, void (*)()> resets;
	return resets;
}

} // namespace

GlobalState::GlobalState(void (*reset)(), Stage stage)
{
	Resets().emplace(stage, reset);
}

void GlobalState::ResetAll()
{
	for (const auto& [stage, reset] : Resets())
		reset();
}
