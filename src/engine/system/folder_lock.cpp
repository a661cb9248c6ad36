#include "engine/system/folder_lock.h"

#include "engine/system/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

// Less room than this, and hardly a file could be saved.
constexpr off_t kSomeRoom = 256 << 10;

FolderLock::FolderLock(const std::string& folder)
{
	Files::CreateFolder(folder);
	const std::string path = Files::Join(folder, "lock");
	file = Descriptor(open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600));
	if (!file.IsOpen())
		ThrowSystemError("Cannot create " + path);

	// A file system without locks must not keep anybody from playing.
	if (flock(file.Number(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
		throw FolderInUse("Another program is using " + folder);

	const int failure = posix_fallocate(file.Number(), 0, kSomeRoom);
	if (ftruncate(file.Number(), 0) != 0 || failure != 0)
		throw std::system_error(failure != 0 ? failure : errno, std::generic_category(), "Cannot write to " + folder);
}
