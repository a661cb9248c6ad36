#include "simulation/behaviours/evaluation.h"

#include "simulation/match.h"

bool ValueConditionMet(ValueCondition comparison, int conditionValue, int actual)
{
	switch (comparison) {
	case ValueCondition::LessThan:
		return actual < conditionValue;
	case ValueCondition::GreaterThan:
		return actual > conditionValue;
	case ValueCondition::LessThanOrEqual:
		return actual <= conditionValue;
	case ValueCondition::GreaterThanOrEqual:
		return actual >= conditionValue;
	case ValueCondition::EqualTo:
		return actual == conditionValue;
	case ValueCondition::NotEqualTo:
		return actual != conditionValue;
	case ValueCondition::IsEven:
		return actual % 2 == 0;
	case ValueCondition::IsOdd:
		return actual % 2 == 1;
	}
	return false;
}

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

VariableObject& GetVariableObject(
	VariableOwner party, VariableObject& owner, VariableObject* target, const ActionParameterPackage& parameters)
{
	if (VariableObject* object = FindVariableObject(party, owner, target, parameters))
		return *object;
	throw ContentError("a rule names " + ToString(party) + " where there is none");
}

VariableObject* ParentOf(const VariableObject& object)
{
	const auto* child = object.As<ChildObject>();
	return child ? child->parent : nullptr;
}

int ValueOf(
	VariableOwner party, const VariableNameObject* variable, VariableObject& owner, const ActionParameterPackage& parameters)
{
	return ValueOf(GetVariableObject(party, owner, parameters.target, parameters), variable);
}

std::span<const BoardKeyword> BoardKeywords()
{
	using Simulation::Player;
	static constexpr BoardKeyword kKeywords[] = {
		{"PlayerMonkeyCount", [](const Player& player) { return player.playField->GetAliveMonkeyCount(); }},
		{"PlayerMonkeyLimit", [](const Player& player) { return player.hero->GetInt(VariableId::MonkeyLimit); }},
		{"OpponentMonkeyCount", [](const Player& player) { return player.Opponent().playField->GetAliveMonkeyCount(); }},
		{"OpponentMonkeyLimit", [](const Player& player) { return player.Opponent().hero->GetInt(VariableId::MonkeyLimit); }},
		{"PlayerPlimpCount", [](const Player& player) { return player.playField->GetAlivePlimpCount(); }},
		{"PlayerPlimpLimit", [](const Player& player) { return player.hero->GetInt(VariableId::PlimpLimit); }},
		{"OpponentPlimpCount", [](const Player& player) { return player.Opponent().playField->GetAlivePlimpCount(); }},
		{"OpponentPlimpLimit", [](const Player& player) { return player.Opponent().hero->GetInt(VariableId::PlimpLimit); }},
	};
	return kKeywords;
}

float Weigh(const CalculatorList& calculators, Simulation::Player& player, Simulation::Player& opponent, VariableObject& owner,
	VariableObject* target, int index)
{
	return SkipIfWrong(owner, [&] {
		float weight = 1;
		for (const auto& calculator : calculators)
			weight *= calculator->Calculate(player, opponent, owner, target, index);
		return weight;
	});
}
