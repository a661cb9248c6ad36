// The trackers of what a side plays, draws, uses, raises and hits.

#include "data/card_id.h"
#include "data/cards.h"
#include "data/match_records.h"
#include "user/stats/objectives.h"
#include "user/stats/trackers/stat_tracker.h"

#include <algorithm>

using Simulation::Card;
using Simulation::Monkey;
using Simulation::Plimp;

namespace {

// Items of the battleground that have a statistic of their own, by the ids of their records.
constexpr int kSnipingItemId = 142;
constexpr int kPickleItemId = 152;

constexpr int kSacrificeAbility = 3;
constexpr CardId kRedPlimps[] = {CardId::RedPlimp, CardId::DoubleRedPlimp, CardId::RedPlimpStorm, CardId::SwarmRedPlimp};

// Counts a played card by its id, towards the most cards in one turn, and by its type where it has
// one.
struct PlayCardStatTracker : StatTracker {
	using StatTracker::StatTracker;

	void AddCardStats(Card& card, VariableObject*, int, int) const
	{
		const CardId id = card.data->DataId;
		// Leaves before anything is counted, so such a card does not raise the turn's number
		// either.
		if (!Owns(card) || !IsDefined(id) || id == CardId::UNDEFINED || id == CardId::EmptyCard)
			return;
		CountInTurn(StatType::MaxPlayedCardsInOneTurn, 1);
		Count({StatType::PlayCard, id});

		// The class of the card's record decides. A card that is none of the three keeps just the
		// two counts above.
		if (const auto* plimp = dynamic_cast<const PlimpCardData*>(card.data))
			AddPlimp(*plimp);
		else if (const auto* power = dynamic_cast<const PowerCardData*>(card.data))
			AddPower(*power);
		else if (const auto* monkey = dynamic_cast<const MonkeyCardData*>(card.data))
			Count({StatType::PlayMonkeyCardType, monkey->monkeyType});
	}

	void AddPlimp(const PlimpCardData& plimp) const
	{
		// A type of None is passed on as well; CardTypeObjective is what leaves it out.
		Count({StatType::PlayPlimpCardType, plimp.plimpType});
		if (IsBattleground())
			Count(StatType::LBPlayPlimp);
	}

	void AddPower(const PowerCardData& power) const
	{
		Count({StatType::PlayPowerCardType, power.powerType});
		if (!IsBattleground())
			return;
		Count(StatType::LBPlayPowers);
		// The cost comes from the card's record, so a power that only became free during the match
		// does not count. A record without a cost is not taken for a free one.
		if (const int* printedCost = power.AllVariables().Find(VariableId::CostToPlayCard); printedCost && *printedCost == 0)
			Count(StatType::LBPlayZeroCostPower);
	}
};

struct UseHeroAbilityStatTracker : StatTracker {
	using StatTracker::StatTracker;

	void AddAbilityStats(Hero& hero, VariableObject*, int abilityIndex, int) const
	{
		if (!Owns(hero))
			return;
		// One use goes into two statistics, by ability and by hero. HeroAbilityUsedObjective sums
		// the first, so its parameter must stay the ability's index.
		Count({StatType::UseHeroAbility, abilityIndex});
		Count({StatType::UseHeroAbilityWithHero, hero.data->heroId});
		if (IsBattleground() && OwnHero() == HeroId::Solenne && abilityIndex == kSacrificeAbility)
			Count(StatType::LBSolenneSacrifice);
	}
};

struct DrawCardStatTracker : StatTracker {
	using StatTracker::StatTracker;

	void AddDrawCardStats(Card& card) const
	{
		if (Owns(card))
			Count(StatType::DrawCard);
	}
};

struct PlimptoniumUsedStatTracker : StatTracker {
	using StatTracker::StatTracker;

	void AddPlimptoniumStats(Hero* hero, int, int change) const
	{
		// Only a fall is use: a change of -3 counts 3. Gains are counted by
		// VariableInflictedStatTracker.
		if (change < 0 && hero && Owns(*hero))
			Count(StatType::UsePlimptonium, -change);
	}
};

struct VariableInflictedStatTracker : StatTracker {
	using StatTracker::StatTracker;

	// The side that caused the change decides, not the side of the target. General statistics come
	// first, and those of the battleground follow.
	void AddVariableStats(VariableObject& target, VariableObject& from, VariableId variable, int change, bool positive) const
	{
		if (change == 0 || !Owns(from))
			return;
		if (positive)
			AddRise(target, variable, change);
		if (!IsBattleground())
			return;

		// Monkeys are split off first, so a fall of RadCounter counts only on a target that is no
		// Monkey.
		if (const Monkey* monkey = target.As<Monkey>())
			positive ? AddMonkeyRise(*monkey, variable) : AddMonkeyFall(variable);
		else if (positive)
			AddBattlegroundRise(target, from, variable, change);
		else if (variable == VariableId::RadCounter)
			Count(StatType::LBUseRadToken, change);
	}

	void AddRise(const VariableObject& target, VariableId variable, int change) const
	{
		// Counts one for each event, whatever the size of the change.
		if (variable == VariableId::IsOnFire) {
			Count(StatType::SetPlimpOnFire);
			if (IsBattleground())
				Count(StatType::LBSetPlimpOnFire);
		} else if (variable == VariableId::CurrentPlimptonium && target.Is<Hero>()) {
			// A gain of 4 adds 4 here but 1 to LBGainPlimptonium.
			Count(StatType::GainPlimptonium, change);

			// The gains, not their amount.
			if (IsBattleground())
				Count(StatType::LBGainPlimptonium);
		} else if (variable == VariableId::CurrentGold && target.Is<Hero>()) {
			Count(StatType::GainGold, change);
		}
	}

	void AddMonkeyRise(const Monkey& monkey, VariableId variable) const
	{
		// Records the damage the monkey has now, not the size of the rise.
		if (variable == VariableId::BasicDamage && monkey.data->DataId == CardId::WizardMonkey)
			KeepLarger(StatType::LBMaxWizardDamage, monkey.GetInt(VariableId::BasicDamage));
		// A rise of any of the three triggers the check, but MaxAmmo is not part of the sum: 3
		// current and 2 temporary rounds give 5.
		if (variable == VariableId::CurrentAmmo || variable == VariableId::MaxAmmo || variable == VariableId::TempAmmo)
			KeepLarger(StatType::LBMaxAmmo, monkey.GetInt(VariableId::CurrentAmmo) + monkey.GetInt(VariableId::TempAmmo));
		if (variable == VariableId::CurrentAmmo && HeroCarries(kPickleItemId))
			Count(StatType::LBPickleReload);
	}

	void AddMonkeyFall(VariableId variable) const
	{
		if ((variable != VariableId::TempAmmo && variable != VariableId::CurrentAmmo) || OwnHero() != HeroId::Pyralis)
			return;
		// Compares what the hero holds when the ammo falls; exactly the cap is enough.
		if (player.hero->GetCurrentPlimptonium() >= player.hero->GetInt(VariableId::SecondAbilityPlimptoniumCap))
			Count(StatType::LBPyrelBuffMonkeyAmmo);
	}

	void AddBattlegroundRise(const VariableObject& target, const VariableObject& from, VariableId variable, int change) const
	{
		// Here the target must be on the player's own side too, unlike for the healing below,
		// which takes any hero.
		if (variable == VariableId::CurrentShield && target.Is<Plimp>() && Owns(target))
			Count(StatType::LBGivePlimpShield, change);
		const Monkey* healer = from.As<Monkey>();
		if (variable == VariableId::CurrentHealth && target.Is<Hero>() && healer &&
			healer->data->monkeyClass == MonkeyClass::Druid)
			Count(StatType::LBHealWithDruid, change);
	}
};

struct PlimpDamagedStatTracker : StatTracker {
	using StatTracker::StatTracker;

	void AddPlimpDamageStats(Plimp&, VariableObject& from, int damage, bool destroyed, DamageSource source, int) const
	{
		if (!Owns(from))
			return;
		// Every hit counts towards the turn's damage, whether or not it destroys the Plimp.
		CountInTurn(StatType::MaxDamageInOneTurn, damage);
		if (IsBattleground())
			CountInTurn(StatType::LBMaxDamageInTurn, damage);
		if (destroyed)
			AddPop(from, source);
	}

	// Covers only what depends on who or what made the pop. The plain PopPlimp belongs to
	// PlimpDestroyedStatTracker, and counting it here too would double it. One pop can raise
	// several of these statistics.
	void AddPop(const VariableObject& from, DamageSource source) const
	{
		if (const auto* child = from.As<ChildObject>(); IsBattleground() && child && child->data->uniqueId == kSnipingItemId)
			Count(StatType::LBPlimpSnipe);
		// Relies on the hero abilities standing next to each other in DamageSource; a source
		// inserted between them would count as well.
		if (source >= DamageSource::HeroAbilityOne && source <= DamageSource::HeroAbilityThree)
			Count(StatType::PopWithHeroAbility);

		const Monkey* monkey = from.As<Monkey>();
		if (!monkey)
			return;
		// A monkey whose type has no pop statistic adds nothing here, but can still count for its
		// class below.
		if (const std::optional<StatType> stat = PopStatOf(monkey->data->monkeyType))
			Count(*stat);
		if (IsBattleground() && monkey->data->monkeyClass == MonkeyClass::Wolf)
			Count(StatType::LBPopWithWolf);
	}
};

struct PlimpDestroyedStatTracker : StatTracker {
	using StatTracker::StatTracker;

	// Every Plimp of the opponent counts, whoever destroyed it.
	void AddPlimpDestroyedStats(Plimp& plimp) const
	{
		if (Owns(plimp))
			return;
		Count(StatType::PopPlimp);
		if (IsBattleground()) {
			if (OwnHero() == HeroId::Harrow)
				Count(StatType::LBPopWithHarrow);
			Count(StatType::LBPopPlimp);
		}
		// Compares card ids, so a new red Plimp counts only once it is listed in kRedPlimps.
		if (std::ranges::count(kRedPlimps, plimp.data->DataId) > 0)
			Count(StatType::PopRedPlimp);
	}
};

struct HeroDamagedStatTracker : StatTracker {
	using StatTracker::StatTracker;

	void AddHeroDamagedStats(Hero&, VariableObject& from, int damage, bool destroyed, DamageSource, int clampedDamageDealt) const
	{
		if (!Owns(from))
			return;
		// The overkill is what exceeds the clamped damage: a final hit of 10 with 4 clamped gives
		// 6. DealHeroDamage still takes the full 10, while BossDamage takes the 4.
		if (destroyed)
			CountInTurn(StatType::MaxOverkillHeroDamage, damage - clampedDamageDealt);
		Count(StatType::DealHeroDamage, damage);
		CountInTurn(StatType::MaxHeroDamageInOneTurn, damage);
		if (IsBossBattle())
			Count({StatType::BossDamage, BossId()}, clampedDamageDealt);
	}
};

} // namespace

void StartPlayTrackers(PlayerProgressStats& stats)
{
	MatchSimulator& sim = stats.sim;
	// Returns before any tracker is attached, so a tutorial match adds nothing to these
	// statistics.
	if (sim.IsTutorialMatch())
		return;
	// Each tracker's method must fit the arguments of the action list it is attached to, which is
	// why many leave parameters unnamed.
	Track(stats, sim.onCardPlayedActions, &PlayCardStatTracker::AddCardStats);
	Track(stats, sim.onHeroAbilityUsedActions, &UseHeroAbilityStatTracker::AddAbilityStats);
	Track(stats, sim.onVariableInflictedActions, &VariableInflictedStatTracker::AddVariableStats);
	Track(stats, sim.onPlimpDamagedActions, &PlimpDamagedStatTracker::AddPlimpDamageStats);
	Track(stats, sim.onPlimpDestroyedActions, &PlimpDestroyedStatTracker::AddPlimpDestroyedStats);
	Track(stats, sim.onHeroDamagedActions, &HeroDamagedStatTracker::AddHeroDamagedStats);
	Track(stats, sim.onDrawCardActions, &DrawCardStatTracker::AddDrawCardStats);
	Track(stats, sim.onPlimptoniumChangedActions, &PlimptoniumUsedStatTracker::AddPlimptoniumStats);
}
