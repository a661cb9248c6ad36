/*
 * Runs a frame by calling the life-cycle phases in order between the begin and end of the
 * underlying frame loop, passes application events on to the components, and keeps the last
 * reported focus.
 */
#include "engine/scene/scene_loop.h"

#include "engine/core/global_state.h"
#include "engine/scene/life_cycle.h"

namespace {

bool hasFocus = true;
const GlobalState state([] { hasFocus = true; });

} // namespace

void SceneLoop::Step(TimeSpan frameTime, const std::function<void()>& input, const std::function<void()>& draw)
{
	FrameLoop::Begin(frameTime, input);

	// Starts run twice, so that nothing made during the updates is drawn before it has started.
	for (const auto phase : {LifeCycle::Start, LifeCycle::Update, LifeCycle::Start, LifeCycle::LateUpdate}) {
		phase();
		// Follows every phase, so ready work runs before the next phase begins.
		FrameLoop::RunReady();
	}

	if (draw)
		FrameLoop::Guarded(draw);
	FrameLoop::End();
	LifeCycle::FreeDestroyed();
}

void SceneLoop::NotifyFocus(bool focused)
{
	// Stored first, so that a component asking HasFocus while being told gets the new value.
	hasFocus = focused;
	LifeCycle::NotifyFocus(focused);
}

bool SceneLoop::HasFocus()
{
	return hasFocus;
}

void SceneLoop::NotifyPause(bool paused)
{
	LifeCycle::NotifyPause(paused);
}

void SceneLoop::NotifyLowMemory()
{
	LifeCycle::NotifyLowMemory();
}

void SceneLoop::Quit()
{
	LifeCycle::NotifyQuit();
	DestroyAllScenes();
}
