/*
 * Compresses and encrypts texts, for memory or for a file, and undoes both in the reverse order.
 * Each call makes a Codec, which carries the key, and moves it with the data into a job for the
 * file worker. The returned task gives the result of that job.
 */
#include "orvel/content_browser/encoded_storage.h"

#include "engine/system/aes.h"
#include "engine/system/files.h"
#include "engine/system/workers.h"
#include "orvel/content_browser/deployment.h"
#include "vessa/client/files/inflate.h"

#include <filesystem>

#define ZLIB_CONST
#include <zlib.h>

namespace Orvel::EncodedStorage {
namespace {

// The sign asks zlib for a stream without header and checksum.
constexpr int kRawWindowBits = -15;
constexpr int kMemoryLevel = 8;

Bytes Deflate(std::string_view text)
{
	z_stream stream = {.next_in = AsBytes(text).data(), .avail_in = static_cast<uInt>(text.size())};
	if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kRawWindowBits, kMemoryLevel, Z_DEFAULT_STRATEGY) != Z_OK)
		throw std::runtime_error("zlib could not start to compress");
	// Made only after a successful start, so that deflateEnd runs on every way out, exceptions
	// included.
	const std::unique_ptr<z_stream, int (*)(z_stream*)> ending(&stream, deflateEnd);

	// Room for the worst case, so a single call with Z_FINISH must reach the end, and anything
	// else is an error.
	Bytes packed(deflateBound(&stream, text.size()));
	stream.next_out = packed.data();
	stream.avail_out = static_cast<uInt>(packed.size());
	if (deflate(&stream, Z_FINISH) != Z_STREAM_END)
		throw std::runtime_error("zlib could not compress the text");
	packed.resize(stream.total_out);
	return packed;
}

// Has its own copy of the key, so that a worker may use it.
class Codec {
public:
	// Compression comes first, since encrypted bytes hardly shrink. value() throws if the
	// encryption gives nothing.
	Bytes Encode(std::string_view text) const { return RunAes(Deflate(text), Crypto::Direction::Encrypt).value(); }

	std::string Decode(const Bytes& stored) const
	{
		const std::optional<Bytes> packed = RunAes(stored, Crypto::Direction::Decrypt);
		if (!packed)
			throw UnreadableData("The stored data cannot be deciphered");
		auto text = Vessa::Client::Inflate(*packed, Vessa::Client::Packing::Raw);
		return text ? std::move(*text) : throw UnreadableData("The stored data cannot be decompressed");
	}

private:
	std::optional<Bytes> RunAes(const Bytes& input, Crypto::Direction direction) const
	{
		return Crypto::RunAes(AsBytes(key), AsBytes(iv), input, direction);
	}

	// Read when the Codec is made, on the calling thread, so the worker never touches Current(),
	// which has no lock.
	std::string key = ContentBrowserDeployment::Current().storageKey;
	std::string iv = ContentBrowserDeployment::Current().storageVector;
};

void CreateRootDirectory(const std::string& filePath)
{
	// A bare file name has no parent folder, and then there is nothing to make.
	if (const auto folder = std::filesystem::path(filePath).parent_path(); !folder.empty())
		Files::CreateFolder(folder);
}

} // namespace

Task<Bytes> Encode(std::string value)
{
	return FileWorker().Run([codec = Codec(), value = std::move(value)] { return codec.Encode(value); });
}

Task<std::string> Decode(Bytes stored)
{
	return FileWorker().Run([codec = Codec(), stored = std::move(stored)] { return codec.Decode(stored); });
}

Task<> EncodeToFile(std::string filePath, std::string data)
{
	return FileWorker().Run([codec = Codec(), filePath = std::move(filePath), data = std::move(data)] {
		CreateRootDirectory(filePath);
		// The data is encoded before Write is called, so a failure there leaves the file
		// untouched.
		Files::Write(filePath, codec.Encode(data));
	});
}

Task<std::optional<std::string>> DecodeFromFile(std::string filePath)
{
	return FileWorker().Run([codec = Codec(), filePath = std::move(filePath)] {
		const std::optional<Bytes> stored = Files::ReadIfThere(filePath);
		// A missing file gives nothing, but one that cannot be decoded throws UnreadableData.
		return stored ? std::optional(codec.Decode(*stored)) : std::nullopt;
	});
}

} // namespace Orvel::EncodedStorage
