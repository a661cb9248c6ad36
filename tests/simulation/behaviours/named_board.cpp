/*
 * Provides a match whose objects can be looked up by name, and turns objects and action details
 * back into short text for tests to compare. Records in JSON may use the test kinds defined here,
 * which report to the board through one shared pointer, since their data holds no board. A probe
 * runs its reaction or leaves a note, and a failing condition stores a description of what it was
 * asked. The constructor sets the pointer, so the board built last is the one that hears of them.
 */
#include "simulation/behaviours/named_board.h"

#include "simulation/behaviours/evaluation.h"

#include <fmt/core.h>

namespace {

// Errand and Lookout use the test kinds Never and ScoreBy, which must be registered before a board
// reads these records.
constexpr std::string_view kRecords = R"({
	"Lookout": {"kind": "MonkeyCard", "monkeyType": "Primary", "monkeyClass": "Watch", "cardRarity": "Rare",
		"keywordInfo": "Camo",
		"variables": {"CardPlayCharges": 1, "BasicDamage": 3, "CurrentAmmo": 1, "MaxAmmo": 1, "IsFrozen": 0, "IsStunned": 0},
		"attackCalulators": {"kind": "ScoreBy", "variable": "GenericAmount"}},
	"Hexer": {"kind": "MonkeyCard", "DataId": "Smudge", "monkeyType": "Magic", "monkeyClass": "Scholar",
		"variables": {"BasicDamage": 1}},
	"Hailstone": {"kind": "PlimpCard", "plimpType": "Advanced", "variables": {"CurrentHealth": 5, "CurrentDelay": 0}},
	"Charm": {"kind": "ChildObject"},
	"Tonic": {"kind": "Consumable"},
	"Snare": {"kind": "Trap", "variables": {"CurrentHealth": 1}},
	"Errand": {"kind": "VictoryCondition", "progressLimiters": "Never"},
	"Riddle": {"kind": "VictoryCondition", "progressLimiters": "AllVictoryConditionsMet"},
	"Glow": {"kind": "Effect", "uniqueId": 11},
	"Cheer": {"kind": "AnimationObject", "uniqueId": 12},
	"Spark": {"kind": "ProjectileArt", "uniqueId": 13},
	"Chime": {"kind": "Audio", "uniqueId": 14}
})";

// Not owned. A probe or a Never may run only while the board built last is alive, and a second
// board takes over those of the first.
NamedBoard* currentBoard = nullptr;

struct Probe : GameActionData {
	std::string label;

	FIELDS_WITH_BASE(GameActionData, label)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		// A reaction replaces the note, so one that should also leave a trace has to call Note
		// itself. The action counts as performed either way.
		if (const auto reaction = currentBoard->reactions.find(label); reaction != currentBoard->reactions.end())
			reaction->second(action, parameters);
		else
			currentBoard->Note(label);
		return true;
	}
};

struct Never : Condition {
	bool ConditionMet(VariableObject&, const ActionParameterPackage& parameters) const override
	{
		// Each question overwrites the one before, so lastRefused holds the latest.
		currentBoard->lastRefused = currentBoard->Describe(parameters);
		return false;
	}
};

struct ScoreBy : IAICalculator {
	const VariableNameObject* variable = nullptr;

	FIELDS(variable)

	float Calculate(Simulation::Player&, Simulation::Player&, VariableObject&, VariableObject* target, int) const override
	{
		// The target is read without a check, so this calculator suits choices that have one.
		return static_cast<float>(ValueOf(*target, variable));
	}
};

REGISTER_KINDS(Probe, Never, ScoreBy);

// std::visit needs an overload for every kind of detail, so a new kind in the metadata must get
// one here. Each text brings its own leading comma, which lets Describe append it directly and
// leaves nothing behind when there are no details.
struct DetailWriter {
	std::string operator()(std::monostate) const { return {}; }
	std::string operator()(TurnOverParameterMetaData turn) const { return turn.turnEnded ? ", turn over" : ", turn goes on"; }
	std::string operator()(TargetPickingMetaData pick) const { return ", picked " + board.NamesOf(pick.targets); }
	std::string operator()(BossPhaseParameterMetaData boss) const { return fmt::format(", phase {}", boss.phase); }

	std::string operator()(DestroyedParameterMetaData hit) const
	{
		// A killing hit of 10 that took 3 reads ", killed for 3 of 10".
		return fmt::format(", {} for {} of {}", hit.destroyed ? "killed" : "hurt", hit.clampedDamageDealt, hit.damage);
	}

	std::string operator()(VictoryConditionChangedMetaData goal) const
	{
		return fmt::format(", {} of {}{}", goal.current, goal.max, goal.completed ? " done" : "");
	}

	std::string operator()(PlayfieldIndexParameterMetaData play) const
	{
		return fmt::format(", slot {} as {}", play.playfieldIndex, play.placeholderId);
	}

	std::string operator()(VariableTypeParameterMetaData change) const
	{
		// The plus in the format keeps the sign of a gain, so that +3 and -3 are equally plain.
		return fmt::format(", {} {:+} to {}", ToString(change.variableId), change.change, change.current);
	}

	const NamedBoard& board;
};

} // namespace

NamedBoard::NamedBoard() : TestMatch(kRecords)
{
	currentBoard = this;
	Name("hero", HeroOf(0));
	Name("foeHero", HeroOf(1));
}

// A name that was not given before throws std::out_of_range, so a slip in a table does not pass as
// null.
TriggeredObject* NamedBoard::Find(std::string_view name) const
{
	return name == "-" ? nullptr : &(*this)[name];
}

// Compares addresses. An object with two names goes by the first in alphabetical order, one
// without a name is "?", and null is "-".
std::string NamedBoard::NameOf(const VariableObject* object) const
{
	for (const auto& [name, named] : objects) {
		if (named == object)
			return name;
	}
	return object ? "?" : "-";
}

std::string NamedBoard::NamesOf(std::span<VariableObject* const> targets) const
{
	std::string names;
	for (const VariableObject* target : targets)
		names += (names.empty() ? "" : " ") + NameOf(target);
	return names;
}

// A kill of the second hero by the first might read "(foeHero, hero, killed for 3 of 10)".
std::string NamedBoard::Describe(const ActionParameterPackage& parameters) const
{
	return fmt::format(
		"({}, {}{})", NameOf(parameters.target), NameOf(parameters.from), std::visit(DetailWriter{*this}, parameters.metaData));
}

void NamedBoard::Note(std::string_view text)
{
	notes.append(notes.empty() ? "" : " ").append(text);
}
