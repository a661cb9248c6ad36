#pragma once

#include "engine/scene/scene_object.h"
#include "ingame_ui/cards/hand_transform.h"
#include "ingame_ui/screen/forward.h"

// Moves a card between its place in a hand, its raised pose and a pose that somebody locks it in. The graphics glide,
// while the collider stays in the hand, so that a rising card cannot slip from under the pointer.
class HandCardSpacer : public Component {
public:
	// The anchor gives the rotation and the scale of the raised card.
	void Init(SceneObject& hoverAnchor);

	void SetHandPosition(Vector3 position, Quaternion rotation, Vector3 scale) { handTransform = {position, rotation, scale}; }
	void SetHandPositionFromOther(const HandCardSpacer& other) { handTransform = other.handTransform; }

	// Puts the card below its place, from where it rises.
	void SetPositionUnderTarget();
	void InstantTransmition();

	void SetLockedPosition(const HandTransform& pose) { Lock(pose, false); }
	void ReleaseLockedPosition() { Lock({}, false); }

	// Locks it where it can be read, over whatever the pointer enlarges, until it is locked elsewhere or released.
	void HoldUp(const HandTransform& pose) { Lock(pose, true); }
	bool IsLocked() const { return lockedTransform.has_value(); }

	void StartHolding() { cardGrabbed = true; }
	void StopHolding() { cardHovered = cardGrabbed = false; }
	bool IsHovered() const { return cardHovered || cardGrabbed; }

	// Where the graphics are.
	Vector3 GetPosition() const { return cardTransform.position; }

	void OnHover(bool enter);
	void OnPress();

	Event<Cards::Card&> onGrabbedCard;
	Event<Cards::Card&> onHoveredOverCard;
	Event<Cards::Card&> onHoveredOffCard;

	HandTransform handTransform;

	// The raised card: to the right of its place, above the screen's bottom edge, and away from the camera.
	Vector3 offset = {0, 0.72f, 5};
	float hoverScale = 1;

	// Off, a raised card only grows where it stands.
	bool risesFromBottom = true;

protected:
	void OnUpdate() override;

private:
	void Lock(std::optional<HandTransform> pose, bool holdsUp);
	bool MayHover() const;
	HandTransform RaisedPose() const;
	void Place(const HandTransform& pose, const HandTransform& colliderPose);
	void EaseTowards(const HandTransform& pose, float duration);

	Ref<Cards::Card> card;
	Ref<SceneObject> hoverAnchor;
	Ref<SceneObject> colliderContainer;
	Ref<SceneObject> markersContainer;
	HandTransform cardTransform;
	std::optional<HandTransform> lockedTransform;
	bool isHeldUp = false;
	bool cardHovered = false;
	bool cardGrabbed = false;
};
