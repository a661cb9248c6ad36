/*
 * Keeps one side's units in their places and tells the screens and the rules when they come, move
 * or go. An added monkey first gets room, then enters its list, and the size of that list goes
 * into a hero variable before the arrival is announced. Triggers may run rules that add or remove
 * units on this same board, so steps that follow one often look at the removed flag again, and a
 * removal raises that flag before its own trigger fires. Monkeys keep a slot until they are pushed
 * aside, while Plimps have their positions worked out anew at each arrival and removal.
 */
#include "simulation/player/play_field.h"

#include "data/all_data.h"
#include "simbridge/events/board_events.h"
#include "simbridge/events/play_events.h"
#include "simbridge/events/presentation_events.h"
#include "simbridge/events/stored_board_events.h"
#include "simulation/behaviours/content_error.h"
#include "simulation/behaviours/firing_chain.h"
#include "simulation/match.h"
#include "simulation/objects/card_records.h"

#include <fmt/core.h>
#include <numeric>

using Simulation::Monkey;
using Simulation::Plimp;
using Simulation::Trap;

namespace {

constexpr int kLastSlot = PlayField::kMonkeySlots - 1;

// A rule may overfill the track, and the dead stay in it until the next check. But only a loop gets this far, and each
// of its steps would cost more than the last.
constexpr int kMostPlimps = 64;

// The result is a list of its own, still in order of arrival, so a caller can walk it while rules
// change the board's lists.
template <auto kAccepts, class Unit>
SmallList<Unit*> Those(const std::vector<Unit*>& units)
{
	SmallList<Unit*> accepted;
	for (Unit* unit : units) {
		if (kAccepts(*unit))
			accepted.push_back(unit);
	}
	return accepted;
}

// The first of the list that stands there, or null.
auto FirstAt(const auto& list, int boardIndex)
{
	const auto found = std::ranges::find_if(list, [&](const auto* entry) { return entry->boardIndex == boardIndex; });
	return found != list.end() ? *found : nullptr;
}

bool IsSlot(int position)
{
	return position >= 0 && position <= kLastSlot;
}

// Lets rules that watch variables look at a newcomer.
void AnnounceVariables(VariableObject& unit)
{
	unit.sim.OnVariableChanged(unit, VariableId::UNDEFINED, 0, 0, 0);
}

// A unit of a stored board, not yet placed.
template <class Unit, class Data>
Unit& Restore(Simulation::Player& player, const std::string& cardIdName, const auto& saveState)
{
	const Data& data = StoredCard<Data>(cardIdName);
	Unit& unit = player.sim.Create<Unit>(player, saveState.cosmetics);
	unit.SetData(data);
	unit.LoadVariables(saveState.modifiedVariables);
	unit.LoadChildren(saveState.childrenSaveStateDatas);
	return unit;
}

} // namespace

SmallList<Monkey*> PlayField::GetAliveMonkeys() const
{
	return Those<IsMonkeyAlive>(monkeys);
}

SmallList<Plimp*> PlayField::GetAlivePlimps() const
{
	return Those<IsPlimpAlive>(plimps);
}

SmallList<Trap*> PlayField::GetAliveTraps() const
{
	return Those<IsTrapAlive>(traps);
}

int PlayField::GetAlivePlimpCount() const
{
	return static_cast<int>(std::ranges::count_if(plimps, [](const Plimp* plimp) { return IsPlimpAlive(*plimp); }));
}

// Plimps of equal priority stay in order of arrival, because the sort is stable.
// UpdatePlimpPositions hands out the places in this order.
SmallList<Plimp*> PlayField::GetAlivePlimpsByPriority() const
{
	SmallList<Plimp*> alive = GetAlivePlimps();
	alive.StableSortBy([](const Plimp* plimp) { return plimp->GetPriority(); });
	return alive;
}

// Blockers use up the limit as living units do, and the dead do not. With a limit of 5, three
// living monkeys and one blocker leave room for one more; a second blocker leaves none.
bool PlayField::HasSpaceForMonkeys() const
{
	return GetAliveMonkeyCount() + std::ssize(monkeyBlockers) < player.hero->GetInt(VariableId::MonkeyLimit);
}

bool PlayField::HasSpaceForPlimps() const
{
	return GetAlivePlimpCount() + std::ssize(plimpBlockers) < player.hero->GetInt(VariableId::PlimpLimit);
}

// An occupied monkey slot is valid, since AddMonkeyAt makes room there, but a blocked one is not.
// For a Plimp only the limit counts, since its place follows from its priority and AddPlimp takes
// no index.
bool PlayField::IsValidPositionIndex(const Simulation::Card& card, int playFieldIndex) const
{
	if (playFieldIndex < 0)
		return false;
	switch (card.data->Type()) {
	case CardType::Monkey:
		return !HasMonkeyBlockerAt(playFieldIndex) && playFieldIndex < player.hero->GetInt(VariableId::MonkeyLimit);
	case CardType::Plimp:
		return playFieldIndex < player.hero->GetInt(VariableId::PlimpLimit);
	default:
		return false;
	}
}

bool PlayField::HasMonkeyAt(int position) const
{
	return FirstAt(monkeys, position) != nullptr;
}

bool PlayField::HasMonkeyBlockerAt(int position) const
{
	return FirstAt(monkeyBlockers, position) != nullptr;
}

Monkey* PlayField::FindAliveMonkeyAt(int position) const
{
	return FirstAt(GetAliveMonkeys(), position);
}

int PlayField::GetClosestUnblockedMonkeyIndex(int index) const
{
	if (!HasMonkeyBlockerAt(index))
		return index;
	// From a blocked slot 2 the order is 3, 1, 4, 0. Offsets up to 4 reach across the whole board
	// from either end.
	for (int offset = 1; offset <= kLastSlot; ++offset) {
		for (int slot : {index + offset, index - offset}) {
			if (IsSlot(slot) && !HasMonkeyBlockerAt(slot))
				return slot;
		}
	}
	return index;
}

Plimp* PlayField::FindPlimpAtIndex(int index) const
{
	return IsPlimpBlockerAtIndex(index) ? nullptr : FirstAt(GetAlivePlimps(), index);
}

Simulation::PlimpBlocker* PlayField::GetPlimpBlockerAtIndex(int index) const
{
	return FirstAt(plimpBlockers, index);
}

Trap* PlayField::FindTrapAt(int playFieldIndex) const
{
	return FirstAt(traps, playFieldIndex);
}

void PlayField::AddMonkeyAt(int position, Monkey& monkey, bool silent)
{
	// The newcomer's own triggers are at work already, and may have done away with it.
	if (!MakeRoomAt(position) || monkey.removed) {
		// It never entered the list, so it is marked and destroyed here rather than by
		// RemoveMonkey, which would fire the removal trigger.
		monkey.removed = true;
		monkey.Destroy();
		return;
	}

	monkey.boardIndex = position;
	monkeys.push_back(&monkey);
	// Writing the count to the hero may set off rules that remove the monkey again, and its
	// arrival must not be announced after that.
	UpdateMonkeyCount();
	if (monkey.removed)
		return;
	sim.AddSimEvent(AddMonkeyToPlayFieldEvent{player.playerIndex, monkey.data->DataId, monkey.id, monkey.boardIndex,
		monkey.GetModifiedVariables(), monkey.activeCosmetics, silent});
	sim.onMonkeyPlacedActions.Fire(monkey);
	AnnounceVariables(monkey);
}

bool PlayField::MakeRoomAt(int& position)
{
	if (position < 0) {
		// The dead hold no slot here. With a living monkey in all five slots the walk ends at 5
		// and is cut back to 4, so the occupant of the last slot has to give way.
		for (position = 0; FindAliveMonkeyAt(position) || HasMonkeyBlockerAt(position);)
			++position;
	}
	position = std::min(position, kLastSlot);

	// Replacing a monkey runs rules, which may fill or block its slot again.
	const FiringChain chain;
	while (true) {
		position = GetClosestUnblockedMonkeyIndex(position);
		// The search returns a blocked slot only when all of them are blocked.
		if (HasMonkeyBlockerAt(position))
			return false;
		Monkey* occupant = FindAliveMonkeyAt(position);
		// Neighbours shift only while the limit has room. With a limit of 3 and three monkeys
		// alive, the occupant is replaced even if other slots are empty, and the next round looks
		// at the slot afresh.
		if (!occupant || (HasSpaceForMonkeys() && ShiftAside(*occupant)))
			return true;
		ReplaceMonkey(*occupant);
	}
}

bool PlayField::ShiftAside(Monkey& occupant)
{
	const SmallList<Shift> right = FindShiftableMonkey(occupant, +1);
	const SmallList<Shift> left = FindShiftableMonkey(occupant, -1);

	// Each monkey of a chain moves to the place of the next, so the shifts add up to where the last one lands.
	const auto lengthOf = [&](const SmallList<Shift>& chain) {
		// An empty chain means no way out in that direction. It counts as 5, more than the 4 that
		// the longest real shift can reach, so the other direction wins if it has a chain. A tie
		// goes to the right.
		return chain.empty() ? kMonkeySlots : std::abs(chain[chain.size() - 1].to - occupant.boardIndex);
	};
	const SmallList<Shift>& chain = lengthOf(right) <= lengthOf(left) ? right : left;

	// From the far end back, so that each monkey moves into a slot that was free or has just been
	// left.
	for (size_t step = chain.size(); step > 0; --step) {
		const auto [monkey, to] = chain[step - 1];
		sim.AddSimEvent(MoveMonkeyEvent{player.playerIndex, monkey->id, to});
		monkey->boardIndex = to;
	}
	return !chain.empty();
}

// Walks outwards, giving each living monkey's slot to the one before it and jumping over blockers.
// With the occupant in 1, a blocker in 2, a monkey in 3 and slot 4 free, the chain is occupant to
// 3, then monkey to 4.
SmallList<PlayField::Shift> PlayField::FindShiftableMonkey(Monkey& occupant, int direction) const
{
	SmallList<Shift> chain;
	Monkey* moving = &occupant;
	for (int slot = occupant.boardIndex + direction; IsSlot(slot); slot += direction) {
		if (HasMonkeyBlockerAt(slot))
			continue;
		chain.push_back({moving, slot});
		moving = FindAliveMonkeyAt(slot);
		if (!moving)
			return chain;
	}
	return {};
}

void PlayField::ReplaceMonkey(Monkey& monkey)
{
	// A rule that answers this may remove the monkey itself, and then no replacement must be
	// announced.
	sim.onMonkeyReplacedActions.Fire(monkey);
	if (monkey.removed)
		return;
	sim.AddSimEvent(ReplaceMonkeyEvent{player.playerIndex, monkey.id});
	RemoveMonkey(monkey);
}

void PlayField::RemoveMonkey(Monkey& monkey)
{
	// A rule that removes the same monkey from inside the trigger below stops here. The monkey is
	// still listed and counted while that trigger runs.
	if (std::exchange(monkey.removed, true))
		return;
	sim.onMonkeyRemovedActions.Fire(monkey);
	monkey.Remove();
	std::erase(monkeys, &monkey);
	UpdateMonkeyCount();
	monkey.Destroy();
}

void PlayField::AddPlimp(Plimp& plimp, int64_t placementEffectId, int placeholderId)
{
	if (plimp.removed)
		return;
	if (std::ssize(plimps) >= kMostPlimps) {
		ReportContentError(plimp, ContentError("rules keep adding to a row that is far beyond full"));
		plimp.removed = true;
		plimp.Destroy();
		return;
	}

	plimps.push_back(&plimp);
	UpdatePlimpPositions();
	UpdatePlimpCount();
	// Rules that hear of this find the Plimp listed, counted and in position, though its arrival
	// has not been sent yet.
	sim.onPlimpPrePlacedActions.Fire(plimp);

	// The screens would never lose a unit whose removal they heard of first.
	if (plimp.removed)
		return;

	const int side = player.playerIndex;
	AddPlimpToPlayFieldEvent added{
		side, plimp.data->DataId, plimp.id, placeholderId, plimp.GetModifiedVariables(), plimp.activeCosmetics, side};
	sim.AddSimEvent(added);
	// The record goes out twice, since the placeholder means something only on the owner's screen;
	// the opponent's copy carries the remote one.
	added.placeholderId = kRemotePlaceholderId;
	added.sendtoPlayerId = player.Opponent().playerIndex;
	sim.AddSimEvent(std::move(added));
	if (placementEffectId > 0)
		sim.AddSimEvent(TargetPlayEffectEvent{plimp.id, placementEffectId});

	sim.onPlimpPlacedActions.Fire(plimp);
	AnnounceVariables(plimp);
}

void PlayField::RemovePlimp(Plimp& plimp)
{
	if (std::exchange(plimp.removed, true))
		return;
	// Unlike a monkey, a Plimp has left the list, and the others have closed up, before its
	// removal trigger fires.
	std::erase(plimps, &plimp);
	UpdatePlimpPositions();
	UpdatePlimpCount();
	sim.onPlimpRemovedActions.Fire(plimp);
	plimp.Remove();
}

bool PlayField::UpdatePlimpPositions()
{
	if (plimps.empty())
		return false;

	std::array<int, kPlimpPositions> free;
	std::iota(free.begin(), free.end(), 0);
	auto freeEnd = free.end();
	// Each pass closes the gap, so the free positions stay in ascending order: a blocker on 2
	// leaves 0, 1, 3, 4, 5, 6, 7.
	for (const Simulation::PlimpBlocker* blocker : plimpBlockers)
		freeEnd = std::remove(free.begin(), freeEnd, blocker->boardIndex);
	const ptrdiff_t places = freeEnd - free.begin();
	// With every position blocked, the Plimps keep the indexes they had.
	if (places == 0)
		return false;

	const SmallList<Plimp*> track = GetAlivePlimpsByPriority();
	const auto isImmobile = [](const Plimp* plimp) { return plimp->GetBool(VariableId::Immobile); };
	ptrdiff_t nextMobile = 0;
	// The immobile ones take the last places. With 7 places left by a blocker on 2, and mobile,
	// immobile, mobile in order of priority, this starts at 7 - 1 = 6, and the three land on
	// positions 0, 7 and 1. More immobile ones than places make it start below zero, which the
	// clamp lifts to 0.
	ptrdiff_t nextImmobile = places - std::ranges::count_if(track, isImmobile);
	bool anyMoved = false;
	for (Plimp* plimp : track) {
		// On a track that some rule overfilled, the surplus shares the outermost place.
		const ptrdiff_t place = isImmobile(plimp) ? nextImmobile++ : nextMobile++;
		const int position = free[std::clamp<ptrdiff_t>(place, 0, places - 1)];
		anyMoved |= std::exchange(plimp->boardIndex, position) != position;
	}
	return anyMoved;
}

Simulation::MonkeyBlocker& PlayField::AddMonkeyBlocker(int index, int64_t blockerDataId)
{
	Monkey* occupant = FindAliveMonkeyAt(index);
	const BlockerData* data = AllData::Get().allBlockerData.GetDataWithId(blockerDataId);
	auto& blocker = sim.Create<Simulation::MonkeyBlocker>(player, index, data);
	monkeyBlockers.push_back(&blocker);
	sim.AddSimEvent(AddMonkeyBlockerEvent{player.playerIndex, blockerDataId, blocker.id, index});
	// The blocker is listed before the occupant dies, so a monkey that this death brings in cannot
	// take the slot.
	if (occupant) {
		occupant->Die();
		RemoveMonkey(*occupant);
	}
	return blocker;
}

Simulation::PlimpBlocker& PlayField::AddPlimpBlocker(int index, int64_t blockerDataId)
{
	// This has to come before the blocker is listed, because FindPlimpAtIndex finds nothing under
	// a blocker.
	Plimp* occupant = FindPlimpAtIndex(index);
	const BlockerData* data = AllData::Get().allBlockerData.GetDataWithId(blockerDataId);
	auto& blocker = sim.Create<Simulation::PlimpBlocker>(player, index, data);
	plimpBlockers.push_back(&blocker);
	sim.AddSimEvent(AddPlimpBlockerEvent{player.playerIndex, blockerDataId, blocker.id, index});
	if (occupant) {
		occupant->Die();
		// The new layout made in here already leaves out the blocked position.
		RemovePlimp(*occupant);
		occupant->Destroy();
	}
	return blocker;
}

void PlayField::AddTrap(Trap& trap, int playFieldIndex)
{
	if (Trap* existing = FindTrapAt(playFieldIndex))
		ReplaceTrap(*existing);
	// The triggers of the replaced trap may have removed the newcomer before it was placed.
	if (trap.removed)
		return;
	trap.boardIndex = playFieldIndex;
	sim.AddSimEvent(
		AddTrapToPlayFieldEvent{player.playerIndex, trap.id, trap.data->uniqueId, playFieldIndex, trap.GetModifiedVariables()});
	traps.push_back(&trap);
	sim.onTrapPlacedActions.Fire(trap);
	AnnounceVariables(trap);
}

void PlayField::ReplaceTrap(Trap& trap)
{
	sim.onTrapReplacedActions.Fire(trap);
	sim.AddSimEvent(ReplaceTrapEvent{player.playerIndex, trap.id});
	RemoveTrap(trap);
}

void PlayField::RemoveTrap(Trap& trap)
{
	if (std::exchange(trap.removed, true))
		return;
	sim.onTrapRemovedActions.Fire(trap);
	trap.Remove();
	std::erase(traps, &trap);
	trap.Destroy();
}

void PlayField::LoadMonkey(const MonkeyState& saveState)
{
	const int slot = saveState.boardPosition;
	// A stored monkey never pushes another aside. The test comes before anything is created, and a
	// dead monkey in the slot also fails it.
	if (!IsSlot(slot) || !IsMonkeyPositionOpen(slot))
		throw MatchError(fmt::format("A stored board puts {} in slot {}, which is not free", saveState.monkeyDataId, slot));

	auto& monkey = Restore<Monkey, MonkeyCardData>(player, saveState.monkeyDataId, saveState);
	monkey.boardIndex = slot;
	monkeys.push_back(&monkey);
	UpdateMonkeyCount();
	sim.AddSimEvent(LoadMonkeyEvent{
		player.playerIndex, monkey.data->DataId, monkey.id, slot, saveState.modifiedVariables, saveState.cosmetics});
}

void PlayField::LoadPlimp(const PlimpState& saveState)
{
	auto& plimp = Restore<Plimp, PlimpCardData>(player, saveState.plimpDataId, saveState);
	plimps.push_back(&plimp);
	// The stored state gives no position here: it follows from priority, and among equals from the
	// order of loading.
	UpdatePlimpPositions();
	UpdatePlimpCount();
	sim.AddSimEvent(
		LoadPlimpEvent{player.playerIndex, plimp.data->DataId, plimp.id, saveState.modifiedVariables, saveState.cosmetics});
}

void PlayField::UpdateMonkeyCount()
{
	// This counts the whole list, so a monkey that died counts until it is removed, unlike in
	// HasSpaceForMonkeys.
	player.hero->SetValue(VariableId::MonkeyCount, static_cast<int>(monkeys.size()));
}

void PlayField::UpdatePlimpCount()
{
	player.hero->SetValue(VariableId::PlimpCount, static_cast<int>(plimps.size()));
}
