#pragma once

// A prepared board on which a card or an ability is used, to be compared with a twin where it was not.

#include "cards/real_match.h"

#include <fmt/core.h>
#include <map>

namespace EffectBoard {

using enum VariableId;
using Simulation::Monkey;

// The row of the enemy holds "front", "middle" and the small "back". Our side has the Plimp "ally", the unloaded monkey
// "mate" in the slot beside the one that cards are played to, and two Pufflings in the graveyard. The enemy's monkey is
// "rival". Each hand holds one card.
class Board : public RealMatch {
public:
	explicit Board(HeroId hero) : RealMatch(Options(hero))
	{
		for (int buried = 0; buried < 2; ++buried) {
			PlacePlimp(0, "Puffling", {{CurrentHealth, 0}, {PlimptoniumModifier, 0}});
			sim.RunChecks();
		}
		Side(0).SetPlayerHealth(20);
		named = {{"hero", &HeroOf(0)}, {"enemy", &HeroOf(1)}, {"front", &PlaceDummy(1, 30, 3)}, {"middle", &PlaceDummy(1, 30, 4)},
			{"back", &PlaceDummy(1, 1, 5)}, {"ally", &PlaceDummy(0, 30, 5)},
			{"mate",
				&PlaceMonkey(0, "Deckhand", 1,
					{{BasicDamage, 5}, {CurrentAmmo, 0}, {MaxAmmo, 1}, {CurrentReloadDelay, 9}, {MaxReloadDelay, 9}})},
			{"rival", &PlaceMonkey(1, "Deckhand", -1, {{BasicDamage, 5}})}, {"ownCard", &GiveCard(0, "Thunderloaf")},
			{"enemyCard", &GiveCard(1, "Thunderloaf")}, {"enemyDeckCard", Side(1).deck->cards.back()}};
	}

	VariableObject* Find(std::string_view name) const { return named.contains(name) ? *named.Find(name) : nullptr; }
	void Name(std::string name, VariableObject& object) { named[std::move(name)] = &object; }

	std::string NamesOf(const TargetIds& ids) const
	{
		std::string names;
		for (const auto& [name, object] : named) {
			if (std::ranges::count(ids, object->id) > 0)
				names += (names.empty() ? "" : " ") + name;
		}
		return names;
	}

	// For free, so that neither gold nor Plimptonium shows among the changes. A Plimp takes its time, and a monkey has one shot.
	void PlayCard(std::string_view name, std::string_view target, const VariableMap& numbers = {})
	{
		Simulation::Card& card = GiveCard(0, name, {{CostToPlayCard, 0}});
		for (const auto& [variable, value] : {std::pair{CurrentDelay, 5}, {CurrentAmmo, 1}, {MaxAmmo, 1}}) {
			if (card.HasVariable(variable))
				SetVariables(card, {{variable, value}});
		}
		SetVariables(card, numbers);
		EXPECT_TRUE(Play(card, Find(target), 2));
		for (VariableObject* unit : Units()) {
			if (unit->dataName == name && !IsNamed(unit))
				it = unit;
		}
		played = name;
	}

	// As in "front CurrentHealth -3, back gone, new own Puffling 2".
	std::string ChangesFrom(const Board& twin) const
	{
		std::string changes;
		const auto note = [&](const std::string& change) { changes += (changes.empty() ? "" : ", ") + change; };
		for (const auto& [name, object] : named) {
			if (object->IsDestroyed() != twin.Find(name)->IsDestroyed()) {
				note(name + " gone");
				continue;
			}
			for (const VariableId variable : kWatched) {
				// A hero's is no strength, but counts what his Plimps have done.
				if (variable == BasicDamage && object->Is<Hero>())
					continue;
				if (const int change = object->GetInt(variable) - twin.Find(name)->GetInt(variable))
					note(fmt::format("{} {} {:+}", name, ToString(variable), change));
			}
		}
		// Our own deck is left out, or every draw would show twice. Only the card that was played may show up in it.
		if (const int change = HeroOf(1).GetInt(CurrentDeckCount) - twin.HeroOf(1).GetInt(CurrentDeckCount))
			note(fmt::format("enemy CurrentDeckCount {:+}", change));
		const auto& deck = Side(0).deck->cards;
		if (const auto back = std::ranges::find(deck, played, &Simulation::Card::dataName); back != deck.end())
			note(fmt::format("back in the deck under {}", back - deck.begin()));
		for (const VariableId variable : {MaxHealth, CurrentShield, CurrentDelay, BasicDamage, TempAmmo}) {
			if (const int change = it ? it->GetInt(variable) - it->GetBaseValue(variable) : 0)
				note(fmt::format("it {} {:+}", ToString(variable), change));
		}
		if (it && it->dataName != played)
			note(fmt::format("it becomes {}", it->dataName));
		for (const auto& [kind, count] : Newcomers())
			note(fmt::format("new {} {}", kind, count));
		return changes;
	}

	// How many things flew or lit up, for both players, beyond those of the twin.
	int ShownBeyond(const Board& twin) const
	{
		const auto shown = [](const Board& board) {
			return board.Count<CreateProjectileEvent>() + board.Count<TargetPlayEffectEvent>();
		};
		return shown(*this) - shown(twin);
	}

	// The unit that the card placed. The twin has none.
	VariableObject* it = nullptr;

private:
	static constexpr VariableId kWatched[] = {CurrentHealth, MaxHealth, CurrentArmor, CurrentShield, CurrentDelay, IsOnFire,
		IsStunned, BasicDamage, CurrentAmmo, TempAmmo, Detect, HasCamo, MaxAmmo, CurrentReloadDelay, MaxReloadDelay,
		CostToPlayCard, CardPlayCharges, CurrentGold, CurrentTurnGold, CurrentPlimptonium, CurrentHandCount};

	bool IsNamed(const VariableObject* unit) const { return !NamesOf({unit->id}).empty(); }

	Targets Units() const
	{
		Targets units;
		for (const int side : {0, 1}) {
			units.Append(FieldOf(side).plimps);
			units.Append(FieldOf(side).monkeys);
		}
		return units;
	}

	std::map<std::string, int> Newcomers() const
	{
		std::map<std::string, int> counts;
		for (const VariableObject* unit : Units()) {
			const char* side = unit->player.playerIndex == 0 ? "own" : "enemy";
			if (unit != it && !IsNamed(unit))
				++counts[fmt::format("{} {}{}", side, unit->GetBool(IsUndead) ? "undead " : "", unit->dataName)];
		}
		return counts;
	}

	OrderedMap<std::string, VariableObject*> named;
	std::string played;
};

// What happens before or after, on both boards.
using Step = std::function<void(Board&)>;

inline Step Turns(int count)
{
	return [count](Board& board) { board.PassTurns(count); };
}

inline Step Pops(std::string name)
{
	return [name](Board& board) {
		if (VariableObject* plimp = name == "it" ? board.it : board.Find(name))
			plimp->SetValue(CurrentHealth, 0);
		board.sim.RunChecks();
	};
}

inline Step Shoots(std::string target)
{
	return [target](Board& board) { EXPECT_TRUE(!board.it || board.Attack(*board.it->As<Monkey>(), *board.Find(target))); };
}

inline void RivalShootsIt(Board& board)
{
	board.PassTurn();
	// The twin's rival fires too, at something that is not watched.
	VariableObject& target = board.it ? *board.it : board.PlaceDummy(0, 1, 3);
	EXPECT_TRUE(board.Attack(*board.Find("rival")->As<Monkey>(), target));
}

inline Step Picks(std::vector<std::string> names)
{
	return [names](Board& board) {
		std::vector<ObjectId> ids;
		for (const std::string& name : names)
			ids.push_back(board.Find(name)->id);
		board.Side(0).PlayerPickTargets(ids);
	};
}

inline Step Plays(std::string card, VariableMap numbers = {})
{
	return [=](Board& board) { EXPECT_TRUE(board.Play(board.GiveCard(board.sim.playerTurn, card, numbers))); };
}

inline void PicksACard(Board& board)
{
	if (!board.Side(0).offeredCards.empty())
		board.Side(0).PlayerPickPreviewCard(board.Side(0).offeredCards.back());
}

inline Step Sets(std::string name, VariableId variable, int value)
{
	return [=](Board& board) {
		if (VariableObject* object = name == "it" ? board.it : board.Find(name))
			object->SetValue(variable, value);
	};
}

// Puts a power into a side's hand, as "power".
inline Step Holds(int side, VariableMap numbers = {})
{
	return [=](Board& board) { board.Name("power", board.GiveCard(side, "WarmSoup", numbers)); };
}

// And "power" in the hand.
inline void HasAPowerInTheDeck(Board& board)
{
	Holds(0)(board);
	board.PutOnDeck(0, "PinPrick");
	board.PutOnDeck(0, "Puffling");
}

inline Step Both(Step first, Step second)
{
	return [=](Board& board) {
		first(board);
		second(board);
	};
}

// Which object is chosen, and which could have been.
struct Aim {
	std::string_view at;
	std::string_view offered;
};
inline constexpr Aim kEnemyPlimp = {"middle", "front middle back"};
inline constexpr Aim kOwnPlimp = {"ally", "ally"};
inline constexpr Aim kOwnMonkey = {"mate", "mate"};
inline constexpr Aim kEnemyMonkey = {"rival", "rival"};

} // namespace EffectBoard
