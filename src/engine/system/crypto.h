#pragma once

#include "engine/system/byte_text.h"

#include <optional>

// The digests that the services ask for. A failure of the library throws std::runtime_error.
namespace Crypto {

Bytes Md5(std::span<const uint8_t> data);
Bytes HmacSha1(std::span<const uint8_t> key, std::span<const uint8_t> data);

// Fit for keys and identifiers; no seed repeats them.
Bytes RandomBytes(size_t count);

} // namespace Crypto

// In lower case.
std::string ToHex(std::span<const uint8_t> bytes);

// The standard alphabet, with padding and without line breaks. Reading ignores white space.
std::string ToBase64(std::span<const uint8_t> bytes);
std::optional<Bytes> FromBase64(std::string_view text);
