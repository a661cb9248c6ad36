/*
 * Loads a sound file whole and works out its length in seconds from its headers, without decoding
 * any audio. The first four bytes choose between WAV and Ogg, and a file whose length cannot be
 * found is refused with a SoundError.
 */
#include "engine/sound/audio_clip.h"

#include "engine/core/paths.h"

#include <algorithm>
#include <optional>

namespace {

// Zero beyond the end.
uint64_t LittleEndian(std::string_view bytes, size_t offset, size_t width)
{
	if (offset + width > bytes.size())
		return 0;
	uint64_t value = 0;
	// Starts at the highest byte: 44 AC in hexadecimal becomes AC44, which is 44100.
	for (size_t i = width; i-- > 0;)
		value = value << 8 | uint8_t(bytes[offset + i]);
	return value;
}

std::optional<double> LengthOfWav(std::string_view bytes)
{
	constexpr size_t kFirstChunk = 12, kChunkHeader = 8, kBytesPerSecondInFormat = 8;
	uint64_t bytesPerSecond = 0;
	for (size_t at = kFirstChunk; at + kChunkHeader <= bytes.size();) {
		// The view ends where the file does, so a data chunk that claims more than is there counts
		// only the bytes present.
		const std::string_view body = bytes.substr(at + kChunkHeader, LittleEndian(bytes, at + 4, 4));
		if (bytes.substr(at, 4) == "fmt ")
			bytesPerSecond = LittleEndian(body, kBytesPerSecondInFormat, 4);
		else if (bytes.substr(at, 4) == "data" && bytesPerSecond > 0)
			return double(body.size()) / double(bytesPerSecond);
		// Chunks start at even offsets: a body of 5 bytes advances by 8 + 5 + 1 = 14.
		at += kChunkHeader + body.size() + body.size() % 2;
	}
	return std::nullopt;
}

// The first packet gives the rate, and the last page says how many samples have passed by its end.
std::optional<double> LengthOfOgg(std::string_view bytes)
{
	constexpr size_t kRateInHeader = 12, kPositionInPage = 6;
	const size_t header = bytes.find("\x01vorbis");
	const uint64_t rate = header == bytes.npos ? 0 : LittleEndian(bytes, header + kRateInHeader, 4);
	if (rate == 0)
		return std::nullopt;
	// A last position of 441000 samples at a rate of 44100 gives 10 seconds.
	return double(LittleEndian(bytes, bytes.rfind("OggS") + kPositionInPage, 8)) / double(rate);
}

float LengthOf(const std::string& name, std::string_view bytes)
{
	std::optional<double> length;
	if (bytes.starts_with("RIFF"))
		length = LengthOfWav(bytes);
	else if (bytes.starts_with("OggS"))
		length = LengthOfOgg(bytes);
	if (!length)
		throw SoundError(name + " is neither WAV nor Ogg Vorbis");
	return float(*length);
}

} // namespace

std::shared_ptr<AudioClip> AudioClip::Load(const std::string& path)
{
	return std::make_shared<AudioClip>(path, ReadWholeFile(ContentPath(path)));
}

// The length reads the members, as the parameters have been moved from. Members are initialized in
// the order of their declaration, so name and bytes must be declared before length.
AudioClip::AudioClip(std::string name, std::string bytes)
	: name(std::move(name)), bytes(std::move(bytes)), length(LengthOf(this->name, this->bytes))
{}
