#include "vessa/transfer/authority.h"

#include "vessa/utils/hash.h"

#include <fmt/core.h>

namespace Vessa {

std::string Authority::NonceOf(uint64_t random)
{
	return fmt::format("{:020}", random).substr(1);
}

std::string Authority::Generate64BitNonce()
{
	return NonceOf(BinaryReader(Crypto::RandomBytes(sizeof(uint64_t))).Read<uint64_t>());
}

Payload Authority::Authorise(const std::string& data, const std::string& nonce) const
{
	const std::string& token = session->Token();
	return {.data = data,
		.auth = {.session = token.empty() ? MaybeText() : token, .appID = appID, .skuID = skuID, .deviceID = noVessaID},
		.sig = Hash::HexMD5(token + skuSignature + data + nonce),
		.nonce = nonce};
}

bool Authority::Validate(const Response& response) const
{
	return response.data && Hash::HexHmacSha1(skuSignature, *response.data) == response.sig;
}

} // namespace Vessa
