#pragma once

#include "engine/system/descriptor.h"

#include <stdexcept>

// Another program holds the folder.
struct FolderInUse : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// A later version of the program has written there what this one cannot read.
struct FolderOfLaterVersion : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// Keeps a folder to one program at a time. The system frees it when that ends, however it ends.
class FolderLock {
public:
	// Makes the folder. Throws FolderInUse, or a std::system_error when nothing can be written there.
	explicit FolderLock(const std::string& folder);

private:
	Descriptor file;
};
