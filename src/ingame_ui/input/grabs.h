#pragma once

// The four things that the pointer can hold. The half outlives its grab.

#include "ingame_ui/input/client_ui.h"

class Aim;
class Placeholder;

// A hand card. Lifted clear of the hand it is played wherever it is let go; brought back, it is not.
class CardGrab : public Grab {
public:
	// In the measure of PointerTravel. A card that has risen this far is meant.
	static constexpr float kRise = 16;

	CardGrab(ClientUI& half, Cards::Card& card);

	bool MayGoOn() const override;
	std::span<const ObjectId> Targets() const override;
	void Follow() override;
	bool TryUse() override;
	void Return() override;

private:
	const PlayCard* Entry() const;
	bool HasRisen() const;
	void PlacePlaceholder(Vector3 point);
	void RemovePlaceholder();
	void Pose(const Aim& aim);

	ClientUI& half;
	Ref<Cards::Card> card;
	Ref<Placeholder> tempPlayCardObject;
	Vector2 grabbedAt;
	bool leftItsPlace = false;
};

// A monkey that is aimed at something to attack.
class MonkeyGrab : public Grab {
public:
	MonkeyGrab(ClientUI& half, InGameUI::Monkey& monkey);

	bool MayGoOn() const override;
	std::span<const ObjectId> Targets() const override;
	void Follow() override;
	bool TryUse() override;
	void Return() override;
	std::optional<Refusal> Advice() const override;

private:
	Target* TargetOf(const Aim& aim) const;
	int AttackCount() const;
	void PreviewDamageOn(InGameUI::Plimp* plimp);

	ClientUI& half;
	Ref<InGameUI::Monkey> monkey;
	Ref<InGameUI::Plimp> previousMonkeyTarget;
};

// One of the hero's abilities: tapped when it needs no target, and otherwise dragged onto one.
class AbilityGrab : public Grab {
public:
	AbilityGrab(ClientUI& half, int abilityIndex);

	bool MayGoOn() const override;
	std::span<const ObjectId> Targets() const override;
	void Follow() override;
	bool TryUse() override;
	void Return() override;
	std::optional<Refusal> Advice() const override;

private:
	const UseHeroAbility* Entry() const;
	bool IsOverButton() const;

	ClientUI& half;
	int abilityIndex;
};

// A consumable that is dragged off the belt.
class ConsumableGrab : public Grab {
public:
	ConsumableGrab(ClientUI& half, ConsumableUI& consumable);

	bool MayGoOn() const override;
	std::span<const ObjectId> Targets() const override;
	void Follow() override;
	bool TryUse() override;
	void Return() override;
	std::optional<Refusal> Advice() const override;

private:
	const UseConsumable* Entry() const;

	ClientUI& half;
	Ref<ConsumableUI> consumable;
	Vector2 grabbedAt;
};
