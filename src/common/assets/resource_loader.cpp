/*
 * Turns addresses into loads: each one waits for the provider's Fetch, then reads through the
 * manifest, with both steps inside a coroutine whose failure ends up in the handle. StartOperation
 * is the common path; StartOnFile adds the lookup of a file, and Run is used directly where scenes
 * must also wait for a later frame. All of them share one provider, which is created on first use
 * if InitializeAsync has not set it.
 */
#include "common/assets/resource_loader.h"

#include "common/assets/asset_readers.h"
#include "engine/content/data_store.h"
#include "engine/core/global_state.h"
#include "engine/core/paths.h"
#include "engine/scene/templates.h"

namespace {

constexpr std::string_view kSceneFolder = "scenes";

std::unique_ptr<IResourceProvider> resourceProvider;
const GlobalState reset([] { resourceProvider.reset(); });

const IResourceProvider& Provider()
{
	// InitializeAsync is no coroutine, so the provider is in place when it returns and its task
	// can be ignored.
	if (!resourceProvider)
		ResourceLoader::InitializeAsync();
	return *resourceProvider;
}

template <class T>
LoadHandle<T> CreateCompletedOperation(T result = {})
{
	return LoadHandle<T>(TaskFromResult(std::move(result)));
}

template <class T>
Task<T> Run(Task<> wait, std::function<T()> load)
{
	// Both parameters are taken by value because they must live in the coroutine until the wait is
	// over. What load throws fails the task.
	co_await wait;
	co_return load();
}

// Calls the function as soon as the provider has the address.
template <class T>
LoadHandle<T> StartOperation(const std::string& address, std::function<T()> load)
{
	return LoadHandle<T>(Run(Provider().Fetch(address), std::move(load)));
}

// The same for the file behind an address. A provider that answers at once also refuses at once.
template <class T>
LoadHandle<T> StartOnFile(const std::string& address, std::string_view folder, std::function<T(const std::string& path)> load)
{
	// Looked up twice on purpose. The lookup outside the coroutine lets an unknown address throw
	// straight at the caller; the one inside the load runs after Fetch and supplies the path.
	const auto path = [=] { return ResourceLoader::Manifest().ResourcePathForAddress(address, folder); };
	if (!ResourceLoader::UsesAssetBundles())
		path();
	return StartOperation<T>(address, [=] { return load(path()); });
}

// Callers are told only that it failed. The reason is a mistake in the content, so it goes to the log.
template <class Function>
auto OrFail(const std::string& errorText, Function function)
{
	// AssetError is itself a runtime_error, so a failed lookup inside the function is logged and
	// rewritten in the same way. Exceptions of other types pass through.
	try {
		return function();
	} catch (const std::runtime_error& reason) {
		EngineLog::ErrorOnce(errorText + ": " + reason.what());
		throw AssetError(errorText);
	}
}

template <class T>
T Read(const std::string& path)
{
	T asset;
	OrFail("Error loading " + path, [&] { ReadAsset(path, asset); });
	return asset;
}

template <class T>
std::optional<T> TryRead(const std::string& path)
{
	// A label may cover files of several types, so a file that cannot be read as T is no error
	// here: it is skipped and nothing is logged.
	try {
		T asset;
		ReadAsset(path, asset);
		return asset;
	} catch (const std::runtime_error&) {
		return std::nullopt;
	}
}

template <class T>
T ReadAtlasedSprite(const std::string& address)
{
	// For "Icons[star]" the bracket is at 5 and the size is 11, so the atlas is "Icons" and the
	// sprite is the 11 - 5 - 2 = 4 characters from 6, "star". The last character is taken to be
	// the closing bracket.
	const size_t bracket = address.find('[');
	const auto atlas = Read<AtlasPtr>(ResourceLoader::Manifest().AtlasPath(address.substr(0, bracket)));
	// Only a Sprite can come out of an atlas; for another T the address fails once the atlas has
	// been read.
	if constexpr (std::is_same_v<T, Sprite>) {
		if (Sprite sprite = atlas->Find(address.substr(bracket + 1, address.size() - bracket - 2)))
			return sprite;
	}
	throw AssetError("Error loading atlased sprite " + address);
}

// Scenes come and go between frames, never under the feet of the code that asked.
Task<> InALaterFrame(Task<> wait = {})
{
	co_await NextFrame();
	co_await wait;
}

} // namespace

namespace ResourceLoader {

Task<> InitializeAsync(std::unique_ptr<IResourceProvider> provider)
{
	// Replacing the provider destroys the old one and its manifest, so references obtained from
	// Manifest() must not be kept across this call.
	resourceProvider = provider ? std::move(provider) : std::make_unique<ResourceProviderResources>(LoadAssetManifest());
	return {};
}

AssetManifest LoadAssetManifest()
{
	return AssetManifest::OfFolder(ContentPath());
}

const AssetManifest& Manifest()
{
	return Provider().manifest;
}

bool UsesAssetBundles()
{
	return Provider().UsesAssetBundles();
}

bool AddressIsAtlasedSprite(std::string_view address)
{
	return address.find('[') != address.npos;
}

template <class T>
LoadHandle<T> LoadAsync(const std::string& address)
{
	if (address.empty())
		return CreateCompletedOperation<T>();
	// This path has no lookup ahead of the load, so an unknown atlas fails the handle with either
	// provider instead of throwing from the call.
	if (AddressIsAtlasedSprite(address))
		return StartOperation<T>(address, [address] { return ReadAtlasedSprite<T>(address); });
	return StartOnFile<T>(address, kAssetFolder<T>, Read<T>);
}

template <class T>
LoadHandle<std::vector<T>> LoadByLabelAsync(const std::string& label, std::function<void(const T&)> callback)
{
	if (label.empty())
		return CreateCompletedOperation<std::vector<T>>();
	return StartOperation<std::vector<T>>(label, [label, callback] {
		std::vector<T> assets;
		for (const std::string& path : Manifest().ResourcePathsForLabel(label)) {
			const std::optional<T> asset = TryRead<T>(path);
			if (!asset)
				continue;
			// Called before the whole list is ready, once for each asset as it is read. It runs
			// outside TryRead, so an exception from it fails the whole load.
			if (callback)
				callback(*asset);
			assets.push_back(*asset);
		}
		return assets;
	});
}

// The templates are defined in this source file, so each T needs its explicit instantiation here;
// LoadAsync with a T that is not listed does not link. Each entry also defines the overload for
// the matching kind of reference.
#define LOADS_OF(T, Reference) \
	template LoadHandle<T> LoadAsync<T>(const std::string&); \
	template LoadHandle<std::vector<T>> LoadByLabelAsync<T>(const std::string&, std::function<void(const T&)>); \
	LoadHandle<T> LoadAsync(const Reference& reference) \
	{ \
		return LoadAsync<T>(AddressOf(reference)); \
	}

LOADS_OF(TemplatePtr, TemplateReference)
LOADS_OF(Sprite, SpriteReference)
LOADS_OF(TexturePtr, TextureReference)
LOADS_OF(MaterialPtr, MaterialReference)
LOADS_OF(AudioClipPtr, AudioClipReference)
LOADS_OF(TextAssetPtr, TextAssetReference)
LOADS_OF(AnimatorController, AnimationControllerReference)

LoadHandle<const DataAsset*> LoadAsync(const DataAssetReference& reference)
{
	if (!reference.RuntimeKeyIsValid())
		return CreateCompletedOperation<const DataAsset*>();
	// The name is copied because the reference may be gone when the fetch ends. The store is also
	// looked up only then.
	return StartOperation<const DataAsset*>(AddressOf(reference), [name = AddressOf(reference)] {
		const DataStore* store = DataStore::Installed();
		const DataAsset* asset = store ? store->Find<DataAsset>(name) : nullptr;
		return asset ? asset : throw AssetError("Error loading " + name);
	});
}

LoadHandle<AtlasPtr> LoadAtlas(const std::string& atlasName)
{
	if (atlasName.empty())
		return CreateCompletedOperation<AtlasPtr>();
	return StartOperation<AtlasPtr>(atlasName, [atlasName] { return Read<AtlasPtr>(Manifest().AtlasPath(atlasName)); });
}

InstanceHandle InstantiateAsync(
	const TemplateReference& reference, SceneObject* parent, std::function<void(InstanceHandle)> onComplete)
{
	constexpr std::string_view kFolder = kAssetFolder<TemplatePtr>;
	// The parent is held as a Ref because it may be destroyed before a slow provider answers.
	const auto instantiate = [parent = Ref<SceneObject>(parent), kFolder](const std::string& path) -> Ref<SceneObject> {
		if (parent.WasDestroyed())
			return nullptr;
		return OrFail("Error instantiating " + path,
			[&] { return &Templates::Instantiate(AssetManifest::NameInFolder(path, kFolder), parent); });
	};

	const InstanceHandle handle = reference.RuntimeKeyIsValid()
		? StartOnFile<Ref<SceneObject>>(AddressOf(reference), kFolder, instantiate)
		: CreateCompletedOperation<Ref<SceneObject>>();
	// With a load that is already done this runs before the caller has the returned handle, which
	// is why the callback is given one of its own.
	if (onComplete)
		handle.WhenDone(std::move(onComplete));
	return handle;
}

void ReleaseInstance(InstanceHandle& handle)
{
	// The caller's handle is emptied at once, while the copy inside WhenDone keeps the load going
	// until the instance can be destroyed. A failed or empty load gives a null result and nothing
	// happens, so releasing twice does no harm.
	std::exchange(handle, {}).WhenDone([](InstanceHandle done) {
		if (const Ref<SceneObject> instance = done.Result())
			instance->Destroy();
	});
}

void ReleaseAllInstances(std::span<InstanceHandle> handles)
{
	for (InstanceHandle& handle : handles)
		ReleaseInstance(handle);
}

bool IsSceneBuiltIn(const std::string& sceneName)
{
	return std::ranges::count(Scenes::Available(), sceneName) > 0;
}

bool SceneExists(const std::string& sceneName)
{
	return Manifest().Find(sceneName, kSceneFolder) != nullptr;
}

LoadHandle<Ref<Scene>> LoadSceneAsync(const std::string& sceneName, LoadMode loadMode)
{
	return LoadHandle(Run<Ref<Scene>>(InALaterFrame(Provider().Fetch(sceneName)), [sceneName, loadMode] {
		// The lookup is inside OrFail, so a scene that the manifest lacks is logged like one that
		// cannot be loaded.
		return OrFail("Error loading " + sceneName, [&] {
			const std::string& path = Manifest().ResourcePathForAddress(sceneName, kSceneFolder);
			return &Scenes::Load(AssetManifest::NameInFolder(path, kSceneFolder), loadMode);
		});
	}));
}

LoadHandle<Ref<Scene>> UnloadSceneAsync(Ref<Scene> scene)
{
	return LoadHandle(Run<Ref<Scene>>(InALaterFrame(), [scene] {
		// The scene may have gone during the wait; then there is nothing left to unload.
		if (scene)
			Scenes::Unload(*scene);
		return scene;
	}));
}

} // namespace ResourceLoader
