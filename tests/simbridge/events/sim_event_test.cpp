/*
 * Pins the bytes of event records, since both ends of a connection must agree on them. Flat
 * records come from a text file: a sample is built from a line, read, compared field by field and
 * written again. Records with nested values are spelled out in hex and checked both ways. The
 * remaining tests cover what is left out of the bytes, which input is refused on reading, and
 * which values are refused on writing.
 */
#include "common/basics/strings.h"
#include "engine/core/json.h"
#include "simbridge/events/all_events.h"
#include "support/hex.h"
#include "support/support.h"

#include <fmt/format.h>
#include <fstream>
#include <gmock/gmock.h>

using testing::ThrowsMessage;

namespace {

Bytes Written(const SimEventPtr& event)
{
	BinaryWriter writer;
	event->Serialize(writer);
	return writer.bytes;
}

// Leftover bytes count as a failure, because a reader that takes too few would misread whatever
// follows.
SimEventPtr ReadWhole(const Bytes& bytes)
{
	BinaryReader reader(bytes);
	SimEventPtr event = ISimEvent::Deserialize(reader);
	EXPECT_EQ(reader.Remaining(), 0u);
	return event;
}

// Writes one field of layouts.txt, and gives what a reader must make of it.
Json WriteSample(BinaryWriter& writer, const std::string& form, int64_t number)
{
	// Numbers have their lowest byte first. A text has its length in front, so 02 6869 is "hi".
	// The ids have a count of two bytes, longIds one of four. In the map, 0B70 is the key 0x700B,
	// or 28683, and FDFFFFFF is -3.
	static const OrderedMap<std::string, std::pair<const char*, Json>> kSamples = {
		{"bool", {"01", true}},
		{"text", {"02 6869", "hi"}},
		{"ids", {"0200 1500 0900", {21, 9}}},
		{"longIds", {"02000000 1500 0900", {21, 9}}},
		{"ints", {"0200 15000000 FFFFFFFF", {21, -1}}},
		{"map", {"0100 0B70 FDFFFFFF", {{"28683", -3}}}},
	};
	if (const auto* sample = kSamples.Find(form)) {
		writer.WriteBytes(FromHex(sample->first));
		return sample->second;
	}
	// Any other form is a width in bytes, at most the eight of number. The lowest bytes are copied
	// as they lie in memory, which gives the right order on a little-endian machine: 3 with width
	// 2 becomes 03 00.
	writer.WriteBytes({reinterpret_cast<const uint8_t*>(&number), std::stoul(form)});
	return number;
}

// The first word is the type's number, the second its name, and the rest are fields as name:form
// in the order they travel.
void ExpectLayout(const std::vector<std::string>& words)
{
	BinaryWriter writer;
	writer.Write<uint8_t>(std::stoi(words[0]));
	Json expected = Json::object();
	for (size_t index = 2; index < words.size(); ++index) {
		const std::vector<std::string> field = Strings::Split(words[index], ':');
		// Numeric fields get their position, 1 for the first and 2 for the second, so that two
		// swapped fields do not look alike.
		expected[field[0]] = WriteSample(writer, field[1], static_cast<int64_t>(index) - 1);
	}

	const SimEventPtr event = ReadWhole(writer.bytes);
	Json read;
	JsonWriter jsonWriter;
	// The samples hold plain numbers, so enum fields must be read as numbers to compare equal.
	jsonWriter.enumsAsNumbers = true;
	jsonWriter.WriteFields(event->Fields(), read);
	EXPECT_EQ(ToString(event->Type()), words[1]);
	// Fields that a line does not list are not compared, so one that does not travel can be left
	// out.
	for (const auto& [name, value] : expected.items())
		EXPECT_EQ(read[name], value) << name;
	EXPECT_EQ(Written(event), writer.bytes);
}

} // namespace

TEST(SimEvents, EveryRecordKeepsItsLayout)
{
	// This many types have no line in the file. All others need exactly one, so a new type fails
	// the count until its line is added. A file that cannot be opened counts 0 and fails as well.
	constexpr size_t kSpelledOutBelow = 5;
	std::ifstream layouts(TestPath("simbridge/events/layouts.txt"));
	size_t count = 0;
	for (std::string line; std::getline(layouts, line);) {
		if (line.starts_with('#'))
			continue;
		SCOPED_TRACE(line);
		ExpectLayout(Strings::Split(line, ' '));
		++count;
	}
	EXPECT_EQ(count + kSpelledOutBelow, EnumValues<SimEventType>().size()) << "layouts.txt lacks a record.";
}

TEST(SimEvents, NestedValuesHaveTheirBytes)
{
	// The step 258 is 0x0102 and travels as 0201, which shows both the width and the byte order.
	// In the EndMatch case it follows the winner 02, the game type 03 and the campaign 05.
	const GameInfo adventure = {GameType::Adventure, CampaignId{5}, CampaignStepId{258}, 7, "r"};
	const AvailableActions actions = {.isActivePlayer = true,
		.playCards =
			{{.id = ObjectId(9), .valid = true, .requiresATarget = true, .validTargets = {ObjectId(3)}, .playWeight = 1}},
		.canAttackWithMonkeys = {{ObjectId(4), {ObjectId(5), ObjectId(6)}, 2}},
		.canUseHeroAbility = {{.heroUniqueId = ObjectId(1), .abilityIndex = 3, .valid = true}},
		.canSelectPreviewCard = {{ObjectId(7), true, 0}},
		.canSelectTarget = {{ObjectId(8), false, -2}},
		.canUseConsumable = {{.id = ObjectId(10), .requiresATarget = true}},
		.canEndTurn = true};
	const StartMatchPlayerValues first = {HeroId{1}, ObjectId(0), {CosmeticId{9}}, {{VariableId{2}, 40}}};

	// Spaces in the hex are for the reader. Weights are floats, so 1 is 0000803F. The camera shake
	// travels as ten-thousandths in whole numbers: 0.25 becomes 2500, or C4090000, and 0.00005
	// becomes 0.
	const std::pair<SimEventPtr, const char*> cases[] = {
		{MakeSimEvent(UpdateActionsEvent{}), "00 00 0000 000000000000 00000000"},
		{MakeSimEvent(UpdateActionsEvent{1, actions}),
			"00 01 0100  01 0900 01000001 01 0300 0000803F  01 0400 02 0500 0600 00000040  01 0100 0300 0100 00 00000000"
			"01 0700 01 00000000  01 0800 00 000000C0  01 0A00 0001 00 00000000  00000100"},
		{MakeSimEvent(StartMatchEvent{{first, {HeroId{2}, ObjectId(1)}}, 6, 1, true, false, {{-1}, {3, CardId{63}, 2}}}),
			"01 0100 0000 0100 0900 0100 0200 28000000  0200 0100 0000 0000  06000000 01000000 01 00"
			"0200 FFFF00000000 03003F000200"},
		{MakeSimEvent(EndMatchEvent{EndMatchWinner::Draw, adventure, true, false, true}),
			"06 02 03 05 0201 07000000 0172 010001"},
		{MakeSimEvent(EndMatchRewardsEvent{1, EndMatchWinner::Player1, GameInfo::Training, {150, 40}}),
			"07 01 02 03 0000 00000000 00 96000000 28000000"},
		{MakeSimEvent(LoadMatchEvent{true, -1, {{4}}}), "43 01 FFFF 0100 040000000000"},
		{MakeSimEvent(CameraShakeEvent::Of(0.25f, 0.00005f)), "63 C4090000 00000000"},
		{MakeSimEvent(PlayerPlayCardEvent{.cardObjectId = ObjectId(2), .chargesRemaining = -1}), "16 00 0200 00000000 FF 00"},
	};
	for (const auto& [event, hex] : cases) {
		EXPECT_EQ(Written(event), FromHex(hex)) << ToString(*event);
		// Reading is checked by writing the result again, so a value lost on the way in shows as
		// different bytes.
		EXPECT_EQ(Written(ReadWhole(FromHex(hex))), FromHex(hex)) << hex;
	}
}

TEST(SimEvents, RecipientAndUrgencyDoNotTravel)
{
	using Routing = std::pair<int, bool>;
	// Pairs of recipient and urgency, as made and as read back. UpdateActions finds its recipient
	// again because its player number travels. That of the rewards does not, so it reads back as
	// 0. The hover is urgent by its kind, while an emote's flag is lost.
	const std::tuple<SimEventPtr, Routing, Routing> cases[] = {
		{MakeSimEvent(StartTurnEvent{.playerNumber = 1}), {-1, false}, {-1, false}},
		{MakeSimEvent(UpdateActionsEvent{.playerNumber = 1}), {1, false}, {1, false}},
		{MakeSimEvent(EndMatchRewardsEvent{.playerNumber = 1}), {1, false}, {0, false}},
		{MakeSimEvent(AddCardToOpponentHandEvent{.playerNumber = 0, .sendtoPlayerId = 1}), {1, false}, {0, false}},
		{MakeSimEvent(HoveredOverCardEvent{.sendToIndex = 1}), {1, true}, {0, true}},
		{MakeSimEvent(PlayEmoteEvent{.isCritical = true}), {-1, true}, {-1, false}},
	};
	for (const auto& [event, made, readBack] : cases) {
		const SimEventPtr read = ReadWhole(Written(event));
		EXPECT_EQ(Routing(event->SendToPlayerId(), event->IsCritical()), made) << ToString(*event);
		EXPECT_EQ(Routing(read->SendToPlayerId(), read->IsCritical()), readBack) << ToString(*event);
	}
}

TEST(SimEvents, HostileRecordsAreRefused)
{
	// Types are numbered from 0 without gaps, so their count is the first number that is not a
	// type, also after more are added.
	const size_t next = EnumValues<SimEventType>().size();
	// FFFFFF7F claims 2147483647 elements with two bytes left, and FFFFFFFF claims -1. In the
	// record 66 the length is packed in seven-bit groups and again comes to 2147483647, with one
	// byte behind it. Such claims must end in a BinaryError, whatever size they name.
	const std::pair<std::string, std::string> cases[] = {
		{fmt::format("{:02X}", next), fmt::format("SimEventType '{}' not recognized!", next)},
		{"FF", "SimEventType '255' not recognized!"},
		{"29 07 0100", "7 is not between 0 and 1"},
		{"3E 00 0100 C8", "200 is not between 0 and 4"},
		{"1E 00 0100 01000000 08000000 0000", "8 is not between 0 and 7"},
		{"06 03 02 00 0000 00000000 00 000000", "3 is not between 0 and 2"},
		{"06 00 0A 00 0000 00000000 00 000000", "10 doesn't match any valid GameType!"},
		{"46 00 0100 FFFFFF7F 0100", "ends before"},
		{"46 00 0100 FFFFFFFF", "-1 elements"},
		{"66 FFFFFFFF07 41", "ends before"},
		{"55 0100", "ends before"},
	};
	for (const auto& [hex, error] : cases)
		EXPECT_THAT([hex = hex] { ReadWhole(FromHex(hex)); }, ThrowsMessage<BinaryError>(testing::HasSubstr(error))) << hex;
}

TEST(SimEvents, ANumberThatDoesNotFitIsNotWrittenWrong)
{
	// 300 is 0x012C and fits into two bytes; 40000 is above 32767. Cutting it down would send
	// another turn number, so writing throws.
	EXPECT_EQ(Written(MakeSimEvent(StartTurnEvent{0, 300})), FromHex("02 00 2C01"));
	EXPECT_THAT([] { Written(MakeSimEvent(StartTurnEvent{0, 40'000})); },
		ThrowsMessage<std::out_of_range>("40000 is larger than short.MaxValue!"));
	EXPECT_THAT([] { Written(MakeSimEvent(WaitingForMapConfirmationEvent{.mapId = -32'769})); },
		ThrowsMessage<std::out_of_range>("-32769 is smaller than short.MinValue!"));
	// The count of this list is a single byte, in which 256 would turn into 0 and leave the
	// entries behind it to be misread.
	EXPECT_THAT([] { Written(MakeSimEvent(UpdateActionsEvent{0, {.canSelectTarget = std::vector<SelectTarget>(256)}})); },
		ThrowsMessage<std::out_of_range>("256 is larger than byte.MaxValue!"));
}

TEST(SimEvents, ARecordKnowsItsKindAndItsText)
{
	const SimEventPtr event = MakeSimEvent(DiedEvent{.playerNumber = 1, .id = ObjectId(12)});
	// Asking for another kind gives null, not an exception.
	EXPECT_EQ(event->As<DiedEvent>()->id, ObjectId(12));
	EXPECT_EQ(event->As<RemovedEvent>(), nullptr);
	EXPECT_EQ(ToString(*event), R"(Died {"playerNumber":1,"id":12})");
	EXPECT_EQ(ToString(*MakeSimEvent(PingEndTurnEvent{})), "PingEndTurn {}");
}
