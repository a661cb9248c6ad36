#pragma once

#include <memory>
#include <utility>

// Gives the memory of things that ended to the next ones of their type. For small things that come and go by the thousand.
// Each thread keeps what was freed on it. So they should end on the thread that makes them: another would only hoard.
template <class T>
class RecyclingAllocator {
public:
	using value_type = T;

	RecyclingAllocator() = default;

	template <class Other>
	RecyclingAllocator(const RecyclingAllocator<Other>&)
	{}

	bool operator==(const RecyclingAllocator&) const = default;

	// For one thing at a time, as std::allocate_shared needs it.
	T* allocate(size_t)
	{
		if (!newest)
			return std::allocator<T>().allocate(1);
		return reinterpret_cast<T*>(std::exchange(newest, newest->older));
	}

	void deallocate(T* memory, size_t) { newest = new (memory) Freed{newest}; }

private:
	struct Freed {
		Freed* older;
	};

	static inline thread_local constinit Freed* newest = nullptr;
};
