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
	return std::ranges::all_of(lifeSigns, [](const auto& lifeSign) { return lifeSign(); });
}

uint64_t CallbackBase::NextSerial()
{
	static uint64_t last = 0;
	return ++last;
}

MessageChannel& MessageChannel::Of(const std::type_info& message)
{
	return Channels()[message];
}

void MessageChannel::Register(std::shared_ptr<const CallbackBase> callback)
{
	// First, because a new target may have the address of a dead one.
	DropDead();
	if (!callback->IsNone() && std::ranges::none_of(callbacks, [&](const auto& known) { return *known == *callback; }))
		callbacks.push_back(std::move(callback));
}

void MessageChannel::Unregister(const CallbackBase& callback)
{
	std::erase_if(callbacks, [&](const auto& known) { return *known == callback; });
}

bool MessageChannel::HasListeners()
{
	DropDead();
	return !callbacks.empty();
}

void MessageChannel::Deliver(const std::function<void(const CallbackBase&)>& call)
{
	DropDead();
	for (const auto& callback : std::vector(callbacks)) {
		const bool mayBeGone = callback->HasUnwatchedTarget() && std::ranges::count(callbacks, callback) == 0;
		if (callback->IsAlive() && !mayBeGone)
			call(*callback);
	}
}

void MessageChannel::DropDead()
{
	std::erase_if(callbacks, [](const auto& callback) { return !callback->IsAlive(); });
}

void MessagingExtensions::CleanupAll()
{
	for (auto& [message, channel] : Channels())
		channel = {};
}
