#pragma once

// Everyday operations on objects and the tree below them. Searches go depth first, parents before children.

#include "engine/scene/scene_object.h"

using SceneObjectCallback = std::function<void(SceneObject&)>;

void SetLayerRecursively(SceneObject& object, int layer);

// Visits the object itself too. The callback may change the tree.
void ForEachChildInLayer(SceneObject& object, int layer, const SceneObjectCallback& callback);

void SetActiveIfNotAlready(SceneObject& object, bool active);

// Empty for a destroyed object.
std::string SceneName(const SceneObject& object);

// "Main:Canvas/Panel/Button"
std::string ScenePath(const SceneObject& object);

// False for a reference that never had a target.
inline bool IsEngineObjectDestroyed(const AnyRef& reference)
{
	return reference.WasDestroyed();
}

inline void DestroyAllChildren(SceneObject& object)
{
	object.DestroyChildren();
}

inline SceneObject* FindChildWithName(const SceneObject& object, std::string_view name)
{
	return object.FindDescendant(name);
}

// The first descendant that the selector accepts, or null. The object itself is not asked about.
SceneObject* FindRecursive(const SceneObject& object, const std::function<bool(const SceneObject&)>& selector);

// Does not look at or into a child that is switched off.
SceneObject* FindActiveChildThatContainsName(const SceneObject& object, std::string_view name, bool recursive = true);
