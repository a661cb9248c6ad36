#pragma once

#include "common/assets/resource_loader.h"
#include "common/basics/messaging.h"
#include "common/runtime/component_singleton.h"

// Answers the engine's requests for atlases and keeps them. A scene that is loaded while an atlas is on its way stays
// hidden until that has come, so that no screen shows blank sprites. Asking for the Instance starts it.
class AtlasLateBinding : public ComponentSingleton<AtlasLateBinding> {
public:
	struct AtlasLoadingStarted : Message<Scene&> {};
	struct AtlasLoadingComplete : Message<Scene&> {};

	bool AtlasesAreLoading() const;

	// False unless the atlas is loaded.
	bool TryReleaseAtlas(const std::string& atlasName);

	// Counts as the load of an atlas for that long, in real time.
	Task<> FakeAtlasLoadingForSeconds(float seconds);

protected:
	void OnEnable() override;
	void OnDisable() override;

private:
	Task<> OnAtlasRequested(std::string atlasName, SpriteAtlas::Answer callback);
	Task<> ActivateAfterLateBind(Ref<Scene> scene);

	std::map<std::string, LoadHandle<AtlasPtr>> atlasHandles;
	int isFakeLoading = 0;
	ListenerId requestListener = 0;
	ListenerId sceneListener = 0;
};
