/*
 * Checks splitting, index wrapping and adding to a set at the edges of their input.
 */
#include "common/collections/array_extensions.h"

#include <gtest/gtest.h>
#include <set>

namespace {

using Numbers = std::vector<int>;

TEST(ArrayExtensions, SplitsWrapsAndAddsAtTheEdges)
{
	const Numbers three = {1, 2, 3};
	EXPECT_EQ(ArrayExtensions::Split(three, 1), std::pair(Numbers{1}, Numbers{2, 3}));
	EXPECT_EQ(ArrayExtensions::Split(three, 5), std::pair(three, Numbers{}));
	EXPECT_THROW(ArrayExtensions::Split(three, -1), std::out_of_range);
	// Wrapping also works backwards: -4 + 2 * 3 is 2.
	EXPECT_EQ(ArrayExtensions::WrapIndex(three, -4), 2);
	EXPECT_EQ(ArrayExtensions::WrapIndex(three, 3), 0);

	std::set<int> set = {3};
	// Counts what was really added: 1 and 2, not the repeated 2 or the 3 already there.
	EXPECT_EQ(HashSetExtensions::AddRange(set, Numbers{1, 2, 2, 3}), 2);
}

} // namespace
