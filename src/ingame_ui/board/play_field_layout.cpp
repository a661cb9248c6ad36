// Where the play field's units and placeholders stand.

#include "data/cards.h"
#include "engine/scene/templates.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/board/board_layout.h"
#include "ingame_ui/board/delay_group.h"
#include "ingame_ui/board/placeholder.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"

#include <ranges>

namespace {

// The placeholders of one kind whose units have not arrived.
template <class Kind>
std::vector<Kind*> Waiting(const std::vector<Ref<Placeholder>>& placeholders)
{
	std::vector<Kind*> waiting;
	for (Placeholder* placeholder : placeholders) {
		// The cast gives null for the other kind and for an empty entry, so both are passed over.
		if (auto* ofKind = dynamic_cast<Kind*>(placeholder); ofKind && !ofKind->IsConnected())
			waiting.push_back(ofKind);
	}
	return waiting;
}

} // namespace

// Returns null for a card that is neither a monkey nor a Plimp, and when the play field is gone.
Placeholder* PlayFieldUI::AddCardPlaceholder(
	const CardData* cardData, Vector3 position, const VariableMap& variables, const std::vector<CosmeticId>& cosmetics)
{
	const bool isMonkey = dynamic_cast<const MonkeyCardData*>(cardData);
	if (!Exists() || (!isMonkey && !dynamic_cast<const PlimpCardData*>(cardData)))
		return nullptr;

	Placeholder& placeholder = Instantiate(isMonkey ? *monkeyPlaceHolderTemplate : *plimpPlaceholderTemplate, &Object());
	placeholder.Init();
	placeholder.uniqueId = Placeholder::GetPlaceholderId();
	placeholder.boardPosition = position;
	// Put there directly as well, or it would be seen hurrying in from where the template stands.
	placeholder.Object().SetWorldPosition(position);
	placeholder.SetCardBack(cosmetics);
	if (auto* onTrack = dynamic_cast<PlimpPlaceholder*>(&placeholder)) {
		// A variable that the card lacks reads as 0, which makes the placeholder mobile with no
		// delay.
		onTrack->delay = ReadVariable(variables, VariableId::CurrentDelay);
		onTrack->immobile = ReadVariable(variables, VariableId::Immobile) > 0;
	}
	placeHolders.emplace_back(placeholder);
	return &placeholder;
}

Placeholder* PlayFieldUI::FindPlaceholder(int placeholderId) const
{
	const auto found =
		std::ranges::find_if(placeHolders, [&](Placeholder* each) { return each && each->uniqueId == placeholderId; });
	return found == placeHolders.end() ? nullptr : found->Get();
}

void PlayFieldUI::SetPlaceholderValid(int placeholderId, bool valid)
{
	if (Placeholder* placeholder = FindPlaceholder(placeholderId))
		placeholder->Trigger(valid ? "Valid" : "Invalid");
}

void PlayFieldUI::HideCardPlaceholder(int placeholderId, float delay)
{
	if (FindPlaceholder(placeholderId))
		HidePlaceholderLater(placeholderId, delay);
}

Task<> PlayFieldUI::HidePlaceholderLater(int placeholderId, float delay)
{
	// The delay comes in seconds and the wait takes whole milliseconds: 0.25 becomes 250.
	co_await TaskUtils::DelayBasedOnGameTime(int(delay * 1000));
	if (!Exists())
		co_return;
	// Looked up again by id, since the placeholder may have gone during the wait.
	if (Placeholder* placeholder = FindPlaceholder(placeholderId))
		placeholder->Object().Destroy();
	std::erase(placeHolders, nullptr);
	// Another card may still need the room that the monkeys made. Only when no monkey placeholder
	// waits do they go back to their own slots and does the replaced mark go out.
	if (!WaitingMonkeyPlaceholders().empty())
		co_return;
	replaced = {};
	for (Monkey* monkey : GetAllMonkeys())
		monkey->boardPosition = SlotPosition(monkey->boardIndex);
}

Vector3 PlayFieldUI::SlotPosition(int slot) const
{
	// An index outside the row, such as a slot plus its offset, gets the nearest end.
	return monkeyAnchors[std::clamp(slot, 0, kMonkeyAnchorCount - 1)]->WorldPosition();
}

std::vector<MonkeyPlaceholder*> PlayFieldUI::WaitingMonkeyPlaceholders(const MonkeyPlaceholder* except) const
{
	std::vector<MonkeyPlaceholder*> waiting = Waiting<MonkeyPlaceholder>(placeHolders);
	std::erase(waiting, except);
	return waiting;
}

bool PlayFieldUI::HasSpaceForMonkey(const MonkeyPlaceholder& currentObject) const
{
	// The placeholder asking is left out of the count. With five anchors, three monkeys and one
	// blocked slot there is room for it, but not if a second placeholder waits too.
	return monkeys.size() + blockedSlots.size() + WaitingMonkeyPlaceholders(&currentObject).size() < monkeyAnchors.size();
}

void PlayFieldUI::UpdateMonkeyPlaceholder(int placeholderId)
{
	const std::vector<RayHit> hits = Colliders::CastRay(InGameUI::GetMouseLocationAsRay(false));
	const auto onPlayArea =
		std::ranges::find_if(hits, [this](const RayHit& hit) { return hit.collider == playAreaCollider.Get(); });
	// Off the play area a default point stands in, so the card still gets a slot.
	UpdateMonkeyPlaceholder(placeholderId, onPlayArea == hits.end() ? Vector3{} : onPlayArea->point);
}

// Picks the slot nearest to the point, has the others make room for the card, and notes which
// monkey it would replace in a full row. Works from board indices and not from shifted positions,
// so repeated calls during a drag do not add up.
void PlayFieldUI::UpdateMonkeyPlaceholder(int placeholderId, Vector3 point)
{
	auto* placed = dynamic_cast<MonkeyPlaceholder*>(FindPlaceholder(placeholderId));
	if (!placed)
		return;

	// Its card is still held, so a monkey that was summoned onto its slot is not its own.
	placed->connectedMonkey = nullptr;

	const std::vector<Monkey*> living = Monkeys();
	const std::vector<MonkeyPlaceholder*> others = WaitingMonkeyPlaceholders(placed);
	MonkeyRow row = {.blockers = blockedSlots};
	// The living monkeys go in before the placeholders. The shifts come back in this order and are
	// handed out in the same order below.
	std::ranges::transform(living, std::back_inserter(row.occupants), &Monkey::boardIndex);
	std::ranges::transform(others, std::back_inserter(row.occupants), &MonkeyPlaceholder::boardIndex);

	const int slot = NearestSlot(point, row);
	if (HasSpaceForMonkey(*placed)) {
		const std::vector<int> shifts = row.ShiftsToFree(slot);
		// Held by reference in makeRoom, so the second loop goes on where the first one stopped.
		auto shift = shifts.begin();
		const auto makeRoom = [&](auto* occupant) {
			// Only the offset and the position change. With monkeys on 1 and 2 and the card over
			// 1, the first moves to the place of slot 0 but keeps boardIndex 1.
			occupant->offset = *shift++;
			occupant->boardPosition = SlotPosition(occupant->boardIndex + occupant->offset);
		};
		std::ranges::for_each(living, makeRoom);
		std::ranges::for_each(others, makeRoom);
	}
	placed->SetBoardIndex(slot);
	UpdatePlaceholderMonkeyPosition(*placed);

	// Four monkeys and one blocker fill five anchors. Only a living monkey on the slot can be
	// replaced, not a waiting placeholder.
	const bool isFull = row.occupants.size() + row.blockers.size() >= monkeyAnchors.size();
	const auto occupant = std::ranges::find(living, slot, &Monkey::boardIndex);
	replaced = isFull && occupant != living.end() ? *occupant : nullptr;
}

void PlayFieldUI::MarkReplaced() const
{
	// Checked each frame, so the mark follows the monkey and disappears once it is killed.
	const bool isThere = replaced && !replaced->killed;
	replacedMark->SetActive(isThere);
	if (isThere)
		replacedMark->SetWorldPosition(replaced->GetPosition());
}

int PlayFieldUI::NearestSlot(Vector3 point, const MonkeyRow& row) const
{
	// Also in a full row, where the card replaces a monkey: the rules refuse a blocked slot.
	const auto distanceTo = [&](int slot) { return row.IsBlocked(slot) ? INFINITY : std::abs(SlotPosition(slot).z - point.z); };
	// Among equal distances the lowest slot wins, so a point midway between 1 and 2 gives 1.
	return std::ranges::min(std::views::iota(0, kMonkeyAnchorCount), {}, distanceTo);
}

void PlayFieldUI::UpdatePlaceholderMonkeyPosition(MonkeyPlaceholder& placeholder)
{
	placeholder.boardPosition = SlotPosition(placeholder.GetBoardIndex());
}

// Lays out Plimps and waiting placeholders together, so that a card's future place already counts.
// Runs every frame, so a changed delay or blocker needs no call of its own.
void PlayFieldUI::UpdatePlimpPositions()
{
	const std::vector<Plimp*> views = GetAllPlimps();
	const std::vector<PlimpPlaceholder*> waiting = Waiting<PlimpPlaceholder>(placeHolders);
	std::vector<TrackOccupant> occupants;
	for (const Plimp* view : views) {
		occupants.push_back({.delay = view->GetInt(VariableId::CurrentDelay),
			.immobile = view->GetBool(VariableId::Immobile),
			.lockInPlace = view->lockInPlace});
	}
	for (const PlimpPlaceholder* placeholder : waiting)
		occupants.push_back({.delay = placeholder->delay, .immobile = placeholder->immobile});

	const std::vector<int> anchors = LayOutTrack(occupants, blockedAnchors);
	for (size_t i = 0; i < views.size(); ++i) {
		PlacePlimp(*views[i], anchors[i]);
		if (!occupants[i].immobile)
			UpdatePlimpGroup(*views[i]);
	}
	// The placeholders were added after the views: with three Plimps, the first placeholder reads
	// anchors[3].
	for (size_t i = 0; i < waiting.size(); ++i)
		waiting[i]->SetBoardIndex(anchors[views.size() + i]);
	// Includes the connected ones, which take their Plimp's index and so must come after the
	// Plimps have been placed.
	for (Placeholder* placeholder : placeHolders) {
		if (dynamic_cast<PlimpPlaceholder*>(placeholder))
			placeholder->boardPosition = plimpAnchors.at(placeholder->GetBoardIndex());
	}
}

void PlayFieldUI::PlacePlimp(Plimp& plimp, int index)
{
	// A negative index means not placed yet. The path then starts and ends on the new anchor and
	// has one point, so the Plimp does not sweep along the track.
	const int before = std::exchange(plimp.boardIndex, index);
	plimp.boardPosition = plimpAnchors.at(index);
	if (before != index)
		plimp.SetPath(plimpDelayGroups.front()->BuildPlimpPath(before < 0 ? index : before, index));
}

void PlayFieldUI::UpdatePlimpGroup(Plimp& plimp)
{
	// Also catches a Plimp that its group turned away earlier, since it is still without one.
	if (!plimp.groupingController)
		ChangePlimpGroup(plimp);
	else if (!plimp.groupingController->CanAddToGroup(plimp.GetInt(VariableId::CurrentDelay)))
		plimp.groupingController->PrepareToRemovePlimp(plimp);
}

void PlayFieldUI::ChangePlimpGroup(Plimp& plimp)
{
	plimp.groupingController = nullptr;
	const int delay = plimp.GetInt(VariableId::CurrentDelay);
	// Delays from the number of groups upwards get no light. With four groups, delays 0 to 3 can
	// be grouped.
	if (delay >= std::ssize(plimpDelayGroups))
		return;
	// A group without a delay accepts any, so groups are claimed in list order. A negative delay
	// counts as 0.
	const auto group = std::ranges::find_if(plimpDelayGroups, [&](const auto& each) { return each->CanAddToGroup(delay); });
	if (group != plimpDelayGroups.end())
		(*group)->AddPlimp(plimp);
}
