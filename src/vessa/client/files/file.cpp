/*
 * Loads, saves and copies one save file, whatever the type of its content. Loading goes through
 * the copies that the storage offers, splits each into header and content, and stops at the first
 * that decodes. Save and ReloadFromBinary both end in WriteCopy, which moves the header forward
 * only after the storage has taken the bytes. GetBinary hands out the content alone, so CopyFrom
 * passes the identity on separately.
 */
#include "vessa/client/files/file.h"

#include "engine/core/log.h"
#include "engine/system/crypto.h"
#include "vessa/client/analytics/analytics_service.h"
#include "vessa/client/files/file_system_storage.h"

#include <algorithm>
#include <filesystem>

namespace Vessa::Client {
namespace {

// Throws DamagedCopy.
std::pair<FileFormat, std::span<const uint8_t>> SplitCopy(const Bytes& copy)
{
	BinaryReader reader(copy);
	const FileFormat header = FileFormat::Read(reader);
	// The content is a view into copy, which must outlive it.
	return {header, reader.ReadBytes(reader.Remaining())};
}

} // namespace

MaybeText FileBase::TryGetLocalFilePath() const
{
	const auto* onDevice = dynamic_cast<const FileSystemStorage*>(storage.get());
	return onDevice ? MaybeText(onDevice->filePath) : std::nullopt;
}

void FileBase::Load(IfUnreadable ifUnreadable)
{
	bool foundDamage = false;
	// Content and header are set only after decoding has worked, so a damaged copy leaves both
	// alone. Any exception but DamagedCopy, such as LaterPasswordException, ends the load instead
	// of trying an older copy.
	const bool foundSound = storage->ReadFirstSound([&](const std::filesystem::path& name, const Bytes& copy) {
		try {
			const auto [storedHeader, content] = SplitCopy(copy);
			SetContent(Decode(content));
			header = storedHeader;
			return true;
		} catch (const DamagedCopy&) {
			Analytics::AnalyticsService::Send(Analytics::DataCorruptionEvent(name.stem(), name.extension()));
			foundDamage = true;
			return false;
		}
	});
	// Without any copy both flags are false, which tells a new file from a lost one.
	fellBack = foundSound && foundDamage;
	isLost = !foundSound && foundDamage;
	if (isLost && ifUnreadable == IfUnreadable::Fail)
		throw CorruptedException(Name());

	const std::string place = TryGetLocalFilePath().value_or(Name());
	if (fellBack)
		EngineLog::ErrorOnce(place + " is damaged; an older copy takes its place");
	if (isLost) {
		EngineLog::ErrorOnce(place + " is damaged, and so is every copy of it");
		Analytics::AnalyticsService::Send(Analytics::IgnoreFailedReadEvent(Name()));
	}
}

bool FileBase::IsStored() const
{
	const auto copy = BestSoundCopy();
	if (!copy)
		return false;
	const FileFormat stored = SplitCopy(*copy).first;
	return stored.guid == header.guid && stored.saveCount == header.saveCount;
}

void FileBase::Save()
{
	WriteCopy(FileCodec::Encode(ContentAsJson(), passwords));
}

void FileBase::SetGuid(const Guid& value)
{
	header.guid = value;
	Save();
}

void FileBase::Wipe()
{
	SetContent(ParseContent({}));
	storage->Wipe();
}

void FileBase::WipeWithHeader()
{
	Wipe();
	header = {};
}

void FileBase::ReadFrom(const FileBase& source)
{
	SetContent(source.CopyOfContent());
	TakeIdentityOf(source);
	Save();
}

void FileBase::CopyFrom(const FileBase& source)
{
	if (!source.IsStored())
		return ReadFrom(source);
	TakeIdentityOf(source);
	ReloadFromBinary(source.GetBinary());
}

// A source at save 7 gives 6 here, and Advance in WriteCopy makes it 7 again, so both headers
// agree. A source that was never saved gives 0, and the next save makes it 1. A GUID or date that
// the source lacks leaves this file's own in place.
void FileBase::TakeIdentityOf(const FileBase& source)
{
	if (source.header.guid)
		header.guid = source.header.guid;
	if (source.header.dateCreated)
		header.dateCreated = source.header.dateCreated;

	// Saving counts it up again.
	header.saveCount = std::max(source.header.saveCount, 1) - 1;
}

std::string FileBase::GetBinary() const
{
	if (!header.guid)
		return {};

	// Damage must not travel to the cloud, over what may be the last sound copy.
	const auto copy = BestSoundCopy();
	if (!copy)
		throw std::runtime_error("couldn't read");
	return ToBase64(SplitCopy(*copy).second);
}

void FileBase::ReloadFromBinary(std::string_view base64)
{
	const Bytes content = base64.empty() ? FileCodec::Encode("null", passwords) : DecodeBase64(base64, Name());
	// Decoding comes before the write, so that text which cannot be read does not replace a stored
	// copy. The content in memory follows last, once the write has succeeded.
	std::any parsed = Decode(content);
	WriteCopy(content);
	SetContent(std::move(parsed));
}

std::any FileBase::DecodeContent(std::string_view base64) const
{
	return Decode(DecodeBase64(base64, Name()));
}

// Checks that the content decodes but does not parse the JSON, so a copy whose JSON does not fit
// this build still counts as sound.
std::optional<Bytes> FileBase::BestSoundCopy() const
{
	std::optional<Bytes> best;
	storage->ReadFirstSound([&](const std::string&, const Bytes& copy) {
		try {
			FileCodec::Decode(SplitCopy(copy).second, passwords);
			best = copy;
			return true;
		} catch (const DamagedCopy&) {
			return false;
		}
	});
	return best;
}

std::any FileBase::Decode(std::span<const uint8_t> content) const
{
	// However large a save has grown, what was written must be read again.
	return ParseContent(JsonValue::Parse(FileCodec::Decode(content, passwords), INT32_MAX));
}

// The header changes only with the stored copy: a GUID without a file would make a sync take a fresh device for one with a save.
void FileBase::WriteCopy(const Bytes& content)
{
	FileFormat next = header;
	next.Advance();
	Bytes copy = next.ToBytes();
	copy.insert(copy.end(), content.begin(), content.end());
	storage->Write(copy);
	header = next;
	isLost = false;
}

} // namespace Vessa::Client
