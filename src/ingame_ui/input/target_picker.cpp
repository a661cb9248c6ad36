/*
 * Carries a choice of targets from the match's request to the answer. StartTargetPicking opens the
 * panel and picks in advance, UpdateTargetPicking turns pointer input into toggles, and
 * TargetsPicked answers and closes. The request in picking doubles as the sign that a choice is
 * open; UpdateTargetPicking reads it without a test, so it may be called only while IsPicking
 * holds. Picks and their marks change together in AddTarget and RemoveTarget.
 */
#include "ingame_ui/input/target_picker.h"

#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "engine/graphics/camera.h"
#include "engine/scene/templates.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/input/aim.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/units/target.h"
#include "simbridge/client/client_bridge.h"

namespace {

void PlaceOver(SceneObject& mark, ObjectId id)
{
	const Target* view = InGameUI::TryGetTarget(id);
	const Camera* camera = InGameUI::GetActiveCamera();
	// Hidden while the view or the camera is missing, and shown again once both are there.
	mark.SetActive(view && camera);
	if (!mark.IsActive())
		return;
	const Vector3 point = camera->WorldToScreenPoint(view->GetPosition());
	mark.SetWorldPosition({point.x, point.y, 0});
}

} // namespace

void PickList::Add(ObjectId id)
{
	// After picks 5, 6 and 7, removing 6 frees slot 1; adding 8 fills it, and Ids gives 5, 8, 7.
	if (freed.empty()) {
		slots.emplace_back(id);
		return;
	}
	slots[freed.back()] = id;
	freed.pop_back();
}

void PickList::Remove(ObjectId id)
{
	const auto slot = std::ranges::find(slots, id);
	if (slot == slots.end())
		return;
	// Emptied and not erased, so that the other picks keep their places and the indices in freed
	// stay valid.
	slot->reset();
	freed.push_back(slot - slots.begin());
}

std::vector<ObjectId> PickList::Ids() const
{
	std::vector<ObjectId> ids;
	for (const std::optional<ObjectId>& slot : slots) {
		if (slot)
			ids.push_back(*slot);
	}
	return ids;
}

std::span<const ObjectId> TargetPicker::Candidates() const
{
	return picking ? std::span<const ObjectId>(picking->availableTargets) : std::span<const ObjectId>();
}

void TargetPicker::StartTargetPicking(Request newRequest)
{
	if (newRequest.availableTargets.empty()) {
		half->bridge->PickTarget({});
		return;
	}

	// Clears the picks and marks of a choice that is still open before the new request replaces
	// it.
	StopTargetPicking();
	picking = std::move(newRequest);
	half->HideHand();
	targetPickPanel->SetActive(true);
	request->SetText(RequestText());

	// Picks in advance, in the order offered, until the limit is reached. Ids without a view are
	// left out, as the player could not see them.
	for (const ObjectId id : picking->availableTargets) {
		if (pickedTargets.Count() < picking->maxPickCount && !pickedTargets.Contains(id) && InGameUI::TryGetTarget(id))
			AddTarget(id);
	}
	SendNewTargetPicked();
}

void TargetPicker::StopTargetPicking()
{
	if (!picking)
		return;

	picking.reset();
	// Ids returns a copy, so RemoveTarget may change the list during the loop.
	for (const ObjectId id : pickedTargets.Ids())
		RemoveTarget(id);
	// The emptied slots would otherwise remain and shape the order of the next choice.
	pickedTargets = {};
	aimedAt = {};
	draggingTargetPicker = pressedWhilePicking = false;
	targetPickPanel->SetActive(false);
	targetSourceUI->SetActive(false);
	half->playFieldUI->ClearTargetingMarker();
	half->ShowHand();
}

void TargetPicker::UpdateTargetPicking()
{
	const Aim aim(true);
	const bool overInterface = InputController::IsPointerOverUIElement(Layers::kInterface);
	const Target* candidate = overInterface ? nullptr : aim.TargetAmong(Candidates());
	aimedAt = candidate ? candidate->GetId() : ObjectId::Default;
	pressedWhilePicking = pressedWhilePicking || InputController::IsInputDownThisFrame();

	// While the pointer is held nothing is picked. A drag begins over the source of the request
	// and from then on draws a line from it.
	if (InputController::IsInputDown()) {
		const Target* source = InGameUI::TryGetTarget(picking->pickerSource);
		if (source && aim.AnyTarget() == source)
			draggingTargetPicker = true;
		else if (source && draggingTargetPicker)
			aim.DrawLine(*half->playFieldUI, source->GetPosition(), candidate);
		return;
	}
	if (!InputController::IsInputReleasedThisFrame())
		return;

	draggingTargetPicker = false;
	half->playFieldUI->ClearTargetingMarker();
	// Click and drag end alike: what counts is the candidate under the pointer at the release.
	if (candidate && pressedWhilePicking)
		Toggle(candidate->GetId());
}

void TargetPicker::OnLateUpdate()
{
	if (!picking)
		return;
	PlaceOver(*targetSourceUI, picking->pickerSource);
	for (const auto& [id, mark] : markOf)
		PlaceOver(*mark, id);
}

void TargetPicker::Toggle(ObjectId id)
{
	// The second half of a double click would undo the first, so it is dropped.
	if (id == lastToggle.first && InputController::IsDoubledClick(lastToggle.second))
		return;
	lastToggle = {id, Clock::RealTimeSpan()};
	Audio::PlaySelect();
	if (pickedTargets.Contains(id)) {
		RemoveTarget(id);
	} else if (picking->maxPickCount > 0) {
		// At the limit the pick in the lowest slot gives way. With a limit of 2 and picks 5 and 6,
		// toggling 7 removes 5 and takes its slot, which gives 7, 6.
		if (pickedTargets.Count() >= picking->maxPickCount)
			RemoveTarget(pickedTargets.Ids().front());
		AddTarget(id);
	}
	SendNewTargetPicked();
}

void TargetPicker::AddTarget(ObjectId id)
{
	pickedTargets.Add(id);
	markOf[id] = Instantiate(*targetUI, marks);
}

void TargetPicker::RemoveTarget(ObjectId id)
{
	pickedTargets.Remove(id);
	markOf[id]->Destroy();
	markOf.erase(id);
}

void TargetPicker::SendNewTargetPicked()
{
	confirmBtn->interactable = picking->targetUpto || pickedTargets.Count() >= NeededCount();
	half->bridge->SendNewTargetPicked(Picked());
}

void TargetPicker::TargetsPicked()
{
	Audio::PlayClick();
	// Must come before the stop, which empties the picks.
	half->bridge->PickTarget(Picked());
	StopTargetPicking();
}

// The match may ask for more than there are.
int TargetPicker::NeededCount() const
{
	const std::vector<Target*> views = InGameUI::Instance()->GetTargets();
	const auto candidates = std::ranges::count_if(
		views, [&](const Target* view) { return std::ranges::find(Candidates(), view->GetId()) != Candidates().end(); });
	// Asked for 3 with only 2 candidates in view, 2 are enough to confirm.
	return std::min(picking->maxPickCount, static_cast<int>(candidates));
}

std::string TargetPicker::RequestText() const
{
	const int count = NeededCount();
	const char* key = picking->targetUpto ? "Pick.UpTo" : count == 1 ? "Pick.One" : "Pick.Many";
	return LocalizationManager::Instance().Format(key, count);
}

REGISTER_KINDS(TargetPicker);
