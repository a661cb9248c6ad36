#pragma once

#include "simulation/objects/board_units.h"

struct MonkeyState;
struct PlimpState;

// One side's board: five monkey slots, a track of eight positions for Plimps, blockers on either, and traps.
// Each list is in order of arrival, and keeps a unit that died until it is removed.
//
// No adding operation asks for space: that is up to the rule that adds.
class PlayField final : public PlayerObject {
public:
	static constexpr KindRange kKinds = ObjectKind::PlayField;
	static constexpr int kMonkeySlots = 5;
	static constexpr int kPlimpPositions = 8;

	using Monkey = Simulation::Monkey;
	using Plimp = Simulation::Plimp;
	using Trap = Simulation::Trap;

	explicit PlayField(Simulation::Player& player) : PlayerObject(player, ObjectKind::PlayField) {}

	// A Plimp or a trap also needs health to count as alive.
	static bool IsMonkeyAlive(const Monkey& monkey) { return monkey.IsAlive(); }
	static bool IsPlimpAlive(const Plimp& plimp) { return plimp.IsAlive() && !plimp.IsDead(); }
	static bool IsTrapAlive(const Trap& trap) { return trap.IsAlive() && !trap.IsDead(); }

	SmallList<Monkey*> GetAliveMonkeys() const;
	SmallList<Plimp*> GetAlivePlimps() const;
	SmallList<Trap*> GetAliveTraps() const;
	int GetAliveMonkeyCount() const { return static_cast<int>(std::ranges::count_if(monkeys, &Monkey::IsAlive)); }
	int GetAlivePlimpCount() const;
	int GetAliveTrapCount() const { return static_cast<int>(GetAliveTraps().size()); }

	// Front of the track first.
	SmallList<Plimp*> GetAlivePlimpsByPriority() const;

	bool HasSpaceForMonkeys() const;
	bool HasSpaceForPlimps() const;
	bool IsValidPositionIndex(const Simulation::Card& card, int playFieldIndex) const;

	// Alive or not.
	bool HasMonkeyAt(int position) const;
	bool HasMonkeyBlockerAt(int position) const;
	bool IsMonkeyPositionOpen(int position) const { return !HasMonkeyAt(position) && !HasMonkeyBlockerAt(position); }
	Monkey* FindAliveMonkeyAt(int position) const;

	// Right before left at each distance; the index itself when every slot is blocked.
	int GetClosestUnblockedMonkeyIndex(int index) const;

	// The living Plimp there; none under a blocker.
	Plimp* FindPlimpAtIndex(int index) const;
	Simulation::PlimpBlocker* GetPlimpBlockerAtIndex(int index) const;
	bool IsPlimpBlockerAtIndex(int index) const { return GetPlimpBlockerAtIndex(index) != nullptr; }

	// Alive or not.
	Trap* FindTrapAt(int playFieldIndex) const;

	// A negative position is the first free slot. An occupant gives way with its neighbours, or is replaced
	// when there is no space. On a board of blockers alone the monkey is destroyed instead.
	void AddMonkeyAt(int position, Monkey& monkey, bool silent = false);
	void ReplaceMonkey(Monkey& monkey);

	// Also destroys it. Like the other two removals, it does nothing a second time.
	void RemoveMonkey(Monkey& monkey);

	// The placeholder is the one that the owner's screen showed while the card was dragged.
	void AddPlimp(Plimp& plimp, int64_t placementEffectId, int placeholderId);

	// Does not destroy it.
	void RemovePlimp(Plimp& plimp);

	// Lays the living Plimps out by priority around the blockers, the immobile ones at the far end. True if any moved.
	bool UpdatePlimpPositions();

	// Both kill whoever stands there.
	Simulation::MonkeyBlocker& AddMonkeyBlocker(int index, int64_t blockerDataId);
	Simulation::PlimpBlocker& AddPlimpBlocker(int index, int64_t blockerDataId);

	// Replaces a trap that is there already.
	void AddTrap(Trap& trap, int playFieldIndex);
	void ReplaceTrap(Trap& trap);
	void RemoveTrap(Trap& trap);

	// From a stored board: no trigger hears of the placement.
	void LoadMonkey(const MonkeyState& saveState);
	void LoadPlimp(const PlimpState& saveState);

	std::vector<Monkey*> monkeys;
	std::vector<Plimp*> plimps;
	std::vector<Simulation::MonkeyBlocker*> monkeyBlockers;
	std::vector<Simulation::PlimpBlocker*> plimpBlockers;
	std::vector<Trap*> traps;

private:
	struct Shift {
		Monkey* monkey;
		int to;
	};

	// The moves that free the occupant's slot in one direction, its own first. Empty when the board ends before.
	SmallList<Shift> FindShiftableMonkey(Monkey& occupant, int direction) const;
	bool ShiftAside(Monkey& occupant);
	bool MakeRoomAt(int& position);
	void UpdateMonkeyCount();
	void UpdatePlimpCount();
};
