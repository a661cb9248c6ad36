/*
 * Holds the untemplated half of the singleton base, and runs routines as a member of one such
 * singleton, which is made by the first Run. While the application quits there is no runner, so a
 * routine passed to Run is dropped unstarted.
 */
#include "common/runtime/component_singleton.h"

#include "engine/core/global_state.h"
#include "engine/core/log.h"
#include "engine/core/type_name.h"

REGISTER_KINDS(RoutineRunner);

bool ComponentSingletonUtility::applicationIsQuitting = false;

namespace {

const GlobalState reset([] { ComponentSingletonUtility::applicationIsQuitting = false; });

} // namespace

SceneObject& ComponentSingletonUtility::CreateHost(const std::type_info& type)
{
	SceneObject& host = SceneObject::Create(SimpleTypeName(type) + "_Singleton_DDOL");
	host.KeepAcrossScenes();
	return host;
}

void RoutineRunner::Run(std::function<Task<>()> routine)
{
	if (RoutineRunner* runner = Instance())
		runner->RunCounted(std::move(routine));
}

Task<> RoutineRunner::RunCounted(std::function<Task<>()> routine)
{
	nActiveRoutines++;
	try {
		co_await routine();
	} catch (const TaskCancelled&) {
		// An ordinary way for a routine to end.
	} catch (...) {
		EngineLog::Unhandled(std::current_exception());
	}
	// Reached after a failure or a cancellation too, since the catches above swallow both.
	nActiveRoutines--;
}
