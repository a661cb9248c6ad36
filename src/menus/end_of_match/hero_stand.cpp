/*
 * Builds the model of the hero that was played, dresses it and then sets its animators to match
 * the outcome. An unknown hero or a model that cannot be built leaves the stand as it is. Both
 * coroutines take their arguments by value, so that these outlast the caller during a wait.
 */
#include "menus/end_of_match/hero_stand.h"

#include "data/all_data.h"
#include "ingame_ui/animation/cosmetic_modifiers.h"
#include "menus/rewards/hero_model.h"

namespace {

template <class T>
std::vector<Ref<T>> PartsOf(const SceneObject& object)
{
	// Copied into Refs, because Dress waits between parts and tests each again before using it.
	const auto parts = object.FindAllBelow<T>(Search::IncludeInactive);
	return {parts.begin(), parts.end()};
}

} // namespace

Task<> HeroStand::LoadHero(MatchResult result)
{
	const HeroData* hero = AllData::Get().allHeroesData.GetHero(result.activeHero);
	if (!hero)
		co_return;
	const HeroArtData& art = *hero->heroArtData;
	const Ref<SceneObject> model = co_await HeroModel::Build(art, &Object());
	if (!model)
		co_return;
	// Comes before the animators are gathered, so that those the cosmetics bring are found too.
	co_await Dress(result.cosmetics);
	if (!Exists())
		co_return;

	// A battle against a boss is neither won nor lost, so the hero stands at ease.
	const bool hasOutcome = result.gameInfo.GameType != GameType::BossBattle && !result.draw;
	if (result.gameInfo.GameType == GameType::BossBattle)
		co_await HeroModel::SetAtEase(model, art);
	if (!Exists())
		co_return;

	// The pet's animator is among these.
	for (const auto& animator : PartsOf<Animator>(*model)) {
		if (hasOutcome)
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
