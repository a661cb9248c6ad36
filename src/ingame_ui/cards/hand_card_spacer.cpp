/*
 * Chooses one of three poses for a card each frame: the locked one, else the raised one while it
 * is hovered or grabbed, else its place in the hand. Place puts the object and its collider there
 * at once, while EaseTowards lets the graphics follow from cardTransform, the pose they had last.
 * Button events set the hover state and are passed on to listeners; the hand's layout only writes
 * handTransform, which the next update takes up. Init has to run first, as OnUpdate does nothing
 * without a card.
 */
#include "ingame_ui/cards/hand_card_spacer.h"

#include "engine/graphics/camera.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/animation/screen_fit.h"
#include "ingame_ui/cards/card.h"
#include "ingame_ui/cards/card_cues.h"
#include "ingame_ui/input/input_controller.h"
#include "ingame_ui/screen/in_game_ui.h"

namespace {

constexpr float kHoverLerpDuration = 0.08f;
constexpr float kRegularLerpDuration = 0.2f;
constexpr float kFastLerpDuration = 0.1f;

// A raised card's collider stands before those of its neighbours.
constexpr float kColliderStep = 0.25f;
constexpr float kRiseFromBelow = 2;
constexpr float kMobileLift = 1.25f;

// Keeps a raised card clear of the deck and the end-turn button.
constexpr float kCornerRoom = 1.1f;

// Queues. The card of a unit and the boxes beside it come 60 forward.
constexpr int kOverHoverCards = 80;

// A smaller card leaves out its rules.
constexpr float kReadableScale = 0.7f;

} // namespace

void HandCardSpacer::Init(SceneObject& anchor)
{
	card = Object().GetComponent<Cards::Card>();
	hoverAnchor = anchor;
	markersContainer = card->graphics->FindDescendant("Markers");
	handTransform = cardTransform = HandTransform::Of(*card->graphics);
	// A card without a button raises no hover or press events, and without a colliderContainer
	// Place moves only the object.
	if (!card->cardBtn)
		return;

	colliderContainer = card->cardBtn->Object();
	Listen(card->cardBtn->OnHovered, &HandCardSpacer::OnHover);
	Listen(card->cardBtn->OnMouseDown, &HandCardSpacer::OnPress);
}

void HandCardSpacer::SetPositionUnderTarget()
{
	// Down is the card's own, so a tilted card sinks along its tilt. Only the graphics' pose
	// changes, and the next updates ease it back up.
	cardTransform = handTransform.Moved(handTransform.rotation * Vector3::kUp * -kRiseFromBelow);
	cardTransform.ApplyTo(*card->graphics);
}

void HandCardSpacer::InstantTransmition()
{
	Place(handTransform, handTransform);
	cardTransform = handTransform;
	cardTransform.ApplyTo(*card->graphics);
}

void HandCardSpacer::Lock(std::optional<HandTransform> pose, bool holdsUp)
{
	lockedTransform = pose;
	// The queue shift is applied only when the flag changes. Holding a card up twice adds 80 once,
	// and the later lock or release takes the same 80 back.
	if (std::exchange(isHeldUp, holdsUp) != holdsUp)
		CardCues::BringForward(*card, holdsUp ? kOverHoverCards : -kOverHoverCards);
}

bool HandCardSpacer::MayHover() const
{
	return !InGameUI::IsPerformingAction() && !InputController::IsInputLocked(InputLockType::HoverCard);
}

void HandCardSpacer::OnHover(bool enter)
{
	// Leaving skips the MayHover check, so a hover that began before an action or an input lock
	// can still end.
	if (!enter) {
		cardHovered = false;
		onHoveredOffCard(*card);
		return;
	}
	if (!MayHover())
		return;

	cardHovered = true;
	CardCues::PlaySelectSound(*card);
	onHoveredOverCard(*card);
}

void HandCardSpacer::OnPress()
{
	onGrabbedCard(*card);
}

void HandCardSpacer::OnUpdate()
{
	if (!card)
		return;

	// The pointer may have come while hovering was not allowed.
	if (!IsHovered() && !IsLocked() && card->cardBtn && card->cardBtn->interactable && card->cardBtn->IsPointerOver())
		OnHover(true);

	card->SetBool("Raised", IsHovered() && !IsLocked());
	card->SetBool("Small", !IsHovered() && !IsLocked() && handTransform.scale.x < kReadableScale);
	if (markersContainer)
		markersContainer->SetActive(!IsLocked());

	if (lockedTransform) {
		Place(*lockedTransform, *lockedTransform);
		EaseTowards(*lockedTransform, kFastLerpDuration);
	} else if (IsHovered()) {
		// Only the collider steps forward and grows; it stays at the hand's place while the
		// graphics go to RaisedPose.
		const HandTransform nearer = handTransform.Moved(handTransform.rotation * Vector3::kForward * -kColliderStep);
		Place(handTransform, nearer.Scaled(risesFromBottom ? InGameUI::CardScale : 1));
		EaseTowards(RaisedPose(), kHoverLerpDuration);
	} else {
		Place(handTransform, handTransform);
		EaseTowards(handTransform, kRegularLerpDuration);
	}
}

HandTransform HandCardSpacer::RaisedPose() const
{
	const Camera* camera = Camera::Main();
	if (!camera || !hoverAnchor)
		return handTransform;

	// Only the sideways place in the view is kept from the hand. The depth becomes offset.z, so
	// raised cards stand equally far from the camera whatever their depth in the hand.
	Vector3 point = camera->WorldToViewportPoint(handTransform.position);
	point.z = offset.z;

	Vector3 shift = {offset.x, 0, 0};
	if (risesFromBottom) {
		const float viewWidth =
			Distance(camera->ViewportToWorldPoint({0, 0, point.z}), camera->ViewportToWorldPoint({1, 0, point.z}));
		// World units become a share of the view: if it is 11 wide at that depth, 1.1 / 11 keeps
		// the card's middle 0.1 inside both safe edges.
		const float margin = kCornerRoom / viewWidth;
		point.x = std::min(std::max(point.x, QM3DSafeArea::LeftRatio() + margin), QM3DSafeArea::RightRatio() - margin);
		point.y = QM3DSafeArea::BottomRatio();
		shift.y = offset.y * hoverScale * (MatchScreenServices::Get().UseMobileSettings() ? kMobileLift : 1);
	}

	HandTransform pose = HandTransform::Of(*hoverAnchor).Scaled(hoverScale);
	// The shift is turned with the camera, so that right and up are those of the screen.
	pose.position = camera->ViewportToWorldPoint(point) + camera->Object().WorldRotation() * shift;
	return pose;
}

void HandCardSpacer::Place(const HandTransform& pose, const HandTransform& colliderPose)
{
	// The object moves first, since moving it later would carry along a collider that hangs below
	// it.
	pose.WithScale(Vector3::kOne).ApplyTo(Object());
	if (colliderContainer)
		colliderPose.ApplyTo(*colliderContainer);
}

void HandCardSpacer::EaseTowards(const HandTransform& pose, float duration)
{
	cardTransform = cardTransform.EasedTowards(pose, duration, Clock::DeltaTime());
	cardTransform.ApplyTo(*card->graphics);
}
