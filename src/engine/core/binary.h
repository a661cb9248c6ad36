#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <limits>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

static_assert(std::endian::native == std::endian::little, "Binary forms copy numbers as they lie in memory");

using Bytes = std::vector<uint8_t>;

// Bytes that cannot be read, or a value that cannot be written.
struct BinaryError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// The bytes ended too early. More of them might still make a whole value.
struct EndOfData : BinaryError {
	explicit EndOfData(size_t sizeNeeded);

	// The least number of bytes, counted from the reader's start, that the value needs.
	size_t sizeNeeded;
};

// Appends little-endian values to a buffer, up to a capacity.
class BinaryWriter {
public:
	explicit BinaryWriter(size_t capacity = std::numeric_limits<size_t>::max()) : capacity(capacity) {}

	// The width is that of the type named: Write<int16_t>(count).
	template <class Number>
		requires std::is_arithmetic_v<Number>
	void Write(std::type_identity_t<Number> value)
	{
		WriteBytes({reinterpret_cast<const uint8_t*>(&value), sizeof value});
	}

	// The length in groups of seven bits, then the UTF-8 bytes.
	void WriteString(std::string_view text);
	void WriteBytes(std::span<const uint8_t> more);

	Bytes bytes;

private:
	size_t capacity;
};

// Reads little-endian values from bytes that it does not own, and never past their end.
class BinaryReader {
public:
	explicit BinaryReader(std::span<const uint8_t> bytes) : bytes(bytes) {}

	template <class Number>
		requires std::is_arithmetic_v<Number>
	Number Read()
	{
		if constexpr (std::is_same_v<Number, bool>) {
			return Read<uint8_t>() != 0;
		} else {
			Number value;
			std::memcpy(&value, ReadBytes(sizeof value).data(), sizeof value);
			return value;
		}
	}

	std::string ReadString();
	std::span<const uint8_t> ReadBytes(size_t count);

	// Throws EndOfData unless this many bytes are left. Ask before allocating for a count that was read.
	void Require(size_t count) const;

	size_t Position() const { return position; }
	size_t Remaining() const { return bytes.size() - position; }

private:
	std::span<const uint8_t> bytes;
	size_t position = 0;
};
