/*
 * Turns things on the match screen into pointer positions. On projects points of a view's
 * colliders to the screen and takes the first at which the pointer really hits that view. Targets,
 * cards and abilities are looked up, refused with a ScriptError when missing, and passed to On,
 * while slots and the board are projected directly.
 */
#include "ingame_ui/input/pointer_places.h"

#include "engine/graphics/camera.h"
#include "engine/graphics/screen.h"
#include "engine/input/pointer.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/units/hero_ui.h"

namespace {

Vector2 ToScreen(Vector3 point)
{
	return InGameUI::GetActiveCamera()->WorldToScreenPoint(point).XY();
}

template <class View>
View& Required(View* view, std::string_view what)
{
	if (!view)
		throw ScriptError(fmt::format("The screen has no view of {}", what));
	return *view;
}

} // namespace

Vector2 PointerPlaces::On(const SceneObject& view)
{
	// From the middle of its collider outwards.
	constexpr std::array kSteps = {0.0f, -0.2f, 0.2f, -0.4f, 0.4f};
	for (const BoxCollider* collider : view.FindAllBelow<BoxCollider>()) {
		const Bounds box = collider->Box();
		// The steps are shares of the box's size. A box 10 wide is tried at x offsets 0, -2, 2, -4
		// and 4 for each y, 25 points in all, so a partly covered view can still be reached.
		for (const float y : kSteps) {
			for (const float x : kSteps) {
				const Vector2 point =
					ToScreen(collider->Object().ToWorld(box.center + Vector3{x * box.size.x, y * box.size.y, 0}));
				// Points off the screen are passed over, and a hit on something else that lies in
				// front does not count.
				const SceneObject* hit = Rect::Between({}, Screen::Size()).Contains(point) ? Pointer::ObjectAt(point) : nullptr;
				if (hit && hit->IsWithin(view))
					return point;
			}
		}
	}
	// Also reached when the view has no box collider at all.
	const SceneObject* cover = Pointer::ObjectAt(ToScreen(view.WorldPosition()));
	throw ScriptError(
		fmt::format("The pointer cannot reach {}; over it lies {}", view.Path(), cover ? cover->Path() : "nothing"));
}

Vector2 PointerPlaces::OnTarget(ObjectId id)
{
	const Target& view = Required(InGameUI::TryGetTarget(id), "target " + ToString(id));
	const auto* hero = dynamic_cast<const HeroUI*>(&view);
	return On(hero ? hero->heroButton->Object() : view.Object());
}

Vector2 PointerPlaces::OnHandCard(ObjectId id)
{
	return On(Required(InGameUI::GetClientUI()->handUI->GetCard(id), "card " + ToString(id)).Object());
}

Vector2 PointerPlaces::OnAbility(int abilityIndex)
{
	return On(Required(InGameUI::GetClientUI()->heroUI->GetAbility(abilityIndex), "that ability").button->Object());
}

Vector2 PointerPlaces::OnMonkeySlot(int slot)
{
	return ToScreen(InGameUI::GetClientUI()->playFieldUI->monkeyAnchors.at(slot)->WorldPosition());
}

Vector2 PointerPlaces::OnBoard()
{
	// The board is taken to lie at the world's origin.
	return ToScreen({});
}

void TakeAndCarry(ScriptedPlayer& player, Vector2 from, Vector2 to)
{
	// The way is split so that the drag passes points in between: from x 0 to 100 it stops at 25,
	// 50, 75 and 100.
	constexpr int kSteps = 4;
	player.MoveTo(from);
	player.Press();
	for (int step = 1; step <= kSteps; ++step)
		player.MoveTo(from + (to - from) * (static_cast<float>(step) / kSteps));
}
