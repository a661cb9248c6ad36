/*
 * Builds the user agent name and the MD5 signatures that requests carry.
 */
#include "analytics/network_utilities.h"

#include "common/text/unicode.h"
#include "engine/system/crypto.h"

#include <fmt/core.h>

namespace NetworkUtilities {

std::string MakeVessaUserAgentName(std::string_view gameName, std::string_view platform, std::string_view appVersion)
{
	return fmt::format("{}-{}-{}", gameName, platform, appVersion);
}

std::string Signature(std::string_view salt, std::string_view body)
{
	// Uses the overload for bytes, so characters outside ASCII are hashed as they are and not as
	// question marks.
	return md5(AsBytes(std::string(salt).append(body)));
}

std::string md5(std::span<const uint8_t> buffer)
{
	return ToHex(Crypto::Md5(buffer));
}

std::string md5(std::string_view str)
{
	Bytes ascii;
	// Goes by characters, not bytes: "é" takes two bytes in UTF-8 but gives one question mark.
	for (const char32_t character : Unicode::Decode(str))
		ascii.push_back(character < 128 ? character : '?');
	return md5(ascii);
}

} // namespace NetworkUtilities
