#pragma once

#include "engine/system/byte_text.h"

#include <optional>

namespace Vessa::Client {

// With zlib's header and checksum, or the bare data.
enum class Packing { Zlib, Raw };

// Nothing for data that is damaged, or that would fill the memory.
std::optional<std::string> Inflate(std::span<const uint8_t> packed, Packing packing);

} // namespace Vessa::Client
