#pragma once

#include "engine/core/binary.h"
#include "engine/core/task.h"

// A store of files. Paths are relative to its root, and failures are std::system_error. The calls on one path,
// blocking or not, take effect in the order in which they were made.
class IFileIO {
public:
	virtual ~IFileIO() = default;

	virtual bool DirectoryExists(const std::string& path) = 0;
	virtual void CreateDirectory(const std::string& path) = 0;

	// Empties the folder. It tries every entry, and then throws an AggregateException for those that stayed.
	virtual void CleanDirectory(const std::string& path) = 0;
	virtual Task<> CleanDirectoryAsync(const std::string& path) = 0;

	// Relative to the folder; none when that is missing.
	virtual std::vector<std::string> FilesInDirectory(const std::string& path, bool recursive) = 0;

	virtual int64_t GetFileSize(const std::string& path) = 0;

	// The start of the year 1601 for a missing file.
	virtual DateTime GetCreationTime(const std::string& path) = 0;
	virtual DateTime GetLastAccessTime(const std::string& path) = 0;
	virtual DateTime GetLastWriteTime(const std::string& path) = 0;

	virtual void SetLastAccessTime(const std::string& path, DateTime time) = 0;
	virtual bool FileExists(const std::string& path) = 0;

	// Fails when the destination exists.
	virtual void FileMove(const std::string& sourcePath, const std::string& destinationPath) = 0;

	// A missing file is no failure.
	virtual void FileDelete(const std::string& path) = 0;
	virtual Task<> FileDeleteAsync(const std::string& path) = 0;

	virtual Bytes ReadAllBytes(const std::string& path) = 0;
	virtual Task<Bytes> ReadAllBytesAsync(const std::string& path, CancellationToken cancellationToken = {}) = 0;

	// The folder must exist. A write that fails leaves the file as it was.
	virtual void WriteAllBytes(const std::string& path, const Bytes& bytes) = 0;
	virtual Task<> WriteAllBytesAsync(const std::string& path, Bytes bytes, CancellationToken cancellationToken = {}) = 0;
};

// The device's files below one folder. A blocking call first finishes the transfers of its own path, and waits for no
// others. A transfer needs no further frame to be done, and can be cancelled only before it is asked for.
class DefaultFileIO : public IFileIO {
public:
	explicit DefaultFileIO(std::string rootFolder) : rootFolder(std::move(rootFolder)) {}

	// An absolute path stays as it is.
	std::string ResolvePath(const std::string& path) const;

	bool DirectoryExists(const std::string& path) override;
	void CreateDirectory(const std::string& path) override;
	void CleanDirectory(const std::string& path) override;
	Task<> CleanDirectoryAsync(const std::string& path) override;
	std::vector<std::string> FilesInDirectory(const std::string& path, bool recursive) override;
	int64_t GetFileSize(const std::string& path) override;
	DateTime GetCreationTime(const std::string& path) override;
	DateTime GetLastAccessTime(const std::string& path) override;
	DateTime GetLastWriteTime(const std::string& path) override;
	void SetLastAccessTime(const std::string& path, DateTime time) override;
	bool FileExists(const std::string& path) override;
	void FileMove(const std::string& sourcePath, const std::string& destinationPath) override;
	void FileDelete(const std::string& path) override;
	Task<> FileDeleteAsync(const std::string& path) override;
	Bytes ReadAllBytes(const std::string& path) override;
	Task<Bytes> ReadAllBytesAsync(const std::string& path, CancellationToken cancellationToken = {}) override;
	void WriteAllBytes(const std::string& path, const Bytes& bytes) override;
	Task<> WriteAllBytesAsync(const std::string& path, Bytes bytes, CancellationToken cancellationToken = {}) override;

private:
	std::string ResolveInTurn(const std::string& path) const;

	const std::string rootFolder;
};

namespace FileIO {

std::shared_ptr<IFileIO> DefaultPersistentStorage();
std::shared_ptr<IFileIO> DefaultTemporaryStorage();

// These are the slash and the NUL character.
std::string ReplaceInvalidFileNameChars(std::string filename, char replace);

} // namespace FileIO
