#pragma once

#include "local_services/local_services.h"

namespace Local {

// What a signed-in player reads and changes of an account without a password, and the paths of support.
class Profiles final : public Module {
public:
	explicit Profiles(LocalServices& services);
};

} // namespace Local
