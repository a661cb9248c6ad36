/*
 * Keeps one channel of listeners for each message type and delivers messages to them. Dead
 * callbacks are dropped whenever a channel registers, delivers or is asked for listeners, so
 * nobody has to report their end. The hooks tell the owner when a channel gains its first listener
 * and loses its last.
 */
#include "common/basics/messaging.h"

#include "engine/core/global_state.h"

#include <algorithm>
#include <map>

namespace {

// Never destroyed: an object may still unregister while the process ends.
std::map<std::type_index, MessageChannel>& Channels()
{
	static auto& channels = *new std::map<std::type_index, MessageChannel>;
	return channels;
}

const GlobalState reset(MessagingExtensions::CleanupAll);

} // namespace

bool CallbackBase::IsAlive() const
{
	// A callback without life signs counts as alive until it is unregistered.
	return std::ranges::all_of(lifeSigns, [](const auto& lifeSign) { return lifeSign(); });
}

uint64_t CallbackBase::NextSerial()
{
	static uint64_t last = 0;
	return ++last;
}

MessageChannel& MessageChannel::Of(const std::type_info& message, Hooks hooks)
{
	// The hooks of the first call for a type stay; later ones are ignored.
	return Channels().try_emplace(message, hooks).first->second;
}

void MessageChannel::Register(std::shared_ptr<const CallbackBase> callback)
{
	// First, because a new target may have the address of a dead one.
	DropDead();
	if (callback->IsNone() || std::ranges::any_of(callbacks, [&](const auto& known) { return *known == *callback; }))
		return;

	callbacks.push_back(std::move(callback));
	// Duplicates have returned above, so a size of 1 means that the list was empty just before.
	if (callbacks.size() == 1)
		hooks.startTracking();
}

void MessageChannel::Unregister(const CallbackBase& callback)
{
	DropIf([&](const CallbackBase& known) { return known == callback; });
}

void MessageChannel::Cleanup()
{
	DropIf([](const CallbackBase&) { return true; });
}

bool MessageChannel::HasListeners()
{
	DropDead();
	return !callbacks.empty();
}

void MessageChannel::Deliver(const std::function<void(const CallbackBase&)>& call)
{
	DropDead();
	// Goes through a copy, because a listener may register or unregister others during the call.
	// One with an unwatched target is skipped if it has left the real list, as IsAlive cannot
	// vouch for it.
	for (const auto& callback : std::vector(callbacks)) {
		const bool mayBeGone = callback->HasUnwatchedTarget() && std::ranges::count(callbacks, callback) == 0;
		if (callback->IsAlive() && !mayBeGone)
			call(*callback);
	}
}

void MessageChannel::DropDead()
{
	DropIf([](const CallbackBase& callback) { return !callback.IsAlive(); });
}

void MessageChannel::DropIf(const std::function<bool(const CallbackBase&)>& match)
{
	// The test for more than zero keeps stopTracking from running again on a list that was already
	// empty.
	if (std::erase_if(callbacks, [&](const auto& callback) { return match(*callback); }) > 0 && callbacks.empty())
		hooks.stopTracking();
}

void MessagingExtensions::CleanupAll()
{
	for (auto& [message, channel] : Channels())
		channel.Cleanup();
}
