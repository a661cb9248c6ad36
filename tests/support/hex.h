/*
 * Converts hex text to bytes, and values to their serialized bytes and back.
 */
#pragma once

#include "engine/core/fields.h"

#include <cctype>
#include <utility>

// "0C00 FF" gives three bytes; blanks are only for the reader.
inline Bytes FromHex(std::string_view text)
{
	Bytes bytes;
	std::string digits;
	for (const char digit : text) {
		// Other characters are skipped even inside a pair, so "0 C" gives 12.
		if (std::isxdigit(digit))
			digits += digit;
		// The exchange empties digits for the next pair.
		if (digits.size() == 2)
			bytes.push_back(std::stoi(std::exchange(digits, {}), nullptr, 16));
	}
	return bytes;
}

template <class T>
Bytes BytesOf(const T& value)
{
	BinaryWriter writer;
	WriteValue(writer, value);
	return writer.bytes;
}

template <class T>
T FromBytes(const Bytes& bytes)
{
	BinaryReader reader(bytes);
	return ReadValue<T>(reader);
}
