/*
 * Builds a hero's board figure for the menus and calms its animations. Build loads the model, sets
 * it upright, loads its picture and removes the parts marked for removal. SetAtEase then works on
 * a finished model and swaps the controllers of its body and face.
 */
#include "menus/rewards/hero_model.h"

#include "common/assets/resource_loader.h"
#include "data/art.h"
#include "engine/graphics/image.h"
#include "ingame_ui/animation/cosmetic_modifiers.h"

namespace {

// The part is told by the name of the present controller, and "Body" wins if both words occur.
// Other animators, and heroes without a calm controller, are left as they are.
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

Task<Ref<SceneObject>> HeroModel::Build(const HeroArtData& art, Ref<SceneObject> parent)
{
	const Ref<SceneObject> model = co_await ResourceLoader::InstantiateAsync(art.heroTemplate, parent);
	if (!parent || !model)
		co_return nullptr;

	// On the board it leans back, to face the camera.
	model->localRotation = {};
	if (const SceneObject* figure = model->FindDescendant("figure"))
		ResourceLoader::LoadSpriteFromSpriteReference(art.figure, figure->GetComponent<Image>());
	const auto found = model->FindAllBelow<RemoveInRewardsScreen>(Search::IncludeInactive);
	// The search is copied into a list first, since destroying parts changes the tree being
	// searched. A part that went with its parent is then found null and skipped.
	for (const Ref<RemoveInRewardsScreen>& part : std::vector<Ref<RemoveInRewardsScreen>>(found.begin(), found.end())) {
		if (part)
			part->Object().Destroy();
	}
	co_return model;
}

Task<> HeroModel::SetAtEase(Ref<SceneObject> model, const HeroArtData& art)
{
	const auto found = model->FindAllBelow<Animator>(Search::IncludeInactive);
	for (const Ref<Animator>& animator : std::vector<Ref<Animator>>(found.begin(), found.end()))
		co_await ::SetAtEase(animator, art);
}
