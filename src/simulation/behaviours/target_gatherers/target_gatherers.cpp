// Every way for a trigger or an action to say what it works on.

#include "common/basics/debug.h"
#include "data/cards.h"
#include "simulation/behaviours/evaluation.h"
#include "simulation/match.h"

namespace {

using Package = ActionParameterPackage;
using Simulation::Monkey;
using Simulation::Plimp;

Targets OneOrNone(VariableObject* object)
{
	return object ? Targets{object} : Targets{};
}

// Single objects.

struct TargetSelf : TargetGatherer {
	Targets GetTargets(VariableObject& owner, const Package&) const override { return {&owner}; }
};

struct TargetOwnerHero : TargetGatherer {
	Targets GetTargets(VariableObject& owner, const Package&) const override { return OneOrNone(owner.player.hero); }
};

struct TargetOwnerParent : TargetGatherer {
	Targets GetTargets(VariableObject& owner, const Package&) const override { return OneOrNone(ParentOf(owner)); }
};

// The hero that opposes the owner, or the event's source.
struct TargetOpponentHero : TargetGatherer {
	bool useFrom = false;

	FIELDS(useFrom)

	Targets GetTargets(VariableObject& owner, const Package& parameters) const override
	{
		const VariableObject& opposed = useFrom ? Need(parameters.from, "a source") : owner;
		return OneOrNone(opposed.player.Opponent().hero);
	}
};

struct TargetFrom : TargetGatherer {
	Targets GetTargets(VariableObject&, const Package& parameters) const override { return OneOrNone(parameters.from); }
};

// The event's target: for a card, an ability or a consumable, what the player chose.
struct TargetSelected : TargetGatherer {
	Targets GetTargets(VariableObject&, const Package& parameters) const override { return OneOrNone(parameters.target); }
	bool RequiresTarget() const override { return true; }
};

// Lets several actions share one gathering, a random one above all. It finds nothing by itself.
struct TargetTriggerTargets : TargetGatherer {
	Targets GetTargets(VariableObject&, const Package&) const override { return {}; }
	bool UsesTriggerTargets() const override { return true; }
};

// Choices among the objects of some types.

struct AllTargetsOfTypes : TargetGatherer {
	std::vector<TargetType> targetTypes;
	ConditionList conditionals;

	FIELDS(targetTypes, conditionals)

	Targets GetTargets(VariableObject& owner, const Package&) const override
	{
		return owner.sim.GetValidTargets(targetTypes, conditionals, owner);
	}
};

// Only the first is asked; when it fails the conditions, no other takes its place.
struct TargetFirstPlimpOrInvalid : AllTargetsOfTypes {
	Targets GetTargets(VariableObject& owner, const Package&) const override
	{
		const Targets candidates = owner.sim.GetValidTargets(targetTypes, {}, owner);
		if (candidates.empty() || !AllConditionsMet(conditionals, owner, {candidates.front(), &owner}))
			return {};
		return {candidates.front()};
	}
};

struct TargetMonkeyType : TargetGatherer {
	std::vector<TargetType> targetTypes;
	std::vector<MonkeyType> monkeyTypes;
	ConditionList conditions;

	FIELDS(targetTypes, monkeyTypes, conditions)

	Targets GetTargets(VariableObject& owner, const Package&) const override
	{
		Targets targets = owner.sim.GetValidTargets(targetTypes, conditions, owner);
		targets.EraseIf([&](VariableObject* target) {
			const auto* monkey = target->As<Monkey>();
			return !monkey || std::ranges::count(monkeyTypes, monkey->data->monkeyType) == 0;
		});
		return targets;
	}
};

// Chooses among the candidates, and can leave the event's target out of them.
struct ChoosingGatherer : AllTargetsOfTypes {
	bool ignoreTarget = false;

	FIELDS_WITH_BASE(AllTargetsOfTypes, ignoreTarget)

	Targets Candidates(VariableObject& owner, const Package& parameters) const
	{
		Targets candidates = AllTargetsOfTypes::GetTargets(owner, parameters);
		if (ignoreTarget)
			candidates.Erase(parameters.target);
		return candidates;
	}
};

// A copy of the candidates with the lowest key first. Each key is made once, in the candidates' order.
template <class KeyOf>
auto Ranked(const Targets& candidates, KeyOf keyOf)
{
	struct Entry {
		VariableObject* candidate;
		decltype(keyOf(candidates.front())) key;
	};

	SmallList<Entry> entries;
	for (VariableObject* candidate : candidates)
		entries.push_back({candidate, keyOf(candidate)});
	entries.StableSortBy([](const Entry& entry) { return entry.key; });
	return entries;
}

// Weighs for the side whose turn it is, which need not be the owner's.
float Score(const CalculatorList& calculators, VariableObject& owner, VariableObject* candidate)
{
	Simulation::Player& player = owner.sim.GetCurrentPlayer();
	return Weigh(calculators, player, player.Opponent(), owner, candidate);
}

// Draws once for every candidate, however few are wanted, unless none is.
struct RandomTargets : ChoosingGatherer {
	VariableOwner variableOwner = VariableOwner::Owner;
	const VariableNameObject* numOfTargetsVariable = nullptr;

	FIELDS_WITH_BASE(ChoosingGatherer, variableOwner, Required(numOfTargetsVariable))

	Targets GetTargets(VariableObject& owner, const Package& parameters) const override
	{
		const int wanted = ValueOf(variableOwner, numOfTargetsVariable, owner, parameters);
		if (wanted <= 0)
			return {};

		Targets targets = Candidates(owner, parameters);
		const auto shuffled = Ranked(targets, [&](VariableObject*) { return owner.sim.random.Next(); });
		targets.resize(std::min<size_t>(wanted, targets.size()));
		for (size_t index = 0; index < targets.size(); ++index)
			targets[index] = shuffled[index].candidate;
		return targets;
	}
};

// The last on the track, or the first.
struct TargetBasedOnPlimpPosition : ChoosingGatherer {
	bool takeFirst = false;

	FIELDS_WITH_BASE(ChoosingGatherer, takeFirst)

	Targets GetTargets(VariableObject& owner, const Package& parameters) const override
	{
		const Targets candidates = Candidates(owner, parameters);
		if (candidates.empty())
			return {};
		return {takeFirst ? candidates.front() : candidates.back()};
	}
};

// The highest score, or the lowest with flip; the earliest among equals.
struct TargetBestOption : ChoosingGatherer {
	bool flip = false;
	CalculatorList targetCalculators;

	FIELDS_WITH_BASE(ChoosingGatherer, flip, targetCalculators)

	auto SortByCalculators(const Targets& candidates, VariableObject& owner) const
	{
		return Ranked(
			candidates, [&](VariableObject* candidate) { return Score(targetCalculators, owner, candidate) * (flip ? 1 : -1); });
	}

	Targets GetTargets(VariableObject& owner, const Package& parameters) const override
	{
		const auto ranked = SortByCalculators(Candidates(owner, parameters), owner);
		return OneOrNone(ranked.empty() ? nullptr : ranked[0].candidate);
	}
};

// What the owning monkey would like most to attack. A score of -1 or less rules a candidate out.
struct TargetBasedOnMonkeyAttackCalcs : ChoosingGatherer {
	Targets GetTargets(VariableObject& owner, const Package& parameters) const override
	{
		const auto* monkey = owner.As<Monkey>();
		if (!monkey)
			return {};

		const OpenQuestion question(*this);
		VariableObject* best = nullptr;
		float bestScore = -1;
		for (VariableObject* candidate : Candidates(owner, parameters)) {
			const float score = Score(monkey->data->attackCalulators, owner, candidate);
			if (score > bestScore)
				std::tie(best, bestScore) = std::pair(candidate, score);
		}
		return OneOrNone(best);
	}
};

// By place on the board.

// The living Plimps that stand on the owning trap.
struct TargetTrapOccupant : TargetGatherer {
	Targets GetTargets(VariableObject& owner, const Package&) const override
	{
		const auto* trap = owner.As<Simulation::Trap>();
		if (!trap)
			return {};

		Targets occupants;
		for (Plimp* plimp : trap->player.playField->GetAlivePlimps()) {
			if (plimp->boardIndex == trap->boardIndex)
				occupants.push_back(plimp);
		}
		return occupants;
	}
};

// The neighbours of the event's target, or of the owner with checkSelf, nearest first. Both variables are the owner's.
struct TargetAdjacent : TargetGatherer {
	NESTED_ENUM(AdjacencyDirection, int32_t, Positive, Negative, Both);

	const VariableNameObject* adjacencyDistance = nullptr;
	const VariableNameObject* targetCount = nullptr;
	bool checkSelf = false;
	AdjacencyDirection direction = AdjacencyDirection::Both;
	ConditionList conditions;

	FIELDS(Required(adjacencyDistance), Required(targetCount), checkSelf, direction, conditions)

	Targets GetTargets(VariableObject& owner, const Package& parameters) const override
	{
		VariableObject* centre = checkSelf ? &owner : parameters.target;
		if (const auto* monkey = As<Monkey>(centre))
			return Neighbours(owner.sim.GetAllFriendlyMonkeys(monkey->player), monkey->boardIndex, owner);
		if (const auto* plimp = As<Plimp>(centre))
			return GetAdjacentPlimps(*plimp, owner);
		return {};
	}

	Targets GetAdjacentPlimps(const Plimp& centre, VariableObject& owner) const
	{
		const auto track = owner.sim.GetAllFriendlyPlimps(centre.player);
		if (std::ranges::count(track, &centre) == 0) {
			QMDebug::LogErrorFormat(
				"{0} --- Plimp not found in players plimps ({1})", owner.sim.GetLastDebugAction(), ToString(centre.data->DataId));
			return {};
		}
		return Neighbours(track, centre.boardIndex, owner);
	}

	// A count of 0 is no limit, provided that there is a direct neighbour.
	template <class Unit>
	Targets Neighbours(const SmallList<Unit*>& units, int centreIndex, VariableObject& owner) const
	{
		const int wanted = ValueOf(owner, targetCount);
		const int reach = std::min(ValueOf(owner, adjacencyDistance), PlayField::kPlimpPositions);
		Targets found;
		for (int distance = 1; distance <= reach; ++distance) {
			for (Unit* unit : units) {
				if (!LiesAt(unit->boardIndex - centreIndex, distance) || !AllConditionsMet(conditions, owner, {unit, &owner}))
					continue;
				found.push_back(unit);
				if (std::ssize(found) == wanted)
					return found;
			}
			if (wanted == 0 && found.empty())
				break;
		}
		return found;
	}

	bool LiesAt(int offset, int distance) const
	{
		return (offset == distance && direction != AdjacencyDirection::Negative) ||
			(offset == -distance && direction != AdjacencyDirection::Positive);
	}
};

REGISTER_KINDS(TargetSelf, TargetOwnerHero, TargetOwnerParent, TargetOpponentHero, TargetFrom, TargetSelected,
	TargetTriggerTargets, AllTargetsOfTypes, TargetFirstPlimpOrInvalid, TargetMonkeyType, RandomTargets,
	TargetBasedOnPlimpPosition, TargetBestOption, TargetBasedOnMonkeyAttackCalcs, TargetTrapOccupant, TargetAdjacent);

} // namespace
