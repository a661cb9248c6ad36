/*
 * Chooses the lane anew at each dequeue, so an urgent item overtakes ordinary ones already
 * waiting: after A, B and urgent X, the order is X, A, B.
 */
#pragma once

#include <deque>
#include <optional>

// Two first-in-first-out lanes; the urgent one empties first.
template <class T>
class PriorityQueue {
public:
	void Enqueue(T item, bool isHighPriority) { (isHighPriority ? priorityQueue : baseQueue).push_back(std::move(item)); }

	std::optional<T> TryDequeue()
	{
		std::deque<T>& lane = priorityQueue.empty() ? baseQueue : priorityQueue;
		if (lane.empty())
			return std::nullopt;
		T first = std::move(lane.front());
		lane.pop_front();
		return first;
	}

private:
	std::deque<T> baseQueue;
	std::deque<T> priorityQueue;
};
