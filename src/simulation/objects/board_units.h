#pragma once

#include "simulation/objects/variable_object.h"

struct BlockerData;
struct MonkeyCardData;
struct PlimpCardData;
struct TrapData;

// Something with variables that stands on the board. It dies or expires first, is then removed from its
// play field, and is destroyed last; its triggers hear all of that but the last step.
class PlayFieldObject : public TriggeredObject {
public:
	static constexpr KindRange kKinds{ObjectKind::Hero, ObjectKind::Trap};

	// Goes by the flags alone: a unit without health is alive until a death check finds it.
	bool IsAlive() const { return !died && !removed; }

	// Goes by the health alone.
	bool IsDead() const { return GetInt(VariableId::CurrentHealth) < 1; }

	virtual void Expire();
	virtual void Die();

	// Tells the screens that it left the board.
	void Remove();

	bool died = false;
	bool removed = false;

protected:
	using TriggeredObject::TriggeredObject;
};

namespace Simulation {

// A unit in one of the five slots, which attacks or defends for as long as it has ammunition. The damage
// and the spending of that ammunition are the work of its triggers.
class Monkey final : public PlayFieldObject {
public:
	static constexpr KindRange kKinds = ObjectKind::Monkey;

	Monkey(Player& player, Cosmetics cosmetics) : PlayFieldObject(player, ObjectKind::Monkey, std::move(cosmetics)) {}

	void SetData(const MonkeyCardData& cardData, const VariableMap& overrideVariables = {});
	void SetData(const MonkeyCardData& cardData, const VariableMap& coreBaseVariables, const VariableMap& coreVariables);

	bool CanAttack() const { return GetBool(VariableId::IsAttacker) && IsReady(); }
	bool CanDefend() const { return GetBool(VariableId::IsDefender) && IsReady(); }
	TargetIds GetAttackTargets();
	TargetIds GetAttackTargets(const Candidates& attackableUnits);
	void Attack(VariableObject& target);
	void Defend(Plimp& target);

	bool DoesMonkeyAbilityRequiresTarget();
	TargetIds GetAbilityTargets();
	void Activate(VariableObject* target);

	bool HasAmmo() const { return GetInt(VariableId::CurrentAmmo) > 0 || GetInt(VariableId::TempAmmo) > 0; }
	int GetAmmoCount() const;

	// Temporary ammunition goes first.
	void SpendAmmo(int ammoToSpend);
	bool CanReload() const;
	void Reload();

	// How much the AI likes an attack, and to give this monkey up for another.
	float GetAttackWeight(Player& player, Player& opponent, VariableObject* target);
	float GetReplaceWeight(Player& player, Player& opponent, VariableObject* target, int index);

	void Die() override;
	bool HasInfo(int64_t infoId) const override;

	const MonkeyCardData* data = nullptr;
	int boardIndex = 0;
	bool attacking = false;

private:
	bool IsReady() const { return HasAmmo() && !GetBool(VariableId::IsStunned) && !GetBool(VariableId::IsFrozen); }

	// Returns how much of the wanted amount that store held.
	int SpendFrom(VariableId store, int wanted);
};

// A unit that drifts along its track and bursts on the opposing hero, unless it is shot down before.
class Plimp final : public PlayFieldObject {
public:
	static constexpr KindRange kKinds = ObjectKind::Plimp;

	Plimp(Player& player, Cosmetics cosmetics) : PlayFieldObject(player, ObjectKind::Plimp, std::move(cosmetics)) {}

	void SetData(const PlimpCardData& cardData, const VariableMap& overrideVariables = {});
	void SetData(const PlimpCardData& cardData, const VariableMap& coreBaseVariables, const VariableMap& coreVariables);

	bool CanAttack(Hero& hero);
	TargetIds GetAttackTargets();
	bool HasAttacked() const { return GetInt(VariableId::CurrentAttackCount) > 0; }

	// The steps of an attack; the defence comes between the first two.
	void StartAttack(Hero& hero);
	void PreLeak(Hero& hero);
	void Leak(Hero& hero);

	// Lower numbers stand nearer the front of the track.
	int GetPriority() const override;

	void Expire() override;
	void Die() override;
	bool HasInfo(int64_t infoId) const override;

	const PlimpCardData* data = nullptr;
	int boardIndex = 0;
	bool attacking = false;

private:
	void EnterGraveyard() const;
};

// Waits on a position of the track.
class Trap final : public PlayFieldObject {
public:
	static constexpr KindRange kKinds = ObjectKind::Trap;

	explicit Trap(Player& player) : PlayFieldObject(player, ObjectKind::Trap) {}

	void SetData(const TrapData& trapData, const VariableMap& overrideVariables = {});

	// Nobody is told.
	void Expire() override;

	const TrapData* data = nullptr;
	int boardIndex = 0;
};

// Closes a monkey slot or a position of the track for the rest of the match.
class Blocker : public SimulationObject {
public:
	static constexpr KindRange kKinds{ObjectKind::MonkeyBlocker, ObjectKind::PlimpBlocker};

	Player& player;
	const int boardIndex;
	const BlockerData* const data;

protected:
	Blocker(Player& player, ObjectKind kind, int boardIndex, const BlockerData* data);
};

template <ObjectKind kKind>
class BlockerOf final : public Blocker {
public:
	static constexpr KindRange kKinds = kKind;

	BlockerOf(Player& player, int boardIndex, const BlockerData* data) : Blocker(player, kKind, boardIndex, data) {}
};

using MonkeyBlocker = BlockerOf<ObjectKind::MonkeyBlocker>;
using PlimpBlocker = BlockerOf<ObjectKind::PlimpBlocker>;

} // namespace Simulation
