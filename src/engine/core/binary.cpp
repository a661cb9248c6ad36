/*
 * Writes and reads length-prefixed strings and raw bytes, with the bounds checks that the number
 * templates in the header also go through.
 */
#include "engine/core/binary.h"

#include <fmt/core.h>

EndOfData::EndOfData(size_t sizeNeeded)
	: BinaryError(fmt::format("The data ends before byte {}", sizeNeeded)), sizeNeeded(sizeNeeded)
{}

void BinaryWriter::WriteString(std::string_view text)
{
	size_t length = text.size();
	// The lowest seven bits go first, and the high bit says that more follow: 300 is written as
	// 0xAC 0x02.
	for (; length >= 0x80; length >>= 7)
		Write<uint8_t>(length | 0x80);
	Write<uint8_t>(length);
	WriteBytes({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

void BinaryWriter::WriteBytes(std::span<const uint8_t> more)
{
	if (bytes.size() + more.size() > capacity)
		throw BinaryError(fmt::format("The data does not fit into {} bytes", capacity));
	bytes.insert(bytes.end(), more.begin(), more.end());
}

std::string BinaryReader::ReadString()
{
	constexpr int kMostLengthBytes = 5;
	size_t length = 0;
	for (int index = 0; index < kMostLengthBytes; ++index) {
		const auto group = Read<uint8_t>();
		length |= size_t(group & 0x7F) << (7 * index);
		if (group < 0x80) {
			const auto text = ReadBytes(length);
			return {text.begin(), text.end()};
		}
	}
	throw BinaryError("The length of a string has more than five bytes");
}

std::span<const uint8_t> BinaryReader::ReadBytes(size_t count)
{
	Require(count);
	position += count;
	return bytes.subspan(position - count, count);
}

void BinaryReader::Require(size_t count) const
{
	// The error counts from the start of the data: at position 10 of 12 bytes, asking for 4
	// reports 14.
	if (count > Remaining())
		throw EndOfData(position + count);
}
