/*
 * Walks the object tree by plain recursion over Children() to change, visit or find objects, and
 * names an object by its scene and path.
 */
#include "common/runtime/scene_object_extensions.h"

#include "engine/scene/scene.h"

void SetLayerRecursively(SceneObject& object, int layer)
{
	object.layer = layer;
	for (SceneObject* child : object.Children())
		SetLayerRecursively(*child, layer);
}

void ForEachChildInLayer(SceneObject& object, int layer, const SceneObjectCallback& callback)
{
	if (object.layer == layer)
		callback(object);
	// Works on a copy, since the callback may add or remove children during the loop. The
	// existence test passes over a child that an earlier callback destroyed.
	for (SceneObject* child : std::vector(object.Children())) {
		if (child->Exists())
			ForEachChildInLayer(*child, layer, callback);
	}
}

void SetActiveIfNotAlready(SceneObject& object, bool active)
{
	if (object.IsActive() != active)
		object.SetActive(active);
}

std::string SceneName(const SceneObject& object)
{
	return object.GetScene() ? object.GetScene()->name : "";
}

std::string ScenePath(const SceneObject& object)
{
	return SceneName(object) + ":" + object.Path();
}

SceneObject* FindRecursive(const SceneObject& object, const std::function<bool(const SceneObject&)>& selector)
{
	for (SceneObject* child : object.Children()) {
		// A child is asked before its descendants, and those before its next sibling.
		if (SceneObject* found = selector(*child) ? child : FindRecursive(*child, selector))
			return found;
	}
	return nullptr;
}

SceneObject* FindActiveChildThatContainsName(const SceneObject& object, std::string_view name, bool recursive)
{
	for (SceneObject* child : object.Children()) {
		if (!child->IsActive())
			continue;
		// Every string contains the empty one, so an empty name finds the first active child.
		if (child->name.find(name) != std::string::npos)
			return child;
		// The inner call leaves recursive at its default of true, so the search goes all the way
		// down.
		if (SceneObject* found = recursive ? FindActiveChildThatContainsName(*child, name) : nullptr)
			return found;
	}
	return nullptr;
}
