#include "menus/common/hero_stand.h"

#include "data/all_data.h"
#include "ingame_ui/animation/cosmetic_modifiers.h"
#include "menus/rewards/hero_model.h"

namespace {

template <class T>
std::vector<Ref<T>> PartsOf(const SceneObject& object)
{
	const auto parts = object.FindAllBelow<T>(Search::IncludeInactive);
	return {parts.begin(), parts.end()};
}

} // namespace

Task<bool> HeroStand::ShowHero(HeroId hero, std::vector<CosmeticId> cosmetics)
{
	Object().DestroyChildren();
	const HeroData* data = AllData::Get().allHeroesData.GetHero(hero);
	if (!data)
		co_return false;

	// A hero who loads too long finds its place gone.
	const Ref<SceneObject> place = SceneObject::Create("place", &Object());
	const Ref<SceneObject> model = co_await HeroModel::Build(*data->heroArtData, place);
	if (!Exists() || !model)
		co_return false;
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

	// A battle against a boss is neither won nor lost, so the hero stands at ease.
	const bool isBossBattle = result.gameInfo.GameType == GameType::BossBattle;
	if (isBossBattle)
		co_await HeroModel::SetAtEase(&Object(), *AllData::Get().allHeroesData.GetHero(result.activeHero)->heroArtData);
	if (!Exists())
		co_return;

	// The pet's animator is among these.
	for (const auto& animator : PartsOf<Animator>(Object())) {
		if (!isBossBattle && !result.draw)
			animator->SetTrigger(result.win ? "Victory" : "Defeat");
		AnimatorWrapper(animator).SetBool("InStore", false);
	}
}

REGISTER_KINDS(HeroStand);
