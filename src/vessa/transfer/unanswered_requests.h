#pragma once

#include "engine/net/first_attempt.h"

#include <map>
#include <optional>
#include <string>

namespace Vessa {

// Requests of one kind that were sent in vain, by what they ask for.
template <class Content>
class UnansweredRequests {
public:
	struct Request {
		Content content;
		FirstAttempt first = {};
	};

	std::optional<Request> Find(const std::string& wish)
	{
		std::erase_if(requests, [](const auto& entry) { return !entry.second.first.MayRepeat(); });
		const auto found = requests.find(wish);
		return found != requests.end() ? std::optional(found->second) : std::nullopt;
	}

	void Keep(const std::string& wish, const Request& request) { requests.try_emplace(wish, request); }
	void Forget(const std::string& wish) { requests.erase(wish); }
	void Clear() { requests.clear(); }

private:
	std::map<std::string, Request> requests;
};

} // namespace Vessa
