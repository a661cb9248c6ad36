#pragma once

#include "engine/system/byte_text.h"

#include <array>
#include <optional>

// The digests and the cipher that the services ask for. A failure of the library throws std::runtime_error.
namespace Crypto {

Bytes Md5(std::span<const uint8_t> data);
Bytes HmacSha1(std::span<const uint8_t> key, std::span<const uint8_t> data);

Bytes Pbkdf2Sha1(std::string_view password, std::span<const uint8_t> salt, int iterations, size_t length);

// AES-128 in CBC mode with PKCS#7 padding. Decrypting gives nothing when the padding is wrong.
struct AesKey {
	std::array<uint8_t, 16> key;
	std::array<uint8_t, 16> iv;
};
Bytes EncryptAes(const AesKey& key, std::span<const uint8_t> plain);
std::optional<Bytes> DecryptAes(const AesKey& key, std::span<const uint8_t> cipher);

// Fit for keys and identifiers; no seed repeats them.
Bytes RandomBytes(size_t count);

} // namespace Crypto

// In lower case.
std::string ToHex(std::span<const uint8_t> bytes);

// The standard alphabet, with padding and without line breaks. Reading ignores white space.
std::string ToBase64(std::span<const uint8_t> bytes);
std::optional<Bytes> FromBase64(std::string_view text);
