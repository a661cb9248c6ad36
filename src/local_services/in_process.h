#pragma once

#include "local_services/local_services.h"

#include <future>

// For as long as it lives, the game's own services answer what Web::Send has for the hosts of Deployment::Current(). Their state
// is in the user's folder.
class InProcessServices {
public:
	explicit InProcessServices(Local::SlowWork slowWork = Local::SlowWork::OnWorkers);
	InProcessServices(const InProcessServices&) = delete;
	~InProcessServices();

	// Reads the records and the services' own content on another thread, while the window opens. Wait for the end before anything
	// else. A mistake in them is told to whoever uses them next.
	static std::future<void> ReadAhead();

	const Local::Recovery& Recovery() const { return services->recovery; }

private:
	const std::shared_ptr<LocalServices> services;
};
