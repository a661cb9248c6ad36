#include "menus/end_of_match/hero_stand.h"

#include "common/assets/resource_loader.h"
#include "data/all_data.h"
#include "engine/graphics/image.h"
#include "ingame_ui/animation/cosmetic_modifiers.h"

namespace {

template <class T>
std::vector<Ref<T>> PartsOf(const SceneObject& object)
{
	const auto parts = object.FindAllBelow<T>(Search::IncludeInactive);
	return {parts.begin(), parts.end()};
}

// A battle against a boss is neither won nor lost, so the hero stands at ease.
Task<> SetAtEase(Ref<Animator> animator, const HeroArtData& art)
{
	const auto moves = [&](std::string_view part) { return animator->Controller().name.find(part) != std::string::npos; };
	if (!animator || !(moves("Body") || moves("Face")))
		co_return;
	const AnimationControllerReference& atEase = moves("Body") ? art.bodyCosmeticController : art.faceCosmeticController;
	if (!atEase.RuntimeKeyIsValid())
		co_return;
	const AnimatorController controller = co_await ResourceLoader::LoadAsync(atEase);
	if (animator)
		animator->SetController(controller);
}

} // namespace

Task<> HeroStand::LoadHero(MatchResult result)
{
	const HeroData* hero = AllData::Get().allHeroesData.GetHero(result.activeHero);
	if (!hero)
		co_return;
	const HeroArtData& art = *hero->heroArtData;
	const Ref<SceneObject> model = co_await ResourceLoader::InstantiateAsync(art.heroTemplate, &Object());
	if (!Exists() || !model)
		co_return;

	// On the board it leans back, to face the camera.
	model->localRotation = {};
	if (const SceneObject* figure = model->FindDescendant("figure"))
		ResourceLoader::LoadSpriteFromSpriteReference(art.figure, figure->GetComponent<Image>());
	for (const auto& part : PartsOf<RemoveInRewardsScreen>(*model)) {
		if (part)
			part->Object().Destroy();
	}
	co_await Dress(result.cosmetics);
	if (!Exists())
		co_return;

	// The pet's animator is among these.
	for (const auto& animator : PartsOf<Animator>(*model)) {
		if (result.gameInfo.GameType == GameType::BossBattle)
			co_await SetAtEase(animator, art);
		else if (!result.draw)
			animator->SetTrigger(result.win ? "Victory" : "Defeat");
		AnimatorWrapper(animator).SetBool("InStore", false);
	}
}

Task<> HeroStand::Dress(std::vector<CosmeticId> cosmetics)
{
	for (const auto& modifier : PartsOf<CosmeticModifier>(Object())) {
		if (modifier)
			co_await modifier->UpdateCosmetics(cosmetics);
	}
}

REGISTER_KINDS(HeroStand);
