#pragma once

#include "engine/scene/scene_object.h"

struct HeroArtData;

// A hero's figure as it stands on the board, for the menus. The parent's scale is that of the board's units.
namespace HeroModel {

// Null when the parent is gone before it has loaded, and for a hero without one.
Task<Ref<SceneObject>> Build(const HeroArtData& art, Ref<SceneObject> parent);

// Gives its body and face the hero's calm movements.
Task<> SetAtEase(Ref<SceneObject> model, const HeroArtData& art);

} // namespace HeroModel
