/*
 * Ties pairs of subscribe and unsubscribe actions to the life of a scene object. The static
 * functions store them in the object's listener, whose lifecycle methods run each list in the
 * order of adding.
 */
#include "spare/tools/message_listener.h"

#include "engine/core/frame_loop.h"

#include <utility>

REGISTER_KINDS(MessageListener);

namespace {

// By value, because an action may add another.
void RunAll(std::vector<MessageListener::Action> actions)
{
	for (const auto& action : actions)
		action();
}

} // namespace

void MessageListener::ListenWhileAlive(SceneObject& object, const Action& subscribe, Action unsubscribe)
{
	subscribe();
	GetComponentOrAdd<MessageListener>(object).onDestroyActions.push_back(std::move(unsubscribe));
}

void MessageListener::ListenWhileActive(SceneObject& object, Action subscribe, Action unsubscribe)
{
	// A listener that does not run yet subscribes when it is enabled.
	MessageListener& listener = GetComponentOrAdd<MessageListener>(object);
	// A listener that already runs has passed its OnEnable, and would miss this action until the
	// next one.
	if (listener.IsRunning())
		subscribe();
	listener.onEnableActions.push_back(std::move(subscribe));
	listener.onDisableActions.push_back(std::move(unsubscribe));
}

MessageListener::~MessageListener()
{
	FrameLoop::Guarded([this] { RunAll(onDestroyActions); });
}

void MessageListener::OnEnable()
{
	RunAll(onEnableActions);
}

void MessageListener::OnDisable()
{
	RunAll(onDisableActions);
}

void MessageListener::OnDestroy()
{
	onEnableActions.clear();
	onDisableActions.clear();
	// Taking the list out leaves it empty, so the destructor doesn't run the same actions again.
	RunAll(std::exchange(onDestroyActions, {}));
}
