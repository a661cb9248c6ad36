#pragma once

#include "common/collections/recycling_allocator.h"

#include <cstddef>
#include <utility>

// Keeps things of any type that all end together, side by side in a few blocks, which later arenas use again. It allocates
// nothing before its first thing.
class Arena {
public:
	Arena() = default;
	Arena(const Arena&) = delete;
	~Arena() { Clear(); }

	template <class T, class... Args>
	T& Create(Args&&... args)
	{
		using Place = KeptAs<T>;
		static_assert(sizeof(Place) <= sizeof(Block::places) && alignof(Place) <= alignof(std::max_align_t));

		auto* kept = new (Allocate(sizeof(Place))) Place(std::forward<Args>(args)...);
		kept->older = std::exchange(newest, kept);
		return kept->thing;
	}

	// Newest first, so that a destructor may still use what was there when its object was made.
	void Clear()
	{
		while (newest)
			std::exchange(newest, newest->older)->~Kept();
		while (block)
			Blocks().deallocate(std::exchange(block, block->older), 1);
		free = 0;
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

	struct Block {
		explicit Block(Block* older) : older(older) {}

		Block* older;
		alignas(std::max_align_t) std::byte places[4080];
	};

#if __has_feature(address_sanitizer)
	// So that it sees what is used after its end.
	using Blocks = std::allocator<Block>;
#else
	using Blocks = RecyclingAllocator<Block>;
#endif

	// From the end of the block to its start.
	void* Allocate(size_t size)
	{
		if (free < size) [[unlikely]] {
			block = new (Blocks().allocate(1)) Block(block);
			free = sizeof(Block::places);
		}
		free = (free - size) & ~(alignof(std::max_align_t) - 1);
		return block->places + free;
	}

	Kept* newest = nullptr;
	Block* block = nullptr;

	// How much is left of it.
	size_t free = 0;
};
