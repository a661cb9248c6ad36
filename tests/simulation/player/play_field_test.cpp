/*
 * Checks how a field finds room for monkeys, plimps and traps, and what is moved, replaced or
 * killed for it. The monkey tests build a board from a text, drop the events of that setup, act
 * once and compare the new text or the trace of events. Each monkey carries its letter in
 * GenericAmount, so it can be followed when it changes slots. The plimp tests read positions in
 * the order of the field's own list, which need not be the order on the board.
 */
#include "support/match/test_match.h"
#include "support/support.h"

namespace {

using enum VariableId;
using Simulation::Monkey;
using Simulation::Plimp;

// Side 0's monkey slots as a text: a letter for a monkey, '#' for a blocker, '.' for nothing.
struct Board {
	explicit Board(std::string_view slots, int limit = 5)
	{
		// The limit has to stand before the first monkey is placed, as a placement at the limit
		// replaces a monkey.
		SetVariables(match.HeroOf(0), {{MonkeyLimit, limit}});
		for (int slot = 0; slot < std::ssize(slots); ++slot) {
			if (slots[slot] == '#')
				field.AddMonkeyBlocker(slot, 1);
			else if (slots[slot] != '.')
				Place(slots[slot], slot);
		}
		// Placing the pieces has left events of its own, and the traces in the tests must hold
		// only what comes next.
		match.Clear();
	}

	Monkey& Place(char letter, int slot) { return match.PlaceMonkey(0, "Lookout", slot, {{GenericAmount, letter}}); }

	// '!' where two share a slot.
	std::string Slots() const
	{
		std::string slots(PlayField::kMonkeySlots, '.');
		for (const auto* blocker : field.monkeyBlockers)
			slots.at(blocker->boardIndex) = '#';
		for (const Monkey* monkey : field.monkeys) {
			char& slot = slots.at(monkey->boardIndex);
			// The slot is no longer '.' if a blocker or an earlier monkey has marked it, so a
			// monkey on a blocker shows as '!' too.
			slot = slot == '.' ? static_cast<char>(monkey->GetInt(GenericAmount)) : '!';
		}
		return slots;
	}

	TestMatch match;
	PlayField& field = match.FieldOf(0);
};

TEST(MonkeySlots, ANewcomerPushesTheShorterChainAsideOrReplacesTheOccupant)
{
	struct Case {
		std::string_view before;
		int slot;
		std::string_view after;
		int limit = 5;
	};
	// In ".ab..", N at 1 has one monkey to push on the left and two on the right, so a goes left.
	// In "..a.." the sides are equal and a goes right. In "ca#b." the left is full, so a jumps the
	// blocker to 3 and b goes to 4. Slot -1 leaves the choice to the field, and 7 is cut to the
	// last slot, 4. With a limit of 2, "ab..." replaces a despite the free slots, and a limit of 7
	// adds no sixth slot.
	const Case cases[] = {
		{".ab..", 1, "aNb.."},
		{"..a..", 2, "..Na."},
		{"ca#b.", 1, "cN#ab"},
		{".a#bc", 3, "ab#Nc"},
		{"ab#..", -1, "ab#N."},
		{".....", 7, "....N"},
		{"..#..", 2, "..#N."},
		{"...##", 4, "..N##"},
		{"abcde", 2, "abNde"},
		{"ab#de", 1, "aN#de"},
		{"ab...", 0, "Nb...", 2},
		{"abcde", 2, "abNde", 7},
		{"#####", 2, "#####"},
	};
	for (const Case& test : cases) {
		Board board(test.before, test.limit);
		board.Place('N', test.slot);
		EXPECT_EQ(board.Slots(), test.after) << test.before << " at " << test.slot;
		// This holds for the row of blockers too, where N finds no place and the count must stay
		// 0.
		EXPECT_EQ(board.match.HeroOf(0).GetInt(MonkeyCount), std::ssize(board.field.monkeys));
	}
}

TEST(MonkeySlots, TheFarthestMonkeyMovesFirst)
{
	Board board("ca#b.");
	board.Place('N', 1);
	const auto moves = board.match.Events<MoveMonkeyEvent>();
	EXPECT_EQ(board.match.Trace(), "MoveMonkey MoveMonkey AddMonkeyToPlayField");
	// b goes from 3 to 4 before a goes from 1 to 3. In the other order a would enter a slot that b
	// still holds.
	EXPECT_EQ(std::pair(moves.at(0).playfieldPosition, moves.at(1).playfieldPosition), std::pair(4, 3));
}

TEST(MonkeySlots, AReplacedMonkeyDoesNotDie)
{
	Board board("abcde");
	board.Place('N', 0);
	EXPECT_EQ(board.match.Trace(), "ReplaceMonkey Removed AddMonkeyToPlayField");
	EXPECT_EQ(board.match.Side(0).graveyard->GetGraveyardSize(), 0);
}

TEST(MonkeySlots, ASummonOnDeathFindsRoomOnAFullBoard)
{
	// The monkey c dies in slot 2. A summon at -1 or 2 takes its slot, and one at 0 pushes a and b
	// right into the gap.
	for (const auto& [slot, after] : {std::pair(-1, "abNde"), {2, "abNde"}, {0, "Nabde"}}) {
		Board board("abcde");
		board.match.sim.onMonkeyDestroyedActions.Add({}, [&, slot = slot](Monkey&) { board.Place('N', slot); });
		Monkey& dying = *board.field.monkeys[2];
		dying.Die();
		board.field.RemoveMonkey(dying);
		// A repeated removal must neither send a second Removed nor disturb the newcomer.
		board.field.RemoveMonkey(dying);
		EXPECT_EQ(board.Slots(), after);
		EXPECT_EQ(board.match.Count<RemovedEvent>(), 1);
	}
}

TEST(MonkeySlots, ASummonInTheMiddleOfAReplacementDoesNotShareTheSlot)
{
	Board board("abcde");
	// Bound to b alone, so t is summoned just as b makes way for N. If both kept slot 1, the text
	// would show '!' there.
	board.match.sim.onMonkeyRemovedActions.Add({}, [&](Monkey&) { board.Place('t', -1); }, board.field.monkeys[1]);
	board.Place('N', 1);
	EXPECT_EQ(board.Slots(), "aNcde");
}

TEST(MonkeySlots, ABlockerKillsTheOccupantAndTakesItsSpace)
{
	Board board("abcde");
	board.field.AddMonkeyBlocker(3, 1);
	EXPECT_EQ(board.Slots(), "abc#e");
	EXPECT_EQ(board.match.Trace(), "AddMonkeyBlocker Died Removed");
	EXPECT_EQ(board.match.HeroOf(0).GetInt(CurrentMonkeyGraveyardCount), 1);
	// Four monkeys are below the limit of 5, but the blocker holds the fifth slot.
	EXPECT_FALSE(board.field.HasSpaceForMonkeys());
}

struct PlimpRow : testing::Test {
	std::vector<int> Positions() const
	{
		std::vector<int> positions;
		for (const Plimp* plimp : field.plimps)
			positions.push_back(plimp->boardIndex);
		return positions;
	}

	TestMatch match{R"({"Snare": {"kind": "Trap", "variables": {"CurrentHealth": 1}}})"};
	PlayField& field = match.FieldOf(1);
};

TEST_F(PlimpRow, StandsByPriorityAroundBlockersWithTheImmobileAtTheFarEnd)
{
	field.AddPlimpBlocker(0, 1);
	match.PlacePlimp(1, "Puffling", {{Immobile, 1}});
	for (int delay : {2, 0, 0})
		match.PlacePlimp(1, "Puffling", {{CurrentDelay, delay}});
	// In order of placement: the immobile one is at the far end, 7, and the two without delay
	// stand at 1 and 2, ahead of the one with delay 2, which they push back to 3.
	EXPECT_EQ(Positions(), (std::vector{7, 3, 1, 2}));

	field.AddPlimpBlocker(1, 1);
	// The plimp that stood at 1 is gone; the blocker does not shift it along the row.
	EXPECT_EQ(Positions(), (std::vector{7, 3, 2}));
	EXPECT_EQ(match.HeroOf(1).GetInt(PlimpCount), 3);
}

TEST_F(PlimpRow, AnOverfullRowKeepsEveryPlimpOnTheBoard)
{
	for (int count = 0; count < 10; ++count)
		match.PlacePlimp(1, "Puffling");
	// The row ends at 7, so the last three share that position instead of being lost.
	EXPECT_EQ(Positions(), (std::vector{0, 1, 2, 3, 4, 5, 6, 7, 7, 7}));
}

TEST_F(PlimpRow, OnlyTheOwnerLearnsThePlaceholder)
{
	match.PlacePlimp(1, "Puffling");
	const auto added = match.Events<AddPlimpToPlayFieldEvent>();
	EXPECT_EQ(std::pair(added.at(0).sendtoPlayerId, added.at(0).placeholderId), std::pair(1, TestMatch::kPlaceholderId));
	// One plimp sends a record to each player, and the opponent's carries 999999 in place of the
	// real placeholder.
	EXPECT_EQ(std::pair(added.at(1).sendtoPlayerId, added.at(1).placeholderId), std::pair(0, 999999));
}

TEST_F(PlimpRow, OneDeathCheckSettlesAChainOfDeathsAcrossBothSides)
{
	Plimp& last = match.PlacePlimp(0, "Puffling", {{Revive, 1}});
	Plimp& first = match.PlacePlimp(1, "Puffling", {{CurrentHealth, 0}});
	// Side 0's plimp reaches 0 health only while the death of side 1's is being settled. A single
	// pass over a list made beforehand would miss it.
	match.sim.onPlimpDestroyedActions.Add({}, [&](Plimp&) { last.SetValue(CurrentHealth, 0); }, &first);
	match.Clear();

	match.sim.CheckForPlimpDeath();
	EXPECT_EQ(match.Trace(), "Died Removed Died Removed");
	EXPECT_TRUE(last.IsDestroyed());
	EXPECT_EQ(match.Side(1).graveyard->GetGraveyardSize(), 1);
	EXPECT_EQ(match.Side(0).graveyard->GetGraveyardSize(), 0) << "one that revives is not buried";
}

TEST_F(PlimpRow, ASecondTrapReplacesTheFirst)
{
	match.PlaceTrap(1, "Snare", 3);
	match.Clear();
	Simulation::Trap& second = match.PlaceTrap(1, "Snare", 3);
	// There is no Died here: like a replaced monkey, a replaced trap is removed without dying.
	EXPECT_EQ(match.Trace(), "ReplaceTrap Removed AddTrapToPlayField");
	EXPECT_EQ(field.traps, std::vector{&second});
}

} // namespace
