/*
 * Checks a list that may be edited while it is being walked. A lock holds edits back in a queue,
 * and the last unlock replays them in order. Walks lock the list for as long as they last, so the
 * tests compare what was seen with what the list holds afterwards.
 */
#include "spare/tools/lock_list.h"
#include "support/support.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Fills the list from braces and makes the predicate accessible to the tests.
struct Numbers : LockList<int> {
	Numbers(std::initializer_list<int> numbers)
	{
		for (int number : numbers)
			Add(number);
	}

	using LockList::iterationPredicate;
};

bool IsEven(int number)
{
	return number % 2 == 0;
}

TEST(LockList, EditsDuringAWalkAreMadeAfterIt)
{
	Numbers list = {1, 2, 3};
	std::vector<int> seen;
	for (int number : list.GetEnumerator()) {
		seen.push_back(number);
		list.Add(9);
		// Three rounds queue three additions and three removals. The first removal takes the 1 and
		// the others find none.
		list.Remove(1);
	}
	EXPECT_THAT(seen, ElementsAre(1, 2, 3));
	EXPECT_THAT(list.Data(), ElementsAre(2, 3, 9, 9, 9));
}

TEST(LockList, TheLastUnlockReplaysInOrderAndReadsSourcesThen)
{
	Numbers list = {1};
	const auto source = std::make_shared<std::vector<int>>(4, 0);
	list.Lock();
	list.Lock();
	list.Clear();
	// The source is shared and read only at the replay, so its later content counts: 5, 6, 7 from
	// index 1. RemoveAll then drops the 6, but not the 8 that was added after it.
	list.Add(source, 1, 3);
	list.RemoveAll(IsEven);
	list.Add(8);
	*source = {3, 5, 6, 7};
	list.Unlock();
	EXPECT_THAT(list.Data(), ElementsAre(1));
	list.Unlock();
	EXPECT_THAT(list.Data(), ElementsAre(5, 7, 8));
}

TEST(LockList, AWalkSkipsWhatThePredicateRefusesAndEndsAtAReset)
{
	Numbers list = {1, 2, 3, 4, 6};
	list.iterationPredicate = IsEven;
	std::vector<int> seen;
	for (int number : list.DisposableEnumerable()) {
		seen.push_back(number);
		list.Add(10);
		// Reset ends the walk before the 6 and discards the queued additions, yet the lock lasts
		// until the walk is left.
		if (number == 4)
			list.Reset();
		EXPECT_TRUE(list.IsLocked());
	}
	EXPECT_THAT(seen, ElementsAre(2, 4));
	EXPECT_THAT(list.Data(), IsEmpty());
}

TEST(LockList, AFailedEditNeitherLosesNorRepeatsTheOthers)
{
	Numbers list = {};
	const auto walk = [&](bool fails) {
		const auto locked = list.GetEnumerator();
		// The source has one element but two are asked for, so the replay adds the 5 and then
		// fails. The 6 queued behind it must still arrive.
		list.Add(std::make_shared<std::vector<int>>(1, 5), 0, 2);
		list.Add(6);
		if (fails)
			throw std::runtime_error("the walker's own");
	};
	EXPECT_THROW(walk(false), std::out_of_range);
	EXPECT_THAT(list.Data(), ElementsAre(5, 6));

	LogCapture log;
	// The walker's exception is already on its way when the lock ends, and a second one would
	// terminate the program. The failed edit is therefore logged instead.
	EXPECT_THROW(walk(true), std::runtime_error);
	EXPECT_EQ(log.entries.size(), 1u);
	EXPECT_THAT(list.Data(), ElementsAre(5, 6, 5, 6));
	EXPECT_FALSE(list.IsLocked());
}

} // namespace
