#pragma once

#include <csignal>
#include <sys/resource.h>

// While it lives, no file of this process can grow beyond a few bytes. A write past them fails, or, for a test that
// wants a crash in mid-write, ends the process.
class FullDisk {
public:
	explicit FullDisk(void (*onOverflow)(int) = SIG_IGN) : handlerBefore(std::signal(SIGXFSZ, onOverflow))
	{
		getrlimit(RLIMIT_FSIZE, &limitBefore);
		const rlimit limit = {4, limitBefore.rlim_max};
		setrlimit(RLIMIT_FSIZE, &limit);
	}

	FullDisk(const FullDisk&) = delete;

	~FullDisk()
	{
		setrlimit(RLIMIT_FSIZE, &limitBefore);
		std::signal(SIGXFSZ, handlerBefore);
	}

private:
	void (*handlerBefore)(int);
	rlimit limitBefore;
};
