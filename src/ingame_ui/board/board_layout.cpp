/*
 * Works out places in the monkey row and on the Plimp track from numbers alone, with no state kept
 * between calls. For the row, the occupants are pushed both ways from the wanted slot and the
 * cheaper push wins. For the track, two walks from opposite ends hand out anchors one at a time.
 * Results keep the order of the occupants passed in.
 */
#include "ingame_ui/board/board_layout.h"

#include <algorithm>
#include <numeric>
#include <optional>
#include <ranges>

namespace {

// Each occupant in the way pushes the next one on. None when the last would leave the row.
std::optional<std::vector<int>> PushAside(const MonkeyRow& row, int slot, int direction)
{
	std::vector<int> shifts(row.occupants.size());
	// With occupants on 1 and 2 and a blocker on 3, pushing up from 1 moves the first by 1 to slot
	// 2 and the second by 2, over the blocker, to slot 4.
	while (row.IsOccupied(slot)) {
		int next = slot + direction;
		while (row.IsBlocked(next) && !row.IsOccupied(next))
			next += direction;
		if (next < 0 || next >= kMonkeyAnchorCount)
			return std::nullopt;
		shifts[std::ranges::find(row.occupants, slot) - row.occupants.begin()] = next - slot;
		slot = next;
	}
	return shifts;
}

int Effort(const std::vector<int>& shifts)
{
	// The shifts of one push share a sign, so the sum is the whole distance moved.
	return std::abs(std::accumulate(shifts.begin(), shifts.end(), 0));
}

// Hands out the anchors of the track from one of its ends.
class AnchorWalk {
public:
	AnchorWalk(int first, int direction, std::span<const int> blockers) : next(first), direction(direction), blockers(blockers) {}

	int Take(const TrackOccupant& occupant)
	{
		while (std::ranges::count(blockers, next) > 0)
			next += direction;
		// With a blocker on 2, a walk up from 2 skips to 3. A locked occupant steps back onto 2,
		// and 3 is left for the next one.
		const int anchor = OnTrack(OnTrack(next) - (occupant.lockInPlace ? direction : 0));
		next = OnTrack(anchor + direction);
		return anchor;
	}

private:
	static int OnTrack(int index) { return std::clamp(index, 0, kPlimpAnchorCount - 1); }

	int next;
	int direction;
	std::span<const int> blockers;
};

} // namespace

bool MonkeyRow::IsOccupied(int slot) const
{
	return std::ranges::count(occupants, slot) > 0;
}

bool MonkeyRow::IsBlocked(int slot) const
{
	return std::ranges::count(blockers, slot) > 0;
}

std::vector<int> MonkeyRow::ShiftsToFree(int slot) const
{
	const auto upward = PushAside(*this, slot, 1);
	const auto downward = PushAside(*this, slot, -1);
	if (upward && (!downward || Effort(*upward) <= Effort(*downward)))
		return *upward;
	// When neither way has room, nobody moves.
	return downward.value_or(std::vector<int>(occupants.size()));
}

std::vector<int> LayOutTrack(std::span<const TrackOccupant> occupants, std::span<const int> blockers)
{
	std::vector<size_t> byDelay(occupants.size());
	std::iota(byDelay.begin(), byDelay.end(), 0);
	// Stable, so occupants of equal delay keep the order in which they were passed in.
	std::ranges::stable_sort(byDelay, {}, [&](size_t i) { return occupants[i].delay; });

	std::vector<int> anchors(occupants.size());
	AnchorWalk fromFront(0, 1, blockers);
	for (const size_t i : byDelay) {
		if (!occupants[i].immobile)
			anchors[i] = fromFront.Take(occupants[i]);
	}
	AnchorWalk fromBack(kPlimpAnchorCount - 1, -1, blockers);
	for (const size_t i : byDelay | std::views::reverse) {
		if (occupants[i].immobile)
			anchors[i] = fromBack.Take(occupants[i]);
	}
	return anchors;
}
