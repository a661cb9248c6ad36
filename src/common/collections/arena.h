#pragma once

#include <memory_resource>
#include <utility>

// Keeps things of any type that all end together, side by side in a few large blocks. It allocates nothing
// before its first thing.
class Arena {
public:
	Arena() = default;
	Arena(const Arena&) = delete;
	~Arena() { Clear(); }

	template <class T, class... Args>
	T& Create(Args&&... args)
	{
		auto* kept = new (memory.allocate(sizeof(KeptAs<T>), alignof(KeptAs<T>))) KeptAs<T>(std::forward<Args>(args)...);
		kept->older = std::exchange(newest, kept);
		return kept->thing;
	}

	// Newest first, so that a destructor may still use what was there when its object was made.
	void Clear()
	{
		while (newest)
			std::exchange(newest, newest->older)->~Kept();
		memory.release();
	}

private:
	struct Kept {
		virtual ~Kept() = default;

		Kept* older = nullptr;
	};

	template <class T>
	struct KeptAs final : Kept {
		template <class... Args>
		explicit KeptAs(Args&&... args) : thing(std::forward<Args>(args)...)
		{}

		T thing;
	};

	std::pmr::monotonic_buffer_resource memory;
	Kept* newest = nullptr;
};
