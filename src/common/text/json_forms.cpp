/*
 * Reads and writes the time types as JSON and binary fields. One template serves them all, given a
 * function that parses the JSON and one that prints it; the binary form is a 64-bit number of
 * ticks for each. Every form is a static made at the first request, so the reference handed out
 * stays valid.
 */
#include "common/text/json_forms.h"

#include "common/basics/strings.h"
#include "common/text/time_text.h"
#include "engine/core/json.h"

namespace {

using std::chrono::milliseconds;

// Both types of time are one number of ticks, and differ only in their JSON.
template <class Time>
class TimeForm final : public ValueType {
public:
	using Parser = std::optional<Time> (*)(const Json&);
	using Printer = Json (*)(Time);

	// In what we author, a form that could be taken for another time is a mistake.
	enum class Authored { AsAnywhere, OnlyAsPrinted };

	TimeForm(const char* description, Parser parse, Printer print, Authored authored = Authored::AsAnywhere)
		: description(description), parse(parse), print(print), authored(authored)
	{}

	// The value may also be a StringDate or a UnixMillisecondsDate, which is handled as its
	// DateTime base. This works because they add no fields or virtual functions to it.
	void ReadJson(void* value, const Json& json, JsonReader& reader) const override
	{
		const auto time = parse(json);
		const bool isAnyForm = authored == Authored::AsAnywhere || reader.mode == JsonReader::Mode::Lenient;
		// Printing the parsed time again shows whether the JSON had the exact form. With
		// OnlyAsPrinted, the day "2024-3-5" prints as "2024-03-05" and so fails unless the reader
		// is lenient. On failure the value is left as it was.
		if (time && (isAnyForm || print(*time) == json))
			*static_cast<Time*>(value) = *time;
		else
			reader.Fail(json.dump() + " is no " + description);
	}

	void WriteJson(const void* value, Json& json, JsonWriter&) const override { json = print(*static_cast<const Time*>(value)); }

	void ReadBinary(void* value, BinaryReader& reader, const FieldOptions&) const override
	{
		*static_cast<Time*>(value) = Time{reader.Read<int64_t>()};
	}

	void WriteBinary(const void* value, BinaryWriter& writer, const FieldOptions&) const override
	{
		writer.Write<int64_t>(std::bit_cast<int64_t>(*static_cast<const Time*>(value)));
	}

private:
	// Only the pointer is kept, so the text must outlive the form; the forms below pass literals.
	const char* description;
	Parser parse;
	Printer print;
	Authored authored;
};

std::string TextOf(const Json& json)
{
	// A string comes without its quotes and anything else as its JSON text, so a number reads the
	// same with or without quotes.
	return json.is_string() ? json.get<std::string>() : json.dump();
}

// Anything that is not three parts with dashes between them counts as the first day of 1970.
std::optional<DateTime> ParseDay(const Json& json)
{
	if (json.is_null() || json.is_structured())
		return std::nullopt;
	const auto parts = Strings::Split(TextOf(json), '-');
	if (parts.size() != 3)
		return DateTime::FromUnixTime(0s);
	// A part that is no number counts as 0.
	const auto number = [&](int index) { return Strings::Parse<int>(parts[index]).value_or(0); };
	return DateOf(number(0), number(1), number(2));
}

std::optional<DateTime> ParseUnixMilliseconds(const Json& json)
{
	// The range runs from the default DateTime up to, but not including, the year 10000. It is
	// checked in milliseconds, so that a huge count is turned away before it is converted to a
	// DateTime.
	constexpr milliseconds kFirst = floor<milliseconds>(DateTime().UnixTime());
	constexpr milliseconds kEnd = floor<milliseconds>(DateTime::FromDate(std::chrono::year(10000) / 1 / 1).UnixTime());

	const auto count = Strings::Parse<int64_t>(TextOf(json));
	if (!count || milliseconds(*count) < kFirst || milliseconds(*count) >= kEnd)
		return std::nullopt;
	return DateTime::FromUnixTime(milliseconds(*count));
}

} // namespace

template <>
const ValueType& ValueTypeOf<DateTime>()
{
	static const TimeForm<DateTime> form(
		"date and time", [](const Json& json) { return ParseIsoDate(TextOf(json)); },
		[](DateTime time) { return Json(FormatDate(time, "yyyy-MM-ddTHH:mm:ss.FFFFFFFZ")); });
	return form;
}

template <>
const ValueType& ValueTypeOf<TimeSpan>()
{
	// Only strings are parsed, so a bare number fails in lenient mode too.
	static const TimeForm<TimeSpan> form(
		"length of time, such as \"1.02:30:00\"",
		[](const Json& json) { return json.is_string() ? ParseTimeSpan(TextOf(json)) : std::nullopt; },
		[](TimeSpan span) { return Json(FormatTimeSpan(span)); }, TimeForm<TimeSpan>::Authored::OnlyAsPrinted);
	return form;
}

const ValueType& StringDate::FieldType()
{
	// Outside lenient mode the comparison with the printed form also catches ParseDay's fallback:
	// "soon" would print as "1970-01-01".
	static const TimeForm<DateTime> StringDateConverter(
		"date, such as \"2024-03-05\"", ParseDay, [](DateTime time) { return Json(FormatDate(time, "yyyy-MM-dd")); },
		TimeForm<DateTime>::Authored::OnlyAsPrinted);
	return StringDateConverter;
}

const ValueType& UnixMillisecondsDate::FieldType()
{
	// Rounding down goes to the earlier time before 1970 too: half a millisecond before it gives
	// -1, not 0.
	static const TimeForm<DateTime> form("time in milliseconds since 1970", ParseUnixMilliseconds,
		[](DateTime time) { return Json(floor<milliseconds>(time.UnixTime()).count()); });
	return form;
}
