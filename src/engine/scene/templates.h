#pragma once

#include "engine/scene/scene.h"

// Object trees that are written once, in templates/<name>.json of the content, and made many times.
// Everything here throws SceneError for a file with mistakes.
namespace Templates {

// The new tree is complete and in its place before any of its components is created.
SceneObject& Instantiate(std::string_view name, SceneObject* parent = nullptr);
SceneObject& InstantiateText(std::string_view json, SceneObject* parent = nullptr);

// The template as a tree that never comes to life: to be looked at, and copied.
SceneObject& Prototype(std::string_view name);

bool CanLoad(std::string_view name);

// The names of all templates in the content, sorted.
std::vector<std::string> Available();

} // namespace Templates

// A deep copy, with the same local pose and the same own active switch. It carries the components' FIELDS and
// nothing else of their state. References into the original tree point into the copy.
SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);

// Copies the component's object, and returns the component's counterpart.
Component& InstantiateComponent(const Component& original, SceneObject* parent);

template <class T>
	requires std::is_base_of_v<Component, T>
T& Instantiate(const T& original, SceneObject* parent = nullptr)
{
	return static_cast<T&>(InstantiateComponent(original, parent));
}
