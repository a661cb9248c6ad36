#include "menus/common/hero_stand.h"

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

Task<bool> HeroStand::ShowHero(HeroId hero, std::vector<CosmeticId> cosmetics)
{
	Object().DestroyChildren();
	const HeroData* data = AllData::Get().allHeroesData.GetHero(hero);
	if (!data)
		co_return false;

	// A hero who loads too long finds its place gone.
	const HeroArtData& art = *data->heroArtData;
	const Ref<SceneObject> place = SceneObject::Create("place", &Object());
	const Ref<SceneObject> model = co_await ResourceLoader::InstantiateAsync(art.heroTemplate, place);
	if (!Exists() || !model)
		co_return false;

	// On the board it leans back, to face the camera.
	model->localRotation = {};
	if (const SceneObject* figure = model->FindDescendant("figure"))
		ResourceLoader::LoadSpriteFromSpriteReference(art.figure, figure->GetComponent<Image>());
	for (const auto& part : PartsOf<RemoveInRewardsScreen>(*model)) {
		if (part)
			part->Object().Destroy();
	}
	co_await Dress(std::move(cosmetics));
	co_return Exists() && model;
}

Task<> HeroStand::Dress(std::vector<CosmeticId> cosmetics)
{
	worn = std::move(cosmetics);
	if (std::exchange(isDressing, true))
		co_return;

	// What is chosen while something else loads is put on next.
	for (std::optional<std::vector<CosmeticId>> shown; Exists() && shown != worn;) {
		shown = worn;
		for (const auto& modifier : PartsOf<CosmeticModifier>(Object())) {
			if (modifier)
				co_await modifier->UpdateCosmetics(*shown);
		}
	}
	isDressing = false;
}

Task<> HeroStand::LoadHero(MatchResult result)
{
	if (!co_await ShowHero(result.activeHero, result.cosmetics))
		co_return;

	// The pet's animator is among these.
	const HeroArtData& art = *AllData::Get().allHeroesData.GetHero(result.activeHero)->heroArtData;
	for (const auto& animator : PartsOf<Animator>(Object())) {
		if (result.gameInfo.GameType == GameType::BossBattle)
			co_await SetAtEase(animator, art);
		else if (!result.draw)
			animator->SetTrigger(result.win ? "Victory" : "Defeat");
		AnimatorWrapper(animator).SetBool("InStore", false);
	}
}

REGISTER_KINDS(HeroStand);
