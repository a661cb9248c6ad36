/*
 * Checks collection helpers: queries over sequences and pairs, a converter that gives list
 * elements their own JSON form, and a dictionary that keeps its order. A recurring question is
 * what counts as missing. A null pointer does, while a zero is an ordinary value.
 */
#include "engine/core/fields.h"
#include "spare/tools/linq_extensions.h"
#include "spare/tools/list_item_converter.h"
#include "spare/tools/serializable_dictionary.h"
#include "spare/tools/zuv_collection_queries.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::Pair;

namespace {

TEST(LinqExtensions, TheEarlierOfEqualKeysWinsAndMissingElementsAreSkipped)
{
	// The source holds pointers into this array, so the result shows which of two equal keys was
	// chosen: keys + 1 for 7 and keys + 3 for 1. keyOf dereferences its argument, so nulls must be
	// skipped before it is called.
	const int keys[] = {3, 7, 7, 1, 1};
	const std::vector<const int*> source = {nullptr, keys, keys + 1, nullptr, keys + 2, keys + 3, keys + 4};
	const auto keyOf = [](const int* key) { return *key; };
	EXPECT_EQ(MaxOrDefaultBy(source, keyOf), keys + 1);
	EXPECT_EQ(MinOrDefaultBy(source, keyOf), keys + 3);
	EXPECT_EQ(MaxOrDefaultBy(std::vector<const int*>(2), keyOf), nullptr);
	// The 0 is the true maximum here. Taken for missing, it would have left -1.
	EXPECT_EQ(MaxOrDefaultBy(std::vector{-2, 0, -1}, std::identity()), 0);

	EXPECT_EQ(WhereNotNull(source).size(), 5u);
	EXPECT_EQ(WhereNotNull(std::vector<std::optional<int>>{1, {}, 0}), (std::vector{1, 0}));
}

TEST(LinqExtensions, ZipMakesUpTheShorterSide)
{
	// The shorter side is filled up with default values, 0 for a number and '\0' for a character.
	EXPECT_THAT(Zip(std::string("AB"), std::vector{1}), ElementsAre(Pair('A', 1), Pair('B', 0)));
	EXPECT_THAT(Zip(std::string("A"), std::vector{1, 2}), ElementsAre(Pair('A', 1), Pair('\0', 2)));
}

TEST(LinqExtensions, SubsetsIgnoreOrderAndRepetition)
{
	EXPECT_TRUE(IsSubsetOf(std::vector{1, 1, 2}, std::vector{2, 1}));
	EXPECT_FALSE(IsSubsetOf(std::vector{1, 3}, std::vector{2, 1}));
}

// A number that travels as a text of as many strokes.
struct Strokes : ValueType {
	// The length of the text is the number, so "" reads as 0. The value must point to an int, as
	// the cast is unchecked.
	void ReadJson(void* value, const Json& json, JsonReader&) const override
	{
		*static_cast<int*>(value) = int(json.get<std::string>().size());
	}
	void WriteJson(const void* value, Json& json, JsonWriter&) const override
	{
		json = std::string(*static_cast<const int*>(value), '|');
	}
};

// Reading appends, so the 1 already in the vector stays in front of 2, 0 and 3. Comments within
// the JSON are accepted, and anything but an array is an error.
TEST(ListItemConverter, GivesEachElementItsForm)
{
	const ListItemConverterDecorator<int, Strokes> form;
	std::vector<int> numbers = {1};
	JsonReader reader;
	ReadJsonText(form, &numbers, R"(["||", /* none */ "", "|||"])", reader);
	EXPECT_THAT(numbers, ElementsAre(1, 2, 0, 3));
	EXPECT_EQ(WriteJsonText(form, &numbers), R"(["|","||","","|||"])");
	EXPECT_THROW(ReadJsonText(form, &numbers, "{}", reader), JsonError);
}

TEST(ZuvCollectionQueries, OnlyAnObjectCanBeMissing)
{
	const int object = 7;
	const ZuvCollection<const int*> sides(nullptr, &object);
	EXPECT_TRUE(AnyNull(sides));
	EXPECT_FALSE(AllNull(sides));
	// First does not move on to the second side when the first is null; it throws, and
	// FirstOrDefault returns the null.
	EXPECT_THROW(First(sides), std::logic_error);
	EXPECT_EQ(FirstOrDefault(sides), nullptr);
	EXPECT_EQ(Last(sides), &object);

	const ZuvCollection<int> numbers(0, 3);
	EXPECT_FALSE(AnyNull(numbers));
	EXPECT_EQ(First(numbers), 0);
	// With a condition the search does go on, past 0 to 3. If nothing matches, First throws and
	// FirstOrDefault gives 0.
	EXPECT_EQ(First(numbers, [](int number) { return number > 0; }), 3);
	EXPECT_EQ(FirstOrDefault(numbers, [](int number) { return number > 3; }), 0);
	EXPECT_THROW(First(numbers, [](int number) { return number > 3; }), std::logic_error);
}

// Add keeps both entries of a repeated key. Access and removal work on the first one, so the write
// changes 1 to 3, and after Remove the second entry's 2 comes to light.
TEST(SerializableDictionary, TheFirstOfRepeatedKeysCounts)
{
	SerializableDictionary<char, int> table;
	table.Add('k', 1);
	table.Add('k', 2);
	table['k'] = 3;
	EXPECT_THAT(table.Values(), ElementsAre(3, 2));

	EXPECT_TRUE(table.Remove('k'));
	EXPECT_EQ(table.at('k'), 2);
	EXPECT_FALSE(table.Remove('x'));
	EXPECT_THROW(table.at('x'), std::out_of_range);
}

TEST(SerializableDictionary, KeepsItsOrderAsAField)
{
	// The keys are deliberately not in alphabetical order, since a sorted container would fail
	// both checks.
	const std::string json = R"({"c":1,"a":2,"b":3})";
	const auto table = FromJsonText<SerializableDictionary<std::string, int>>(json);
	EXPECT_THAT(table.Keys(), ElementsAre("c", "a", "b"));
	EXPECT_EQ(ToJsonText(table), json);
}

} // namespace
