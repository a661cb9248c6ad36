#pragma once

#include "engine/system/crypto.h"

// The digests of texts as the services write them, in lower-case hexadecimal.
namespace Vessa::Hash {

inline std::string HexMD5(std::string_view input)
{
	return ToHex(Crypto::Md5(AsBytes(input)));
}

inline std::string HexHmacSha1(std::string_view key, std::string_view input)
{
	return ToHex(Crypto::HmacSha1(AsBytes(key), AsBytes(input)));
}

} // namespace Vessa::Hash
