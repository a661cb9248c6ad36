/*
 * Each modifier takes the first cosmetic of its kind from the active ones and changes its part of
 * the display. Pet and plinth wait for a template to load, then make sure that they still exist
 * before they touch their fields. The portrait changes at once and returns an empty task.
 */
#include "ingame_ui/animation/cosmetic_modifiers.h"

#include "common/assets/resource_loader.h"
#include "data/all_data.h"
#include "ingame_ui/panels/show_picture.h"

REGISTER_KINDS(CosmeticPetEnabler, CosmeticPlinthSwapper, CosmeticPortrait, RemoveInRewardsScreen);

namespace {

AnimatedObject* InitAnimated(const SceneObject& instance)
{
	// Null when the template has nothing animated, which GetAnimated then passes on.
	auto* animated = instance.FindBelow<AnimatedObject>(Search::IncludeInactive);
	if (animated)
		animated->Init();
	return animated;
}

} // namespace

Task<> CosmeticPetEnabler::UpdateCosmetics(std::vector<CosmeticId> activeCosmetics)
{
	const auto* cosmetic = AllData::Get().allCosmeticData.First<PetCosmeticObject>(activeCosmetics);
	// Comes before the check, so that cosmetics without a pet still clear away the old one.
	petContainer->DestroyChildren();
	if (!cosmetic)
		co_return;

	const Ref<SceneObject> instance = co_await ResourceLoader::InstantiateAsync(cosmetic->petTemplate, petContainer);
	if (Exists() && instance)
		pet = InitAnimated(*instance);
}

Task<> CosmeticPlinthSwapper::UpdateCosmetics(std::vector<CosmeticId> activeCosmetics)
{
	const auto* cosmetic = AllData::Get().allCosmeticData.First<PlatformCosmeticObject>(activeCosmetics);
	if (!cosmetic)
		co_return;

	const Ref<SceneObject> instance = co_await ResourceLoader::InstantiateAsync(cosmetic->heroPlatform, plinthParent);
	if (!Exists() || !instance)
		co_return;

	animatedPlinth = InitAnimated(*instance);
	// The old plinth goes only once the new one is there, so a failed load leaves it standing. The
	// field then names the new one, which the next change replaces.
	if (plinth)
		plinth->Destroy();
	plinth = instance;
}

Task<> CosmeticPortrait::UpdateCosmetics(std::vector<CosmeticId> activeCosmetics)
{
	const AllCosmeticData& cosmetics = AllData::Get().allCosmeticData;
	const auto* worn = cosmetics.First<PortraitCosmeticObject>(activeCosmetics);
	if (!worn)
		return {};

	const auto* overlay = cosmetics.First<OverlayCosmeticObject>(activeCosmetics);
	ownFigure->SetActive(false);
	ShowPicture(*portrait, worn->spriteSmall);
	ShowPicture(*portraitOverlay, overlay ? overlay->spriteSmall : SpriteReference());
	return {};
}
