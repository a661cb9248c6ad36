/*
 * Resolves the party that a rule names to an object, and evaluates the lists of conditions and
 * calculators that rules carry. The lookup itself answers null for an absent party;
 * GetVariableObject turns that into a ContentError, which ends the step around it. Weigh catches
 * such errors itself, so its callers get 0 instead of an exception.
 */
#include "simulation/behaviours/evaluation.h"

#include "simulation/match.h"

#include <cmath>

VariableObject* FindVariableObject(
	VariableOwner party, VariableObject& owner, VariableObject* target, const ActionParameterPackage& parameters)
{
	switch (party) {
	case VariableOwner::OwnerHero:
		return owner.player.hero;
	case VariableOwner::TargetHero:
		return target ? target->player.hero : nullptr;
	case VariableOwner::Owner:
		return &owner;
	case VariableOwner::Target:
		return target;
	case VariableOwner::TriggerFrom:
		return parameters.from;
	case VariableOwner::TriggerTarget:
		return parameters.target;
	case VariableOwner::OwnerParent:
		return ParentOf(owner);
	case VariableOwner::OwnerOpponentHero:
		return owner.player.Opponent().hero;
	}
	return nullptr;
}

void ThrowNoSuchParty(VariableOwner party)
{
	throw ContentError("a rule names " + ToString(party) + " where there is none");
}

VariableObject* ParentOf(const VariableObject& object)
{
	const auto* child = object.As<ChildObject>();
	return child ? child->parent : nullptr;
}

static bool PaysForHand(const Simulation::Player& player)
{
	// Summed in 64 bits, so that many large costs cannot overflow an int; an empty hand costs 0.
	int64_t cost = 0;
	for (const Simulation::Card* card : player.hand->cards)
		cost += card->GetInt(VariableId::CostToPlayCard);
	return cost <= player.hero->GetInt(VariableId::CurrentGold);
}

std::vector<BoardKeyword> BoardKeywordsIn(std::string_view expression)
{
	using Simulation::Player;
	static constexpr BoardKeyword kKeywords[] = {
		{"PlayerMonkeyCount", [](const Player& player) { return player.playField->GetAliveMonkeyCount(); }},
		{"PlayerMonkeyLimit", [](const Player& player) { return player.hero->GetInt(VariableId::MonkeyLimit); }},
		{"OpponentMonkeyCount", [](const Player& player) { return player.Opponent().playField->GetAliveMonkeyCount(); }},
		{"OpponentMonkeyLimit", [](const Player& player) { return player.Opponent().hero->GetInt(VariableId::MonkeyLimit); }},
		{"OpponentMonkeyBlockers",
			[](const Player& player) { return static_cast<int>(player.Opponent().playField->monkeyBlockers.size()); }},
		{"PlayerPlimpCount", [](const Player& player) { return player.playField->GetAlivePlimpCount(); }},
		{"PlayerPlimpLimit", [](const Player& player) { return player.hero->GetInt(VariableId::PlimpLimit); }},
		{"OpponentPlimpCount", [](const Player& player) { return player.Opponent().playField->GetAlivePlimpCount(); }},
		{"OpponentPlimpLimit", [](const Player& player) { return player.Opponent().hero->GetInt(VariableId::PlimpLimit); }},
		{"PlayerGoalCount", [](const Player& player) { return static_cast<int>(player.hero->victoryConditions.size()); }},
		// 1 when the gold is enough for all cards of the hand, else 0.
		{"PlayerPaysForHand", [](const Player& player) { return static_cast<int>(PaysForHand(player)); }},
	};
	std::vector<BoardKeyword> used;
	// A plain substring search, so a name also counts inside a longer word. The result keeps the
	// order of the table, not that of the expression, and holds each name at most once.
	std::ranges::copy_if(kKeywords, std::back_inserter(used),
		[&](const BoardKeyword& keyword) { return expression.find(keyword.name) != std::string_view::npos; });
	return used;
}

Condition::Basis BasisOf(const ConditionList& conditions)
{
	// Match is the answer for an empty list. Taking the maximum relies on the order in which Basis
	// declares its enumerators.
	auto most = Condition::Basis::Match;
	for (const auto& condition : conditions)
		most = std::max(most, condition->GoesBy());
	return most;
}

float Weigh(const CalculatorList& calculators, Simulation::Player& player, Simulation::Player& opponent, VariableObject& owner,
	VariableObject* target, int index)
{
	return SkipIfWrong(owner, [&] {
		float weight = 1;
		for (const auto& calculator : calculators) {
			const float factor = calculator->Calculate(player, opponent, owner, target, index);
			// Once the product is negative, only magnitudes count, so two negatives do not cancel:
			// factors -2 and -3 give 1 * -2 = -2, then -2 * 3 = -6.
			weight *= weight < 0 ? std::abs(factor) : factor;
			// A 0 settles the product, and the remaining calculators are not asked.
			if (weight == 0)
				break;
		}
		return weight;
	});
}
