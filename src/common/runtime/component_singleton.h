#pragma once

#include "engine/scene/scene_object.h"

namespace ComponentSingletonUtility {

// Set by the first singleton that hears of the end, for all of them.
extern bool applicationIsQuitting;

// An empty object, named after the type, that no scene load unloads.
SceneObject& CreateHost(const std::type_info& type);

} // namespace ComponentSingletonUtility

// The base of a component of which there is one: class Weather : public ComponentSingleton<Weather>.
// One that a scene brings becomes the singleton if there is none yet, and ends with its scene.
template <class T>
class ComponentSingleton : public Component {
public:
	// Made when needed. Null once the application has begun to quit.
	static T* Instance()
	{
		if (ComponentSingletonUtility::applicationIsQuitting)
			return nullptr;
		if (!instance)
			instance = ComponentSingletonUtility::CreateHost(typeid(T)).AddComponent<T>();
		return instance;
	}

protected:
	// A second one destroys itself. An override calls this first, and goes on only if it still Exists().
	void OnCreate() override
	{
		if (instance)
			Destroy();
		else
			instance = static_cast<T*>(this);
	}

	void OnApplicationQuit() override { ComponentSingletonUtility::applicationIsQuitting = true; }

private:
	static inline Ref<T> instance;
};

// Runs routines for code that has no object of its own.
class RoutineRunner : public ComponentSingleton<RoutineRunner> {
public:
	// Starts at once, unless the application is quitting. The function is kept until its task has ended, so it may be
	// a coroutine lambda with captures. A failure is logged as an exception.
	static void Run(std::function<Task<>()> routine);

	int nActiveRoutines = 0;

private:
	Task<> RunCounted(std::function<Task<>()> routine);
};
