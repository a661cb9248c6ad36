#pragma once

#include "engine/core/event.h"
#include "engine/scene/ref.h"

class SceneObject;

// A piece of behaviour on an object. A kind of component lists its FIELDS, overrides the hooks it needs and
// is made known to scene files by REGISTER_KINDS. What a hook throws is logged, and the frame goes on.
class Component : public Record, public Entity {
public:
	// Stays usable, as a destroyed object, after the component was destroyed.
	SceneObject& Object() const { return *object; }

	// The component's own switch.
	bool IsEnabled() const { return enabled; }
	void SetEnabled(bool value);

	// Between OnEnable and OnDisable: enabled, on an object that is active in the hierarchy.
	bool IsRunning() const { return running; }

	// Removes this component alone, at once.
	void Destroy();

	// Hears the event for as long as this component exists. The callback may be a member function, and may
	// leave out all of the event's arguments:
	//     Listen(closeButton->onClick, &Shop::Close);
	template <class... Args, class Callback>
	ListenerId Listen(Event<Args...>& event, Callback callback);

protected:
	// Runs once, when the object is first active; that may be inside AddComponent or Instantiate. Parents come
	// before children, and all references are bound by then.
	virtual void OnCreate() {}
	virtual void OnEnable() {}

	// Runs once, before the first update.
	virtual void OnStart() {}

	// Every frame while running, in order of creation.
	virtual void OnUpdate() {}
	virtual void OnLateUpdate() {}

	virtual void OnDisable() {}

	// Only for a component whose OnCreate has run.
	virtual void OnDestroy() {}

	// These reach every created component on an active object.
	virtual void OnApplicationFocus(bool /*focused*/) {}
	virtual void OnApplicationPause(bool /*paused*/) {}
	virtual void OnApplicationQuit() {}
	virtual void OnLowMemory() {}

private:
	friend class LifeCycle;
	friend class SceneObject;

	template <class Owner, class Method>
	Owner& OwnerOf(Method Owner::*)
	{
		return static_cast<Owner&>(*this);
	}

	std::shared_ptr<SceneObject> object;
	Kinds::Factory factory = nullptr;
	bool enabled = true;
	bool created = false;
	bool started = false;
	bool running = false;
};

template <class... Args, class Callback>
ListenerId Component::Listen(Event<Args...>& event, Callback callback)
{
	if constexpr (std::is_member_function_pointer_v<Callback>) {
		return Listen(event, std::bind_front(callback, &OwnerOf(callback)));
	} else {
		// The event may end before the component does, so the listener leaves when it is next called.
		auto id = std::make_shared<ListenerId>();
		return *id = event.Add([&event, id, self = AnyRef(this), callback = std::move(callback)](Args... args) mutable {
			if (!self.GetEntity())
				event.Remove(*id);
			else if constexpr (std::is_invocable_v<Callback&, Args&...>)
				callback(args...);
			else
				callback();
		});
	}
}
