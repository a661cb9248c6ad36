#pragma once

#include "engine/scene/component.h"
#include "engine/scene/layout_rect.h"

class Scene;

// Whether a search looks into inactive objects.
enum class Search { ActiveOnly, IncludeInactive };

// Which pose stays as it is when an object changes its parent.
enum class Keep { LocalPose, WorldPose };

// Layers sort objects for ray casts and cameras. There are at most 32; a name gets its number on first use.
namespace Layers {

constexpr int kDefault = 0;

// Named "UI".
constexpr int kInterface = 1;

constexpr uint32_t kAll = ~0u;

int Named(std::string_view name);

constexpr uint32_t MaskOf(int layer)
{
	return 1u << layer;
}

} // namespace Layers

// A node of a scene: a name, a pose, a rectangle, children and components.
class SceneObject final : public Entity {
public:
	// Without a parent it becomes a root of the active scene. It takes its parent's layer.
	static SceneObject& Create(std::string name, SceneObject* parent = nullptr);

	// Disables, then destroys the object with all below it, and takes it from its parent, at once.
	void Destroy();
	void DestroyChildren();

	// The object's own switch, and whether that of every ancestor is on as well.
	bool IsActive() const { return active; }
	bool IsActiveInHierarchy() const { return activeInHierarchy; }
	void SetActive(bool value);

	// The tree. Later siblings are drawn over earlier ones.

	SceneObject* Parent() const { return parent; }
	SceneObject& Root();

	// Copy the list before a loop that may change it.
	const std::vector<SceneObject*>& Children() const { return children; }

	// Becomes the last child; with null, the last root of its scene.
	void SetParent(SceneObject* newParent, Keep keep = Keep::LocalPose);
	void SetSiblingIndex(int index);
	void SetAsLastSibling();

	// True for the object itself too.
	bool IsWithin(const SceneObject& ancestor) const;

	// The first of that name, depth first, inactive ones included; never the object itself.
	SceneObject* FindDescendant(std::string_view wanted) const;

	// Null once destroyed.
	Scene* GetScene() const { return scene; }

	// Makes it a root of the scene that no load unloads.
	void KeepAcrossScenes();

	// "Canvas/Panel/Button"
	std::string Path() const;

	// Components. T may be a base class or an interface; results come in hierarchy order.

	// The set-up runs before OnCreate.
	template <class T>
	T& AddComponent(const std::function<void(T&)>& setUp = {});
	Component& AddComponent(std::shared_ptr<Component> component);

	const std::vector<std::shared_ptr<Component>>& Components() const { return components; }

	template <class T>
	T* GetComponent() const;
	template <class T>
	std::vector<T*> GetComponents() const;

	// On this object or the nearest ancestor, active or not.
	template <class T>
	T* FindAbove() const;

	// On this object or its descendants. The object's own switch does not matter.
	template <class T>
	T* FindBelow(Search search = Search::ActiveOnly) const;
	template <class T>
	std::vector<T*> FindAllBelow(Search search = Search::ActiveOnly) const;

	// Calls back for those same components, until the answer is true. The callback must not change the tree.
	bool VisitBelow(Search search, const std::function<bool(Component&)>& visit) const;

	// The pose in the world. For the objects of a screen's canvas, the world is the window in pixels.

	Vector3 WorldPosition() const;
	void SetWorldPosition(Vector3 position);
	Quaternion WorldRotation() const;
	void SetWorldRotation(Quaternion rotation);
	Vector3 WorldScale() const;
	Affine LocalToWorld() const;
	Vector3 ToWorld(Vector3 localPoint) const { return LocalToWorld().Point(localPoint); }

	// The origin when the object is scaled flat.
	Vector3 ToLocal(Vector3 worldPoint) const;

	// With LayoutRect::Within, for whoever walks down the tree and knows the parent's rectangle already.
	Affine LocalToParent(const Rect& parentRect) const;

	// The rectangle.

	Rect LocalRect() const;
	Vector2 Size() const { return LocalRect().Size(); }
	void SetSize(Vector2 size);

	// From each anchor to the corner of the rectangle that belongs to it.
	Vector2 OffsetMin() const { return localPosition.XY() - rect.sizeDelta * rect.pivot; }
	Vector2 OffsetMax() const { return OffsetMin() + rect.sizeDelta; }
	void SetOffsets(Vector2 min, Vector2 max);

	// Bottom left, top left, top right, bottom right.
	std::array<Vector3, 4> WorldCorners() const;

	std::string name;
	int layer = Layers::kDefault;

	// Measured from the anchor point, which is the parent's origin unless the parent has a rectangle.
	Vector3 localPosition;
	Quaternion localRotation;
	Vector3 localScale = Vector3::kOne;
	LayoutRect rect;

private:
	friend class LifeCycle;

	SceneObject() = default;

	Rect ParentRect() const { return parent ? parent->LocalRect() : Rect{}; }
	std::vector<SceneObject*>& Siblings() const;

	// An object owns itself until it is destroyed.
	std::shared_ptr<SceneObject> self;
	Scene* scene = nullptr;
	SceneObject* parent = nullptr;
	std::vector<SceneObject*> children;
	std::vector<std::shared_ptr<Component>> components;
	bool active = true;
	bool activeInHierarchy = false;
};

template <class T>
T& SceneObject::AddComponent(const std::function<void(T&)>& setUp)
{
	auto component = std::make_shared<T>();
	component->factory = &Kinds::Make<T>;
	component->object = std::static_pointer_cast<SceneObject>(shared_from_this());
	if (setUp)
		setUp(*component);
	return static_cast<T&>(AddComponent(std::move(component)));
}

template <class T>
T* SceneObject::GetComponent() const
{
	for (const auto& component : components) {
		if (auto* match = dynamic_cast<T*>(component.get()))
			return match;
	}
	return nullptr;
}

template <class T>
std::vector<T*> SceneObject::GetComponents() const
{
	std::vector<T*> found;
	for (const auto& component : components) {
		if (auto* match = dynamic_cast<T*>(component.get()))
			found.push_back(match);
	}
	return found;
}

template <class T>
T* SceneObject::FindAbove() const
{
	T* own = GetComponent<T>();
	return own || !parent ? own : parent->FindAbove<T>();
}

template <class T>
T* SceneObject::FindBelow(Search search) const
{
	T* found = nullptr;
	VisitBelow(search, [&](Component& component) { return (found = dynamic_cast<T*>(&component)) != nullptr; });
	return found;
}

template <class T>
std::vector<T*> SceneObject::FindAllBelow(Search search) const
{
	std::vector<T*> found;
	VisitBelow(search, [&](Component& component) {
		if (auto* match = dynamic_cast<T*>(&component))
			found.push_back(match);
		return false;
	});
	return found;
}

template <class T>
T& GetComponentOrAdd(SceneObject& object)
{
	T* component = object.GetComponent<T>();
	return component ? *component : object.AddComponent<T>();
}
