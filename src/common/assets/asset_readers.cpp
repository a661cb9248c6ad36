/*
 * Turns a content path into a loaded asset, with the ReadAsset overload chosen by the type of the
 * target. Sprites, pictures, atlases and clips go straight to their own loaders, materials and
 * texts are put together here, and templates and animator controllers are fetched by bare name.
 */
#include "common/assets/asset_readers.h"

#include "common/assets/asset_manifest.h"
#include "engine/core/paths.h"
#include "engine/graphics/image.h"
#include "engine/scene/templates.h"
#include "engine/sound/audio_clip.h"

#include <filesystem>

void Material::ApplyTo(Image& image) const
{
	image.sprite = texture;
	image.color = color;
	image.additive = additive;
}

void ReadAsset(const std::string& path, Sprite& sprite)
{
	sprite = Sprite::Load(path);
}

void ReadAsset(const std::string& path, TexturePtr& texture)
{
	texture = Picture::Load(path);
}

void ReadAsset(const std::string& path, MaterialPtr& material)
{
	// A path without .json is taken as an image and gives a material with that texture and the
	// other fields at their defaults.
	material = std::make_shared<Material>(path.ends_with(".json")
			? FromJsonText<Material>(ReadWholeFile(ContentPath(path)), JsonReader(path))
			: Material{.texture = Sprite::Load(path)});
}

void ReadAsset(const std::string& path, AtlasPtr& atlas)
{
	atlas = SpriteAtlas::Load(path);
}

void ReadAsset(const std::string& path, AudioClipPtr& clip)
{
	clip = AudioClip::Load(path);
}

void ReadAsset(const std::string& path, TextAssetPtr& text)
{
	constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
	std::string bytes = ReadWholeFile(ContentPath(path));
	// Left in place, the mark would become the first character of the text.
	if (bytes.starts_with(kByteOrderMark))
		bytes.erase(0, kByteOrderMark.size());
	text = std::make_shared<TextAsset>(std::filesystem::path(path).stem(), std::move(bytes));
}

void ReadAsset(const std::string& path, TemplatePtr& prototype)
{
	// A path outside the folder of its kind, or without .json, throws AssetError here.
	prototype = Templates::Prototype(AssetManifest::NameInFolder(path, kAssetFolder<TemplatePtr>));
}

void ReadAsset(const std::string& path, AnimatorController& controller)
{
	controller = AnimatorController::Load(AssetManifest::NameInFolder(path, kAssetFolder<AnimatorController>));
}
