/*
 * Checks the free functions that search, edit and split vectors, above all at their limits.
 * Searches answer -1 or a default value when nothing matches, while negative positions or sizes
 * and popping from an empty list throw.
 */
#include "common/collections/list_extensions.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

bool IsEven(int number)
{
	return number % 2 == 0;
}

TEST(ListExtensions, FindTheFirstMatchOrTheDefault)
{
	const std::vector list = {1, 4, 5, 6};
	EXPECT_EQ(FindIndex(list, IsEven), 1);
	EXPECT_EQ(FindIndex(list, 2, IsEven), 3);
	// A start beyond the end finds nothing, whereas a negative start is an error.
	EXPECT_EQ(FindIndex(list, 9, IsEven), -1);
	EXPECT_THROW(FindIndex(list, -1, IsEven), std::out_of_range);
	EXPECT_EQ(IndexOf(list, 5), 2);
	EXPECT_EQ(FirstOrDefault(list, IsEven), 4);
	EXPECT_EQ(FirstOrDefault(std::vector{1, 3}, IsEven), 0);
	EXPECT_EQ(FirstOrDefault(std::vector<int>()), 0);
	EXPECT_TRUE(Contains(list, 5) && Contains(list, IsEven) && !Contains(list, 2));
	EXPECT_TRUE(All(std::vector<bool>()) && !All(std::vector{true, false}) && !All(list, IsEven));
}

TEST(ListExtensions, EditsRefuseWhatCannotBeDone)
{
	std::vector list = {1, 2, 3};
	EXPECT_EQ(Pop(list), 3);
	Resize(list, 4, 9);
	EXPECT_THROW(Resize(list, -1, 0), std::out_of_range);
	// The refused Resize has left the list as it was.
	EXPECT_THAT(list, ElementsAre(1, 2, 9, 9));

	list.clear();
	EXPECT_THROW(Pop(list), std::out_of_range);
}

TEST(ListExtensions, SplitLeavesTheRestInTheLastGroup)
{
	const std::vector list = {1, 2, 3, 4};
	EXPECT_THAT(Split(list, 3), ElementsAre(ElementsAre(1, 2, 3), ElementsAre(4)));
	EXPECT_THAT(Split(list, 2), ElementsAre(ElementsAre(1, 2), ElementsAre(3, 4)));
	// A group size of zero gives no groups instead of failing.
	EXPECT_THAT(Split(list, 0), IsEmpty());
}

} // namespace
