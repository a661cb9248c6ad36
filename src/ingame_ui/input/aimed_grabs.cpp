// The grabs whose view stays where it is, and aims: monkeys and the hero's abilities.

#include "analytics/events/analytics_manager.h"
#include "data/heroes.h"
#include "engine/input/pointer.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/input/action_checks.h"
#include "ingame_ui/input/aim.h"
#include "ingame_ui/input/grabs.h"
#include "ingame_ui/units/hero_ability.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"
#include "simbridge/client/client_bridge.h"

#include <cmath>

namespace {

// On the ground, from the monkey to the pointer.
constexpr float kDragDistance = 0.5f;

// Follow and TryUse do nothing under this lock, and Advice gives none. MayGoOn does not ask about
// it, unlike the same method of AbilityGrab.
bool IsAttackLocked()
{
	return InputController::IsInputLocked(InputLockType::AttackWithMonkey);
}

ObjectId IdOf(const Target* target)
{
	return target ? target->GetId() : ObjectId::Default;
}

} // namespace

// Return undoes the "Ready" that is set here. It leaves the hand as it is.
MonkeyGrab::MonkeyGrab(ClientUI& half, InGameUI::Monkey& monkey) : half(half), monkey(monkey)
{
	half.HideHand();
	monkey.SetBool("Ready", true);
}

bool MonkeyGrab::MayGoOn() const
{
	// A monkey that has just been placed may be held with no targets on offer, because TargetOf
	// finds its target in another way.
	return monkey && (monkey->isNew || !Targets().empty());
}

std::span<const ObjectId> MonkeyGrab::Targets() const
{
	const AttackWithMonkey* entry = monkey ? ActionChecks::CanAttackWithMonkey(half.availableActions, monkey->GetId()) : nullptr;
	// The span borrows the list of the entry. Ask for it afresh after UpdatePlayfield, which
	// assigns new availableActions.
	return entry ? std::span<const ObjectId>(entry->validTargets) : std::span<const ObjectId>();
}

void MonkeyGrab::Follow()
{
	if (IsAttackLocked())
		return;

	const Aim aim(true);
	Target* target = TargetOf(aim);
	// TryUse reads this id later, so it is set on each pass, to Default when nothing fits. It does
	// not depend on dragging.
	aimedAt = IdOf(target);
	PreviewDamageOn(dynamic_cast<InGameUI::Plimp*>(target));

	if (const std::optional<Vector3> point = aim.LineEnd()) {
		const Vector3 way = *point - monkey->GetPosition();
		// Height is left out of the distance. Offsets of 0.4 in x and in z give about 0.57 and
		// start the drag, while 0.3 and 0.3 give about 0.42 and do not. Once true, it stays true
		// when the pointer comes back.
		dragging = dragging || std::hypot(way.x, way.z) > kDragDistance;
	}
	if (dragging) {
		aim.DrawLine(*half.playFieldUI, monkey->GetPosition(), target);
		aim.Turn(*monkey, monkey->startingDirection, target);
	}
}

// To place a monkey and to shoot at once is the commonest move. The match, which is ahead of the screen, judges such a shot.
Target* MonkeyGrab::TargetOf(const Aim& aim) const
{
	// OnAvailableActionsChanged clears isNew, and from then on the offered targets decide. Until
	// then whatever lies under the pointer is judged by the lines below.
	if (!monkey->isNew)
		return aim.TargetAmong(Targets());
	Target* target = aim.AnyTarget();
	if (!target || target->GetPlayerId() == half.playerId)
		return nullptr;
	// Either sign is enough. A target that passes by the variable alone can be shot at but gets no
	// preview, since Follow casts to Plimp for that.
	const bool isPlimp = target->GetBool(VariableId::IsPlimpHero) || dynamic_cast<InGameUI::Plimp*>(target);
	return isPlimp ? target : nullptr;
}

// One that fires all its ammunition at once aims only the first shot itself. The others come to the same Plimp when there is no
// other to shoot at.
int MonkeyGrab::AttackCount() const
{
	const auto isPlimp = [](ObjectId id) { return dynamic_cast<InGameUI::Plimp*>(InGameUI::TryGetTarget(id)) != nullptr; };
	// With one Plimp among the targets, 2 rounds and 1 temporary round count as 3 attacks. With
	// none or several, RepeatCount decides, and a count of 0 still gives 1.
	if (monkey->GetBool(VariableId::SpendsAmmo) && std::ranges::count_if(Targets(), isPlimp) == 1)
		return monkey->GetInt(VariableId::CurrentAmmo) + monkey->GetInt(VariableId::TempAmmo);
	return std::max(1, monkey->GetInt(VariableId::RepeatCount));
}

void MonkeyGrab::PreviewDamageOn(InGameUI::Plimp* plimp)
{
	// While the aim rests on one Plimp the numbers are not read again. They are taken when it
	// arrives there.
	if (plimp == previousMonkeyTarget)
		return;
	if (previousMonkeyTarget)
		previousMonkeyTarget->ClearIncomingDamage();
	previousMonkeyTarget = plimp;
	if (plimp) {
		plimp->SetIncomingDamage({.damage = monkey->GetInt(VariableId::BasicDamage),
			.attackCount = AttackCount(),
			.piercesArmor = monkey->GetBool(VariableId::ArmorPierce),
			.damageIfDelayed = monkey->GetInt(VariableId::PlimpDelayAmount)});
	}
}

bool MonkeyGrab::TryUse()
{
	if (IsAttackLocked() || aimedAt == ObjectId::Default)
		return false;
	PreviewDamageOn(nullptr);
	half.bridge->AttackWithMonkey(monkey->GetId(), aimedAt);
	return true;
}

void MonkeyGrab::Return()
{
	// This comes before the test of the monkey, because the preview lies on another unit and must
	// go even if the monkey is gone.
	PreviewDamageOn(nullptr);
	if (!monkey)
		return;
	monkey->SetBool("Ready", false);
	monkey->SetFloat("AimAngle", 0);
}

std::optional<Refusal> MonkeyGrab::Advice() const
{
	return dragging || IsAttackLocked() ? std::nullopt : std::optional(Refusal::DragToTarget);
}

AbilityGrab::AbilityGrab(ClientUI& half, int abilityIndex) : half(half), abilityIndex(abilityIndex)
{
	half.HideHand();
	half.heroUI->StartHeroAbility(abilityIndex);
}

const UseHeroAbility* AbilityGrab::Entry() const
{
	// Null when the ability is not on offer. Follow, TryUse and Advice use the entry untested, so
	// MayGoOn must hold before they are called.
	return ActionChecks::CanUseHeroPower(half.availableActions, abilityIndex);
}

// The button's own hover ends in the very frame in which a finger is lifted.
bool AbilityGrab::IsOverButton() const
{
	const HeroAbilityButton* ability = half.heroUI->GetAbility(abilityIndex);
	const SceneObject* hit = Pointer::ObjectAt(InputController::GetInputPosition(false));
	return ability && hit && hit->IsWithin(ability->button->Object());
}

bool AbilityGrab::MayGoOn() const
{
	return Entry() && !InputController::IsInputLocked(InputLockType::UseHeroPower);
}

std::span<const ObjectId> AbilityGrab::Targets() const
{
	return ActionChecks::TargetsOf(Entry());
}

void AbilityGrab::Follow()
{
	// The drag begins when the pointer leaves the button and goes on if it returns. An ability
	// without a target does not drag.
	dragging = Entry()->requiresATarget && (dragging || !IsOverButton());
	if (!dragging)
		return;

	const Aim aim(true);
	const Target* target = aim.TargetAmong(Targets());
	aimedAt = IdOf(target);
	HeroUI& hero = *half.heroUI;
	aim.DrawLine(*half.playFieldUI, hero.GetPosition(), target);
	aim.Turn(hero, hero.GetDirection(), target);
}

bool AbilityGrab::TryUse()
{
	const bool isAimed = Entry()->requiresATarget;
	// The target is looked up again by its id, so one that has gone since the last Follow makes
	// the use fail.
	const Target* target = isAimed ? InGameUI::TryGetTarget(aimedAt) : nullptr;
	// An aimed ability needs its target. Another is used when the pointer is still over the
	// button, so sliding off it calls the use off.
	if (isAimed ? !target : !IsOverButton())
		return false;

	half.heroUI->SetFloat("AimAngle", 0);
	AnalyticsManager::UseHeroAbility(
		ToString(half.heroUI->GetData()->heroId), abilityIndex, target ? target->Object().name : "none");
	half.bridge->UseHeroAbility(IdOf(target), abilityIndex);
	// This rebuilds the offer without the ability, so Entry() may be null afterwards.
	if (!isAimed)
		half.AwaitAnswerTo(abilityIndex);
	return true;
}

void AbilityGrab::Return()
{
	half.heroUI->SetFloat("AimAngle", 0);
	half.heroUI->CancelHeroAbility(abilityIndex);
}

std::optional<Refusal> AbilityGrab::Advice() const
{
	if (!Entry()->requiresATarget)
		return Refusal::PressIt;
	return dragging ? std::nullopt : std::optional(Refusal::DragToTarget);
}
