// The play field's set-up and its frame: hovering, pressing and aiming.

#include "ingame_ui/board/play_field_ui.h"

#include "engine/graphics/line.h"
#include "engine/input/input.h"
#include "ingame_ui/board/delay_group.h"
#include "ingame_ui/board/placeholder.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/input/input_controller.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"

REGISTER_KINDS(PlayFieldUI);

namespace {

constexpr int kLinePoints = 24;
constexpr float kDashSpacing = 0.5f;
constexpr float kLineHeadLength = 0.5f;
constexpr float kMarkerHeight = 0.1f;
constexpr Color kValidLine = {1, 0.89f, 0.63f, 1};
constexpr Color kInvalidLine = {1, 0.62f, 0.56f, 1};

template <class T>
T* FirstHit(const std::vector<RayHit>& hits)
{
	// Takes the first hit that has a T above it, so hits that belong to something else do not end
	// the search.
	for (const RayHit& hit : hits) {
		if (T* found = hit.collider ? hit.collider->Object().FindAbove<T>() : nullptr)
			return found;
	}
	return nullptr;
}

// The first view that was hit. A hero's figure does not lie below its view.
AnimatedObject* FirstView(const std::vector<RayHit>& hits)
{
	for (const RayHit& hit : hits) {
		const SceneObject* object = hit.collider ? &hit.collider->Object() : nullptr;
		if (const auto* hero = object ? object->GetComponent<HeroMarker>() : nullptr)
			return hero->parent;
		if (auto* view = object ? object->FindAbove<AnimatedObject>() : nullptr)
			return view;
	}
	return nullptr;
}

template <class View>
View* HoveredUnit(const std::vector<RayHit>& hits)
{
	View* view = FirstHit<View>(hits);
	// Only the first view of this kind is looked at: if it is killed or has no positive id,
	// nothing behind it counts as hovered.
	return view && !view->killed && view->GetId().value > 0 ? view : nullptr;
}

} // namespace

FIELDS_OF(PlayFieldUI, Component, monkeyAnchors, plimpDelayGroups, line, lineHead, lineHeightCurve, targettingObject,
	replacedMark, monkeyPlaceHolderTemplate, plimpPlaceholderTemplate, playedCardContainer)

void PlayFieldUI::Init(PlayerUI& owner, ClientBridge& clientBridge, bool flip)
{
	player = owner;
	bridge = &clientBridge;
	hoverId = ObjectId(0);
	// Mirrors only when the side changes, since a second mirroring would undo the first.
	if (std::exchange(flipEntities, flip) != flip)
		Mirror();
	// Read after the mirroring, because these are world positions and would otherwise lie on the
	// wrong side.
	plimpAnchors = plimpDelayGroups.at(0)->GetPlimpAnchorLocations();
}

void PlayFieldUI::Mirror()
{
	for (SceneObject* anchor : monkeyAnchors) {
		anchor->localPosition.x *= -1;
		// Reflects the forward direction and builds a rotation from it, so the anchor turns
		// without being scaled to a negative size.
		anchor->localRotation = Quaternion::LookRotation(anchor->localRotation * Vector3::kForward * Vector3{-1, 1, 1});
	}
	for (PlimpGroupingController* group : plimpDelayGroups)
		group->Mirror();
}

void PlayFieldUI::OnUpdate()
{
	if (!player || !InGameUI::IsInitialized())
		return;
	// Comes before the early return below, so units keep their places up to date even when nobody
	// points at anything.
	UpdatePlimpPositions();
	MarkReplaced();

	// On mobile there is no pointer to rest on a unit, so it hovers only while a finger is down.
	// Without a play area nothing hovers, though presses still count.
	const bool hovers = playAreaCollider && (!MatchScreenServices::Get().IsMobile() || InputController::IsInputDown());
	const bool pressed = InputController::IsInputDownThisFrame();
	if (!hovers && !pressed)
		return;
	std::vector<RayHit> hits = Colliders::CastRay(InGameUI::GetMouseLocationAsRay(false));

	// Whoever points at a card, a consumable or the interface means nothing that it hides.
	const AnimatedObject* nearest = FirstView(hits);
	// Emptying the hits, instead of returning, lets UpdateHover end a hover that was going on.
	if (nearest && (!dynamic_cast<const Target*>(nearest) || InputController::IsPointerOverUIElement(Layers::kInterface)))
		hits.clear();
	if (hovers)
		UpdateHover(Input::IsPointerThere() ? hits : std::vector<RayHit>());
	if (pressed)
		UpdateSelectedObject(hits);
}

// Ends the old hover and starts a new one in separate calls. Going straight from one unit to
// another reports leaving in one frame and entering in the next.
void PlayFieldUI::UpdateHover(const std::vector<RayHit>& hits)
{
	Monkey* monkey = HoveredUnit<Monkey>(hits);
	Plimp* plimp = HoveredUnit<Plimp>(hits);
	const auto enter = [this](auto& view) {
		hoverId = view.GetId();
		OnHoveredOverCard(
			hoverId, view.cardData, view.Variables(), view.GetPosition(), view.GetActiveInfos(false), view.cosmetics);
	};

	if (hoverId.value > 0) {
		// Either kind may hold the hovered id, so the hover lasts as long as one of the two still
		// matches.
		if (!(monkey && monkey->GetId() == hoverId) && !(plimp && plimp->GetId() == hoverId))
			OnHoveredOffCard();
	} else if (monkey) {
		enter(*monkey);
	} else if (plimp) {
		enter(*plimp);
	}
}

void PlayFieldUI::OnHoveredOverCard(ObjectId id, const CardData* cardData, const VariableMap& variables, Vector3 position,
	const std::vector<int64_t>& infoIds, const std::vector<CosmeticId>& cosmetics)
{
	onHoveredOverCard(id, cardData, variables, position, infoIds, cosmetics);
	hoveredCard = cardData;
}

void PlayFieldUI::OnHoveredOffCard()
{
	// Needs the old id, so hoverId is cleared only afterwards.
	onHoveredOffCard(hoverId);
	hoveredCard = nullptr;
	hoverId = ObjectId(0);
}

void PlayFieldUI::RenewHover()
{
	// The next UpdateHover finds no hover and enters the unit afresh, with its current variables
	// and infos.
	if (hoverId.value > 0)
		OnHoveredOffCard();
}

void PlayFieldUI::UpdateSelectedObject(const std::vector<RayHit>& hits)
{
	AnimatedObject* selected = FirstView(hits);
	const auto* target = dynamic_cast<Target*>(selected);
	// Presses on the other player's units are ignored, as are views that are not targets.
	if (!target || target->GetPlayerId() != player->playerId)
		return;

	if (dynamic_cast<Monkey*>(selected)) {
		const bool mayAttack =
			std::ranges::count(player->availableActions.canAttackWithMonkeys, target->GetId(), &AttackWithMonkey::id) > 0;
		selected->Trigger(mayAttack ? "Selected" : "SelectedInvalid");
	} else if (const auto* hero = dynamic_cast<HeroUI*>(selected)) {
		if (hero->heroButton->interactable)
			selected->Trigger("Selected");
	} else if (dynamic_cast<Plimp*>(selected)) {
		selected->Trigger("Selected");
	}
}

void PlayFieldUI::SetPlayArea(BoxCollider* collider)
{
	playAreaCollider = collider;
	// A line aimed in the old area would otherwise stay on the screen.
	ClearTargetingMarker();
}

void PlayFieldUI::SetTargetingMarkerPositions(bool validTarget, Vector3 startPos, Vector3 endPos, Vector3 targetPosition)
{
	// The line snaps to a valid target, and otherwise ends at endPos.
	SetTargetingLine(startPos, validTarget ? targetPosition : endPos, validTarget);
	SetTargetingMarker(validTarget, targetPosition);
}

void PlayFieldUI::SetTargetingLine(Vector3 start, Vector3 end, bool validTarget)
{
	const auto pointAt = [&](float t) {
		// The arc is added in the world and then brought into the line's own space, in which its
		// points are kept.
		return line->Object().ToLocal(Lerp(start, end, t) + Vector3::kUp * lineHeightCurve.Evaluate(t));
	};
	// Broken while it points at nothing, so that this reads without the colour.
	const int dashes = std::max(2, static_cast<int>(Distance(start, end) / kDashSpacing));
	// Two points for each dash: a distance of 3 gives 6 dashes and 12 points. The minimum of two
	// dashes also keeps points - 1 above zero below.
	const int points = validTarget ? kLinePoints : 2 * dashes;
	line->dashed = !validTarget;
	line->points.resize(points);
	for (int i = 0; i < points; ++i)
		line->points[i] = pointAt(float(i) / (points - 1));

	const Vector3 tip = line->points.back();
	// The direction comes from the last 24th of the arc, so the head follows the curve and not the
	// straight way from the start. It is centred on the tip, with 0.25 on either side.
	const Vector3 halfHead = (tip - pointAt(1 - 1.f / kLinePoints)).Normalized() * kLineHeadLength / 2;
	lineHead->points = {tip - halfHead, tip + halfHead};
	line->color = lineHead->color = validTarget ? kValidLine : kInvalidLine;
	line->Object().SetActive(true);
}

void PlayFieldUI::SetTargetingMarker(bool validTarget, Vector3 targetPosition)
{
	targettingObject->SetActive(validTarget);
	// The height is fixed, so the marker lies at the same level whatever the height of the target.
	if (validTarget)
		targettingObject->SetWorldPosition({targetPosition.x, kMarkerHeight, targetPosition.z});
}

void PlayFieldUI::ClearTargetingMarker()
{
	line->Object().SetActive(false);
	targettingObject->SetActive(false);
}
