#pragma once

#include "common/storage/storage_manager.h"

// Each is its number of bytes.
NAMED_ENUM(SizeUnit, int32_t, Bytes = 1, KiloBytes = 1024, MegaBytes = 1048576, GigaBytes = 1073741824);

struct StorageSize {
	constexpr int64_t TotalBytes() const { return int64_t{value} * static_cast<int64_t>(sizeUnit); }

	SizeUnit sizeUnit = SizeUnit::Bytes;
	int32_t value = 0;
};

// A storage whose folder keeps to a budget of bytes, of files, or of both; 0 or less is no budget. After each write, the
// files that were used longest ago are deleted until it fits: the new one too, when it is too large by itself.
//
// Files that cannot be deleted fail the write with an AggregateException, though what was written stays.
class StorageManagerLimitedCapacity : public StorageManager {
public:
	static constexpr StorageSize UnlimitedStorageSize = {};

	StorageManagerLimitedCapacity(const std::string& name, std::shared_ptr<IFileIO> storageInterface,
		StorageSize maximumStorageSize, int maximumFileCount, StorageFormat format = {});

	bool HasLimits() const { return budget.HasLimits(); }

	void WriteBytes(const std::optional<Bytes>& bytes, const std::string& key) override;
	Task<> WriteBytesAsync(std::optional<Bytes> bytes, const std::string& key) override;
	std::optional<Bytes> GetBytes(const std::string& key) override;
	Task<std::optional<Bytes>> GetBytesAsync(const std::string& key) override;

private:
	// Apart from the storage, so that a write can take a copy along and outlive it.
	struct Budget {
		bool HasLimits() const { return maximumBytes > 0 || maximumFileCount > 0; }
		bool Allows(int64_t bytes, int64_t fileCount) const;

		void UpdateLastAccessTime(const std::string& file) const;
		void KeepStorageFolderWithinLimits() const;

		std::shared_ptr<IFileIO> store;
		std::string folder;
		int64_t maximumBytes = 0;
		int maximumFileCount = 0;
	};

	const Budget budget;
};
