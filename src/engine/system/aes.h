#pragma once

#include "engine/system/byte_text.h"

#include <optional>

namespace Crypto {

enum class Direction { Decrypt, Encrypt };

// AES in CBC mode with PKCS#7 padding, under a key of 16 or 32 bytes and a vector of 16; other lengths are a
// std::invalid_argument. Decrypting gives nothing when the padding is wrong.
std::optional<Bytes> RunAes(
	std::span<const uint8_t> key, std::span<const uint8_t> iv, std::span<const uint8_t> input, Direction direction);

} // namespace Crypto
