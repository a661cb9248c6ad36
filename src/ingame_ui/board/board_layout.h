#pragma once

// Who stands where, as plain arithmetic: the play field asks here, and moves its views.

#include <span>
#include <vector>

constexpr int kMonkeyAnchorCount = 5;
constexpr int kPlimpAnchorCount = 8;

// The monkey slots as a dragged card finds them.
struct MonkeyRow {
	bool IsOccupied(int slot) const;
	bool IsBlocked(int slot) const;

	// By how many slots each occupant moves to free this one: the shorter way, upwards among equals, over blockers.
	std::vector<int> ShiftsToFree(int slot) const;

	// Their slots.
	std::vector<int> occupants;
	std::vector<int> blockers;
};

// A Plimp, or the placeholder of one.
struct TrackOccupant {
	int delay = 0;
	bool immobile = false;

	// Stays on the anchor of the blocker that was put on it.
	bool lockInPlace = false;
};

// The anchor of each: the mobile ones from anchor 0 by rising delay, the immobile ones from the far end by falling delay.
// Those that find no room pile up on the last anchor of their way.
std::vector<int> LayOutTrack(std::span<const TrackOccupant> occupants, std::span<const int> blockers);
