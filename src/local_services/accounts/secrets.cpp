/*
 * Draws random codes, hex text and generators, and turns secrets into what may be stored of them.
 * Long random secrets get a plain SHA-256, passwords a salted scrypt. HashPassword and IsPassword
 * share ScryptAsChosen, which hashes at once or on a worker as the options say. IsPassword hashes
 * again with the stored cost and salt and compares the whole text, so it depends on the exact
 * format that Scrypt writes.
 */
#include "local_services/accounts/secrets.h"

#include "common/basics/strings.h"
#include "engine/core/binary.h"
#include "engine/system/crypto.h"
#include "engine/system/workers.h"

#include <fmt/core.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/sha.h>

namespace Local::Secrets {
namespace {

constexpr size_t kSaltBytes = 16;
constexpr size_t kHashBytes = 32;
constexpr uint64_t kBlockSize = 8;
// Scrypt needs about 128 * 8 * 2^cost bytes: 32 MiB at cost 15. Cost 20 passes this bound, and
// hashing then throws.
constexpr uint64_t kMostMemory = 1 << 30;

// "<cost>:<salt>:<hash>"
std::string Scrypt(const std::string& password, int cost, const std::string& salt)
{
	// The salt goes in as its hex text, not as the bytes behind it. Decoding it first would make
	// the stored passwords fail.
	Bytes hash(kHashBytes);
	if (!EVP_PBE_scrypt(password.data(), password.size(), AsBytes(salt).data(), salt.size(), uint64_t(1) << cost, kBlockSize, 1,
			kMostMemory, hash.data(), hash.size()))
		throw std::runtime_error("A password could not be hashed");
	return fmt::format("{}:{}:{}", cost, salt, ToHex(hash));
}

// Each hash that is under way shares it.
const std::shared_ptr<int> underWay = std::make_shared<int>();

Task<std::string> ScryptOnWorker(std::string password, int cost, std::string salt)
{
	// This copy lives in the coroutine's frame until the hash is done or has thrown, and so counts
	// it for AreManyUnderWay. Hashes made in the call are not counted.
	const std::shared_ptr<int> isUnderWay = underWay;
	co_return co_await Workers().Run([=] { return Scrypt(password, cost, salt); });
}

Task<std::string> ScryptAsChosen(std::string password, int cost, std::string salt, SlowWork slowWork)
{
	if (slowWork == SlowWork::InTheCall)
		return TaskFromResult(Scrypt(password, cost, salt));
	return ScryptOnWorker(std::move(password), cost, std::move(salt));
}

} // namespace

// The alphabet must have 1 to 256 letters. With 26 the limit is 234, and bytes from 234 to 255 are
// drawn again; with 32 it is 256, and none is.
std::string RandomCode(std::string_view alphabet, size_t length)
{
	// Higher bytes would favour the alphabet's first letters.
	const size_t fairLimit = 256 - 256 % alphabet.size();
	std::string code;
	while (code.size() < length) {
		if (const uint8_t byte = Crypto::RandomBytes(1)[0]; byte < fairLimit)
			code += alphabet[byte % alphabet.size()];
	}
	return code;
}

std::string RandomHex(size_t bytes)
{
	return ToHex(Crypto::RandomBytes(bytes));
}

Random NewRandom()
{
	// Its whole state, since a seed has only 31 bits.
	RandomState state;
	const Bytes bytes = Crypto::RandomBytes(sizeof state.SeedArray);
	BinaryReader reader(bytes);
	// The mask clears the sign bit, which keeps each entry between 0 and INT32_MAX.
	for (int32_t& entry : state.SeedArray)
		entry = reader.Read<int32_t>() & INT32_MAX;
	return Random(state);
}

// Unsalted, so the same secret gives the same 64 hex digits and can be looked up by them.
std::string Fingerprint(std::string_view secret)
{
	Bytes hash(SHA256_DIGEST_LENGTH);
	SHA256(AsBytes(secret).data(), secret.size(), hash.data());
	return ToHex(hash);
}

bool AreManyUnderWay()
{
	constexpr int kMany = 64;
	// The count includes underWay itself, so the answer turns true with the 64th hash.
	return underWay.use_count() > kMany;
}

Task<std::string> HashPassword(std::string password, const Options& options)
{
	return ScryptAsChosen(std::move(password), options.passwordCost, RandomHex(kSaltBytes), options.slowWork);
}

Task<bool> IsPassword(std::string password, std::string stored, const Options& options)
{
	const std::vector<std::string> parts = Strings::Split(stored, ':');
	const std::string hashed =
		co_await ScryptAsChosen(std::move(password), Strings::Parse<int>(parts.at(0)).value(), parts.at(1), options.slowWork);
	// The sizes are compared first because CRYPTO_memcmp reads that many bytes of both. Its time
	// does not tell where they differ.
	co_return hashed.size() == stored.size() && CRYPTO_memcmp(hashed.data(), stored.data(), stored.size()) == 0;
}

} // namespace Local::Secrets
