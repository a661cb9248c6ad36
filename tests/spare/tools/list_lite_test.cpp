/*
 * Checks a growable list, its sorted variant and a pool of reusable lists. ListOf fills a list
 * from a vector and CapacitiesUpTo20 records how it grows, while the other helpers serve as
 * condition and comparer. Several tests reuse one list from step to step, so the order of their
 * lines matters.
 */
#include "spare/tools/list_lite.h"
#include "spare/tools/list_pool.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

ListLite<int> ListOf(std::vector<int> numbers)
{
	ListLite<int> list;
	list.Add(numbers, 0, static_cast<int>(numbers.size()));
	return list;
}

// Takes the list by value, so the caller's stays unchanged. The set drops repeats and sorts, which
// suits capacities that only rise.
std::set<int> CapacitiesUpTo20(ListLite<int> list)
{
	std::set<int> capacities;
	while (list.Count() < 20) {
		list.Add(0);
		capacities.insert(list.Capacity());
	}
	return capacities;
}

bool IsEven(int number)
{
	return number % 2 == 0;
}

int Descending(int a, int b)
{
	return b - a;
}

TEST(ListLite, GrowsByHalfAndNeverShrinksBelowItsCount)
{
	// An empty list starts with 4. After that half is added, rounded down: 9 + 4 = 13, 13 + 6 =
	// 19. From 1 the half would be 0, so growth is at least one.
	EXPECT_THAT(CapacitiesUpTo20(ListLite<int>(0)), ElementsAre(4, 6, 9, 13, 19, 28));
	EXPECT_THAT(CapacitiesUpTo20(ListLite<int>(1)), ElementsAre(1, 2, 3, 4, 6, 9, 13, 19, 28));

	ListLite<int> list = ListOf({1, 2, 3});
	// A capacity below the count of 3 is ignored, and the 4 stays.
	list.SetCapacity(2);
	EXPECT_EQ(list.Capacity(), 4);
	list.TrimExcess();
	EXPECT_EQ(list.Capacity(), 3);
	// The source is the list's own storage, and with no room left the addition must reallocate.
	// The elements have to survive that move.
	list.Add(list.Data(), 1, 2);
	EXPECT_THAT(list.ToArray(), ElementsAre(1, 2, 3, 2, 3));
	EXPECT_THROW(list.Add(list.Data(), 4, 2), std::out_of_range);
}

TEST(ListLite, SearchesRemovesAndSortsWithinRanges)
{
	ListLite<int> list = ListOf({1, 2, 3, 2, 5, 7, 9});
	EXPECT_EQ(list.IndexOf(2, 2), 3);
	// Only indices 1 to 3 are searched, and the 5 is at index 4.
	EXPECT_EQ(list.IndexOf(5, 1, 3), -1);
	EXPECT_EQ(list.FindIndex(4, IsEven), -1);
	EXPECT_EQ(list.Find(IsEven), 2);
	EXPECT_EQ(list.RemoveAll(IsEven), 2);
	// When nothing matches, Find returns the default 0, which cannot be told from a 0 that was
	// found.
	EXPECT_EQ(list.Find(IsEven), 0);
	EXPECT_FALSE(list.Remove(2));

	list.Sort(1, 3, {Descending});
	EXPECT_THAT(list.ToArray(), ElementsAre(1, 7, 5, 3, 9));
	// The list is now 9, 7, 5, 3, 1. Removing two from index 1 and then the 9 leaves 3, 1 for the
	// last sort.
	list.Sort(FunctorComparer<int>{Descending});
	list.RemoveRange(1, 2);
	EXPECT_TRUE(list.Remove(9));
	list.Sort([](int a, int b) { return a - b; });

	std::vector<int> copy(3);
	list.CopyTo(copy, 1);
	EXPECT_THAT(copy, ElementsAre(0, 1, 3));
	// From index 2 there is room for one element but two are to be copied. A negative index is a
	// different error.
	EXPECT_THROW(list.CopyTo(copy, 2), std::invalid_argument);
	EXPECT_THROW(list.CopyTo(copy, -1), std::out_of_range);
}

// The walk checks the current count at each step, so it reaches the numbers added at 1 and stops
// after 6, when the list is cleared before 7.
TEST(ListLite, AWalkFollowsTheListAsItGrowsAndShrinks)
{
	ListLite<int> list = ListOf({1, 2, 3, 4});
	std::vector<int> seen;
	for (int number : list) {
		seen.push_back(number);
		if (number == 1)
			list.Add(std::vector{5, 6, 7}, 0, 3);
		if (number == 6)
			list.Clear();
	}
	EXPECT_THAT(seen, ElementsAre(1, 2, 3, 4, 5, 6));
}

TEST(SortedListLite, PutsAnElementInOrderAndBeforeTheEqualOneThatItMeets)
{
	SortedListLite<int> byTens([](int a, int b) { return a / 10 - b / 10; }, 0);
	for (int number : {50, 10, 30, 40, 20, 31, 60})
		byTens.Add(number);
	// The list keeps its own comparer, so the one passed here does not reverse it. The 31 precedes
	// the 30 because both count as 3 tens and the search met the 30.
	byTens.Sort(Descending);
	EXPECT_THAT(byTens.ToArray(), ElementsAre(10, 20, 31, 30, 40, 50, 60));
}

TEST(ListPool, LendsTheListThatCameBackLastAndEachOnlyOnce)
{
	{
		auto large = ListPool<int>::Get(), small = ListPool<int>::Get();
		large.List().assign(100, 1);
		small.List().assign(10, 1);
		// Going back early puts large beneath small in the pool. The end of the scope must not
		// return it a second time.
		large.Dispose();
	}
	auto idle = ListPool<int>::Get(), first = ListPool<int>::Get(), second = ListPool<int>::Get();
	// A list is borrowed at the first call of List, not in Get, and Count does not borrow. So
	// first gets the small list, second the large one, and idle, asked last, a new one. Returned
	// lists are emptied but keep their capacity.
	EXPECT_EQ(idle.Count(), 0);
	EXPECT_EQ(first.List().capacity(), 10u);
	EXPECT_EQ(second.List().capacity(), 100u);
	EXPECT_EQ(second.Count(), 0);
	EXPECT_EQ(idle.List().capacity(), 0u);
}

} // namespace
