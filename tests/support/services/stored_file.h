#pragma once

#include "engine/system/files.h"
#include "vessa/client/files/file_codec.h"

// The JSON in a save file that lies on the device.
inline std::string JsonInFile(const std::string& path, const Vessa::Client::Passwords& passwords)
{
	const Bytes stored = Files::Read(path);
	BinaryReader reader(stored);
	Vessa::Client::FileFormat::Read(reader);
	return Vessa::Client::FileCodec::Decode(reader.ReadBytes(reader.Remaining()), passwords);
}
