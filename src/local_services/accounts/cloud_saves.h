#pragma once

#include "local_services/accounts/disk_bounds.h"
#include "local_services/local_services.h"
#include "local_services/throttle.h"

namespace Local {

// Keeps each account's save files, which only it may read, and knows which of its devices is playing.
class CloudSaves final : public Module {
public:
	// Far beyond what the game needs: it tries a refused upload again for ever. A usual save has 4 KB, one with thirty decks and
	// all cards and cosmetics about 15, and the wins of deleted decks stay in it.
	static constexpr int kMostFiles = 4;
	static constexpr size_t kLargestFile = 128 * 1024;

	explicit CloudSaves(LocalServices& services);

	// For whatever else an account may store.
	DiskBounds bounds;

private:
	// By account. The game saves once in half a second at most, and seldom for long.
	Throttle uploads{120, 1s};
};

} // namespace Local
