/*
 * Decides when components are created, enabled, updated and destroyed, and runs their hooks. A
 * change in the tree first spreads activity downwards, then creates what is due, then switches
 * components on or off. Created components stand in one global list, which Start, Update and
 * LateUpdate walk. Whatever is destroyed passes through Ending to Destroyed and stays in memory
 * until FreeDestroyed, so raw pointers held by running loops remain valid.
 */
#include "engine/scene/life_cycle.h"

#include "engine/core/log.h"

#include <utility>

namespace {

struct Registry {
	// In order of creation. Destroyed ones leave when the frame is over.
	std::vector<Component*> created;
	// Shared ownership of ended components, objects and scenes. It keeps the raw pointers in the
	// list above valid until FreeDestroyed has removed them.
	std::vector<std::shared_ptr<KeptByTasks>> destroyed;
};

// Never destroyed, so that no component's destructor runs while the process ends.
Registry& registry = *new Registry;

// Each hook has its own try, so one that throws neither stops the caller's loop nor leaves a
// destruction half done.
template <class... Args>
void RunHook(Component& component, void (Component::*hook)(Args...), Args... args)
{
	try {
		(component.*hook)(args...);
	} catch (...) {
		EngineLog::Unhandled(std::current_exception());
	}
}

// A layer set on an object holds for its subtree: under a parent on layer 5, a default child gets
// 5, while a child on 7 keeps it and passes 7 on.
void InheritLayers(SceneObject& object, int above)
{
	if (object.layer == Layers::kDefault)
		object.layer = above;
	for (SceneObject* child : object.Children())
		InheritLayers(*child, object.layer);
}

} // namespace

SceneObject& LifeCycle::NewObject(std::string name, SceneObject* parent)
{
	auto* object = new SceneObject;
	// The object owns itself through this pointer until Bury moves it out.
	object->self.reset(object);
	object->name = std::move(name);
	object->parent = parent;
	if (parent)
		parent->children.push_back(object);
	return *object;
}

void LifeCycle::Attach(std::shared_ptr<Component> component, SceneObject& object, bool enabled)
{
	RequireAlive(&object);
	// The component shares ownership of its object, so the object outlives its own burial for as
	// long as the component is held. No hook runs here; that takes a Refresh.
	component->object = object.self;
	component->enabled = enabled;
	object.components.push_back(std::move(component));
}

// Makes a new component without copying any fields. The factory is passed on, so a twin of the
// twin is made the same way. The result is null when nothing could be made.
std::shared_ptr<Component> LifeCycle::NewOfSameKind(const Component& component)
{
	std::unique_ptr<Record> record(component.factory ? component.factory() : nullptr);
	if (!record)
		record = Kinds::Create(Kinds::NameOf(component), &IsA<Component>);
	std::shared_ptr<Component> twin(static_cast<Component*>(record.release()));
	if (twin)
		twin->factory = component.factory;
	return twin;
}

void LifeCycle::PlaceNewTree(SceneObject& root, SceneObject* parent, Scene* scene)
{
	// Layers and scene are settled before Refresh, because that runs the first hooks. Without
	// parent and scene the tree goes to the active scene.
	InheritLayers(root, parent ? parent->layer : Layers::kDefault);
	Move(root, parent, parent || scene ? scene : &Scenes::Active());
	Refresh({&root});
}

void LifeCycle::Move(SceneObject& object, SceneObject* parent, Scene* scene)
{
	// Must come before parent and scene change, since they decide which list Siblings gives.
	// Activity is not updated here; the caller refreshes.
	Unlink(object);
	object.parent = parent;
	SpreadScene(object, parent ? parent->scene : scene);
	object.Siblings().push_back(&object);
}

void LifeCycle::Unlink(SceneObject& object)
{
	if (object.parent || object.scene)
		std::erase(object.Siblings(), &object);
}

void LifeCycle::SpreadScene(SceneObject& object, Scene* scene)
{
	// Stopping early relies on a subtree sharing the scene of its top.
	if (std::exchange(object.scene, scene) == scene)
		return;
	for (SceneObject* child : object.children)
		SpreadScene(*child, scene);
}

std::shared_ptr<Scene> LifeCycle::NewDormantScene(std::string name)
{
	auto scene = std::make_shared<Scene>();
	scene->name = std::move(name);
	scene->dormant = true;
	return scene;
}

void LifeCycle::Wake(Scene& scene)
{
	scene.dormant = false;
	Refresh(scene.roots);
}

// The trees are walked to their end before any hook runs, so hooks may add or remove objects
// without disturbing the walk. Every due OnCreate comes before the first OnEnable of this round.
void LifeCycle::Refresh(const std::vector<SceneObject*>& trees)
{
	std::vector<Component*> affected;
	for (SceneObject* tree : trees)
		SpreadActivity(*tree, affected);
	for (Component* component : affected)
		CreateIfDue(*component);
	for (Component* component : affected)
		UpdateRunning(*component);
}

void LifeCycle::Refresh(Component& component)
{
	CreateIfDue(component);
	UpdateRunning(component);
}

void LifeCycle::SpreadActivity(SceneObject& object, std::vector<Component*>& affected)
{
	// A root counts as active only in a scene that is awake; without a scene it is inactive.
	const bool activeAbove = object.parent ? object.parent->activeInHierarchy : object.scene && !object.scene->dormant;
	const bool active = activeAbove && object.active && IsAlive(object);
	// Children depend on this result alone, so if it has not changed, nothing below has either.
	if (std::exchange(object.activeInHierarchy, active) == active)
		return;
	for (const auto& component : object.components)
		affected.push_back(component.get());
	for (SceneObject* child : object.children)
		SpreadActivity(*child, affected);
}

void LifeCycle::CreateIfDue(Component& component)
{
	// The enabled switch is not asked: a disabled component on an active object is still created.
	if (component.created || component.life != Component::Life::Alive || !component.object->activeInHierarchy)
		return;
	// Set and listed before the hook, so a Refresh from inside OnCreate cannot run it twice, and
	// components created by it come later in the list.
	component.created = true;
	registry.created.push_back(&component);
	RunHook(component, &Component::OnCreate);
}

void LifeCycle::UpdateRunning(Component& component)
{
	const bool running =
		component.created && component.enabled && component.life == Component::Life::Alive && component.object->activeInHierarchy;
	// The new state is stored first, so a nested call from the hook sees it and only a real change
	// runs a hook.
	if (std::exchange(component.running, running) != running)
		RunHook(component, running ? &Component::OnEnable : &Component::OnDisable);
}

void LifeCycle::Destroy(Scene& scene)
{
	if (scene.life != Scene::Life::Alive)
		return;
	scene.life = Scene::Life::Ending;

	// Hooks may add roots meanwhile, and the root whose hook is running now finishes by itself.
	const auto isAlive = [](const SceneObject* root) { return IsAlive(*root); };
	// The search begins anew each round, because destroying a root changes the list and
	// invalidates iterators.
	for (auto root = scene.roots.begin(); (root = std::ranges::find_if(scene.roots, isAlive)) != scene.roots.end();)
		Destroy(**root);
	scene.life = Scene::Life::Destroyed;
	registry.destroyed.push_back(scene.shared_from_this());
}

void LifeCycle::Destroy(SceneObject& object)
{
	std::vector<SceneObject*> objects;
	std::vector<Component*> components;
	// Marks the whole tree before any hook runs. If the object is already ending, the lists stay
	// empty and a nested call does nothing.
	MarkEnding(object, objects, components);
	EndComponents(components);
	if (!objects.empty())
		Unlink(object);
	for (SceneObject* ended : objects)
		Bury(*ended);
}

void LifeCycle::Destroy(Component& component)
{
	if (component.life != Component::Life::Alive)
		return;
	component.life = Component::Life::Ending;
	EndComponents({&component});
	// The object lets go only after the hooks. The registry holds the component by now, so the
	// reference is still good.
	std::erase_if(component.object->components, [&](const auto& other) { return other.get() == &component; });
}

void LifeCycle::MarkEnding(SceneObject& object, std::vector<SceneObject*>& objects, std::vector<Component*>& components)
{
	if (!IsAlive(object))
		return;
	object.life = SceneObject::Life::Ending;
	object.activeInHierarchy = false;
	objects.push_back(&object);
	for (const auto& component : object.components) {
		// A component that is already ending gets its hooks from its own Destroy.
		if (component->life == Component::Life::Alive) {
			component->life = Component::Life::Ending;
			components.push_back(component.get());
		}
	}
	for (SceneObject* child : object.children)
		MarkEnding(*child, objects, components);
}

// All of them can still reach each other until the last has been told.
void LifeCycle::EndComponents(const std::vector<Component*>& components)
{
	// For components A and B the order is A.OnDisable, B.OnDisable, A.OnDestroy, B.OnDestroy.
	for (Component* component : components) {
		registry.destroyed.push_back(component->shared_from_this());
		UpdateRunning(*component);
	}
	for (Component* component : components) {
		if (component->created)
			RunHook(*component, &Component::OnDestroy);
	}
	for (Component* component : components)
		component->life = Component::Life::Destroyed;
}

void LifeCycle::Bury(SceneObject& object)
{
	// MarkEnding passes over a child whose own Destroy is still running; it must not keep a
	// pointer to this object.
	for (SceneObject* child : std::exchange(object.children, {}))
		child->parent = nullptr;
	object.components.clear();
	object.parent = nullptr;
	object.scene = nullptr;
	object.life = SceneObject::Life::Destroyed;
	registry.destroyed.push_back(std::move(object.self));
}

void LifeCycle::RequireAlive(const SceneObject* object)
{
	// Null passes, as it stands for no parent.
	if (object && !IsAlive(*object))
		throw MissingEntity("Nothing can be added to the destroyed object \"" + object->name + '"');
}

void LifeCycle::Start()
{
	// Walked by index, because a hook may append to the list and move its storage. What it adds is
	// reached in the same pass.
	for (size_t index = 0; index < registry.created.size(); ++index) {
		Component& component = *registry.created[index];
		// Running is tested first, so a component that is switched off keeps its OnStart for
		// later.
		if (component.running && !std::exchange(component.started, true))
			RunHook(component, &Component::OnStart);
	}
}

void LifeCycle::Update()
{
	for (size_t index = 0; index < registry.created.size(); ++index) {
		Component& component = *registry.created[index];
		// A component created by another's OnUpdate is not started yet, and waits for LateUpdate.
		if (component.running && component.started)
			RunHook(component, &Component::OnUpdate);
	}
}

// What an animation switches on starts here, or it would be drawn once before its own texts and motions.
void LifeCycle::LateUpdate()
{
	for (size_t index = 0; index < registry.created.size(); ++index) {
		Component& component = *registry.created[index];
		if (component.running && !std::exchange(component.started, true))
			RunHook(component, &Component::OnStart);
		// Asked again, because OnStart may have switched the component off.
		if (component.running)
			RunHook(component, &Component::OnLateUpdate);
	}
}

template <class... Args>
void LifeCycle::Notify(void (Component::*hook)(Args...), Args... args)
{
	// Walks a copy, so components created by these hooks are not told. Exists leaves out those
	// destroyed meanwhile.
	for (Component* component : std::vector(registry.created)) {
		if (component->Exists() && component->object->activeInHierarchy)
			RunHook(*component, hook, args...);
	}
}

void LifeCycle::NotifyFocus(bool focused)
{
	Notify(&Component::OnApplicationFocus, focused);
}

void LifeCycle::NotifyPause(bool paused)
{
	Notify(&Component::OnApplicationPause, paused);
}

void LifeCycle::NotifyLowMemory()
{
	Notify(&Component::OnLowMemory);
}

void LifeCycle::NotifyQuit()
{
	Notify(&Component::OnApplicationQuit);
}

void LifeCycle::FreeDestroyed()
{
	// A destructor may destroy more.
	while (!registry.destroyed.empty()) {
		// The raw pointers leave before the memory behind them is freed.
		std::erase_if(registry.created, [](const Component* component) { return !component->Exists(); });
		// The old list is moved out before it dies, so destructors that destroy more fill a new
		// one for the next round.
		std::exchange(registry.destroyed, {});
	}
}
