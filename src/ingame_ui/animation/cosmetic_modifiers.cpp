#include "ingame_ui/animation/cosmetic_modifiers.h"

#include "common/assets/resource_loader.h"
#include "data/all_data.h"

REGISTER_KINDS(CosmeticPetEnabler, CosmeticPlinthSwapper, RemoveInRewardsScreen);

namespace {

template <class Cosmetic>
const Cosmetic* FirstOfKind(const std::vector<CosmeticId>& ids)
{
	for (const CosmeticId id : ids) {
		if (const auto* cosmetic = dynamic_cast<const Cosmetic*>(AllData::Get().allCosmeticData.allCosmetics.Find(id)))
			return cosmetic;
	}
	return nullptr;
}

AnimatedObject* InitAnimated(const SceneObject& instance)
{
	auto* animated = instance.FindBelow<AnimatedObject>(Search::IncludeInactive);
	if (animated)
		animated->Init();
	return animated;
}

} // namespace

Task<> CosmeticPetEnabler::UpdateCosmetics(std::vector<CosmeticId> activeCosmetics)
{
	const auto* cosmetic = FirstOfKind<PetCosmeticObject>(activeCosmetics);
	if (!cosmetic)
		co_return;

	const Ref<SceneObject> instance = co_await ResourceLoader::InstantiateAsync(cosmetic->petTemplate, petContainer);
	if (Exists() && instance)
		pet = InitAnimated(*instance);
}

Task<> CosmeticPlinthSwapper::UpdateCosmetics(std::vector<CosmeticId> activeCosmetics)
{
	const auto* cosmetic = FirstOfKind<PlatformCosmeticObject>(activeCosmetics);
	if (!cosmetic)
		co_return;

	const Ref<SceneObject> instance = co_await ResourceLoader::InstantiateAsync(cosmetic->heroPlatform, plinthParent);
	if (!Exists() || !instance)
		co_return;

	animatedPlinth = InitAnimated(*instance);
	if (plinth)
		plinth->Destroy();
	plinth = instance;
}
