// The grabs whose view travels with the pointer: cards and consumables.

#include "audio/audio.h"
#include "data/all_data.h"
#include "engine/graphics/camera.h"
#include "ingame_ui/board/placeholder.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card.h"
#include "ingame_ui/cards/card_cues.h"
#include "ingame_ui/halves/consumable_belt.h"
#include "ingame_ui/input/action_checks.h"
#include "ingame_ui/input/aim.h"
#include "ingame_ui/input/grabs.h"
#include "ingame_ui/units/hero_ui.h"
#include "simbridge/client/client_bridge.h"

namespace {

// In the measure of PointerTravel. Past the top of the hand a card is lifted.
constexpr float kTopOfHand = 150;
constexpr float kConsumableRise = 64;

// A carried card is held from the camera at this distance, small and a little above the pointer, to leave the board in view.
constexpr float kCarryDistance = 6;
constexpr float kCarriedScale = 0.5f;
// The offset is along the card's own axes: Pose turns it by the card's rotation before it moves
// the card.
constexpr Vector3 kBesidePlaceholder = {-0.5f, 0.1f, 0};
constexpr float kCarriedConsumableScale = 0.6f;

// PlayCard gets this both for the placeholder's id and for its place on the board.
constexpr int kNoPlaceholder = -1;

// Over the hero, where the line begins, unless that is where the pointer is.
HandTransform HolderPose(const ClientUI& half)
{
	const Camera& camera = *InGameUI::GetActiveCamera();
	// This is the screen position of a point half a card's width along the left holder's own x
	// axis. If it comes out at 400, a pointer at 350 sends the card to the right holder, and one
	// at 400 or beyond leaves it at the left.
	const float leftCardsEdge = camera.WorldToScreenPoint(half.playCardHolderLeft->ToWorld({Cards::Card::kSize.x / 2, 0, 0})).x;
	const bool coversPointer = InputController::GetInputPosition(true).x < leftCardsEdge;
	return HandTransform::Of(*(coversPointer ? half.playCardHolderRight : half.playCardHolderLeft));
}

HandTransform CarriedPose(const ClientUI& half, const Aim& aim, float scale)
{
	// The position is on the pointer's ray, but the rotation is that of the middle holder, so the
	// view does not tilt as the pointer moves.
	return {aim.ray.PointAt(kCarryDistance), half.playCardHolderCenter->WorldRotation(), Vector3::kOne * scale};
}

// Draws the line from the hero, and says what it rests on.
ObjectId AimFromHero(ClientUI& half, const Aim& aim, std::span<const ObjectId> targets)
{
	// Without a target the line still runs to the pointer, and the result is Default, which TryUse
	// takes as not aimed.
	const Target* target = aim.TargetAmong(targets);
	aim.DrawLine(*half.playFieldUI, half.heroUI->GetPosition(), target);
	return target ? target->GetId() : ObjectId::Default;
}

void FireCue(AnimatedObject& view, const AnimationObject* cue)
{
	if (cue)
		view.Trigger(cue->animationParam);
}

const ConsumableArtData* ArtOf(const ConsumableUI& consumable)
{
	return consumable.consumableData ? consumable.consumableData->artData : nullptr;
}

// The caller picks the sound by a pointer to a member, so the tests for missing data, art and
// audio stand in one place. If one of them is missing, nothing plays.
void PlaySound(const ConsumableUI& consumable, const AudioData* AudioConsumableData::* sound)
{
	if (const ConsumableArtData* art = ArtOf(consumable); art && art->consumableAudioData)
		Audio::PlayFromAudioData(art->consumableAudioData->*sound);
}

} // namespace

CardGrab::CardGrab(ClientUI& half, Cards::Card& card)
	: half(half), card(card), grabbedAt(InputController::GetInputPosition(false))
{
	// StopHolding in TryUse or Return is the counterpart.
	card.handSpacer->StartHolding();
}

const PlayCard* CardGrab::Entry() const
{
	// Null when the card is gone or may not be played. Follow, Pose and TryUse use the entry
	// untested, so MayGoOn must hold first.
	return card ? ActionChecks::CanPlayCard(half.availableActions, card->id) : nullptr;
}

bool CardGrab::MayGoOn() const
{
	return Entry() && !InputController::IsInputLocked(InputLockType::PlayCard);
}

std::span<const ObjectId> CardGrab::Targets() const
{
	return ActionChecks::TargetsOf(Entry());
}

bool CardGrab::HasRisen() const
{
	return PointerTravel::Since(grabbedAt).y >= kRise;
}

void CardGrab::Follow()
{
	const Aim aim(false);
	// This one stays true, while dragging is worked out anew on each pass. A card that has risen
	// and is brought back to a height of 140 still follows the pointer, but it is below 150 and
	// would not be played.
	leftItsPlace = leftItsPlace || HasRisen();
	dragging = HasRisen() && PointerTravel::HeightAboveBottom() >= kTopOfHand;

	// Cleared on each pass, so that a target from an earlier one cannot be played on.
	aimedAt = {};
	if (dragging && Entry()->requiresATarget)
		aimedAt = AimFromHero(half, aim, Targets());
	else
		half.playFieldUI->ClearTargetingMarker();

	// With a distance of 0 this is the very point where the ray meets the ground. Above the
	// horizon there is none, and the placeholder goes.
	const std::optional<Vector3> point = aim.ShortOfGround(0);
	if (dragging && point && aim.IsOver(half.playAreaCollider)) {
		PlacePlaceholder(*point);
		half.HideHand();
	} else {
		RemovePlaceholder();
		half.ShowHand();
	}
	Pose(aim);
}

void CardGrab::PlacePlaceholder(Vector3 point)
{
	PlayFieldUI& field = *half.playFieldUI;
	const bool isNew = !tempPlayCardObject;
	// The field may give none. Then nothing is moved, and the next pass asks again.
	if (isNew)
		tempPlayCardObject = field.AddCardPlaceholder(card->cardData, point, card->GetVariables(), card->cosmetics);
	if (!tempPlayCardObject)
		return;

	// A monkey's placeholder is moved to the pointer's point on each pass. For the other types the
	// Plimps are arranged anew.
	if (card->cardData->Type() == CardType::Monkey)
		field.UpdateMonkeyPlaceholder(tempPlayCardObject->uniqueId, point);
	else
		field.UpdatePlimpPositions();
	// A new placeholder starts at its place on the board, once the calls above have arranged the
	// field.
	if (isNew)
		tempPlayCardObject->Object().SetWorldPosition(tempPlayCardObject->boardPosition);
}

void CardGrab::RemovePlaceholder()
{
	if (tempPlayCardObject)
		half.playFieldUI->HideCardPlaceholder(tempPlayCardObject->uniqueId, 0);
	// Without this, PlacePlaceholder would take the hidden one for a present one and not ask for
	// another.
	tempPlayCardObject = {};
}

void CardGrab::Pose(const Aim& aim)
{
	if (!leftItsPlace)
		return;

	card->HideInfos();
	// A card with a target waits at a holder while the line aims, and any other is carried. Until
	// the drag begins, both kinds are carried.
	HandTransform pose = dragging && Entry()->requiresATarget ? HolderPose(half) : CarriedPose(half, aim, kCarriedScale);
	if (tempPlayCardObject && !Entry()->requiresATarget)
		pose = pose.Moved(pose.rotation * kBesidePlaceholder);
	// The lock holds the card until ReleaseLockedPosition, which Return calls and TryUse does not.
	card->handSpacer->SetLockedPosition(pose.Scaled(CardCues::RaisedScale()));
}

bool CardGrab::TryUse()
{
	if (!dragging || (Entry()->requiresATarget && aimedAt == ObjectId::Default))
		return false;

	const Placeholder* placeholder = tempPlayCardObject;
	// The cast is null for art that is not of a power, and then there is neither cue nor cast
	// sound.
	if (const auto* art = dynamic_cast<const PowerArtData*>(card->cardData->cardArtData)) {
		FireCue(*card, art->playCardAnim);
		CardCues::PlayCastSounds(*card);
	}
	// A card can be played without a placeholder, for instance above the horizon. Then it is not
	// laid down, and the command carries -1 twice.
	if (placeholder)
		CardCues::LayDown(*card, placeholder->boardPosition);
	card->handSpacer->StopHolding();

	// The placeholder stays for the records that answer.
	half.bridge->PlayCard(card->id, placeholder ? placeholder->uniqueId : kNoPlaceholder, aimedAt,
		placeholder ? placeholder->GetBoardIndex() : kNoPlaceholder);
	return true;
}

void CardGrab::Return()
{
	// The placeholder belongs to the field, so it is hidden even when the card itself is gone.
	RemovePlaceholder();
	if (!card)
		return;
	card->handSpacer->StopHolding();
	card->handSpacer->ReleaseLockedPosition();
	card->HideInfos();
	card->HideCard(false);
}

ConsumableGrab::ConsumableGrab(ClientUI& half, ConsumableUI& consumable)
	: half(half), consumable(consumable), grabbedAt(InputController::GetInputPosition(false))
{
	half.HideHand();
	PlaySound(consumable, &AudioConsumableData::selectConsumableData);
	PlaySound(consumable, &AudioConsumableData::effectConsumableData);
}

const UseConsumable* ConsumableGrab::Entry() const
{
	return consumable ? ActionChecks::CanUseConsumable(half.availableActions, consumable->id) : nullptr;
}

bool ConsumableGrab::MayGoOn() const
{
	return Entry() && !InputController::IsInputLocked(InputLockType::UseConsumable);
}

std::span<const ObjectId> ConsumableGrab::Targets() const
{
	return ActionChecks::TargetsOf(Entry());
}

void ConsumableGrab::Follow()
{
	const Aim aim(false);
	// Unlike a monkey's drag, this one ends when the pointer comes down again. A rise of 70 starts
	// it, and a fall back to 50 puts the consumable back on the belt and clears the marker.
	dragging = PointerTravel::Since(grabbedAt).y >= kConsumableRise;
	aimedAt = {};
	if (!dragging) {
		half.playFieldUI->ClearTargetingMarker();
		consumable->ReleaseGraphicsTransform();
		return;
	}

	// While it is aimed it stays on the belt, where it hides no target.
	if (Entry()->requiresATarget) {
		aimedAt = AimFromHero(half, aim, Targets());
		return;
	}
	const HandTransform pose = CarriedPose(half, aim, kCarriedConsumableScale);
	// The lock lasts until ReleaseGraphicsTransform, either in Follow when the drag ends or in
	// Return.
	consumable->LockGraphicsTransform(pose.position, pose.rotation, pose.scale);
}

bool ConsumableGrab::TryUse()
{
	// Both values come from the last Follow. A refusal here changes nothing.
	if (!dragging || (Entry()->requiresATarget && aimedAt == ObjectId::Default))
		return false;

	if (const ConsumableArtData* art = ArtOf(*consumable))
		FireCue(*consumable, art->playConsumableAnim);
	PlaySound(*consumable, &AudioConsumableData::useConsumableData);
	half.bridge->UseConsumable(consumable->id, aimedAt);
	return true;
}

void ConsumableGrab::Return()
{
	if (consumable)
		consumable->ReleaseGraphicsTransform();
}

std::optional<Refusal> ConsumableGrab::Advice() const
{
	// This test comes first, so that the entry is not needed during a drag.
	if (dragging)
		return std::nullopt;
	return Entry()->requiresATarget ? Refusal::DragToTarget : Refusal::DragToBoard;
}
