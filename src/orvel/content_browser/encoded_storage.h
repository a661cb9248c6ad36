#pragma once

#include "engine/core/task.h"
#include "engine/system/byte_text.h"

// A text in its stored form: raw DEFLATE inside AES-256-CBC under the build's key, with no header. The work is done on the file
// worker, so the calls take effect in the order in which they were made.
namespace Orvel::EncodedStorage {

// Damaged, or written with another key.
struct UnreadableData : std::runtime_error {
	using std::runtime_error::runtime_error;
};

Task<Bytes> Encode(std::string value);
Task<std::string> Decode(Bytes stored);

// Makes missing folders. A write that fails leaves the file as it was.
Task<> EncodeToFile(std::string filePath, std::string data);

// Nothing when there is no such file.
Task<std::optional<std::string>> DecodeFromFile(std::string filePath);

} // namespace Orvel::EncodedStorage
