#pragma once

#include "engine/scene/scene.h"

// The inside of the object model: makes, wakes and ends scenes, objects and components, and runs their hooks.
// Any hook may change anything, so every step works on a list taken beforehand and looks again before it acts.
class LifeCycle {
public:
	// A tree is built apart from every scene, where no hook runs, and then placed.
	static SceneObject& NewObject(std::string name, SceneObject* parent);
	static void Attach(std::shared_ptr<Component> component, SceneObject& object, bool enabled);

	// A new component of the same class; null when the class cannot be made by itself.
	static std::shared_ptr<Component> NewOfSameKind(const Component& component);

	// Under the parent, or without one in the scene. Parts on the default layer take that of their parent.
	static void PlaceNewTree(SceneObject& root, SceneObject* parent, Scene* scene = nullptr);
	static void Move(SceneObject& object, SceneObject* parent, Scene* scene);

	static std::shared_ptr<Scene> NewDormantScene(std::string name);
	static void Wake(Scene& scene);

	// Brings hooks into line with the switches, after one of them changed.
	static void Refresh(const std::vector<SceneObject*>& trees);
	static void Refresh(Component& component);

	static void Destroy(Scene& scene);
	static void Destroy(SceneObject& object);
	static void Destroy(Component& component);

	static bool IsAlive(const SceneObject& object) { return object.life == SceneObject::Life::Alive; }

	// Throws MissingEntity when the object can take no more children or components.
	static void RequireAlive(const SceneObject* object);

	static void Start();
	static void Update();
	static void LateUpdate();
	static void NotifyFocus(bool focused);
	static void NotifyPause(bool paused);
	static void NotifyLowMemory();
	static void NotifyQuit();
	static void FreeDestroyed();

private:
	static void SpreadActivity(SceneObject& object, std::vector<Component*>& affected);
	static void SpreadScene(SceneObject& object, Scene* scene);
	static void CreateIfDue(Component& component);
	static void UpdateRunning(Component& component);
	static void Unlink(SceneObject& object);
	static void MarkEnding(SceneObject& object, std::vector<SceneObject*>& objects, std::vector<Component*>& components);
	static void EndComponents(const std::vector<Component*>& components);
	static void Bury(SceneObject& object);

	template <class... Args>
	static void Notify(void (Component::*hook)(Args...), Args... args);
};

// Destroys every object, in whatever scene.
void DestroyAllScenes();
