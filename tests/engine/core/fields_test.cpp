/*
 * Sends types with field lists through their two forms, JSON text and bytes, and back. The types
 * at the top are chosen to be awkward: enums with gaps and negative numbers, a base that is not at
 * the start of its object, kinds that share a name, and keys with punctuation in them. JSON is
 * read strictly unless a reader in lenient mode is passed, and a strict reader gathers its
 * mistakes into one error; the binary reader stops at the first.
 */
#include "engine/core/fields.h"
#include "engine/core/ordered_map.h"
#include "support/support.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The numbers are -1, 0, 16 and 17: a member without a number follows the one before it, as in a
// plain enum.
NAMED_ENUM(Suit, int16_t, Unknown = -1, None, Cups = 0x10, Coins, );

struct Shape : Record {
	int layer = 0;

	FIELDS(layer)
};

// With a virtual destructor and 24 bytes it takes up room in front of the Shape in CircleData, so
// a pointer to the one is no pointer to the other without a conversion.
struct Padding {
	virtual ~Padding() = default;
	char bytes[24] = {};
};

// Its fields' base does not lie at the start of the object.
struct CircleData : Padding, Shape {
	float radius = 1;

	FIELDS_WITH_BASE(Shape, Required(radius))
};

struct Group : Shape {
	std::vector<std::shared_ptr<const Shape>> members;

	FIELDS_WITH_BASE(Shape, members)
};

struct Ink : DataAsset {};

namespace Inks {
// Has the name of the Shape called Group but belongs to the family of Ink, so a lookup by name has
// to ask for the family as well.
struct Group : Ink {};
} // namespace Inks

REGISTER_KINDS(Inks::Group, CircleData, Group);

// The key of title holds a comma and an open bracket, which must not be taken for the end of a
// field in the list. limit starts at 3, so that a null that was read can be told from a field that
// was left alone.
struct Drawing {
	std::string title;
	Suit suit = Suit::None;
	uint8_t size = 0;
	std::optional<int> limit = 3;
	std::array<bool, 2> flags = {};
	OrderedMap<Suit, int> counts;
	OrderedMap<int, std::string> labels;
	std::shared_ptr<const Shape> shape;
	const Ink* ink = nullptr;

	FIELDS(Named("name, (full", title), suit, Within(0, 200, size), limit, flags, counts, labels, shape, ink)
};

// Stands in for a store that holds a single ink. It answers with null when the name differs or the
// ink is not of the family asked for, and the reader then reports a missing record.
struct InkReader : JsonReader {
	explicit InkReader(const Ink& ink) : JsonReader("drawing.json"), ink(ink) {}
	const DataAsset* FindAsset(std::string_view name, RecordTest family) override
	{
		return name == ink.name && family(ink) ? &ink : nullptr;
	}

	const Ink& ink;
};

struct Hit {
	int side = 0;
	int slot = 0;
	int recipient = 0;
	std::string text;
	std::vector<Suit> suits;
	std::vector<int> wide;
	OrderedMap<Suit, int> counts;

	FIELDS(Within(0, 1, AsByte(side)), AsInt16(slot), Unsent(recipient), text, suits, LongCount(AsByte(wide)), counts)
};

// In order: side in one byte, slot -2 in two with the low byte first, the length 2 and the text,
// one suit (17) after a two-byte count, one wide byte after a four-byte count, and one pair of -1
// and 7 after a two-byte count. recipient leaves no trace. That makes 23 bytes.
const Bytes kHitBytes = {1, 0xFE, 0xFF, 2, 'h', 'i', 1, 0, 0x11, 0, 1, 0, 0, 0, 200, 1, 0, 0xFF, 0xFF, 7, 0, 0, 0};

template <class T>
T Decode(const Bytes& bytes)
{
	BinaryReader reader(bytes);
	return ReadValue<T>(reader);
}

struct Bird : Record {};
struct Machine : Record {};
struct Toy : Record {};

namespace Marsh {
struct Crane : Bird {};
struct Kite : Bird {};
REGISTER_KINDS(Crane, Kite);
} // namespace Marsh

namespace Yard {
struct Crane : Machine {};
struct Kite : Toy {};
struct Top : Toy {};
REGISTER_KINDS(Crane, Kite, Top);
} // namespace Yard

namespace Beach {
struct Kite : Toy {};
REGISTER_KINDS(Kite);
} // namespace Beach

TEST(Kinds, ShareANameOnlyAcrossFamilies)
{
	EXPECT_TRUE(IsA<Marsh::Crane>(*Kinds::Create("Crane", &IsA<Bird>)));
	EXPECT_TRUE(IsA<Yard::Crane>(*Kinds::Create("Crane", &IsA<Machine>)));
	// Yard and Beach each have a Kite that is a Toy. That clash makes any lookup in the family
	// fail, here one for Top, whose own name is unique.
	EXPECT_THROW(Kinds::Create("Top", &IsA<Toy>), std::logic_error);
}

TEST(NamedEnum, KnowsNamesAndNumbersBothWays)
{
	EXPECT_THAT(EnumValues<Suit>(), ElementsAre(Suit(-1), Suit(0), Suit(16), Suit(17)));
	EXPECT_EQ(ToString(Suit::Coins), "Coins");
	// A number without a name is written as its digits.
	EXPECT_EQ(ToString(Suit(5)), "5");
	EXPECT_EQ(ParseEnum<Suit>("Unknown"), Suit::Unknown);
	EXPECT_EQ(ParseEnum<Suit>("cups"), std::nullopt);
}

TEST(JsonForm, SurvivesReadingAndWritingInOrder)
{
	// Written exactly as the writer would put it, so that the last check can compare whole texts.
	// Coins stand before Cups although their number is higher, which shows that maps keep their
	// order, and 9 is a key without a name.
	const std::string text = R"({"name, (full":"Sun","suit":"Cups","size":200,"limit":null,"flags":[false,true],)"
							 R"("counts":{"Coins":2,"Cups":1,"9":0},"labels":{"7":"8","-1":""},)"
							 R"("shape":{"kind":"Group","layer":1,"members":[{"kind":"CircleData","layer":2,"radius":0.1}]},)"
							 R"("ink":"Sepia"})";
	Ink sepia;
	sepia.name = "Sepia";
	const auto drawing = FromJsonText<Drawing>(text, InkReader(sepia));

	EXPECT_EQ(drawing.ink, &sepia);
	// Reached through a pointer to Shape, so this also checks that the pointer was adjusted to the
	// base inside CircleData.
	EXPECT_EQ(dynamic_cast<const Group&>(*drawing.shape).members.at(0)->layer, 2);
	EXPECT_EQ(ToJsonText(drawing), text);
}

TEST(JsonForm, AllowsAuthorsTheShortWays)
{
	// The short ways are a number for an enum, a single object for a list of one, a bare kind name
	// for a record with nothing but defaults, and Circle for CircleData.
	const auto drawing = FromJsonText<Drawing>(R"({ // a comment
		"suit": 17, "shape": {"kind": "Group", "members": {"kind": "Group", "members": ["Group", {"kind": "Circle", "radius": 2}]}}})");

	EXPECT_EQ(drawing.suit, Suit::Coins);
	EXPECT_THAT(ToJsonText(drawing.shape),
		HasSubstr(R"([{"kind":"Group","layer":0,"members":[]},{"kind":"CircleData","layer":0,"radius":2.0}])"));
}

TEST(JsonForm, ReportsEveryMistakeWithItsPlace)
{
	const Ink ink;
	try {
		FromJsonText<Drawing>(R"({"suit": "Swords", "size": 201, "limit": 3000000000, "flags": [true], "counts": {"Cups": 1.5},
			"shape": {"kind": "Group", "members": ["Square", "Circle", {"kind": "Group", "colour": 1}]}, "ink": "Red"})",
			InkReader(ink));
		FAIL() << "accepted";
	} catch (const JsonError& error) {
		// The messages come in the order of the field list, not of the text, and a bad value does
		// not stop the fields after it. A bare Circle fails because its radius is required.
		EXPECT_STREQ(error.what(),
			"drawing.json: suit: expected a member of Suit, found \"Swords\"\n"
			"drawing.json: size: expected a number from 0 to 200, found 201\n"
			"drawing.json: limit: 3000000000 does not fit into 32 bits\n"
			"drawing.json: flags: expected a list of 2, found array\n"
			"drawing.json: counts.Cups: expected a whole number, found 1.5\n"
			"drawing.json: shape.members[0]: there is no kind \"Square\" for this place\n"
			"drawing.json: shape.members[1].radius: must be given\n"
			"drawing.json: shape.members[2].colour: no such field; there are: layer, members\n"
			"drawing.json: ink: there is no record \"Red\" of the kind needed here");
	}
	EXPECT_THAT([&] { FromJsonText<Drawing>("{\n\"size\" 1}", InkReader(ink)); },
		testing::ThrowsMessage<JsonError>(HasSubstr("drawing.json: parse error at line 2")));
	EXPECT_THROW(FromJsonText<uint64_t>("-1"), JsonError);
	// This is the largest unsigned 64-bit number, which must not wrap round to -1.
	EXPECT_THROW(FromJsonText<int64_t>("18446744073709551615"), JsonError);
}

TEST(JsonForm, IsLenientWithWhatOthersSend)
{
	const auto lenient = [] { return JsonReader("", JsonReader::Mode::Lenient); };
	const auto drawing = FromJsonText<Drawing>(R"({"SUIT": "coins", "size": null, "limit": null, "later": [1]})", lenient());

	EXPECT_EQ(drawing.suit, Suit::Coins);
	EXPECT_EQ(drawing.limit, std::nullopt);

	// Strings, records and enums have no sensible value for null, so such entries are dropped and
	// the list gets shorter. Numbers and booleans below become 0 or false instead and keep their
	// places.
	EXPECT_THAT(FromJsonText<std::vector<std::string>>(R"(["a", null, "b", null])", lenient()), testing::ElementsAre("a", "b"));
	const auto drawings = FromJsonText<std::vector<Drawing>>(R"([null, {"suit": "Coins"}, null])", lenient());
	ASSERT_EQ(drawings.size(), 1u);
	EXPECT_EQ(drawings[0].suit, Suit::Coins);
	EXPECT_THAT(FromJsonText<std::vector<Suit>>(R"([null, "Coins"])", lenient()), testing::ElementsAre(Suit::Coins));
	EXPECT_THAT(FromJsonText<std::vector<int>>("[1, null, 3]", lenient()), testing::ElementsAre(1, 0, 3));
	EXPECT_THAT(FromJsonText<std::vector<float>>("[null, 0.5]", lenient()), testing::ElementsAre(0, 0.5f));
	EXPECT_THAT((FromJsonText<std::array<bool, 2>>("[true, null]", lenient())), testing::ElementsAre(true, false));
	// Being lenient covers null but not a value of the wrong type.
	EXPECT_THROW(FromJsonText<std::vector<int>>(R"([null, "three"])", lenient()), JsonError);
	EXPECT_THROW(FromJsonText<std::vector<int>>("[1, null]"), JsonError);
	EXPECT_THROW(FromJsonText<std::vector<std::string>>(R"(["a", null])"), JsonError);
}

TEST(BinaryForm, FollowsTheFieldList)
{
	// recipient is 1 here and 0 after decoding, since it is not sent. The wide value 200 must come
	// back as 200 and not as -56, so its byte is read without a sign.
	const Hit hit = {1, -2, 1, "hi", {Suit::Coins}, {200}, {{Suit::Unknown, 7}}};
	BinaryWriter writer;
	WriteValue(writer, hit);

	EXPECT_EQ(writer.bytes, kHitBytes);
	EXPECT_EQ(ToJsonText(Decode<Hit>(kHitBytes)),
		R"({"side":1,"slot":-2,"recipient":0,"text":"hi","suits":["Coins"],"wide":[200],"counts":{"Unknown":7}})");
}

TEST(BinaryForm, TellsCutBytesFromCorruptOnes)
{
	// Every shorter beginning has to say that data is missing, which is a different answer from
	// bytes that no further data could mend.
	for (size_t size = 0; size < kHitBytes.size(); ++size)
		EXPECT_THROW(Decode<Hit>({kHitBytes.begin(), kHitBytes.begin() + size}), EndOfData) << size;

	// Corrupt means a BinaryError whose message does not speak of an end. The three inputs are a
	// side above 1, a list count of -1, and a string length that goes on past five bytes.
	const auto isCorrupt = testing::Throws<BinaryError>(testing::Property(&BinaryError::what, Not(HasSubstr("ends"))));
	EXPECT_THAT([] { Decode<Hit>({2}); }, isCorrupt);
	EXPECT_THAT([] { Decode<std::vector<int>>({0xFF, 0xFF}); }, isCorrupt);
	EXPECT_THAT([] { Decode<std::string>({0x80, 0x80, 0x80, 0x80, 0x80, 0}); }, isCorrupt);
	// The six zeros are side, slot, an empty text and no suits; then the list claims 2147483647
	// elements. The answer has to be missing data, not an attempt to find room for them all.
	EXPECT_THROW(Decode<Hit>({0, 0, 0, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0x7F}), EndOfData);
}

TEST(BinaryForm, RefusesWhatItCannotHold)
{
	BinaryWriter writer(202);
	// One more than a signed 16-bit count can hold. Nothing may be written before it is refused,
	// as the string below needs the whole room.
	EXPECT_THROW(WriteValue(writer, std::vector<int>(32768)), BinaryError);
	writer.WriteString(std::string(200, 'x'));
	// 200 takes two bytes as a length: its low seven bits, 72, with the high bit set give 0xC8,
	// and the remaining 1 follows. With the 200 letters that fills the limit of 202 exactly.
	EXPECT_THAT(Bytes(writer.bytes.begin(), writer.bytes.begin() + 2), ElementsAre(0xC8, 0x01));
	EXPECT_THROW(writer.Write<bool>(true), BinaryError);
}

} // namespace
