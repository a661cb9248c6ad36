#pragma once

#include "common/assets/resource_loader.h"
#include "engine/core/paths.h"
#include "support/support.h"

#include <filesystem>

NAMED_ENUM(AssetStore, uint8_t, Packaged, Delayed);

// A test's own files, served beside the content.
class TestAssets {
public:
	TestAssets() { Scenes::AddContentFolder(folder.path); }

	void Write(std::string_view path, std::string_view bytes) const { folder.Write(path, bytes); }

	// Files that are written after this are not known. The frames count for the delayed store only.
	void Install(AssetStore store, std::map<std::string, int> framesByAddress = {}) const
	{
		if (store == AssetStore::Packaged) {
			ResourceLoader::InitializeAsync(std::make_unique<ResourceProviderResources>(Manifest()));
			return;
		}
		auto provider = std::make_unique<ResourceProviderCatalog>(Manifest());
		provider->framesByAddress = std::move(framesByAddress);
		ResourceLoader::InitializeAsync(std::move(provider));
	}

private:
	AssetManifest Manifest() const
	{
		AssetManifest manifest = AssetManifest::OfFolder(folder.path);
		LeadHere(manifest.assets);
		LeadHere(manifest.atlases);
		AssetManifest content = ResourceLoader::LoadAssetManifest();
		manifest.assets.merge(content.assets);
		manifest.atlases.merge(content.atlases);
		return manifest;
	}

	// Paths start from the content, but the engine finds scenes and templates in this folder by itself.
	void LeadHere(std::map<std::string, Resource>& resources) const
	{
		const std::filesystem::path here = std::filesystem::relative(folder.path, ContentPath());
		for (auto& [address, resource] : resources) {
			if (!resource.path.starts_with("scenes/") && !resource.path.starts_with("templates/"))
				resource.path = here / resource.path;
		}
	}

	TemporaryFolder folder;
};
