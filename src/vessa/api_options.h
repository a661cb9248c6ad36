#pragma once

#include "vessa/deployment.h"
#include "vessa/net/http_request_factory.h"

namespace Vessa {

// The version of this client library.
constexpr const char* kVersion = "51.3.0";

// Asks the platform for a ticket that renews a temporary session.
using TicketProvider = std::function<Task<std::string>()>;

struct ApiOptions {
	Environments environment = Environments::STAGING;
	TimeSpan timeout = HttpRequestFactory::kDefaultTimeout;

	// Carried for the host; the client does not act on it.
	bool copySessionIDToAPI = true;

	std::string rawHashForV2ProviderConfirmations;

	// Null makes a transport of its own.
	std::shared_ptr<HttpRequestFactory> httpRequestFactory;

	// Without one, no session is temporary.
	TicketProvider getSessionTicket;
};

} // namespace Vessa
