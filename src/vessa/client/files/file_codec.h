#pragma once

#include "vessa/client/files/file_format.h"
#include "vessa/client/files/password_generator.h"

// The content of a save file, which is also all that the cloud holds: a byte-order mark and the JSON, as a zlib stream. With a
// password, that is encrypted with AES and preceded by the password's version (8 bytes, left out for version 0) and a salt (24).
namespace Vessa::Client::FileCodec {

Bytes Encode(std::string_view json, const Passwords& passwords);

// Gives the JSON only when the whole stream and its checksum are sound; throws DamagedCopy otherwise. A password version from a
// later build is no damage, but a LaterPasswordException.
std::string Decode(std::span<const uint8_t> content, const Passwords& passwords);

} // namespace Vessa::Client::FileCodec
