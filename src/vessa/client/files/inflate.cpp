/*
 * Unpacks a zlib or raw deflate stream into text, block by block, and gives nothing unless the
 * stream came to its proper end before the size limit stopped it.
 */
#include "vessa/client/files/inflate.h"

#define ZLIB_CONST
#include <zlib.h>

#include <memory>
#include <stdexcept>

namespace Vessa::Client {

// A small stream can unfold to fill the memory. No save comes near this.
constexpr size_t kLargestInflated = 256 << 20;

std::optional<std::string> Inflate(std::span<const uint8_t> packed, Packing packing)
{
	z_stream stream = {.next_in = packed.data(), .avail_in = static_cast<uInt>(packed.size())};
	if (inflateInit2(&stream, packing == Packing::Raw ? -MAX_WBITS : MAX_WBITS) != Z_OK)
		throw std::runtime_error("zlib could not start to decompress");
	const std::unique_ptr<z_stream, int (*)(z_stream*)> ending(&stream, inflateEnd);

	std::string text;
	int state = Z_OK;
	// Each round adds up to 16 KiB. Input that was cut short ends in Z_BUF_ERROR, and reaching the
	// limit leaves Z_OK, so neither passes the test for Z_STREAM_END below.
	while (state == Z_OK && text.size() < kLargestInflated) {
		uint8_t block[1 << 14];
		stream.next_out = block;
		stream.avail_out = sizeof block;
		state = inflate(&stream, Z_NO_FLUSH);
		text += AsText({block, stream.next_out});
	}
	return state == Z_STREAM_END ? std::optional(std::move(text)) : std::nullopt;
}

} // namespace Vessa::Client
