/*
 * Wraps OpenSSL's digests, key derivation, AES, random numbers and Base64 in functions that return
 * buffers of their own. A failure of the library passes through Require and becomes an exception,
 * whereas input that may simply be wrong, such as bad padding or malformed Base64, comes back as
 * an empty optional. EncryptAes and DecryptAes both lead to RunAes, which makes a fresh context
 * for each call, so nothing carries over between calls.
 */
#include "engine/system/crypto.h"

#include "engine/system/aes.h"

#include <fmt/ranges.h>
#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <algorithm>

namespace {

void Require(bool succeeded, const char* operation)
{
	if (!succeeded)
		throw std::runtime_error(fmt::format("OpenSSL could not provide {}", operation));
}

} // namespace

std::optional<Bytes> Crypto::RunAes(
	std::span<const uint8_t> key, std::span<const uint8_t> iv, std::span<const uint8_t> input, Direction direction)
{
	// Any length but 32 picks AES-128 here, and the check below then turns away a key that is not
	// 16 bytes.
	const EVP_CIPHER* cipher = key.size() == 32 ? EVP_aes_256_cbc() : EVP_aes_128_cbc();
	if (std::ssize(key) != EVP_CIPHER_get_key_length(cipher) || std::ssize(iv) != EVP_CIPHER_get_iv_length(cipher))
		throw std::invalid_argument("AES needs a key of 16 or 32 bytes and a vector of 16");

	const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
	Require(context && EVP_CipherInit(context.get(), cipher, key.data(), iv.data(), direction == Direction::Encrypt), "AES");

	// Padding adds 1 to 16 bytes: 15 bytes encrypt to 16, and 16 to 32. The extra room covers
	// that.
	Bytes output(input.size() + EVP_MAX_BLOCK_LENGTH);
	int most = 0, rest = 0;
	// The final step writes behind what the update wrote. When decrypting, it is the one that
	// checks the padding.
	if (!EVP_CipherUpdate(context.get(), output.data(), &most, input.data(), input.size()) ||
		!EVP_CipherFinal(context.get(), output.data() + most, &rest)) {
		// Left in the queue, the error would be blamed on the next HTTPS request.
		ERR_clear_error();
		return std::nullopt;
	}
	output.resize(most + rest);
	return output;
}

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

Bytes Crypto::Pbkdf2Sha1(std::string_view password, std::span<const uint8_t> salt, int iterations, size_t length)
{
	Bytes derived(length);
	Require(
		PKCS5_PBKDF2_HMAC_SHA1(password.data(), password.size(), salt.data(), salt.size(), iterations, length, derived.data()),
		"PBKDF2");
	return derived;
}

Bytes Crypto::EncryptAes(const AesKey& key, std::span<const uint8_t> plain)
{
	auto cipher = RunAes(key.key, key.iv, plain, Direction::Encrypt);
	// Encrypting has no padding to reject, so an empty result can only be a failure of the
	// library.
	Require(cipher.has_value(), "AES");
	return std::move(*cipher);
}

std::optional<Bytes> Crypto::DecryptAes(const AesKey& key, std::span<const uint8_t> cipher)
{
	return RunAes(key.key, key.iv, cipher, Direction::Decrypt);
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
	// Each group of up to three bytes becomes four letters, and EVP_EncodeBlock adds a null: 4
	// bytes need 8 + 1. Its result does not count the null, so the resize cuts that off.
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
	// Whatever follows the first "=" or "-" must be at most two "=" signs, so "QQ=A" and "QQ--"
	// are refused.
	if (packed.size() % 4 != 0 || padding > 2 || packed.find_first_not_of('=', letters) != packed.npos)
		return std::nullopt;

	Bytes bytes(packed.size() / 4 * 3);
	if (EVP_DecodeBlock(bytes.data(), AsBytes(packed).data(), packed.size()) < 0)
		return std::nullopt;
	// The decoder counts padding as bytes: "QQ==" yields 3, of which 2 are dropped.
	bytes.resize(bytes.size() - padding);
	return bytes;
}
