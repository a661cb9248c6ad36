/*
 * Compiles a pattern once with ICU and runs it over UTF-8 text. Searches go through Find, which
 * makes a matcher of its own per call, while copies of a Regex share the one compiled pattern.
 * Match asks Find for a single result, and both forms of Replace rebuild the text around what
 * Matches returns.
 */
#include "common/text/regex.h"

#include "common/text/icu_text.h"

#include <stdexcept>
#include <unicode/regex.h>

struct Regex::Compiled {
	std::unique_ptr<icu::RegexPattern> pattern;
};

namespace {

// Positions in text that was opened as UTF-8 count bytes.
RegexMatch CurrentMatch(const icu::RegexMatcher& matcher, std::string_view text, UErrorCode& status)
{
	RegexMatch match = {static_cast<size_t>(matcher.start(status))};
	for (int group = 0; group <= matcher.groupCount(); group++) {
		// ICU gives -1 as the start of a group that took no part, and substr must not see that.
		const int start = matcher.start(group, status);
		match.groups.emplace_back(start < 0 ? "" : text.substr(start, matcher.end(group, status) - start));
	}
	return match;
}

} // namespace

Regex::Regex(std::string_view pattern, Case letterCase)
{
	UErrorCode status = U_ZERO_ERROR;
	// With UNIX_LINES just "\n" ends a line for ".", "^" and "$"; "\r" is an ordinary character.
	const uint32_t flags = UREGEX_UNIX_LINES | (letterCase == Case::Ignore ? UREGEX_CASE_INSENSITIVE : 0);
	std::unique_ptr<icu::RegexPattern> result(icu::RegexPattern::compile(ToIcu(pattern), flags, status));
	if (U_FAILURE(status))
		throw std::invalid_argument("'" + std::string(pattern) + "' is no regular expression: " + u_errorName(status));
	compiled = std::make_shared<Compiled>(Compiled{std::move(result)});
}

std::vector<RegexMatch> Regex::Find(std::string_view text, size_t limit) const
{
	UErrorCode status = U_ZERO_ERROR;
	const icu::LocalUTextPointer input(utext_openUTF8(nullptr, text.data(), std::ssize(text), &status));
	const std::unique_ptr<icu::RegexMatcher> matcher(compiled->pattern->matcher(status));

	std::vector<RegexMatch> matches;
	// After a failure the matcher may be null, so it is touched only on success.
	if (U_SUCCESS(status)) {
		matcher->reset(input.getAlias());
		while (matches.size() < limit && matcher->find(status))
			matches.push_back(CurrentMatch(*matcher, text, status));
	}
	if (U_FAILURE(status))
		throw std::runtime_error(std::string("Matching a regular expression failed: ") + u_errorName(status));
	return matches;
}

std::optional<RegexMatch> Regex::Match(std::string_view text) const
{
	auto matches = Find(text, 1);
	return matches.empty() ? std::nullopt : std::optional(std::move(matches[0]));
}

std::vector<RegexMatch> Regex::Matches(std::string_view text) const
{
	return Find(text, SIZE_MAX);
}

std::string Regex::Replace(std::string_view text, std::string_view replacement) const
{
	return Replace(text, [&](const RegexMatch&) { return std::string(replacement); });
}

std::string Regex::Replace(std::string_view text, const std::function<std::string(const RegexMatch&)>& replacement) const
{
	std::string result;
	size_t copied = 0;
	// Replacing "b" by "X" in "abcb" appends "a" and "X", then "c" and "X". An empty match inserts
	// the replacement and drops nothing.
	for (const RegexMatch& match : Matches(text)) {
		result.append(text.substr(copied, match.position - copied)).append(replacement(match));
		copied = match.position + match.Value().size();
	}
	return result.append(text.substr(copied));
}

std::string Regex::Escape(std::string_view text)
{
	std::string pattern;
	for (const char letter : text) {
		// Letters and digits stay bare, since a backslash would give them a meaning, as in "\d".
		// The cast keeps bytes above 127 from reaching ispunct as negative numbers.
		if (std::ispunct(static_cast<unsigned char>(letter)))
			pattern += '\\';
		pattern += letter;
	}
	return pattern;
}
