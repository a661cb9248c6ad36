/*
 * Fixes the exact numbers of the seeded generators and what the shuffles, picks and weighted
 * choices make of them. Results that depend on a seed stay repeatable only while both the sequence
 * and the number of draws stay the same, so the tests check both. ScriptedRandom stands in for a
 * generator: it returns prepared answers and records each question.
 */
#include "common/random/random_sequences.h"
#include "common/random/weighted_chance.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

using Three = std::array<int32_t, 3>;

// Takes a copy, so the caller's generator does not advance. Braces evaluate from left to right,
// which keeps the draws in order.
Three FirstThree(auto generator)
{
	return {generator.Next(), generator.Next(), generator.Next()};
}

// Answers from a script and notes what was asked.
struct ScriptedRandom {
	int32_t Next(int32_t maxValue) { return Answer(std::to_string(maxValue)); }
	int32_t Next(int32_t minValue, int32_t maxValue) { return Answer(std::to_string(minValue) + "," + std::to_string(maxValue)); }
	// Scripted as a percentage, so 50 gives 0.5.
	double NextDouble() { return Answer("fraction") / 100.0; }

	int32_t Answer(std::string question)
	{
		asked.push_back(std::move(question));
		// The script does not check answers against the asked range; one draw too many throws
		// out_of_range.
		return answers.at(asked.size() - 1);
	}

	std::vector<int32_t> answers;
	std::vector<std::string> asked;
};

TEST(Random, SeedsGiveTheirSequences)
{
	// A seed and its negative share a sequence. INT32_MIN has no positive counterpart and shares
	// that of INT32_MAX.
	const std::pair<int32_t, Three> cases[] = {
		{0, {1559595546, 1755192844, 1649316166}},
		{INT32_MAX, {1559595546, 1755192844, 1649316172}},
		{INT32_MIN, {1559595546, 1755192844, 1649316172}},
		{1, {534011718, 237820880, 1002897798}},
		{-1, {534011718, 237820880, 1002897798}},
		{42, {1434747710, 302596119, 269548474}},
	};
	for (const auto& [seed, expected] : cases) {
		EXPECT_EQ(FirstThree(Random(seed)), expected) << seed;
		EXPECT_EQ(FirstThree(BufferedRandom(seed)), expected) << seed;
	}
}

TEST(Random, DerivesItsOtherDrawsFromTheSequence)
{
	// The first number divided by INT32_MAX. The next lines scale it: 0.726 * 10 gives 7, and -20
	// + 7 gives -13.
	EXPECT_EQ(Random(0).NextDouble(), 0.7262432699679598);
	EXPECT_EQ(Random(0).Next(10), 7);
	EXPECT_EQ(Random(0).Next(-20, -10), -13);
	EXPECT_FLOAT_EQ(Random(0).Range(2.0f, 4.0f), 3.4524865f);
	EXPECT_TRUE(Random(0).Bool());
	EXPECT_FALSE(Random(1).Bool());

	uint8_t bytes[4];
	Random(0).NextBytes(bytes);
	// 26 and 12 are the lowest bytes of the first two numbers, so each byte costs a draw.
	EXPECT_THAT(bytes, ElementsAre(26, 12, 70, 111));

	Random wide(0);
	EXPECT_EQ(wide.Next(INT32_MIN, INT32_MAX), -1559595548);
	// The range is wider than an int32_t and took two draws, so this is the third number of the
	// sequence.
	EXPECT_EQ(wide.Next(), 1649316166);
}

template <class Generator>
void ExpectEmptyRangesToDrawAndRefusedOnesNot()
{
	Generator random(0);
	EXPECT_THROW(random.Next(-1), std::out_of_range);
	EXPECT_THROW(random.Next(2, 1), std::out_of_range);
	EXPECT_EQ(random.Next(5, 5), 5);
	EXPECT_EQ(random.Next(0), 0);
	// Again the third number: the two empty ranges drew once each, and the two refused ones threw
	// before drawing.
	EXPECT_EQ(random.Next(), 1649316166);
}

TEST(Random, EmptyRangesDrawAndRefusedOnesDoNot)
{
	ExpectEmptyRangesToDrawAndRefusedOnesNot<Random>();
	ExpectEmptyRangesToDrawAndRefusedOnesNot<BufferedRandom>();
	// This range holds 2147483648 values, one more than an int32_t can count.
	EXPECT_THROW(BufferedRandom(0).Next(-1, INT32_MAX), std::invalid_argument);
}

TEST(Random, RepeatsItsDrawsFromASnapshot)
{
	Random random(7);
	// Moves well away from the start, so that a freshly seeded generator could not pass for the
	// restored one.
	for (int i = 0; i < 53; i++)
		random.Next();
	const RandomState snapshot = random.MakeState();
	const Three expected = {random.Next(), random.Next(), random.Next()};

	EXPECT_EQ(FirstThree(Random(snapshot)), expected);
	EXPECT_EQ(FirstThree(Random(FromJsonText<RandomState>(ToJsonText(snapshot)))), expected);
	// The array has the wrong length, so the state is refused while it is read.
	EXPECT_THROW(FromJsonText<RandomState>(R"({"inext": 0, "inextp": 21, "SeedArray": [0, 1]})"), JsonError);
	random.RestoreState(snapshot);
	EXPECT_EQ(FirstThree(random), expected);
	EXPECT_THROW(random.RestoreState({.inext = -5}), std::out_of_range);
}

TEST(BufferedRandom, PeeksWithoutDrawing)
{
	BufferedRandom random(0);
	EXPECT_EQ(random.PeekNext(), 1559595546);
	EXPECT_EQ(random.PeekNextDouble(), 0.7262432699679598);
	// Uses up the number that was peeked at, 1559595546, and does not skip it.
	EXPECT_EQ(random.Next(10), 7);
	EXPECT_EQ(random.PeekNext(), 1755192844);
}

TEST(RandomSequences, BothShufflesAskTheSameAndAgree)
{
	std::string letters = "ABCD";
	// Step i swaps place i with the answered place: 2 turns ABCD into CBAD, 3 makes it CDAB, and
	// the last two answers swap a letter with itself.
	ScriptedRandom lazy{{2, 3, 2, 3}};
	ScriptedRandom inPlace = lazy;

	EXPECT_THAT(Shuffle(letters, lazy).ToList(), ElementsAre('C', 'D', 'A', 'B'));
	ShuffleInPlace(letters, inPlace);

	EXPECT_EQ(letters, "CDAB");
	// The last step has a single possible answer but still draws, which later results of the same
	// generator depend on.
	EXPECT_THAT(inPlace.asked, ElementsAre("0,4", "1,4", "2,4", "3,4"));
	EXPECT_EQ(lazy.asked, inPlace.asked);

	Random seeded(42);
	EXPECT_THAT(Shuffle(std::vector{0, 1, 2, 3, 4, 5, 6, 7, 8, 9}, seeded).ToList(), ElementsAre(6, 2, 3, 0, 5, 1, 8, 4, 7, 9));
}

TEST(RandomSequences, LazyResultsDrawOnlyWhileWalked)
{
	std::string letters = "AB";
	ScriptedRandom random{{2, 3, 0}};
	const auto order = Shuffle(letters, random);
	// The result refers to the string and sees the added letters, so both string and generator
	// must outlive it.
	letters += "CD";
	EXPECT_TRUE(random.asked.empty());

	for (char letter : order) {
		if (letter == 'D')
			break;
	}
	// Walks again from the start with a fresh draw instead of repeating the C of the first walk.
	EXPECT_EQ(order.FirstOrDefault(), 'A');
	EXPECT_THAT(random.asked, ElementsAre("0,4", "1,4", "0,4"));
}

TEST(RandomSequences, TakeRandomDrawsOnceForEachElementTaken)
{
	// A negative count takes nothing, and a count of 9 stops at the four letters there are.
	const std::pair<int, std::string> cases[] = {{-1, ""}, {0, ""}, {1, "C"}, {2, "CD"}, {9, "CDAB"}};
	for (const auto& [count, expected] : cases) {
		ScriptedRandom random{{2, 3, 2, 3}};
		EXPECT_THAT(TakeRandom(std::string("ABCD"), random, count).ToList(), testing::ElementsAreArray(expected));
		EXPECT_EQ(random.asked.size(), expected.size());
	}
}

TEST(RandomSequences, RandomElementDrawsForEveryElement)
{
	ScriptedRandom random{{0, 1, 0, 2}};
	EXPECT_EQ(RandomElementOrDefault(std::vector<int*>(), random), nullptr);
	EXPECT_EQ(RandomElementOrDefault(std::string("ABCD"), random), 'C');
	// The nth element replaces the choice when the answer below n is 0: A at first, then C at the
	// third. The empty list asks nothing.
	EXPECT_THAT(random.asked, ElementsAre("1", "2", "3", "4"));
}

TEST(WeightedChance, ChoosesTheEntryThatUsesUpOneFraction)
{
	const struct {
		std::vector<WeightedChanceValue<char>> entries;
		int percent;
		char expected;
	} cases[] = {
		{{}, 50, '\0'},
		{{{1, 'a'}, {1, 'b'}, {2, 'c'}}, 50, 'b'},
		{{{1, 'a'}, {1, 'b'}, {2, 'c'}}, 51, 'c'},
		{{{0, 'a'}, {3, 'b'}}, 0, 'a'},
		{{{0.1, 'a'}, {0.2, 'b'}}, 100, '\0'},
	};
	// Half of the total weight 4 is 2, which a and b use up exactly, so b is chosen; 51 percent
	// leaves a little for c. At 0 even an entry of weight zero is taken. Rounding of 0.1 and 0.2
	// leaves a remainder at 100, so the default comes back. Even an empty list costs one draw.
	for (const auto& [entries, percent, expected] : cases) {
		ScriptedRandom random{{percent}};
		EXPECT_EQ(WeightedChance::Execute(random, entries), expected) << percent;
		EXPECT_THAT(random.asked, ElementsAre("fraction"));
	}
}

TEST(WeightedChance, RunsTheChosenActionIfThereIsOne)
{
	int runs = 0;
	WeightedChance::Execute(std::vector<WeightedChanceFunc>{{1, [&] { runs++; }}, {0, [&] { runs += 10; }}});
	WeightedChance::Execute(std::vector<WeightedChanceFunc>{{1, nullptr}});
	// The first action holds all the weight, and a chosen entry without an action is passed over.
	EXPECT_EQ(runs, 1);
}

} // namespace
