#pragma once

#include "local_services/local_services.h"

namespace Local {

// Keeps each account's save files, which only it may read, and knows which of its devices is playing.
class CloudSaves final : public Module {
public:
	// Far beyond what the game needs: it tries a refused upload again for ever.
	static constexpr int kMostFiles = 4;
	static constexpr size_t kLargestFile = 1 << 20;

	explicit CloudSaves(LocalServices& services);
};

} // namespace Local
