/*
 * Checks a list that stores up to two elements inline, comparing it with plain vectors after
 * copying, moving, sorting and erasing.
 */
#include "common/collections/small_list.h"

#include "support/support.h"

#include <numeric>

namespace {

using List = SmallList<int, 2>;

std::vector<int> CountingFrom(int first, size_t size)
{
	std::vector<int> values(size);
	std::iota(values.begin(), values.end(), first);
	return values;
}

TEST(SmallList, CopiesAndMovesAreIndependentOnBothSidesOfItsInlineSize)
{
	// 0 and 2 fit inline, 3 and 9 do not; the replaced lists also come from both sides, so each
	// change of storage is met.
	for (size_t size : {0, 2, 3, 9}) {
		for (size_t replacedSize : {1, 5}) {
			SCOPED_TRACE(testing::Message() << size << " over " << replacedSize);
			const std::vector<int> values = CountingFrom(1, size);
			List source(values);
			List copied(CountingFrom(50, replacedSize));
			List assigned(CountingFrom(50, replacedSize));

			copied = source;
			List moved(std::move(source));
			assigned = std::move(moved);
			// A list that was moved from must be empty and usable again.
			source.push_back(-1);
			moved.push_back(-2);

			EXPECT_EQ(copied, values);
			EXPECT_EQ(assigned, values);
			EXPECT_EQ(source, List{-1});
			EXPECT_EQ(moved, List{-2});
		}
	}
}

TEST(SmallList, SortingAndErasingKeepTheOrderOfTheRest)
{
	List list{31, 12, 30, 11, 20, 12};
	list.StableSortBy([](int value) { return value / 10; });
	// Sorted by tens, so 12, 11, 12 keep their order, as do 31 and 30.
	EXPECT_EQ(list, (List{12, 11, 12, 20, 31, 30}));
	list.Erase(12);
	list.EraseIf([](int value) { return value == 31; });
	list.resize(4);
	// Erase removes both 12s, and the resize fills the fourth place with zero.
	EXPECT_EQ(list, (List{11, 20, 30, 0}));
}

} // namespace
