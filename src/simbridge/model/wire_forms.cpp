/*
 * Narrows integers with a range check and builds field entries that hold numbers to their range in
 * a match's binary form. Checked does the narrowing for ToShort and ToByte, and through ToShort
 * also for what CheckedInt16Form writes.
 */
#include "simbridge/model/wire_forms.h"

#include <fmt/core.h>

namespace {

constexpr int kLastMonkeySlot = 4;
constexpr int kLastTrackPosition = 7;

template <class Narrow>
Narrow Checked(int value, std::string_view typeName)
{
	// Both limits are compared as int, before any bits are lost: for a byte, 256 is above 255 and
	// -1 is below 0, so both throw.
	if (value > std::numeric_limits<Narrow>::max())
		throw std::out_of_range(fmt::format("{} is larger than {}.MaxValue!", value, typeName));
	if (value < std::numeric_limits<Narrow>::min())
		throw std::out_of_range(fmt::format("{} is smaller than {}.MinValue!", value, typeName));
	return static_cast<Narrow>(value);
}

struct CheckedInt16Form final : BinaryFormOf<int> {
	void ReadBinary(void* value, BinaryReader& reader, const FieldOptions&) const override
	{
		// Every 16-bit value fits an int, so only writing needs the check.
		ValueTypes::As<int>(value) = reader.Read<int16_t>();
	}
	void WriteBinary(const void* value, BinaryWriter& writer, const FieldOptions&) const override
	{
		writer.Write<int16_t>(SerializingExtensions::ToShort(ValueTypes::As<int>(value)));
	}
};

} // namespace

int16_t SerializingExtensions::ToShort(int value)
{
	return Checked<int16_t>(value, "short");
}

uint8_t SerializingExtensions::ToByte(int value)
{
	return Checked<uint8_t>(value, "byte");
}

FieldRef AsPlayer(const int& playerNumber)
{
	return AsByte(Within(0, 1, playerNumber));
}

FieldRef AsMonkeySlot(const int& slot)
{
	return Within(0, kLastMonkeySlot, slot);
}

FieldRef AsTrackPosition(const int& position)
{
	return Within(0, kLastTrackPosition, position);
}

FieldRef AsCheckedInt16(const int& value)
{
	return InForm<CheckedInt16Form>(value);
}
