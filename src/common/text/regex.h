#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct RegexMatch {
	const std::string& Value() const { return groups[0]; }

	// In bytes.
	size_t position = 0;

	// The whole match, then each group; one that took no part is empty.
	std::vector<std::string> groups;
};

// A compiled regular expression over UTF-8 text, with look-ahead, look-behind and lazy quantifiers.
// Compiling is slow and matching is quick: keep one in a static.
class Regex {
public:
	enum class Case { Exact, Ignore };

	// Throws std::invalid_argument for a malformed pattern.
	explicit Regex(std::string_view pattern, Case letterCase = Case::Exact);

	// Whether the pattern occurs anywhere in the text.
	bool IsMatch(std::string_view text) const { return Match(text).has_value(); }
	std::optional<RegexMatch> Match(std::string_view text) const;
	std::vector<RegexMatch> Matches(std::string_view text) const;

	// Every match is replaced; the replacement is taken as it stands, "$" included.
	std::string Replace(std::string_view text, std::string_view replacement) const;
	std::string Replace(std::string_view text, const std::function<std::string(const RegexMatch&)>& replacement) const;

	// A pattern that matches exactly this text.
	static std::string Escape(std::string_view text);

private:
	struct Compiled;

	std::vector<RegexMatch> Find(std::string_view text, size_t limit) const;

	std::shared_ptr<const Compiled> compiled;
};
