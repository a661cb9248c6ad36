/*
 * Checks small helpers that edit, join, sort and clone vectors, with most weight on edges: bad
 * indices, repeated values, equal elements and a vector joined to itself.
 */
#include "spare/tools/array_utilities.h"
#include "spare/tools/cloneable.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

using namespace ArrayUtilities;

// Insert throws on a bad index, while RemoveAt and AtIndex return false. AtIndex also overwrites
// its output with the default, so the 7 becomes 0.
TEST(ArrayUtilities, AnIndexOutsideTheArrayChangesNothing)
{
	std::vector<int> array = {1, 2, 3};
	for (int index : {-1, 4}) {
		int value = 7;
		EXPECT_THROW(Insert(array, index, 0), std::out_of_range);
		EXPECT_FALSE(RemoveAt(array, index));
		EXPECT_FALSE(AtIndex(array, index, value));
		EXPECT_EQ(value, 0);
	}
	EXPECT_FALSE(RemoveAt(array, 3));
	EXPECT_FALSE(Remove(array, 9));
	// Index 3 equals the size, which Insert takes as the end though RemoveAt refuses it. The array
	// is then 1, 2, 3, 1, and Remove takes only the first 1.
	Insert(array, 3, 1);
	EXPECT_TRUE(Remove(array, 1));
	EXPECT_THAT(array, ElementsAre(2, 3, 1));
}

TEST(ArrayUtilities, JoinsAndRemoves)
{
	std::vector<int> array = {1, 2};
	// New elements are compared with the old content only, not with one another, so the 2 is left
	// out but both 3s come in.
	Union(array, {2, 3, 3}, std::equal_to());
	EXPECT_THAT(array, ElementsAre(1, 2, 3, 3));
	EXPECT_TRUE(RemoveAll(array, 2, std::greater()));
	EXPECT_FALSE(RemoveAll(array, 2, std::greater()));
	Concat(array, array);
	EXPECT_THAT(array, ElementsAre(1, 2, 1, 2));

	CopyToArray(array, std::set{4, 5, 6, 7});
	// The last element fills the gap, so removing 4 from 4, 5, 6, 7 leaves 7, 5, 6.
	EXPECT_TRUE(CollectionExtensions::RemoveUnordered(array, 4));
	EXPECT_FALSE(CollectionExtensions::RemoveUnordered(array, 4));
	EXPECT_THAT(array, ElementsAre(7, 5, 6));
}

TEST(ArrayUtilities, BothSortsKeepEqualElementsInOrder)
{
	const auto byLetter = [](const std::string& a, const std::string& b) { return a[0] - b[0]; };
	std::vector<std::string> texts = {"b1", "a1", "b2", "a2", "a3"};
	// A count of -1 sorts nothing, and 4 sorts just the first four, which leaves a3 at the end
	// behind the b's.
	InsertionSort(texts, -1, {byLetter});
	InsertionSort(texts, 4, {byLetter});
	EXPECT_THAT(texts, ElementsAre("a1", "a2", "b1", "b2", "a3"));
	StableSort(texts, byLetter);
	EXPECT_THAT(texts, ElementsAre("a1", "a2", "a3", "b1", "b2"));
}

TEST(CloneableUtils, ClonesOnlyWhatIsRead)
{
	struct Sheep {
		Sheep Clone() const { return {.generation = generation + ++clones}; }

		int generation = 0;
		mutable int clones = 0;
	};

	const std::vector<Sheep> flock(2);
	// Only front() is read, so the second sheep is never cloned. A second clone of the first would
	// have given generation 2.
	EXPECT_EQ(CloneableUtils::CloneList(flock).front().generation, 1);
	EXPECT_EQ(flock[1].clones, 0);
}

} // namespace
