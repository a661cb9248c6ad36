/*
 * Checks which targets each kind of gatherer finds and in what order. One fixed board serves all
 * tests: Gather builds a gatherer from JSON, asks it on behalf of a named owner and returns the
 * names it found, so a case is a line of text. The order matters as much as the choice, because
 * Plimps come by their place in the row and monkeys by their arrival. The last test also pins down
 * how many random numbers a choice uses up.
 */
#include "simulation/behaviours/named_board.h"

#include <fmt/core.h>

namespace {

using enum VariableId;

// Side 0 has monkeys m0 to m4, named after their slots; side 1 has Plimps p0 to p2 and a trap under the second.
// Both arrived out of order.
class GathererKinds : public testing::Test, public NamedBoard {
protected:
	GathererKinds()
	{
		// Arrival differs from the slots on purpose: a list of all monkeys reads m3 m2 m1 m0 m4.
		// Slot 1 gets the only Hexer, so that conditions on the type have someone to single out.
		for (const int slot : {3, 2, 1, 0, 4})
			Name(fmt::format("m{}", slot), PlaceMonkey(0, slot == 1 ? "Hexer" : "Lookout", slot));
		// The delays put the row in the order p0 p1 p2. Both p1 and p2 score 7, which shows that a
		// tie goes to the one further in front and not to the one that arrived first.
		Name("p2", PlacePlimp(1, "Puffling", {{CurrentDelay, 3}, {GenericAmount, 7}}));
		Name("p0", PlacePlimp(1, "Puffling", {{CurrentDelay, 1}, {GenericAmount, -1}}));
		Name("p1", PlacePlimp(1, "Hailstone", {{CurrentDelay, 2}, {GenericAmount, 7}, {IsLarge, 1}}));
		// The 1 is a place in the row counted from 0, so the occupant is p1 and not p0, whose
		// delay is 1.
		Name("trap", PlaceTrap(1, "Snare", 1));
		Name("child", GiveChild((*this)["m0"], "Charm"));
	}

	// Always with the other side's hero as the source.
	std::string Gather(std::string_view kind, std::string_view fields, std::string_view owner, std::string_view target = "-")
	{
		// The comma is added only when there are fields, so a bare kind stays valid JSON.
		const std::string json = fmt::format(R"({{"kind": "{}"{}{}}})", kind, fields.empty() ? "" : ", ", fields);
		const auto& gatherer = Parse<std::shared_ptr<const TargetGatherer>>(json);
		// Of the kinds tried here, only TargetSelected may declare that it cannot do without a
		// target.
		EXPECT_EQ(gatherer->RequiresTarget(), kind == "TargetSelected");
		// No object is called "-", so such a case runs without a target.
		return NamesOf(gatherer->GetTargets((*this)[owner], {Find(target), &HeroOf(1)}));
	}
};

TEST_F(GathererKinds, FindTheirTargetsInOrder)
{
	// The side is seen from the owner: for p0 or the hero of side 1 the opponents are side 0,
	// which has no Plimps, and the result is empty.
	const std::string plimps = R"("targetTypes": "OpponentPlimp")";
	const std::string scored = plimps + R"(, "targetCalculators": {"kind": "ScoreBy", "variable": "GenericAmount"})";
	const struct {
		const char* kind;
		std::string fields;
		const char* owner;
		const char* target;
		const char* expected;
	} cases[] = {
		{"TargetSelf", "", "m2", "p0", "m2"},
		{"TargetOwnerHero", "", "p0", "m2", "foeHero"},
		{"TargetOpponentHero", "", "m2", "-", "foeHero"},
		{"TargetOpponentHero", R"("useFrom": true)", "m2", "-", "hero"},
		{"TargetOwnerParent", "", "child", "-", "m0"},
		{"TargetOwnerParent", "", "m0", "-", ""},
		{"TargetFrom", "", "m2", "p0", "foeHero"},
		{"TargetSelected", "", "m2", "p0", "p0"},
		{"TargetSelected", "", "m2", "-", ""},
		{"TargetTriggerTargets", "", "m2", "p0", ""},
		{"TargetTrapOccupant", "", "trap", "-", "p1"},
		{"TargetTrapOccupant", "", "p1", "-", ""},
		{"AllTargetsOfTypes", R"("targetTypes": ["OpponentPlimp", "PlayerMonkey"], "conditionals": "IgnoreSelf")", "m2", "-",
			"p0 p1 p2 m3 m1 m0 m4"},
		{"TargetMonkeyType", R"("targetTypes": ["PlayerHero", "PlayerMonkey"], "monkeyTypes": ["Util", "Magic"])", "m2", "-",
			"m1"},
		{"TargetFirstPlimpOrInvalid", plimps, "m2", "-", "p0"},
		{"TargetFirstPlimpOrInvalid", plimps + R"(, "conditionals": "TargetIsGargant")", "m2", "-", ""},
		{"TargetBasedOnPlimpPosition", plimps + R"(, "ignoreTarget": true)", "m2", "-", "p2"},
		{"TargetBasedOnPlimpPosition", plimps + R"(, "takeFirst": true, "ignoreTarget": true)", "m2", "p0", "p1"},
		{"TargetBasedOnPlimpPosition", plimps, "p0", "-", ""},
		{"TargetBestOption", scored, "hero", "-", "p1"},
		{"TargetBestOption", scored + R"(, "flip": true)", "hero", "-", "p0"},
		{"TargetBestOption", scored + R"(, "flip": true, "ignoreTarget": true)", "hero", "p0", "p1"},
		{"TargetBestOption", scored, "foeHero", "-", ""},
		{"TargetBasedOnMonkeyAttackCalcs", plimps, "m2", "-", "p1"},
		{"TargetBasedOnMonkeyAttackCalcs", plimps, "hero", "-", ""},
		{"TargetBasedOnMonkeyAttackCalcs", plimps + R"(, "conditionals": {"kind": "TargetHealthValue", "number": 3},
			"ignoreTarget": true)",
			"m2", "p2", ""},
	};
	for (const auto& [kind, fields, owner, target, expected] : cases)
		EXPECT_EQ(Gather(kind, fields, owner, target), expected) << kind << " " << fields;
}

TEST_F(GathererKinds, NeighboursComeNearestFirst)
{
	const std::string variables = R"("adjacencyDistance": "AdjacencyDistance", "targetCount": "TargetCount")";
	// At equal distance the earlier arrival comes first: m3 before m1, then m0 before m4. A count
	// of 0 means no limit, but with conditions it finds nobody. Conditions are checked before the
	// count, so from m0 a count of 1 passes over the Hexer and takes m2. A distance of INT32_MAX
	// must not overflow when it is compared with the slots.
	const struct {
		const char* centre;
		int distance;
		int count;
		const char* fields;
		const char* expected;
	} cases[] = {
		{"m2", 1, 1, "", "m3"},
		{"m2", 2, 3, "", "m3 m1 m0"},
		{"m2", 2, 0, "", "m3 m1 m0 m4"},
		{"m2", INT32_MAX, 9, R"(, "direction": "Positive")", "m3 m4"},
		{"m2", 2, 9, R"(, "direction": "Negative")", "m1 m0"},
		{"m2", 2, 9, R"(, "checkSelf": true)", "m3 m2"},
		{"m0", 2, 1, R"(, "conditions": {"kind": "TargetIsOfMonkeyType", "type": "Primary"})", "m2"},
		{"m0", 2, 0, R"(, "conditions": {"kind": "TargetIsOfMonkeyType", "type": "Primary"})", ""},
		{"p1", 1, 9, "", "p0 p2"},
		{"foeHero", 9, 9, "", ""},
	};
	for (const auto& [centre, distance, count, fields, expected] : cases) {
		// Distance and count are read from the owner m4, while the neighbours are those of the
		// target.
		SetVariables((*this)["m4"], {{AdjacencyDistance, distance}, {TargetCount, count}});
		EXPECT_EQ(Gather("TargetAdjacent", variables + fields, "m4", centre), expected) << centre << fields;
	}

	// Distance and count are still 9 from the last case, so the empty result is due to the centre
	// having left its row.
	const LogCapture log;
	FieldOf(1).RemovePlimp(*Find("p1")->As<Simulation::Plimp>());
	EXPECT_EQ(Gather("TargetAdjacent", variables, "m4", "p1"), "");
	EXPECT_EQ(log.Count("empty --- Plimp not found in players plimps (Hailstone)"), 1);
}

TEST_F(GathererKinds, RandomTargetsDrawOnceForEachCandidate)
{
	const struct {
		int wanted;
		const char* ignored;
		std::vector<const char*> drawnFor;
	} cases[] = {{0, "-", {}}, {2, "-", {"m3", "m2", "m1", "m0", "m4"}}, {9, "m1", {"m3", "m2", "m0", "m4"}}};
	for (const auto& [wanted, ignored, drawnFor] : cases) {
		// The copy has to be made before the gatherer draws. It then yields the same numbers, one
		// for each candidate in order of arrival.
		Random twin = sim.random;
		std::map<int, const char*> byDraw;
		for (const char* name : drawnFor)
			byDraw[twin.Next()] = name;
		// The map sorts by draw, so the lowest draws win and also set the order of the result.
		// Wanting 9 of 4 takes them all.
		for (int taken = 0; const auto& [draw, name] : byDraw) {
			if (taken++ < wanted)
				Note(name);
		}

		SetVariables(HeroOf(0), {{RandomCount, wanted}});
		const char* fields = R"("targetTypes": "PlayerMonkey", "numOfTargetsVariable": "RandomCount", "ignoreTarget": true)";
		EXPECT_EQ(Gather("RandomTargets", fields, "hero", ignored), TakeNotes());
		// Equal next numbers prove that both drew equally often: not at all when nobody is wanted,
		// and not for the ignored target.
		EXPECT_EQ(sim.random.Next(), twin.Next());
	}
}

} // namespace
