#pragma once

#include "engine/core/frame_loop.h"

#include <algorithm>
#include <exception>
#include <functional>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

// A list that may be edited while it is walked. While it is locked its edits are only noted; the last Unlock makes them, in
// their order. This has nothing to do with threads.
//
//     for (Listener* listener : listeners.GetEnumerator())
//         listeners.Remove(listener);
template <class T>
class LockList {
public:
	using Predicate = std::function<bool(const T&)>;

	// The elements that pass the iteration predicate. The list is locked for as long as this lives.
	class Walk {
	public:
		// Goes by position, so that a Reset in the middle of a walk leaves nothing dangling.
		class Iterator {
		public:
			explicit Iterator(LockList& owner) : owner(owner) { SkipUnwanted(); }

			T& operator*() const { return owner.list[index]; }
			bool operator==(std::default_sentinel_t) const { return index >= owner.list.size(); }

			Iterator& operator++()
			{
				index++;
				SkipUnwanted();
				return *this;
			}

		private:
			void SkipUnwanted()
			{
				while (owner.iterationPredicate && index < owner.list.size() && !owner.iterationPredicate(**this))
					index++;
			}

			LockList& owner;
			size_t index = 0;
		};

		explicit Walk(LockList& owner) : owner(owner) { owner.Lock(); }
		Walk(const Walk&) = delete;

		// The failure of a noted edit reaches the walker; behind an exception that is already on its way, only the log.
		~Walk() noexcept(false)
		{
			if (std::uncaught_exceptions() > exceptionsAtStart)
				FrameLoop::Guarded([this] { owner.Unlock(); });
			else
				owner.Unlock();
		}

		Iterator begin() const { return Iterator(owner); }
		std::default_sentinel_t end() const { return {}; }

	private:
		LockList& owner;
		const int exceptionsAtStart = std::uncaught_exceptions();
	};

	bool IsLocked() const { return lockCount > 0; }

	// Neither shows the edits that are only noted.
	int Count() const { return static_cast<int>(list.size()); }
	const std::vector<T>& Data() const { return list; }

	void Add(T item)
	{
		Edit([item = std::move(item)](std::vector<T>& live) { live.push_back(item); });
	}

	// The source is read when the edit is made. Where the range leaves it, the edit ends with std::out_of_range.
	void Add(std::shared_ptr<const std::vector<T>> source, int sourceIndex, int length)
	{
		Edit([=](std::vector<T>& live) {
			for (int i = 0; i < length; i++)
				live.push_back(source->at(static_cast<size_t>(sourceIndex) + i));
		});
	}

	// The first that is equal.
	void Remove(T item)
	{
		Edit([item = std::move(item)](std::vector<T>& live) {
			if (const auto found = std::ranges::find(live, item); found != live.end())
				live.erase(found);
		});
	}

	void RemoveAll(Predicate match)
	{
		Edit([match = std::move(match)](std::vector<T>& live) { std::erase_if(live, match); });
	}

	void Clear()
	{
		Edit([](std::vector<T>& live) { live.clear(); });
	}

	// These nest, and must be paired.
	void Lock() { lockCount++; }

	// An edit that fails does not keep the later ones from being made. The first failure is thrown after them.
	void Unlock()
	{
		if (--lockCount > 0)
			return;

		std::exception_ptr failure;
		for (const LockAction& action : std::exchange(lockActions, {})) {
			try {
				action(list);
			} catch (...) {
				if (!failure)
					failure = std::current_exception();
			}
		}
		if (failure)
			std::rethrow_exception(failure);
	}

	// Forgets the elements and the noted edits at once, and keeps the locks. A walk that is under way ends.
	void Reset()
	{
		list = std::vector<T>();
		lockActions = std::vector<LockAction>();
	}

	[[nodiscard]] Walk GetEnumerator() { return Walk(*this); }
	[[nodiscard]] Walk DisposableEnumerable() { return Walk(*this); }

protected:
	Predicate iterationPredicate;

private:
	using LockAction = std::function<void(std::vector<T>&)>;

	template <class Action>
	void Edit(Action action)
	{
		if (IsLocked())
			lockActions.push_back(std::move(action));
		else
			action(list);
	}

	std::vector<T> list;
	std::vector<LockAction> lockActions;
	int lockCount = 0;
};
