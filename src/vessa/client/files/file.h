#pragma once

#include "vessa/client/files/file_codec.h"
#include "vessa/client/files/storage.h"
#include "vessa/utils/values.h"

#include <any>

namespace Vessa::Client {

// There were copies of a file, and none could be read.
struct CorruptedException : std::runtime_error {
	explicit CorruptedException(const std::string& name) : std::runtime_error("Every copy of " + name + " is damaged") {}
};

// What a load does then.
enum class IfUnreadable { Fail, StartAfresh };

// What a File is, apart from the type of its content.
class FileBase {
public:
	FileBase(std::shared_ptr<IStorage> storage, Passwords passwords)
		: storage(std::move(storage)), passwords(std::move(passwords))
	{}
	FileBase(const FileBase&) = delete;
	virtual ~FileBase() = default;

	const std::string& Name() const { return storage->Name; }
	MaybeText TryGetLocalFilePath() const;

	// Takes the best copy that is sound, and reports the damaged ones. Without any copy the file stays as it is. JSON that does
	// not fit is no damage: an older copy must not quietly replace what a newer build wrote.
	void Load(IfUnreadable ifUnreadable = IfUnreadable::Fail);

	// Whether the load passed over a damaged copy and took an older one.
	bool FellBack() const { return fellBack; }

	// Whether every copy was damaged, and nothing has been stored in their place.
	bool IsLost() const { return isLost; }

	// Whether the best sound copy is the one that this header stands for.
	bool IsStored() const;

	void Save();
	void SetGuid(const Guid& value);

	// Deletes the content and every copy. The next save carries on with the same header.
	void Wipe();

	// The same, but the next save is that of a new file.
	void WipeWithHeader();

	// Takes over the other file's content and identity, and saves.
	void ReadFrom(const FileBase& source);

	// The same between siblings, but byte for byte where the source is stored: content that a later build added survives.
	void CopyFrom(const FileBase& source);

	// A file of the same type and passwords in another place, not yet loaded.
	virtual std::unique_ptr<FileBase> MakeSibling(std::shared_ptr<IStorage> otherStorage) const = 0;

	// The cloud's form: the stored content as Base64, without the header. Empty before the first save.
	std::string GetBinary() const;

	// Stores the cloud's form under this file's own header. After a failure, file and content are as before.
	void ReloadFromBinary(std::string_view base64);

	// These hold a std::optional of the content's type.
	virtual std::any CopyOfContent() const = 0;
	std::any DecodeContent(std::string_view base64) const;

	FileFormat header;

protected:
	virtual std::string ContentAsJson() const = 0;
	virtual std::any ParseContent(const JsonValue& json) const = 0;
	virtual void SetContent(std::any parsed) = 0;

	const std::shared_ptr<IStorage> storage;
	const Passwords passwords;

private:
	void TakeIdentityOf(const FileBase& source);
	std::optional<Bytes> BestSoundCopy() const;
	std::any Decode(std::span<const uint8_t> content) const;
	void WriteCopy(const Bytes& content);

	bool fellBack = false;
	bool isLost = false;
};

// One save file in memory. T is any type with fields.
template <class T>
class File final : public FileBase {
public:
	using FileBase::FileBase;

	void SetContentAndSave(T newContent)
	{
		content = std::move(newContent);
		Save();
	}

	std::unique_ptr<FileBase> MakeSibling(std::shared_ptr<IStorage> otherStorage) const override
	{
		return std::make_unique<File>(std::move(otherStorage), passwords);
	}

	std::any CopyOfContent() const override { return content; }

	std::optional<T> content;

private:
	std::string ContentAsJson() const override { return ToJsonText(content); }
	std::any ParseContent(const JsonValue& json) const override { return json.As<std::optional<T>>(); }
	void SetContent(std::any parsed) override { content = std::any_cast<std::optional<T>>(std::move(parsed)); }
};

namespace FileStorage {

using Client::CorruptedException;

template <class T>
std::unique_ptr<File<T>> Load(
	std::shared_ptr<IStorage> storage, Passwords passwords = {}, IfUnreadable ifUnreadable = IfUnreadable::Fail)
{
	auto file = std::make_unique<File<T>>(std::move(storage), std::move(passwords));
	file->Load(ifUnreadable);
	return file;
}

} // namespace FileStorage
} // namespace Vessa::Client
