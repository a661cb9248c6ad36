#pragma once

// What the loader gives for each kind of reference. All are cheap to copy, and empty when there is no asset.

#include "common/records/asset_references.h"
#include "engine/animation/controller.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/scene_object.h"

class AudioClip;
class Image;

struct TextAsset {
	// The file's name without folder and extension.
	std::string name;
	std::string text;
};

// How a surface looks. Its address is that of a picture, or of a file under materials/ with these fields.
struct Material {
	void ApplyTo(Image& image) const;

	Sprite texture;
	Color color;
	bool additive = false;

	FIELDS(texture, color, additive)
};

using TexturePtr = std::shared_ptr<const Picture>;
using MaterialPtr = std::shared_ptr<const Material>;
using AtlasPtr = std::shared_ptr<const SpriteAtlas>;
using AudioClipPtr = std::shared_ptr<AudioClip>;
using TextAssetPtr = std::shared_ptr<const TextAsset>;

// A loaded template is a tree that never comes to life; Instantiate(*loaded, parent) makes a living copy.
using TemplatePtr = Ref<SceneObject>;
