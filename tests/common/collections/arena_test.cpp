/*
 * Checks when an arena runs destructors, using objects that add their letter to a shared string as
 * they end.
 */
#include "common/collections/arena.h"

#include "support/support.h"

namespace {

struct Signs {
	Signs(std::string& book, char letter) : book(book), letter(letter)
	{
		if (letter == '!')
			throw std::invalid_argument("not a letter");
	}

	~Signs() { book += letter; }

	std::string& book;
	char letter;
};

TEST(Arena, EndsWhatWasFullyMadeOnceAndNewestFirst)
{
	std::string book;
	{
		Arena arena;
		arena.Create<Signs>(book, 'a');
		EXPECT_THROW(arena.Create<Signs>(book, '!'), std::invalid_argument);
		arena.Create<Signs>(book, 'b');
		arena.Clear();
		arena.Create<Signs>(book, 'c');
	}
	// Clear ends b before a, '!' threw while being made and leaves no mark, and c ends with the
	// arena.
	EXPECT_EQ(book, "bac");
}

} // namespace
