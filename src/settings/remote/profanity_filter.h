#pragma once

#include "common/text/regex.h"
#include "engine/core/task.h"

// Finds blocked words in the names that players type. The lists come from the content server, or else from the game's content.
class ProfanityFilter {
public:
	// The one filter. Whoever asks while it loads waits for that; after a failure the next to ask tries again.
	static Task<std::shared_ptr<const ProfanityFilter>> Init();
	static Task<bool> Contains(std::string text);

	// That of the game's content.
	static std::shared_ptr<const ProfanityFilter> Packaged();

	// Blocks nothing.
	ProfanityFilter() = default;

	// From {"blacklist": [...], "whitelist": [...]}, both of regular expressions. Throws JsonError or std::invalid_argument.
	explicit ProfanityFilter(std::string_view document);

	// Whether a blocked pattern occurs outside the words that are allowed as a whole, in the text or in what it can be read as.
	bool Blocks(std::string_view text) const;

private:
	bool Finds(std::string_view text) const;
	bool IsWhitelisted(std::string_view word) const;

	std::vector<Regex> blackList;
	std::vector<Regex> whiteList;
};
