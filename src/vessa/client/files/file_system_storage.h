#pragma once

#include "engine/core/enum.h"
#include "vessa/client/files/storage.h"

namespace Vessa::Client {

// A file on the device, which only its owner may read. The strategies differ in the older copies that they keep beside it:
//     Basic              none
//     TimedBackup        the one before in ".tmp", which becomes ".bak" once writes have paused for 15 s
//     ReplaceOnDispose   the one before in ".bak", for when the file is found damaged
//     Revisions          the last four as ".rev_0", ".rev_1" and so on
class FileSystemStorage : public IStorage {
public:
	NESTED_ENUM(Strategy, int32_t, Basic, TimedBackup, ReplaceOnDispose, Revisions, ClientDefined);
	using Factory = std::function<std::shared_ptr<IStorage>(const std::string& filePath)>;

	// Makes the file's folder too. ClientDefined without a factory is an InvalidOperationException.
	static std::shared_ptr<IStorage> CreateStorage(const std::string& filePath, Strategy strategy);
	static void SetGenericStorageOverride(Factory factory);

	// The endings that a file's own is changed to for the files beside it.
	static constexpr const char* kStaged = ".temp";
	static constexpr const char* kReplaced = ".tmp";
	static constexpr const char* kBackup = ".bak";
	static void DeleteWithSideFiles(const std::string& filePath);

	void Wipe() override { DeleteWithSideFiles(filePath); }

	const std::string filePath;

protected:
	explicit FileSystemStorage(const std::string& filePath);
};

} // namespace Vessa::Client
