#pragma once

#include "local_services/local_services.h"

namespace Local {

class Accounts final : public Module {
public:
	explicit Accounts(LocalServices& services);
};

} // namespace Local
