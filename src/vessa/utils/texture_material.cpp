#include "vessa/utils/texture_material.h"

#include "vessa/deployment.h"

#include <fmt/core.h>

namespace Vessa::TextureMaterial {
namespace {

constexpr std::string_view kLabel = "RIZUVO";
constexpr size_t kCrcLength = 8;
constexpr size_t kHeaderLength = kLabel.size() + kCrcLength;
constexpr auto kPolynomial = static_cast<int32_t>(0xEDB88320);

// Not the usual CRC-32, so zlib's will not do: the inner shift copies the sign, and nothing is inverted.
std::string GetHexCrc(std::string_view content)
{
	uint32_t crc = 0;
	for (const uint8_t byte : content) {
		int32_t working = (crc & 0xFF) ^ byte;
		for (int bit = 0; bit < 8; ++bit)
			working = (working >> 1) ^ (working & 1 ? kPolynomial : 0);
		crc = (crc >> 8) ^ working;
	}
	return fmt::format("{:08x}", crc);
}

std::string Shifted(std::string_view content, int direction)
{
	const auto [baseOffset, period] = Deployment::Current().scrambler;
	std::string shifted(content);
	for (size_t at = 0; at < shifted.size(); ++at)
		shifted[at] = static_cast<char>(shifted[at] + direction * (baseOffset + static_cast<int>(at % period)));
	return shifted;
}

} // namespace

std::string change(std::string_view plain)
{
	return std::string(kLabel) + GetHexCrc(plain) + Shifted(plain, +1);
}

std::string Change(std::string_view scrambled, bool check)
{
	if (scrambled.size() < kHeaderLength || (check && !scrambled.starts_with(kLabel)))
		throw ScrambleError(fmt::format("invalid input - header is not \"{}\"", kLabel));

	std::string content = Shifted(scrambled.substr(kHeaderLength), -1);
	const std::string_view claimed = scrambled.substr(kLabel.size(), kCrcLength);
	if (check && GetHexCrc(content) != claimed)
		throw ScrambleError(fmt::format("bad CRC - expected {}, claimed: {}", GetHexCrc(content), claimed));
	return content;
}

std::string Plain(std::string_view bytes)
{
	return MayChange(bytes) ? Change(bytes) : std::string(bytes);
}

bool MayChange(std::string_view bytes)
{
	return bytes.size() > kLabel.size() && bytes.starts_with(kLabel);
}

} // namespace Vessa::TextureMaterial
