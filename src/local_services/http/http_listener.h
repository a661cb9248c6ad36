#pragma once

#include "local_services/http/http_front.h"
#include "local_services/local_services.h"

#include <list>

namespace Local {

// Puts the services on a port, and drives the frame loop of a program that does nothing else.
class HttpListener {
public:
	// Throws std::runtime_error when the port or the certificate cannot be had.
	HttpListener(std::shared_ptr<LocalServices> services, const ListenOptions& options);

	// Lets the requests under way end, and stops the services.
	~HttpListener();

	// Answers requests as they come until the next frame is due on the wall's clock, then steps it.
	void ServeFrame();

	uint16_t Port() const { return front.Port(); }

private:
	struct OpenRequest {
		std::shared_ptr<Exchange> exchange;
		CancellationSource callerGone;
		Task<WebResponse> reply;
	};

	void Begin(std::shared_ptr<Exchange> exchange);
	void StepFrame();

	const std::shared_ptr<LocalServices> services;
	HttpFront front;
	std::list<OpenRequest> open;
	std::chrono::steady_clock::time_point lastFrame = std::chrono::steady_clock::now();
};

} // namespace Local
