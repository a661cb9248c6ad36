/*
 * Carries requests from the inbox to the services on the thread that calls ServeFrame, and fulfils
 * the promise that a connection's thread waits for. A reply that is ready at once goes straight
 * back; the others stay in the open list, which is gone through after each frame.
 */
#include "local_services/http/http_listener.h"

#include "engine/core/frame_loop.h"

namespace Local {
namespace {

using WallClock = std::chrono::steady_clock;

// Enough for a password to be hashed and a change to reach the disk.
constexpr auto kLongestFarewell = 2s;

} // namespace

HttpListener::HttpListener(std::shared_ptr<LocalServices> services, const ListenOptions& options)
	: services(std::move(services)), front(options)
{}

HttpListener::~HttpListener()
{
	for (auto& exchange : front.inbox.Close())
		Begin(std::move(exchange));
	for (const OpenRequest& request : open)
		request.callerGone.Cancel();
	// Held requests get on only while frames are stepped.
	for (const auto deadline = WallClock::now() + kLongestFarewell; !open.empty() && WallClock::now() < deadline;)
		ServeFrame();

	services->Stop();
	// The front is destroyed after this body and waits for its connections, so no promise may be
	// left unanswered.
	for (const OpenRequest& request : open)
		request.exchange->reply.set_value({.status = 503});
}

void HttpListener::ServeFrame()
{
	const auto due = lastFrame + FrameLoop::kUsualFrame;
	// Take returns with the first arrivals, hence the loop. Even a late frame looks into the inbox
	// once.
	do {
		for (auto& exchange : front.inbox.Take(due))
			Begin(std::move(exchange));
	} while (WallClock::now() < due);
	StepFrame();
}

void HttpListener::Begin(std::shared_ptr<Exchange> exchange)
{
	const CancellationSource callerGone;
	const Task<WebResponse> reply = services->Handle(std::move(exchange->request), callerGone.Token(), exchange->peer);
	if (reply.IsDone())
		exchange->reply.set_value(reply.Result());
	else
		open.push_back({std::move(exchange), callerGone, reply});
}

void HttpListener::StepFrame()
{
	front.Step();
	for (const OpenRequest& request : open) {
		if (request.exchange->callerGone)
			request.callerGone.Cancel();
	}

	const auto now = WallClock::now();
	FrameLoop::Step(std::chrono::duration_cast<TimeSpan>(now - std::exchange(lastFrame, now)));

	open.remove_if([](const OpenRequest& request) {
		if (request.reply.IsDone())
			request.exchange->reply.set_value(request.reply.Result());
		return request.reply.IsDone();
	});
}

} // namespace Local
