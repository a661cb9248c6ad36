// The factors from which content builds the AI's preferences. They only read the match.

#include "data/cards.h"
#include "engine/core/log.h"
#include "simulation/ai/sum.h"
#include "simulation/behaviours/evaluation.h"
#include "simulation/behaviours/expression.h"
#include "simulation/match.h"

#include <algorithm>
#include <fmt/core.h>

using Simulation::Monkey;
using Simulation::Player;
using Simulation::Plimp;

namespace {

// What a calculator is asked about.
struct Question {
	int Read(VariableOwner party, const VariableNameObject* variable) const
	{
		// The party decides whose variable is read. The target goes along even when it is null, as
		// it is for moves without one.
		return ValueOf(GetVariableObject(party, owner, target), variable);
	}

	int Read(const VariablePair& pair) const { return Read(pair.variableOwner, pair.variableKey); }
	// For calculators that have no answer without a target; Need gets the words that name what is
	// missing.
	VariableObject& Target() const { return Need(target, "a target"); }

	// Every unit in the list, alive or not.
	SmallList<VariableObject*> Units(PlaySpaceCheckType type) const
	{
		using enum PlaySpaceCheckType;
		// The two Player types read the player's field, the other types the opponent's.
		const PlayField& field = *(type == PlayerMonkeys || type == PlayerPlimps ? player : opponent).playField;
		if (type == PlayerMonkeys || type == OpponentMonkeys)
			return SmallList<VariableObject*>(field.monkeys);
		// A type that names no monkeys falls through to the Plimps, so a new type needs a branch
		// of its own.
		return SmallList<VariableObject*>(field.plimps);
	}

	// References to the arguments of one Calculate call. A Question must not be kept beyond it.
	Player& player;
	Player& opponent;
	// The object on whose behalf the question is asked. Conditions are checked from its side, and
	// error messages carry its dataName.
	VariableObject& owner;
	// Null when the move takes no target.
	VariableObject* target;
	// The board slot in questions about placement.
	int index;
};

// Bundles the five arguments of the interface into a Question, so that a kind has just Answer to
// write and can pass the whole on to helpers.
struct Calculator : IAICalculator {
	virtual float Answer(const Question& question) const = 0;

	float Calculate(Player& player, Player& opponent, VariableObject& owner, VariableObject* target, int index) const final
	{
		return Answer({player, opponent, owner, target, index});
	}
};

// What the AI foresees, as a word that every expression may use.
struct OutlookWord {
	// Looked up as plain text within the expression, so a name must not occur inside another word
	// that content may use.
	const char* name;
	// A plain function pointer, which lambdas without captures convert to. This keeps the table
	// below constexpr.
	int64_t (*valueIn)(const Outlook& outlook);
};

// A row added here is open to the expressions of every kind built on ExpressionCalculator, without
// a change to those kinds.
constexpr OutlookWord kOutlookWords[] = {
	{"Attackers", [](const Outlook& outlook) { return outlook.attackers; }},
	{"Shortfall", [](const Outlook& outlook) { return outlook.shortfall; }},
	{"Defence", [](const Outlook& outlook) { return outlook.defence; }},
	{"NextWave", [](const Outlook& outlook) { return outlook.nextWave; }},
	{"Danger", [](const Outlook& outlook) { return outlook.danger; }},
	// 1 when a blow or two more would do, else 0.
	{"WinIsNear", [](const Outlook& outlook) { return int64_t{outlook.shortfall < 16}; }},
};

// Puts numbers from the board into an expression, so that the content shapes the curve.
struct ExpressionCalculator : Calculator {
	// Names the numbers that the kind supplies, in the order in which its Answer takes them by
	// index. It is called after the fields are read, so an override may depend on their contents.
	virtual std::vector<std::string> Placeholders() const { return {"X"}; }
	void AfterRead(JsonReader& reader) override
	{
		std::vector<std::string> names = Placeholders();
		// Taken before the words are appended, since it marks where the kind's own numbers end.
		numbers = names.size();
		for (const OutlookWord& word : kOutlookWords) {
			// Just the words that occur are added, so an expression that uses none of them does
			// not ask for the outlook.
			if (expressionString.find(word.name) != std::string::npos) {
				words.push_back(word);
				names.push_back(word.name);
			}
		}
		// The order of the names fixes the indices that Evaluate gets back, so names and words
		// must grow in step.
		expression = Expression(expressionString, names);
		expression.ReportIfUnreadable(reader);
	}

	// Takes the value of each placeholder by its index. The outlook is that of the owner's side, whoever's turn it is.
	float Evaluate(const Question& question, const std::invocable<size_t> auto& valueOf) const
	{
		// For "X * Danger" the names are X and Danger and numbers is 1. Index 0 goes to valueOf,
		// and index 1 reads words[0], which is Danger.
		return expression.Evaluate([&](size_t index) -> double {
			return index < numbers ? valueOf(index) : words[index - numbers].valueIn(question.owner.player.GetOutlook());
		});
	}
	float Evaluate(const Question& question, double value) const
	{
		// Gives the same value to each of the kind's placeholders. It suits kinds that keep the
		// single X.
		return Evaluate(question, [&](size_t) { return value; });
	}

	std::string expressionString;
	Expression expression;

	// The placeholders that the kind fills itself; the words come after them.
	size_t numbers = 0;
	// Copies of the rows in use, in the order of kOutlookWords and not of the expression.
	std::vector<OutlookWord> words;

	FIELDS(Required(expressionString))
};

// For the kinds that name their own mistakes in the log.
template <class Step, class Describe>
float ZeroIfWrong(Step step, Describe describe)
{
	// The step has to run inside this call, which is why callers pass a lambda and not a finished
	// number. Exceptions other than ContentError pass through.
	try {
		return step();
	} catch (const ContentError& error) {
		// Weights are asked for again and again during a match, so the same mistake must not fill
		// the log.
		EngineLog::ErrorOnce(describe(error.what()));
		return 0;
	}
}

// The answer for kinds that judge a target but were asked about a move without one: a line in the
// log and a weight of 0.
float AskedWithoutTarget(const Question& question)
{
	EngineLog::ErrorOnce(fmt::format("What? ({} weighs no target)", question.owner.dataName));
	return 0;
}

// Variables.

struct BasedOnVariable : ExpressionCalculator {
	VariableOwner variableOwner = {};
	// Null until content sets it, which Required insists on.
	const VariableNameObject* variableKey = nullptr;

	FIELDS_WITH_BASE(ExpressionCalculator, variableOwner, Required(variableKey))

	float Answer(const Question& question) const override
	{
		return Evaluate(question, question.Read(variableOwner, variableKey));
	}
};

struct BasedOnBoolean : BasedOnVariable {
	float Answer(const Question& question) const override
	{
		// X is 1 for a value above 0, else 0: both 1 and 5 give 1, while 0 and -2 give 0.
		return Evaluate(question, question.Read(variableOwner, variableKey) > 0);
	}
};

// Less by one for each Plimp that came before the target.
struct BasedOnVariableLast : BasedOnVariable {
	float Answer(const Question& question) const override
	{
		// The expression is worked out first and the place on the track taken off its result, so
		// the expression cannot scale that part.
		const float value = BasedOnVariable::Answer(question);
		const Plimp* plimp = As<Plimp>(question.target);
		// A target that is no Plimp has no place on the track and keeps the full value.
		if (!plimp)
			return value;
		const auto& track = plimp->player.playField->plimps;
		// With a value of 2.5 the first Plimp gets 2.5 and the third 0.5. One that is not in the
		// list loses the whole length of it.
		return value - (std::ranges::find(track, plimp) - track.begin());
	}
};

struct BasedOnVariables : ExpressionCalculator {
	std::vector<VariablePair> variables;

	// The number of placeholders follows the length of this list, so expression and list must be
	// changed together in the content.
	FIELDS_WITH_BASE(ExpressionCalculator, variables)

	std::vector<std::string> Placeholders() const override { return Expression::Numbered(variables.size()); }

	float Answer(const Question& question) const override
	{
		// Wrapped in a lambda so that the reads of the variables, too, run inside ZeroIfWrong.
		const auto evaluate = [&] { return Evaluate(question, [&](size_t index) { return question.Read(variables[index]); }); };
		return ZeroIfWrong(evaluate, [&](const char* error) {
			return fmt::format("{}: Error in expression: {} - {}", question.owner.dataName, expressionString, error);
		});
	}
};

// Each condition is 1 where it holds, else 0. Variables are Y1, Y2 and so on.
struct BasedOnCondition : ExpressionCalculator {
	ConditionList conditions;
	std::vector<VariablePair> variables;

	FIELDS_WITH_BASE(ExpressionCalculator, conditions, variables)

	std::vector<std::string> Placeholders() const override
	{
		// Conditions come first and variables after them. Value relies on this very order.
		std::vector<std::string> names = Expression::Numbered(conditions.size());
		for (size_t number = 1; number <= variables.size(); ++number)
			names.push_back(fmt::format("Y{}", number));
		return names;
	}

	int Value(const Question& question, size_t index) const
	{
		// With two conditions and one variable, index 2 is Y1 and reads variables[0].
		if (index >= conditions.size())
			return question.Read(variables[index - conditions.size()]);
		// The bool becomes 1 or 0 in the int result. Conditions see the question's target first
		// and the owner second.
		return Need(conditions[index].get(), "a condition").ConditionMet(question.owner, {question.target, &question.owner});
	}

	float Answer(const Question& question) const override
	{
		// Conditions are checked when the expression asks for their numbers, not in advance.
		return Evaluate(question, [&](size_t index) { return Value(question, index); });
	}
};

// The board.

struct BasedOnAllTargetsVariableSum : ExpressionCalculator {
	std::vector<TargetType> targetTypes;
	const VariableNameObject* variable = nullptr;
	ConditionList conditions;

	FIELDS_WITH_BASE(ExpressionCalculator, targetTypes, Required(variable), conditions)

	float Answer(const Question& question) const override
	{
		// The targets are found anew from the owner's side. The question's own target plays no
		// part, so this weight does not tell one target of a move from another.
		const auto targets = question.owner.sim.GetValidTargets(targetTypes, conditions, question.owner);
		// X is the total over the targets found: values of 2, 3 and 4 give 9.
		return Evaluate(question, Sum(targets, [&](const VariableObject* target) { return ValueOf(*target, variable); }));
	}
};

// Counts the targets, or sums their variables when it names any.
struct BasedOnTargetCondition : ExpressionCalculator {
	std::vector<TargetType> targetTypes;
	ConditionList conditionals;
	std::vector<const VariableNameObject*> variables;

	FIELDS_WITH_BASE(ExpressionCalculator, targetTypes, conditionals, variables)

	float Answer(const Question& question) const override
	{
		const auto targets = question.owner.sim.GetValidTargets(targetTypes, conditionals, question.owner);
		return Evaluate(question, Sum(targets, [&](const VariableObject* target) {
			// With two variables that are 2 and 3 on a target, it adds 5 to X. Without variables
			// it adds 1.
			return variables.empty() ? 1 : Sum(variables, [&](const auto* variable) { return ValueOf(*target, variable); });
		}));
	}
};

// A Plimp that the damage destroys counts as 1, one that survives as three quarters.
struct BasedOnAOEDamage : ExpressionCalculator {
	VariableOwner damageVariableOwner = {};
	const VariableNameObject* damageKey = nullptr;
	const VariableNameObject* healthKey = nullptr;
	// Turns the count to the player's own Plimps, for damage that would hit them.
	bool checkPlayer = false;

	FIELDS_WITH_BASE(ExpressionCalculator, damageVariableOwner, Required(damageKey), Required(healthKey), checkPlayer)

	float Answer(const Question& question) const override
	{
		const auto evaluate = [&] {
			const int damage = question.Read(damageVariableOwner, damageKey);
			// Damage 3 against healths of 2, 3 and 5 gives 1 + 1 + 0.75, so X is 2.75. Health
			// equal to the damage counts as destroyed.
			float worth = 0;
			for (const Plimp* plimp : (checkPlayer ? question.player : question.opponent).playField->GetAlivePlimps())
				worth += ValueOf(*plimp, healthKey) <= damage ? 1 : 0.75f;
			return Evaluate(question, worth);
		};
		return ZeroIfWrong(evaluate, [&](const char* error) {
			return fmt::format("Error in expression: {} ({}: {})", expressionString, question.owner.dataName, error);
		});
	}
};

struct BasedOnBoardState : ExpressionCalculator {
	// Found in the expression, not read from content, so it is missing from the fields.
	std::vector<BoardKeyword> usedKeywords;

	void AfterRead(JsonReader& reader) override
	{
		// Must come before the base class's AfterRead, which calls Placeholders and would
		// otherwise find no keywords.
		usedKeywords = BoardKeywordsIn(expressionString);
		ExpressionCalculator::AfterRead(reader);
	}

	std::vector<std::string> Placeholders() const override
	{
		std::vector<std::string> names;
		for (const BoardKeyword& keyword : usedKeywords)
			names.push_back(keyword.name);
		return names;
	}

	float Answer(const Question& question) const override
	{
		// The indices match because Placeholders lists the names in the order of usedKeywords. The
		// values are those of the question's player.
		return Evaluate(question, [&](size_t index) { return usedKeywords[index].valueFor(question.player); });
	}
};

// Counts the units of one list. A filter that is None accepts all.
struct BasedOnBoardType : ExpressionCalculator {
	PlaySpaceCheckType type = {};
	MonkeyClass monkeyClass = {};
	MonkeyType monkeyType = {};
	PlimpType plimpType = {};
	Rarity rarity = {};

	FIELDS_WITH_BASE(ExpressionCalculator, type, monkeyClass, monkeyType, plimpType, rarity)

	bool Matches(const VariableObject* unit) const
	{
		// Each filter is compared with the None of its own enum, so one lambda serves all four.
		const auto accepts = [](auto filter, auto value) { return filter == decltype(filter)::None || filter == value; };
		// For a monkey plimpType is ignored, and for a Plimp monkeyClass and monkeyType are. A
		// filter of the wrong sort therefore excludes nothing.
		if (const Monkey* monkey = unit->As<Monkey>()) {
			const MonkeyCardData& card = *monkey->data;
			return accepts(rarity, card.cardRarity) && accepts(monkeyType, card.monkeyType) &&
				accepts(monkeyClass, card.monkeyClass);
		}
		// Units lists either monkeys or Plimps, so what is no Monkey here is a Plimp.
		const PlimpCardData& card = *unit->As<Plimp>()->data;
		return accepts(rarity, card.cardRarity) && accepts(plimpType, card.plimpType);
	}

	float Answer(const Question& question) const override
	{
		// Each match adds 1 to X. Units on the list that are no longer alive count as well.
		return Evaluate(question, Sum(question.Units(type), [&](const VariableObject* unit) { return Matches(unit); }));
	}
};

struct BasedOnBoardVariableCondition : ExpressionCalculator {
	PlaySpaceCheckType type = {};
	const VariableNameObject* variable = nullptr;
	ValueCondition condition = {};
	int compareValue = 0;

	FIELDS_WITH_BASE(ExpressionCalculator, type, Required(variable), condition, compareValue)

	float Answer(const Question& question) const override
	{
		const auto meets = [&](const VariableObject* unit) {
			// The fixed number goes in before the unit's own value; swapping them would turn a
			// comparison such as "greater" around.
			return ValueConditionMet(condition, compareValue, ValueOf(*unit, variable));
		};
		// X is the number of units that meet the condition, not the sum of their values.
		return Evaluate(question, Sum(question.Units(type), meets));
	}
};

// The target.

struct BasedOnFriendly : Calculator {
	float friendlyValue = 0;
	float enemyValue = 0;

	FIELDS(friendlyValue, enemyValue)

	float Answer(const Question& question) const override
	{
		if (!question.target)
			return AskedWithoutTarget(question);
		// The side is judged against the owner's player, not against the player whose move is
		// weighed.
		return &question.target->player == &question.owner.player ? friendlyValue : enemyValue;
	}
};

// Prefers a Plimp that has a neighbour at the given distance. Both looks only to the left.
struct BasedOnAdjacent : Calculator {
	NESTED_ENUM(Direction, int32_t, Both, Left, Right);

	VariablePair adjacencyValue;
	Direction direction = {};

	FIELDS(Required(adjacencyValue), direction)

	float Answer(const Question& question) const override
	{
		const auto weigh = [&] {
			// The distance is itself a variable, so cards that reach further can share one
			// calculator.
			const int distance = question.Read(adjacencyValue);
			const Plimp& plimp = Need(As<Plimp>(question.target), "a Plimp");
			const bool right = direction == Direction::Right;
			// From boardIndex 3 with distance 1, the left neighbour is at 2 and the right one at
			// 4.
			const int position = plimp.boardIndex + (right ? distance : -distance);
			// The row starts at 0 and ends before the PlimpLimit of the hero on the target's side.
			const bool onRow = right ? position < plimp.player.hero->GetInt(VariableId::PlimpLimit) : position >= 0;
			// Compares boardIndex, since a Plimp's place in the list need not be its place on the
			// row.
			const bool taken = std::ranges::count(plimp.player.playField->plimps, position, &Plimp::boardIndex) > 0;
			// A missing neighbour costs half a point per step of distance: 0.5 is left at distance
			// 1, and 0 at distance 2.
			return onRow && taken ? 1 : 1 - 0.5f * distance;
		};
		return ZeroIfWrong(weigh,
			[&](const char* error) { return fmt::format("{}: Error in adjacency check: {}", question.owner.dataName, error); });
	}
};

// Asks the target Plimp how it sees the matter.
struct BasedOnPlimpCalculator : Calculator {
	float Answer(const Question& question) const override
	{
		// Named, so that it lasts until Weigh has returned; a temporary would be gone before the
		// call.
		const OpenQuestion open(*this);
		Plimp* plimp = As<Plimp>(question.target);
		// The roles are swapped: the opponent is passed as the player, the Plimp as the owner, and
		// the asking object as the target. Without a Plimp the answer is 1, which leaves a product
		// unchanged.
		return plimp ? Weigh(plimp->data->attackCalulators, question.opponent, question.player, *plimp, &question.owner) : 1;
	}
};

// Prefers Plimps that are about to arrive: the strongest as a threat, the weakest for a buff.
struct BasedOnPlimpTargetThreat : Calculator {
	// Picks the formula: false weighs the Plimp as a threat, true as one to strengthen.
	bool buff = false;

	FIELDS(buff)

	float Answer(const Question& question) const override
	{
		const VariableObject& plimp = question.Target();
		const float health = plimp.GetInt(VariableId::CurrentHealth);
		const float attacks = plimp.GetInt(VariableId::MaxAttackCount);
		// An immobile Plimp is treated like one with no delay left, whatever its CurrentDelay
		// says.
		const float distance = plimp.GetBool(VariableId::Immobile) ? 0 : 0.1f * plimp.GetInt(VariableId::CurrentDelay);
		// With health 100, 2 attacks and delay 3, the threat is 1 + 0.02 - 0.3 = 0.72 and the buff
		// (1 - 0.01 - 0.3) * 2 = 1.38. One step of delay weighs as much as 1000 points of health
		// times attacks, so health mainly decides between Plimps of equal delay.
		return buff ? (1 - 0.0001f * health - distance) * attacks : 1 + 0.0001f * (health * attacks) - distance;
	}
};

// The worth of an attack: most when it wastes no damage, destroys, and stops a Plimp that is about to arrive.
struct BasedOnDamage : Calculator {
	// Optional, unlike the other three keys. Without it the attacker is never held back as a
	// defender.
	const VariableNameObject* defenderKey = nullptr;
	const VariableNameObject* damageKey = nullptr;
	const VariableNameObject* healthKey = nullptr;
	const VariableNameObject* maxHealthKey = nullptr;

	FIELDS(defenderKey, Required(damageKey), Required(healthKey), Required(maxHealthKey))

	static float WorthOfShot(const VariableObject& owner, const VariableObject& target, int damage, int health)
	{
		// Damage beyond the target's health earns nothing here, and the factors below then have
		// nothing to change.
		float worth = damage <= health ? 0.6f : 0;
		// A target that survives with Regrow makes the shot worth a tenth less.
		if (damage < health && target.GetBool(VariableId::Regrow))
			worth *= 0.9f;
		// An owner that lacks the Detect variable altogether counts like one whose Detect is on;
		// the bonus is lost just where the variable exists and is off.
		if (target.GetBool(VariableId::HasCamo) && (!owner.HasVariable(VariableId::Detect) || owner.GetBool(VariableId::Detect)))
			worth *= 1.1f;
		return worth;
	}

	float Answer(const Question& question) const override
	{
		if (!question.target)
			return AskedWithoutTarget(question);
		const VariableObject& owner = question.owner;
		const VariableObject& target = *question.target;
		const int fullDamage = ValueOf(owner, damageKey);
		// Armour comes off the damage unless the owner pierces it: damage 3 against armour 1
		// leaves 2.
		const int damage = fullDamage - (owner.GetBool(VariableId::ArmorPierce) ? 0 : target.GetInt(VariableId::CurrentArmor));
		// A shot that armour swallows must get 0 here, or it would still collect the base of 0.5
		// and the bonuses.
		if (fullDamage < 1 || damage < 1)
			return 0;

		const int health = ValueOf(target, healthKey);
		// A positive defender value cuts the worth of the shot to a quarter. The base and the
		// bonuses for the target's state stay whole.
		const float eagerness = defenderKey && ValueOf(owner, defenderKey) > 0 ? 0.25f : 1;
		// Damage 2 after armour, against health 2 of 4 and delay 0, without Regrow or camo, gives
		// 0.5 + 0.6 + 0.3 + 0.1 + 0.66 = 2.16. For a defender the 0.6 shrinks to 0.15, which makes
		// 1.71.
		return 0.5f + eagerness * WorthOfShot(owner, target, damage, health) + (damage >= health ? 0.3f : 0) +
			(health < ValueOf(target, maxHealthKey) ? 0.1f : 0) + (target.GetInt(VariableId::CurrentDelay) == 0 ? 0.66f : 0);
	}
};

// Placement.

struct BasedOnIndexPlacement : Calculator {
	// One weight per slot, from slot 0 on. The same numbers hold whatever stands on the board.
	std::array<float, PlayField::kMonkeySlots> monkeySlot = {};

	FIELDS(Required(monkeySlot))

	float Answer(const Question& question) const override { return monkeySlot.at(question.index); }
};

// Counts the monkeys that would stand beside the slot and meet the conditions.
struct BasedOnNeighbourPlacement : ExpressionCalculator {
	ConditionList conditionals;

	FIELDS_WITH_BASE(ExpressionCalculator, conditionals)

	// An occupant that gives way becomes a neighbour itself.
	static std::array<int, 2> GetNeighbours(const PlayField& field, int index)
	{
		if (!field.HasMonkeyAt(index))
			return {index + 1, index - 1};
		const int step = field.HasSpaceForMonkeys() ? 1 : 0;
		if (field.GetClosestUnblockedMonkeyIndex(index) < index)
			return {index + 1, index - step};
		return {index + step, index - 1};
	}

	float Answer(const Question& question) const override
	{
		const PlayField& field = *question.player.playField;
		// X is 0, 1 or 2. The two slots are looked up on the board as it stands before the
		// placement.
		return Evaluate(question, Sum(GetNeighbours(field, question.index), [&](int slot) {
			Monkey* monkey = field.FindAliveMonkeyAt(slot);
			// The neighbour takes the place of the target in the conditions, so they describe the
			// monkey beside the slot.
			return monkey && AllConditionsMet(conditionals, question.owner, {monkey, &question.owner});
		}));
	}
};

// The abilities of single heroes.

struct BasedOnDreadplimpBoardA2 : Calculator {
	const VariableNameObject* plimpVariable = nullptr;
	float plimpWeight = 0;
	const VariableNameObject* cashVariable = nullptr;
	const VariableNameObject* abilityVariable = nullptr;
	const VariableNameObject* currentPhaseVariable = nullptr;

	FIELDS(
		Required(plimpVariable), plimpWeight, Required(cashVariable), Required(abilityVariable), Required(currentPhaseVariable))

	float Answer(const Question& question) const override
	{
		// While the opponent has living Plimps, the first by priority alone sets the weight, and
		// cash is not looked at.
		if (const auto plimps = question.opponent.playField->GetAlivePlimpsByPriority(); !plimps.empty())
			return plimpWeight * ValueOf(*plimps[0], plimpVariable);
		const Hero& boss = *question.player.hero;
		const int cash = ValueOf(*question.opponent.hero, cashVariable);
		// Added in 64 bits so that two large variables cannot overflow.
		const int64_t taken = int64_t{ValueOf(boss, currentPhaseVariable)} + ValueOf(boss, abilityVariable);
		// With phase 2 and ability 3, the sum is 5. Cash of 5 or more gives 0.75, cash of 3 gives
		// 0.75 - 0.2 = 0.55, and no cash gives 0. A shortage of 8 or more makes the weight
		// negative.
		return cash == 0 ? 0 : 0.75f - 0.1f * std::max<int64_t>(0, taken - cash);
	}
};

struct BasedOnDreadplimpBoardA3 : Calculator {
	const VariableNameObject* monkeyCostVariable = nullptr;
	float monkeyWeight = 0;
	const VariableNameObject* plimpVariable = nullptr;
	float plimpWeight = 0;

	FIELDS(Required(monkeyCostVariable), monkeyWeight, Required(plimpVariable), plimpWeight)

	float Answer(const Question& question) const override
	{
		const auto cost = [&](const Monkey* monkey) { return ValueOf(*monkey, monkeyCostVariable); };
		// max picks the monkey with the highest cost, and cost is then read from it again. With a
		// weight of 0.1 and a dearest monkey of 6, the answer is 0.6 + 0.25 = 0.85.
		if (const auto monkeys = question.opponent.playField->GetAliveMonkeys(); !monkeys.empty())
			return monkeyWeight * cost(std::ranges::max(monkeys, {}, cost)) + 0.25f;
		const PlayField& field = *question.player.playField;
		// Reached when the opponent has no living monkey. From here on the player's own field
		// counts, and a full one makes the ability worthless.
		if (!field.HasSpaceForPlimps())
			return 0;
		// The weight drops as the player's own Plimps add up: with plimpWeight 0.01 and a sum of
		// 50 it is 1.5.
		return 2 - plimpWeight * Sum(field.GetAlivePlimps(), [&](const Plimp* plimp) { return ValueOf(*plimp, plimpVariable); });
	}
};

// Sums the delays of the opposing Plimps.
struct BasedOnNocturnaBoardDelay : ExpressionCalculator {
	// Stands in for the delay of an immobile Plimp, whose CurrentDelay is not read.
	static constexpr int kImmobileDelay = 5;

	float Answer(const Question& question) const override
	{
		const auto plimps = question.opponent.playField->GetAlivePlimps();
		const auto delay = [](const Plimp* plimp) {
			return plimp->GetBool(VariableId::Immobile) ? kImmobileDelay : plimp->GetInt(VariableId::CurrentDelay);
		};
		// A Plimp with delay 2 and an immobile one give X = 7. An empty board answers 0 outright,
		// since an expression with a constant part could give more than that for X = 0.
		return plimps.empty() ? 0 : Evaluate(question, Sum(plimps, delay));
	}
};

// The concrete calculators above are all listed here, and a new one has to join them. Calculator
// and ExpressionCalculator are left out because they have no Answer of their own.
REGISTER_KINDS(BasedOnVariable, BasedOnBoolean, BasedOnVariableLast, BasedOnVariables, BasedOnCondition,
	BasedOnAllTargetsVariableSum, BasedOnTargetCondition, BasedOnAOEDamage, BasedOnBoardState, BasedOnBoardType,
	BasedOnBoardVariableCondition, BasedOnFriendly, BasedOnAdjacent, BasedOnPlimpCalculator, BasedOnPlimpTargetThreat,
	BasedOnDamage, BasedOnIndexPlacement, BasedOnNeighbourPlacement, BasedOnDreadplimpBoardA2, BasedOnDreadplimpBoardA3,
	BasedOnNocturnaBoardDelay);

} // namespace
