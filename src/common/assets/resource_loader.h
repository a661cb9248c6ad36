#pragma once

#include "common/assets/asset_types.h"
#include "common/assets/load_handle.h"
#include "common/assets/resource_providers.h"
#include "engine/scene/scene.h"

#include <span>

// The one way to load assets. docs/texts.md describes addresses.
//
// A load may be done when its handle is returned, or many frames later. An empty address succeeds with an empty result.
// A file that cannot be read fails the handle, and the reason is logged once. An address that the packaged provider
// does not know throws AssetError out of the call itself; with the other provider it fails the handle.
namespace ResourceLoader {

// Without a provider, takes the packaged one over the content. The first load does that if nobody has.
Task<> InitializeAsync(std::unique_ptr<IResourceProvider> provider = nullptr);

AssetManifest LoadAssetManifest();
const AssetManifest& Manifest();
bool UsesAssetBundles();

template <class Kind>
const std::string& AddressOf(const AssetReference<Kind>& reference)
{
	return reference.AssetGUID;
}

// T is Sprite, AnimatorController or one of the pointers of asset_types.h.
template <class T>
LoadHandle<T> LoadAsync(const std::string& address);

LoadHandle<TemplatePtr> LoadAsync(const TemplateReference& reference);
LoadHandle<Sprite> LoadAsync(const SpriteReference& reference);
LoadHandle<TexturePtr> LoadAsync(const TextureReference& reference);
LoadHandle<MaterialPtr> LoadAsync(const MaterialReference& reference);
LoadHandle<AudioClipPtr> LoadAsync(const AudioClipReference& reference);
LoadHandle<TextAssetPtr> LoadAsync(const TextAssetReference& reference);
LoadHandle<AnimatorController> LoadAsync(const AnimationControllerReference& reference);

// The address is the name of a record in the installed DataStore.
LoadHandle<const DataAsset*> LoadAsync(const DataAssetReference& reference);

// "Icons[star]"
bool AddressIsAtlasedSprite(std::string_view address);

// An unknown atlas always fails the handle, because the request may come from the middle of drawing.
LoadHandle<AtlasPtr> LoadAtlas(const std::string& atlasName);

// Those assets with the label that are a T, in the order of the manifest. The callback hears of each.
template <class T>
LoadHandle<std::vector<T>> LoadByLabelAsync(const std::string& label, std::function<void(const T&)> callback = {});

using InstanceHandle = LoadHandle<Ref<SceneObject>>;

// The instance belongs to its scene, not to the handle. When the parent is destroyed first, the result is null.
InstanceHandle InstantiateAsync(
	const TemplateReference& reference, SceneObject* parent, std::function<void(InstanceHandle)> onComplete = {});

// Destroys the instance, now or as soon as it arrives.
void ReleaseInstance(InstanceHandle& handle);
void ReleaseAllInstances(std::span<InstanceHandle> handles);

template <class T>
void Release(LoadHandle<T>& handle)
{
	handle.Release();
}

bool SceneExists(const std::string& sceneName);

// Whether the engine has a scene file of that name, whatever the provider's manifest says.
bool IsSceneBuiltIn(const std::string& sceneName);

// A scene that is missing or has mistakes fails the handle.
LoadHandle<Ref<Scene>> LoadSceneAsync(const std::string& sceneName, LoadMode loadMode);
LoadHandle<Ref<Scene>> UnloadSceneAsync(Ref<Scene> scene);

// Shows the sprite when it arrives, unless the image is gone or was asked for another meanwhile. An empty image of the
// interface that had to wait fades in. The first form never fails.
void LoadSpriteFromSpriteReference(const SpriteReference& reference, Image* image, bool forceNoFade = false);
Task<> LoadSpriteFromSpriteReferenceAsync(const SpriteReference& reference, Image* image, bool forceNoFade = false);

// Raises the alpha to 1, in real time; at once for an image that is hidden.
Task<> FadeIn(Ref<Image> image, float seconds);

} // namespace ResourceLoader
