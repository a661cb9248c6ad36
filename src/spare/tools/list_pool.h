#pragma once

#include "engine/core/global_state.h"

#include <optional>
#include <vector>

// Lends empty lists that have kept their capacity, the one that came back last first. For the main thread only.
template <class T>
class ListPool {
public:
	// Takes a list when it is first asked for one, and gives it back when it is disposed or ends.
	class PooledList {
	public:
		PooledList() = default;
		PooledList(const PooledList&) = delete;
		~PooledList() { Dispose(); }

		std::vector<T>& List()
		{
			if (!list)
				list = Take();
			return *list;
		}

		int Count() const { return list ? static_cast<int>(list->size()) : 0; }

		void Dispose()
		{
			if (!list)
				return;
			list->clear();
			Pool().push_back(std::move(*list));
			list.reset();
		}

	private:
		std::optional<std::vector<T>> list;
	};

	static PooledList Get() { return {}; }

private:
	// Never destroyed: a handle may still end while the process does.
	static std::vector<std::vector<T>>& Pool()
	{
		static auto& pool = *new std::vector<std::vector<T>>;
		static const GlobalState reset([] { pool.clear(); }, GlobalState::Stage::Foundation);
		return pool;
	}

	static std::vector<T> Take()
	{
		if (Pool().empty())
			return {};
		std::vector<T> list = std::move(Pool().back());
		Pool().pop_back();
		return list;
	}
};
