#include "vessa/client/files/file_format.h"

#include "vessa/errors/errors.h"

#include <algorithm>

namespace Vessa::Client {
namespace {

constexpr int32_t kFormatVersion = 1;
constexpr int32_t kBlockLength = 36;

// The two highest bits of a time say which clock it was read from.
constexpr int64_t kUtcKind = int64_t(1) << 62;
constexpr int64_t kTicksEnd = DateTime::FromDate(std::chrono::year(10000) / 1 / 1).ticks;

// A GUID's first three groups are stored little-endian. Doing this twice changes nothing.
Guid WithGroupsReversed(Guid guid)
{
	const auto start = guid.bytes.begin();
	std::reverse(start, start + 4);
	std::reverse(start + 4, start + 6);
	std::reverse(start + 6, start + 8);
	return guid;
}

DateTime ReadTime(BinaryReader& reader)
{
	const int64_t ticks = reader.Read<int64_t>() & (kUtcKind - 1);
	if (ticks >= kTicksEnd)
		throw DamagedCopy("The header holds an impossible time");
	return {ticks};
}

} // namespace

FileFormat FileFormat::Read(BinaryReader& reader)
try {
	// Every version begins like the first.
	reader.Read<int32_t>();
	const auto blockLength = reader.Read<int32_t>();

	FileFormat format = {.saveCount = reader.Read<int32_t>()};
	Guid stored;
	std::ranges::copy(reader.ReadBytes(stored.bytes.size()), stored.bytes.begin());
	format.guid = WithGroupsReversed(stored);
	format.dateCreated = ReadTime(reader);
	format.dateModified = ReadTime(reader);
	reader.ReadBytes(std::max(blockLength, kBlockLength) - kBlockLength);
	return format;
} catch (const EndOfData&) {
	throw DamagedCopy("The file ends inside its header");
}

Bytes FileFormat::ToBytes() const
{
	if (!guid || !dateCreated || !dateModified)
		throw InvalidOperationException("A header without its GUID and times cannot be written");

	BinaryWriter writer;
	writer.Write<int32_t>(kFormatVersion);
	writer.Write<int32_t>(kBlockLength);
	writer.Write<int32_t>(saveCount);
	writer.WriteBytes(WithGroupsReversed(*guid).bytes);
	writer.Write<int64_t>(dateCreated->ticks | kUtcKind);
	writer.Write<int64_t>(dateModified->ticks | kUtcKind);
	return writer.bytes;
}

void FileFormat::Advance()
{
	// The header has no checksum, so the count may be anything.
	saveCount = std::clamp(saveCount, 0, INT32_MAX - 1) + 1;
	dateModified = Clock::UtcNow();
	if (!dateCreated)
		dateCreated = dateModified;
	if (!guid)
		guid = Guid::NewGuid();
}

} // namespace Vessa::Client
