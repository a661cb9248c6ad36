#pragma once

#include "engine/scene/scene_object.h"

// A scene or template that cannot be loaded. The message has a line for each mistake, naming file, object
// and field.
struct SceneError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// Root objects that are loaded and unloaded together.
class Scene final : public Entity {
public:
	const std::vector<SceneObject*>& Roots() const { return roots; }

	// The first object of that name, depth first, inactive ones included.
	SceneObject* FindObject(std::string_view wanted) const;

	template <class T>
	std::vector<T*> FindAll(Search search = Search::ActiveOnly) const
	{
		std::vector<T*> found;
		for (const SceneObject* root : roots) {
			if (search == Search::IncludeInactive || root->IsActive())
				for (T* match : root->FindAllBelow<T>(search))
					found.push_back(match);
		}
		return found;
	}

	template <class T>
	T* Find(Search search = Search::ActiveOnly) const
	{
		const auto all = FindAll<T>(search);
		return all.empty() ? nullptr : all.front();
	}

	std::string name;

private:
	friend class LifeCycle;
	friend class SceneObject;

	std::vector<SceneObject*> roots;

	// Nothing in a dormant scene comes to life.
	bool dormant = false;
};

// Single unloads every other scene first, and makes the new one the active one.
enum class LoadMode { Single, Additive };

// The loaded scenes.
namespace Scenes {

// Loads scenes/<name>.json of the content. After a SceneError everything is as it was.
Scene& Load(std::string_view name, LoadMode mode = LoadMode::Single);
Scene& LoadText(std::string_view name, std::string_view json, LoadMode mode = LoadMode::Single);

// The names of all scenes in the content, sorted.
std::vector<std::string> Available();

// Throws what Load would, without bringing anything to life.
void Check(std::string_view name);

void Unload(Scene& scene);

// In order of loading, without the persistent scene.
std::vector<Scene*> Loaded();
Scene* FindLoaded(std::string_view name);

// Where new root objects go. With no scene loaded, an empty one is made.
Scene& Active();
void SetActive(Scene& scene);

// Holds the objects that are kept across scenes.
Scene& Persistent();

// Those of the loaded scenes, then those of the persistent one.
std::vector<SceneObject*> AllRoots();
SceneObject* FindObject(std::string_view name);

template <class T>
std::vector<T*> FindAll(Search search = Search::ActiveOnly)
{
	std::vector<Scene*> scenes = Loaded();
	scenes.push_back(&Persistent());
	std::vector<T*> found;
	for (const Scene* scene : scenes) {
		for (T* match : scene->FindAll<T>(search))
			found.push_back(match);
	}
	return found;
}

template <class T>
T* Find(Search search = Search::ActiveOnly)
{
	const auto all = FindAll<T>(search);
	return all.empty() ? nullptr : all.front();
}

// Raised after OnCreate and OnEnable of the scene's components, and after their OnDestroy.
extern Event<Scene&> onLoaded;
extern Event<Scene&> onUnloaded;

// A folder with scenes/ and templates/ that is searched before the content.
void AddContentFolder(std::string folder);

} // namespace Scenes
