#include "engine/system/crypto.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

namespace {

void Require(bool succeeded, const char* operation)
{
	if (!succeeded)
		throw std::runtime_error(fmt::format("OpenSSL could not provide {}", operation));
}

} // namespace

Bytes Crypto::Md5(std::span<const uint8_t> data)
{
	Bytes digest(EVP_MD_get_size(EVP_md5()));
	Require(EVP_Digest(data.data(), data.size(), digest.data(), nullptr, EVP_md5(), nullptr), "MD5");
	return digest;
}

Bytes Crypto::HmacSha1(std::span<const uint8_t> key, std::span<const uint8_t> data)
{
	Bytes digest(EVP_MD_get_size(EVP_sha1()));

	// To OpenSSL a null key means "the one before", not an empty one.
	const void* keyStart = key.empty() ? digest.data() : key.data();
	Require(HMAC(EVP_sha1(), keyStart, key.size(), data.data(), data.size(), digest.data(), nullptr), "HMAC-SHA1");
	return digest;
}

Bytes Crypto::RandomBytes(size_t count)
{
	Bytes bytes(count);
	Require(RAND_bytes(bytes.data(), count) == 1, "random bytes");
	return bytes;
}

std::string ToHex(std::span<const uint8_t> bytes)
{
	return fmt::format("{:02x}", fmt::join(bytes, ""));
}

std::string ToBase64(std::span<const uint8_t> bytes)
{
	Bytes text((bytes.size() + 2) / 3 * 4 + 1);
	text.resize(EVP_EncodeBlock(text.data(), bytes.data(), bytes.size()));
	return std::string(AsText(text));
}

std::optional<Bytes> FromBase64(std::string_view text)
{
	std::string packed(text);
	std::erase_if(packed, [](unsigned char letter) { return std::isspace(letter); });

	// OpenSSL reads padding as zeros wherever it stands, and passes over hyphens at the end.
	const size_t letters = std::min(packed.find_first_of("=-"), packed.size());
	const size_t padding = packed.size() - letters;
	if (packed.size() % 4 != 0 || padding > 2 || packed.find_first_not_of('=', letters) != packed.npos)
		return std::nullopt;

	Bytes bytes(packed.size() / 4 * 3);
	if (EVP_DecodeBlock(bytes.data(), AsBytes(packed).data(), packed.size()) < 0)
		return std::nullopt;
	bytes.resize(bytes.size() - padding);
	return bytes;
}
