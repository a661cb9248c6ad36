/*
 * Loads atlases as sprites ask for them, and hides a newly loaded scene while one is on its way.
 * OnEnable subscribes to both events. A request leaves its handle in atlasHandles, which holds the
 * atlas until TryReleaseAtlas drops it. When a scene is loaded, its images are made to ask early,
 * so that AtlasesAreLoading can tell whether there is anything to wait for.
 */
#include "common/assets/atlas_late_binding.h"

#include "common/basics/debug.h"
#include "engine/graphics/image.h"

#include <algorithm>

namespace {

// By themselves, sprites would ask only when they are first drawn.
void RequestAtlasesOf(const Scene& scene)
{
	for (const Image* image : scene.FindAll<Image>())
		image->sprite.GetPicture();
}

std::vector<Ref<SceneObject>> HideRootsOf(const Scene& scene)
{
	// Only roots that were active are noted, so the others stay inactive afterwards. Collecting
	// them first keeps the loop over the scene's roots apart from whatever SetActive sets off.
	std::vector<Ref<SceneObject>> hidden;
	for (SceneObject* root : scene.Roots()) {
		if (root->IsActive())
			hidden.emplace_back(root);
	}
	for (const Ref<SceneObject>& root : hidden) {
		if (root)
			root->SetActive(false);
	}
	return hidden;
}

} // namespace

bool AtlasLateBinding::AtlasesAreLoading() const
{
	return isFakeLoading > 0 || std::ranges::any_of(atlasHandles, [](const auto& entry) { return entry.second.Loading(); });
}

bool AtlasLateBinding::TryReleaseAtlas(const std::string& atlasName)
{
	const auto found = atlasHandles.find(atlasName);
	if (found == atlasHandles.end() || !found->second.Succeeded())
		return false;
	atlasHandles.erase(found);
	return true;
}

Task<> AtlasLateBinding::FakeAtlasLoadingForSeconds(float seconds)
{
	// A count rather than a flag, because calls may overlap: with calls of 1 and 3 seconds it goes
	// 1, 2, 1, 0 and stays above zero for the full 3.
	++isFakeLoading;
	co_await Delay(FromSeconds(seconds));
	--isFakeLoading;
}

void AtlasLateBinding::OnEnable()
{
	requestListener = Listen(SpriteAtlas::onRequested, &AtlasLateBinding::OnAtlasRequested);
	sceneListener = Listen(Scenes::onLoaded, &AtlasLateBinding::ActivateAfterLateBind);
}

void AtlasLateBinding::OnDisable()
{
	SpriteAtlas::onRequested.Remove(requestListener);
	Scenes::onLoaded.Remove(sceneListener);
}

Task<> AtlasLateBinding::OnAtlasRequested(std::string atlasName, SpriteAtlas::Answer callback)
{
	const bool firstRequest = !atlasHandles.contains(atlasName);
	// The first request starts the load and reports its failure; requests that come meanwhile
	// share the handle and get no answer if it fails. Erasing a failed entry lets a later request
	// try again.
	if (firstRequest)
		atlasHandles[atlasName] = ResourceLoader::LoadAtlas(atlasName);

	const auto handle = atlasHandles[atlasName];
	co_await handle.Ended();
	if (handle.Succeeded()) {
		callback(handle.Result());
	} else if (firstRequest) {
		QMDebug::LogError("ALB: Couldn't load atlas: " + atlasName);
		atlasHandles.erase(atlasName);
	}
}

Task<> AtlasLateBinding::ActivateAfterLateBind(Ref<Scene> scene)
{
	RequestAtlasesOf(*scene);
	if (!AtlasesAreLoading())
		co_return;
	const auto hidden = HideRootsOf(*scene);
	if (hidden.empty())
		co_return;

	// Listeners that heard of the start hear of the end, also when the scene is unloaded meanwhile.
	const auto memory = scene->shared_from_this();
	Scene& announced = *scene;
	Messaging<AtlasLoadingStarted>::Send(announced);
	// Waits for whatever atlas is loading, also one that another scene asked for.
	while (AtlasesAreLoading())
		co_await NextFrame();
	for (const Ref<SceneObject>& root : hidden) {
		if (root)
			root->SetActive(true);
	}
	Messaging<AtlasLoadingComplete>::Send(announced);
}
