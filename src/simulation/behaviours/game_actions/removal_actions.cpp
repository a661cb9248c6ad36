// Actions that end an object's time on the board, or put another in its place.

#include "data/heroes.h"
#include "simbridge/events/variable_events.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

namespace GameActions {
namespace {

void Kill(Plimp& plimp)
{
	plimp.Die();
	Discard(plimp);
}

void Kill(Monkey& monkey)
{
	monkey.Die();
	monkey.player.playField->RemoveMonkey(monkey);
}

// A Plimp dies, whatever its health.
struct DestroyPlimpData : EachTargetActionData {
	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		Kill(Expect<Plimp>(target, "a Plimp"));
	}
};

// A Plimp goes as one does after its attack: the rules that wait for a death do not hear of it.
struct ExpirePlimpData : EachTargetActionData {
	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		Plimp& plimp = Expect<Plimp>(target, "a Plimp");
		plimp.Expire();
		Discard(plimp);
	}
};

// A monkey dies.
struct DestroyMonkeyData : EachTargetActionData {
	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		Kill(Expect<Monkey>(target, "a monkey"));
	}
};

// A trap is taken off its track.
struct DestroyTrapData : EachTargetActionData {
	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		auto& trap = Expect<Simulation::Trap>(target, "a trap");
		if (trap.removed)
			return;
		trap.Die();
		trap.player.playField->RemoveTrap(trap);
	}
};

// A child leaves its parent, and its rules end.
struct DestroyChildData : EachTargetActionData {
	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		Expect<ChildObject>(target, "a child").Destroy();
	}
};

// A Plimp leaves without dying, and a new one of another card joins its track.
struct SwapPlimpData : EachTargetActionData {
	const PlimpCardData* plimpData = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(plimpData))

	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		Plimp* old = target.As<Plimp>();
		if (!old)
			return;

		PlayField& field = *old->player.playField;
		Plimp& plimp = CreateFrom<Plimp>(Need(plimpData, "a Plimp card"), old->player, old->activeCosmetics);

		field.RemovePlimp(*old);
		field.AddPlimp(plimp, kNoEffect, kNoPlaceholder);
		old->Destroy();
	}
};

// A monkey dies, and a new one of another card takes its slot.
struct SwapMonkeyData : EachTargetActionData {
	const MonkeyCardData* monkeyData = nullptr;
	bool silent = false;

	FIELDS_WITH_BASE(GameActionData, Required(monkeyData), silent)

	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		Monkey* old = target.As<Monkey>();
		if (!old)
			return;

		Monkey& monkey = CreateFrom<Monkey>(Need(monkeyData, "a monkey card"), old->player, old->activeCosmetics);
		Kill(*old);
		old->player.playField->AddMonkeyAt(old->boardIndex, monkey, silent);
	}
};

// What a unit takes along to the other side. It is noted before the unit leaves, because rules hear of that.
template <class Unit>
class Belongings {
public:
	explicit Belongings(const Unit& unit)
		: old(unit), baseValues(unit.GetCoreBaseVariables()), values(unit.GetCoreVariables()), children(unit.children)
	{}

	Unit& CreateSuccessor() const
	{
		Unit& unit = old.sim.template Create<Unit>(old.player.Opponent(), old.activeCosmetics);
		unit.SetData(*old.data, baseValues, values);
		return unit;
	}

	void CloneChildrenOnto(Unit& successor) const
	{
		for (const ChildObject* child : children)
			successor.CloneAndAddChild(*child);
	}

private:
	const Unit& old;
	const VariableMap baseValues;
	const VariableMap values;
	const SmallList<ChildObject*> children;
};

// A monkey or Plimp goes over to the other side, as a new object with the same values and children but no statuses.
// Where there is no space for it, it dies.
struct SwapPlayerControllerData : EachTargetActionData {
	// The animations are for monkeys only.
	const AnimationObject* swapOutAnimationKey = nullptr;
	const EffectData* swapOutEffect = nullptr;
	const AnimationObject* swapInAnimationKey = nullptr;
	const EffectData* swapInEffect = nullptr;
	const AnimationObject* removeAnimationKey = nullptr;
	const EffectData* removeEffect = nullptr;

	FIELDS_WITH_BASE(
		GameActionData, swapOutAnimationKey, swapOutEffect, swapInAnimationKey, swapInEffect, removeAnimationKey, removeEffect)

	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		PlayField& otherSide = *target.player.Opponent().playField;
		if (Plimp* plimp = target.As<Plimp>())
			Move(*plimp, otherSide);
		else if (Monkey* monkey = target.As<Monkey>())
			Move(*monkey, otherSide);
	}

private:
	void Move(Plimp& old, PlayField& otherSide) const
	{
		if (!otherSide.HasSpaceForPlimps()) {
			PlayEffectOn(old, removeEffect);
			Kill(old);
			return;
		}

		const Belongings belongings(old);
		PlayEffectOn(old, swapOutEffect);
		Discard(old);

		// Its new side earns no Plimptonium for it.
		Plimp& plimp = belongings.CreateSuccessor();
		const int modifier = plimp.GetInt(VariableId::PlimptoniumModifier);
		plimp.SetValue(VariableId::PlimptoniumModifier, 0);
		ForfeitGold(plimp);
		otherSide.AddPlimp(plimp, kNoEffect, kNoPlaceholder);
		belongings.CloneChildrenOnto(plimp);
		plimp.SetValue(VariableId::PlimptoniumModifier, modifier);
		PlayEffectOn(plimp, swapInEffect);
	}

	void Move(Monkey& old, PlayField& otherSide) const
	{
		if (!otherSide.HasSpaceForMonkeys()) {
			Show(old, removeAnimationKey, removeEffect);
			Kill(old);
			return;
		}

		const Belongings belongings(old);
		Show(old, swapOutAnimationKey, swapOutEffect);
		old.player.playField->RemoveMonkey(old);

		int slot = 0;
		while (slot < PlayField::kMonkeySlots && otherSide.FindAliveMonkeyAt(slot))
			++slot;
		if (slot == PlayField::kMonkeySlots)
			return;

		Monkey& monkey = belongings.CreateSuccessor();
		ForfeitGold(monkey);
		monkey.boardIndex = slot;
		otherSide.AddMonkeyAt(slot, monkey);
		belongings.CloneChildrenOnto(monkey);
		Show(monkey, swapInAnimationKey, swapInEffect);
	}

	static void Show(Monkey& monkey, const AnimationObject* animation, const EffectData* effect)
	{
		PlayAnimationOn(monkey, animation);
		PlayEffectOn(monkey, effect);
	}
};

// A hero, monkey or Plimp keeps its id and its place, and starts again from another record of its kind.
struct OverrideDataData : EachTargetActionData {
	const VariableObjectData* newData = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(newData))

	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		if (Hero* hero = target.As<Hero>())
			Become(*hero, &HeroData::heroId, ExpectData<HeroData>(newData, "a hero"));
		else if (Monkey* monkey = target.As<Monkey>())
			Become(*monkey, &CardData::DataId, ExpectData<MonkeyCardData>(newData, "a monkey card"));
		else if (Plimp* plimp = target.As<Plimp>())
			Transform(*plimp, ExpectData<PlimpCardData>(newData, "a Plimp card"));
	}

private:
	static void Transform(Plimp& plimp, const PlimpCardData& data)
	{
		Become(plimp, &CardData::DataId, data);
		plimp.sim.onPlimpTransformedActions.Fire(plimp);
	}

	static void Become(auto& unit, auto idField, const auto& data)
	{
		// First, because the screens then start again from the record, and its triggers may change values at once.
		const int dataId = static_cast<int>(data.*idField);
		unit.sim.AddSimEvent(TargetDataChangedEvent{.playerNumber = unit.player.playerIndex, .id = unit.id, .dataId = dataId});
		unit.SetData(data);
	}
};

REGISTER_KINDS(DestroyPlimpData, ExpirePlimpData, DestroyMonkeyData, DestroyTrapData, DestroyChildData, SwapPlimpData,
	SwapMonkeyData, SwapPlayerControllerData, OverrideDataData);

} // namespace
} // namespace GameActions
