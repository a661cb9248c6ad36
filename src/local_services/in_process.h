#pragma once

#include "local_services/local_services.h"

// For as long as it lives, the game's own services answer what Web::Send has for the hosts of Deployment::Current(). Their state
// is in the user's folder.
class InProcessServices {
public:
	explicit InProcessServices(Local::SlowWork slowWork = Local::SlowWork::OnWorkers);
	InProcessServices(const InProcessServices&) = delete;
	~InProcessServices();

	const Local::Recovery& Recovery() const { return services->recovery; }

private:
	const std::shared_ptr<LocalServices> services;
};
