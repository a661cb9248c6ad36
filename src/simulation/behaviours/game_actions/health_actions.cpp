// Actions that take and give health. None of them settles a death: that is left to the next death check.

#include "common/basics/debug.h"
#include "data/all_data.h"
#include "simulation/behaviours/game_actions/shared_steps.h"
#include "simulation/behaviours/game_actions/sounds.h"
#include "simulation/behaviours/statuses/statuses.h"
#include "simulation/objects/card_records.h"

namespace GameActions {
namespace {

// Plays one of the target's sounds, if it is a hero and has that one.
void PlayHeroSound(VariableObject& target, const AudioData* AudioHeroData::* sound)
{
	const Hero* hero = target.As<Hero>();
	const HeroArtData* art = hero ? hero->data->heroArtData : nullptr;
	if (art && art->heroAudioData)
		PlaySound(target.sim, art->heroAudioData->*sound);
}

// One hit, which has to get past invulnerability, protection, shield and armour, in that order.
struct DoDamageData : EachTargetActionData {
	VariableOwner variableOwner = VariableOwner::Owner;
	const VariableNameObject* damageVariable = nullptr;
	DamageSource source = {};

	// Who is said to have dealt it.
	VariableOwner dealer = VariableOwner::Owner;

	// Shown on a target that loses health and survives.
	const EffectData* damageEffect = nullptr;

	// While the dealer has this variable set, the target's armour does not count.
	const VariableNameObject* pierceVariable = nullptr;

	FIELDS_WITH_BASE(GameActionData, variableOwner, Required(damageVariable), source, dealer, damageEffect, pierceVariable)

	const VariableNameObject* OwnAmount() const override { return IfOwn(variableOwner, damageVariable); }

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		// Rules that prepare for a hit must also hear its end, so a wrong record has to fail before it begins.
		const VariableObject& holder = GetVariableObject(variableOwner, action.owner, &target, parameters);
		VariableObject& hitter = GetVariableObject(dealer, action.owner, &target, parameters);
		const VariableId amount = Need(damageVariable, "a variable").variableId;

		action.sim.onPreDamageAction.Fire(target, parameters.from);
		if (!WardsOff(target, parameters.from))
			Hit(target, hitter, std::max(holder.GetInt(amount), 0));
		action.sim.onPostDamageAction.Fire(target, parameters.from);
	}

private:
	// Protection is good for one hit by a Plimp.
	static bool WardsOff(VariableObject& target, VariableObject* from)
	{
		if (target.GetBool(VariableId::IsInvulnerable)) {
			PlayHeroSound(target, &AudioHeroData::heroImmuneDamagedData);
			return true;
		}
		if (!target.GetBool(VariableId::IsProtected))
			return false;
		if (!target.Is<Hero>()) {
			QMDebug::LogError("Protection is not set up for non heroes");
			return false;
		}
		if (!As<Plimp>(from))
			return false;

		PlayHeroSound(target, &AudioHeroData::heroImmuneDamagedData);
		target.SetValue(VariableId::IsProtected, 0);
		return true;
	}

	void Hit(VariableObject& target, VariableObject& dealer, int amount) const
	{
		// What the breaking of the shield sets off does not change this hit.
		const int health = std::max(target.GetInt(VariableId::CurrentHealth), 0);
		const bool pierces = pierceVariable && dealer.GetBool(IdOf(pierceVariable));
		const int armour = pierces ? 0 : std::max(target.GetInt(VariableId::CurrentArmor), 0);

		const int damage = std::max(PassShield(target, dealer, amount) - armour, 0);
		target.SubtractValue(VariableId::CurrentHealth, damage);
		if (damage > 0) {
			if (target.GetInt(VariableId::CurrentHealth) > 0)
				PlayEffectOn(target, damageEffect);
			PlayHeroSound(target, &AudioHeroData::heroDamagedData);
		}

		if (Plimp* plimp = target.As<Plimp>())
			Report(*plimp, dealer, damage, std::min(damage, health), armour > 0);
		else if (Hero* hero = target.As<Hero>())
			Report(*hero, dealer, damage, std::min(damage, health));
	}

	// Returns what the shield could not take.
	static int PassShield(VariableObject& target, VariableObject& dealer, int amount)
	{
		const int shield = target.GetInt(VariableId::CurrentShield);
		if (shield < 1)
			return amount;
		if (amount < shield) {
			target.SubtractValue(VariableId::CurrentShield, amount);
			PlayHeroSound(target, &AudioHeroData::heroShieldDamagedData);
			return 0;
		}

		if (Plimp* plimp = target.As<Plimp>())
			target.sim.onPlimpShieldDestroyedActions.Fire(*plimp, dealer);
		else if (Hero* hero = target.As<Hero>())
			target.sim.onHeroShieldDestroyedActions.Fire(*hero, dealer);
		target.SubtractValue(VariableId::CurrentShield, shield);
		PlayHeroSound(target, &AudioHeroData::heroShieldDestroyedData);
		return amount - shield;
	}

	void Report(Plimp& plimp, VariableObject& dealer, int damage, int clampedDamage, bool armoured) const
	{
		const bool destroyed = plimp.IsDead();
		plimp.sim.onPlimpDamagedActions.Fire(plimp, dealer, damage, destroyed, source, clampedDamage);
		if (!destroyed)
			PlayCardSound(plimp.sim, *plimp.data, armoured ? &AudioCardData::damageArmourData : &AudioCardData::damageCardData);
	}

	void Report(Hero& hero, VariableObject& dealer, int damage, int clampedDamage) const
	{
		hero.sim.onHeroDamagedActions.Fire(hero, dealer, damage, hero.IsDead(), source, clampedDamage);
		PlayHeroSound(hero, &AudioHeroData::heroVoiceDamagedData);
		if (hero.IsDead() && AllData::Get().allHeroesData.IsBoss(hero.data->heroId))
			PlayHeroSound(hero, &AudioHeroData::heroDeathData);
	}
};

// Returns the change, which is negative for a target that was above its maximum.
int Heal(VariableObject& target, int amount)
{
	const int change = CappedGain(amount, target.GetInt(VariableId::CurrentHealth), target.GetInt(VariableId::MaxHealth));
	target.AddValue(VariableId::CurrentHealth, change);
	return change;
}

// Raises the maximum by a status, and the health with it.
void Reinforce(VariableObject& target, const VariableObject& from, int amount)
{
	auto& status = target.sim.Create<IncreaseFlatValueStatusData>();
	status.variableName = AllVariableData::GetVariableWithId(VariableId::MaxHealth);
	status.increase = amount;
	target.AddStatus(status, from);
	Heal(target, amount);
}

// Restores health up to the maximum.
struct HealTargetData : EachTargetActionData {
	const VariableNameObject* healVariable = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(healVariable))

	const VariableNameObject* OwnAmount() const override { return healVariable; }

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		const int change = Heal(target, ValueOf(action.owner, healVariable));
		action.sim.onVariableInflictedActions.Fire(target, action.owner, VariableId::CurrentHealth, change, true);
	}
};

// Raises health and the stored maximum by a variable.
struct IncreasePlimpHealthData : EachTargetActionData {
	VariableOwner variableIncreaseOwner = {};
	const VariableNameObject* increaseAmount = nullptr;

	FIELDS_WITH_BASE(GameActionData, variableIncreaseOwner, Required(increaseAmount))

	const VariableNameObject* OwnAmount() const override { return IfOwn(variableIncreaseOwner, increaseAmount); }

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		const int amount = ValueOfParty(variableIncreaseOwner, increaseAmount, action, target, parameters);
		target.AddValue(VariableId::MaxHealth, amount);
		Heal(target, amount);
	}
};

// Raises health by a fixed number, and the maximum by a status of as much.
struct IncreasePlimpHealthFlatData : EachTargetActionData {
	int increaseAmount = 0;

	FIELDS_WITH_BASE(GameActionData, increaseAmount)

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		Reinforce(target, action.owner, increaseAmount);
	}
};

// Doubles health, and raises the maximum by a status of as much.
struct DoublePlimpHealthData : EachTargetActionData {
	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		Reinforce(target, action.owner, target.GetInt(VariableId::CurrentHealth));
	}
};

REGISTER_KINDS(DoDamageData, HealTargetData, IncreasePlimpHealthData, IncreasePlimpHealthFlatData, DoublePlimpHealthData);

} // namespace
} // namespace GameActions
