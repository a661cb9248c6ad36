/*
 * Checks that a freed block is reused for the next object, and that blocks still in use are left
 * alone.
 */
#include "common/collections/recycling_allocator.h"

#include "support/support.h"

namespace {

TEST(RecyclingAllocator, HandsOutOnlyWhatWasFreed)
{
	const auto make = [](int value) { return std::allocate_shared<int>(RecyclingAllocator<int>(), value); };
	std::shared_ptr<int> ended = make(1);
	const std::shared_ptr<int> lasting = make(2);
	// Kept for comparing addresses; the object behind it ends on the next line.
	const int* place = ended.get();
	ended.reset();

	const std::shared_ptr<int> next = make(3);
	const std::shared_ptr<int> later = make(4);
	EXPECT_EQ(next.get(), place);
	EXPECT_EQ((std::vector{*lasting, *next, *later}), (std::vector{2, 3, 4}));
}

} // namespace
