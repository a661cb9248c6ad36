#pragma once

#include "common/basics/messaging.h"
#include "engine/scene/scene_object.h"

// Runs actions when its object is enabled, disabled and destroyed. It is added to an object by the functions below.
class MessageListener : public Component {
public:
	using Action = std::function<void()>;

	static void ListenWhileAlive(SceneObject& object, const Action& subscribe, Action unsubscribe);
	static void ListenWhileActive(SceneObject& object, Action subscribe, Action unsubscribe);

	// An object that was never active is not told of its destruction, so its actions run here.
	~MessageListener() override;

protected:
	void OnEnable() override;
	void OnDisable() override;
	void OnDestroy() override;

private:
	std::vector<Action> onEnableActions;
	std::vector<Action> onDisableActions;
	std::vector<Action> onDestroyActions;
};

// ListenWhileAlive<CardCrafted>(Object(), {this, &Collection::OnCardCrafted});
template <class M>
void ListenWhileAlive(SceneObject& object, typename M::Callback callback)
{
	callback.TieTo(object);
	Messaging<M>::Register(std::move(callback));
}

// The callback is registered exactly while the object is active in the hierarchy.
template <class M>
void ListenWhileActive(SceneObject& object, typename M::Callback callback)
{
	MessageListener::ListenWhileActive(
		object, [callback] { Messaging<M>::Register(callback); }, [callback] { Messaging<M>::Unregister(callback); });
}
