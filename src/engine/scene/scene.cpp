/*
 * Holds the loaded scenes, the persistent one and the active one in a single Stage that the
 * functions here share. Loading builds a whole scene while it is dormant, lists it, unloads the
 * others if asked to, and only then wakes it. Hooks and listeners may call back in on the way, so
 * loading works on a copy of the list, and unloading strikes a scene off before ending it.
 */
#include "engine/scene/scene.h"

#include "engine/core/frame_loop.h"
#include "engine/core/global_state.h"
#include "engine/core/json.h"
#include "engine/scene/life_cycle.h"
#include "engine/scene/scene_files.h"
#include "engine/scene/tree_builder.h"

#include <utility>

Event<Scene&> Scenes::onLoaded;
Event<Scene&> Scenes::onUnloaded;

namespace {

struct Stage {
	std::vector<std::shared_ptr<Scene>> loaded;
	std::shared_ptr<Scene> persistent;
	Ref<Scene> active;
};

// Never deleted, so it can still be used while static objects are being destroyed.
Stage& stage = *new Stage;

void Reset()
{
	// Cleared first, so that listeners registered so far do not hear of the unloading below.
	Scenes::onLoaded.Clear();
	Scenes::onUnloaded.Clear();
	DestroyAllScenes();
	LifeCycle::FreeDestroyed();
}

const GlobalState resetObjects(Reset, GlobalState::Stage::Objects);

// Services may make objects while they are reset.
const GlobalState resetLeftovers(Reset, GlobalState::Stage::Foundation);

std::shared_ptr<Scene> NewEmptyScene(std::string name)
{
	auto scene = LifeCycle::NewDormantScene(std::move(name));
	LifeCycle::Wake(*scene);
	return scene;
}

std::shared_ptr<Scene> BuildDormant(std::string_view name, std::string_view text)
{
	const std::string file = SceneFiles::SceneFile(name);
	const Json nodes = SceneFiles::ParseScene(text, file);
	TreeBuilder builder(file);
	for (const Json& node : nodes)
		builder.AddRoot(node);

	auto scene = LifeCycle::NewDormantScene(std::string(name));
	for (SceneObject* root : builder.Finish())
		LifeCycle::PlaceNewTree(*root, nullptr, scene.get());
	return scene;
}

SceneObject* FindAmong(const std::vector<SceneObject*>& roots, std::string_view name)
{
	for (SceneObject* root : roots) {
		if (SceneObject* found = root->name == name ? root : root->FindDescendant(name))
			return found;
	}
	return nullptr;
}

} // namespace

SceneObject* Scene::FindObject(std::string_view wanted) const
{
	return FindAmong(roots, wanted);
}

Scene& Scenes::Load(std::string_view name, LoadMode mode)
{
	return LoadText(name, SceneFiles::Read(SceneFiles::SceneFile(name)), mode);
}

Scene& Scenes::LoadText(std::string_view name, std::string_view json, LoadMode mode)
{
	// Mistakes in the text throw here, before the stage has changed.
	const std::shared_ptr<Scene> scene = BuildDormant(name, json);
	const std::vector<Scene*> before = Loaded();
	stage.loaded.push_back(scene);
	if (mode == LoadMode::Single) {
		// Active before the others end, so that new root objects from their last hooks go to this
		// scene, which stays dormant until the wake below.
		SetActive(*scene);
		for (Scene* old : before)
			Unload(*old);
	}
	LifeCycle::Wake(*scene);

	// One of its own hooks may have loaded the next scene already.
	if (scene->Exists())
		FrameLoop::Guarded([&] { onLoaded(*scene); });
	return *scene;
}

std::vector<std::string> Scenes::Available()
{
	return SceneFiles::NamesIn("scenes");
}

void Scenes::Check(std::string_view name)
{
	// The scene is never listed or woken; it is built for its mistakes alone and ended at once.
	LifeCycle::Destroy(*BuildDormant(name, SceneFiles::Read(SceneFiles::SceneFile(name))));
}

void Scenes::Unload(Scene& scene)
{
	const auto kept = scene.shared_from_this();
	// A hook that unloads the same scene again finds nothing here and returns. The persistent
	// scene is not in this list either, so this function leaves it alone.
	if (std::erase_if(stage.loaded, [&](const auto& loaded) { return loaded.get() == &scene; }) == 0)
		return;
	LifeCycle::Destroy(scene);
	FrameLoop::Guarded([&] { onUnloaded(scene); });
}

std::vector<Scene*> Scenes::Loaded()
{
	std::vector<Scene*> scenes;
	for (const auto& scene : stage.loaded)
		scenes.push_back(scene.get());
	return scenes;
}

Scene* Scenes::FindLoaded(std::string_view name)
{
	const auto found = std::ranges::find(stage.loaded, name, &Scene::name);
	return found == stage.loaded.end() ? nullptr : found->get();
}

Scene& Scenes::Active()
{
	// A destroyed active scene reads as null, and the oldest loaded one stands in: with A and B
	// loaded, unloading an active B makes this A.
	if (!stage.active && stage.loaded.empty())
		stage.loaded.push_back(NewEmptyScene("Untitled"));
	return stage.active ? *stage.active : *stage.loaded.front();
}

void Scenes::SetActive(Scene& scene)
{
	stage.active = scene;
}

Scene& Scenes::Persistent()
{
	if (!stage.persistent || !stage.persistent->Exists())
		stage.persistent = NewEmptyScene("Persistent");
	return *stage.persistent;
}

std::vector<SceneObject*> Scenes::AllRoots()
{
	std::vector<SceneObject*> roots;
	for (const auto& scene : stage.loaded)
		roots.insert(roots.end(), scene->Roots().begin(), scene->Roots().end());
	roots.insert(roots.end(), Persistent().Roots().begin(), Persistent().Roots().end());
	return roots;
}

SceneObject* Scenes::FindObject(std::string_view name)
{
	return FindAmong(AllRoots(), name);
}

void DestroyAllScenes()
{
	// The last hooks of one scene may put objects into another.
	while (!stage.loaded.empty() || stage.persistent) {
		// Newest first, and the persistent scene only when no other is left. If its last hooks
		// load a scene, the loop goes round again.
		if (!stage.loaded.empty()) {
			Scenes::Unload(*stage.loaded.back());
		} else {
			LifeCycle::Destroy(*stage.persistent);
			stage.persistent = nullptr;
		}
	}
}
