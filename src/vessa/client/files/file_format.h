#pragma once

#include "engine/core/binary.h"
#include "engine/core/clock.h"
#include "engine/system/guid.h"

namespace Vessa::Client {

// A stored copy was cut short or changed. Another copy may still be sound.
struct DamagedCopy : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// The header of a save file, which is neither compressed nor encrypted. Little-endian:
//     version 1 (4 bytes), length of the rest (4), save count (4), GUID (16), created (8), modified (8)
// A file that was never saved has no GUID and no times.
struct FileFormat {
	// Leaves the reader at the content, also behind a longer header of a later version. Throws DamagedCopy.
	static FileFormat Read(BinaryReader& reader);

	// Throws InvalidOperationException for a file that was never saved.
	Bytes ToBytes() const;

	// The header of the next save.
	void Advance();

	int32_t saveCount = 0;

	// Tells this file and its earlier saves from those of another device.
	std::optional<Guid> guid;
	std::optional<DateTime> dateCreated;
	std::optional<DateTime> dateModified;
};

} // namespace Vessa::Client
