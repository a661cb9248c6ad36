#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

using ListenerId = uint32_t;

// A list of callbacks. Listeners may come and go, and the event may be destroyed, while it is raised:
// one that was added waits for the next time, one that was removed is not called any more.
template <class... Args>
class Event {
public:
	Event() = default;
	Event(const Event&) = delete;
	~Event() { Clear(); }

	ListenerId Add(std::function<void(Args...)> callback)
	{
		listeners.push_back(std::make_shared<Listener>(Listener{++lastId, std::move(callback)}));
		return lastId;
	}

	void Remove(ListenerId id)
	{
		std::erase_if(listeners, [id](const auto& listener) { return listener->removed = listener->id == id; });
	}

	void Clear()
	{
		for (const auto& listener : listeners)
			listener->removed = true;
		listeners.clear();
	}

	bool Empty() const { return listeners.empty(); }

	void operator()(Args... args) const
	{
		for (const auto& listener : std::vector(listeners)) {
			if (!listener->removed)
				listener->callback(args...);
		}
	}

private:
	struct Listener {
		ListenerId id;
		std::function<void(Args...)> callback;
		bool removed = false;
	};

	std::vector<std::shared_ptr<Listener>> listeners;
	ListenerId lastId = 0;
};
