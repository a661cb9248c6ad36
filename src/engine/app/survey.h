#pragma once

#include "engine/math/vector.h"

#include <optional>
#include <string>

class SceneObject;
class Text;

// What a player finds on the screen now, for scripts, which have no eyes. Points are in pixels from the bottom left.
namespace Survey {

// The first active object of that name, or null. "Shop/close" is a "close" anywhere below a "Shop".
SceneObject* Find(std::string_view path);

// Of the object and all below it, or with null of all objects.
std::vector<const SceneObject*> ActiveObjects(const SceneObject* top = nullptr);
std::vector<const Text*> ShownTexts(const SceneObject* top = nullptr);

// Whether the object is made to be pressed or dragged: it has a handler for that, or a collider.
bool TakesPresses(const SceneObject& object);

// A point at which a press reaches the object, its middle if possible. None while it is covered or switched off.
std::optional<Vector2> PointToPress(const SceneObject& object);

// The first text on the screen that contains these words, or null. Tags do not count, and a line's end is a space.
const Text* FindText(std::string_view words);
inline bool ShowsText(std::string_view words)
{
	return FindText(words) != nullptr;
}

// The texts on the object, on one line.
std::string TextOf(const SceneObject& object);

// A line for everything that can be pressed, and then one for each text that is shown.
std::string List();

} // namespace Survey
