/*
 * Turns JSON into the stored bytes of a save and back. Encode compresses and then, given
 * passwords, encrypts; Decode goes the other way. The helpers return nothing for bytes that they
 * cannot read, and Decode turns that into DamagedCopy. A password version that does not exist
 * takes another way out, as the LaterPasswordException that GetPassword throws.
 */
#include "vessa/client/files/file_codec.h"

#include "engine/system/crypto.h"
#include "vessa/client/files/inflate.h"

#define ZLIB_CONST
#include <zlib.h>

#include <algorithm>

namespace Vessa::Client::FileCodec {
namespace {

constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
constexpr int kZlibLevel = 3;
// Part of the format, like the size of the salt: with another count the same password gives
// another key, and existing files no longer open.
constexpr int kKeyIterations = 10;
constexpr size_t kSaltBytes = 24;

// Eight bytes that read as more than this are no version, but the start of the salt.
constexpr uint64_t kHighestVersion = 255;

Bytes Compress(std::string_view text)
{
	uLongf size = compressBound(text.size());
	Bytes packed(size);
	if (compress2(packed.data(), &size, AsBytes(text).data(), text.size(), kZlibLevel) != Z_OK)
		throw std::runtime_error("zlib could not compress the file");
	packed.resize(size);
	return packed;
}

std::optional<std::string> Decompress(std::span<const uint8_t> packed)
{
	std::optional<std::string> text = Inflate(packed, Packing::Zlib);
	if (text && text->starts_with(kByteOrderMark))
		text->erase(0, kByteOrderMark.size());
	return text;
}

Crypto::AesKey DeriveKey(const std::string& password, std::span<const uint8_t> salt)
{
	Crypto::AesKey aes;
	// One derivation gives both, the IV first and the key behind it. Files already written depend
	// on that order.
	const Bytes derived = Crypto::Pbkdf2Sha1(password, salt, kKeyIterations, aes.iv.size() + aes.key.size());
	std::copy_n(derived.begin(), aes.iv.size(), aes.iv.begin());
	std::copy_n(derived.begin() + aes.iv.size(), aes.key.size(), aes.key.begin());
	return aes;
}

std::optional<std::string> Open(std::span<const uint8_t> saltAndCipher, const std::string& password)
{
	const auto packed =
		Crypto::DecryptAes(DeriveKey(password, saltAndCipher.first(kSaltBytes)), saltAndCipher.subspan(kSaltBytes));
	// A wrong password shows as a failed decryption or as bytes that do not inflate, and both give
	// nothing.
	return packed ? Decompress(*packed) : std::nullopt;
}

std::optional<std::string> Decrypt(std::span<const uint8_t> content, const PasswordGenerator& passwords)
{
	if (content.size() < sizeof(uint64_t) + kSaltBytes)
		return std::nullopt;
	const auto version = BinaryReader(content).Read<uint64_t>();
	// A salt is random, so its first eight bytes read as 255 or less only when seven of them are
	// zero, a chance of 1 in 2^56.
	if (version > kHighestVersion)
		return Open(content, passwords.GetPassword(0));

	// When a password that we know opens a file of a version that we do not, it is the version that was damaged.
	const auto rest = content.subspan(sizeof version);
	// With three passwords and a stored version of 7, the loop tries 0, 1 and 2. When none of them
	// opens the file, GetPassword(7) below throws LaterPasswordException.
	const bool isUnknown = static_cast<int32_t>(version) >= passwords.VersionCount();
	for (int32_t known = 0; isUnknown && known < passwords.VersionCount(); ++known) {
		if (Open(rest, passwords.GetPassword(known)))
			return std::nullopt;
	}
	return Open(rest, passwords.GetPassword(version));
}

} // namespace

Bytes Encode(std::string_view json, const Passwords& passwords)
{
	Bytes packed = Compress(std::string(kByteOrderMark).append(json));
	if (!passwords)
		return packed;

	BinaryWriter writer;
	const int32_t version = passwords->LatestVersion();
	if (version > 0)
		writer.Write<int64_t>(version);
	const Bytes salt = Crypto::RandomBytes(kSaltBytes);
	writer.WriteBytes(salt);
	writer.WriteBytes(Crypto::EncryptAes(DeriveKey(passwords->GetPassword(version), salt), packed));
	return writer.bytes;
}

std::string Decode(std::span<const uint8_t> content, const Passwords& passwords)
{
	auto json = passwords ? Decrypt(content, *passwords) : Decompress(content);
	if (!json)
		throw DamagedCopy("The content is damaged, or was written with another password");
	return std::move(*json);
}

} // namespace Vessa::Client::FileCodec
