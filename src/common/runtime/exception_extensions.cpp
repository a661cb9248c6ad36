/*
 * Shortens an exception's full text to a limited number of lines. The first line gets only the
 * caller's replacements. Each later line goes through ProcessLogLine, the replacements and
 * CleanupStackTrace in that order, so replacements must match lines that the options have already
 * cleaned.
 */
#include "common/runtime/exception_extensions.h"

#include "common/basics/strings.h"
#include "common/text/regex.h"

namespace {

using Replacements = OrderedMap<std::string, std::string>;

std::string Replaced(std::string line, const Replacements& replacements)
{
	for (const auto& [from, to] : replacements)
		line = Strings::Replace(line, from, to);
	return line;
}

// " at Foo.Bar () (at Assets/A.cs:12)" becomes "Foo.Bar () Assets/A.cs:12". For a line of nothing
// but closing brackets the search gives npos, and npos + 1 is 0, so the result is empty.
std::string WithoutAt(const std::string& line)
{
	const std::string rest(Strings::Trim(Replaced(line, {{" at ", ""}, {"(at ", ""}})));
	return rest.substr(0, rest.find_last_not_of(')') + 1);
}

std::string WithShortPaths(std::string line)
{
	static const Regex folders[] = {Regex("[A-Za-z]:/.*?/Assets/"), Regex("/Users/.*?/Assets/"),
		Regex("[A-Za-z]:/.*?(?=/Library/)"), Regex("/Users/.*?(?=/Library/)")};

	// The folder patterns know only forward slashes, so this must come first.
	line = Strings::Replace(line, "\\", "/");
	for (const Regex& folder : folders)
		line = folder.Replace(line, "");
	// The lookahead in the last two patterns leaves "/Library/" in place for this step:
	// "C:/Work/Game/Library/PackageCache/x/A.cs" is first cut to "/Library/PackageCache/x/A.cs"
	// and then becomes "Package:/x/A.cs".
	return Strings::Replace(line, "/Library/PackageCache/", "Package:/");
}

std::string ProcessLogLine(std::string line, ExceptionCleanOptions options)
{
	static const Regex brackets("\\[[^\\]]*\\]");
	if (ContainsFlag(options, ExceptionCleanOptions::SquareBrackets))
		line = brackets.Replace(line, "");
	if (ContainsFlag(options, ExceptionCleanOptions::LeadingAt))
		line = WithoutAt(line);
	if (ContainsFlag(options, ExceptionCleanOptions::FullFilePath))
		line = WithShortPaths(line);
	return line;
}

std::string CleanupStackTrace(const std::string& line)
{
	return Replaced(
		line, {{"(at <00000000000000000000000000000000>:0)", ""}, {"[0x00000] in <00000000000000000000000000000000>:0", ""}});
}

} // namespace

std::string GetExceptionDetails(
	std::exception_ptr exception, int maxLineCount, const Replacements& replacements, ExceptionCleanOptions exceptionCleanOptions)
{
	if (!exception || maxLineCount < 1)
		return {};

	// The first line names the exception's type, so it is never blank.
	const auto lines = Strings::Split(FullTextOf(exception), '\n');
	std::vector<std::string> written = {Replaced(lines[0], replacements)};
	// The first line counts towards the limit, so a maximum of 3 leaves room for two more. Blank
	// lines that are skipped do not count.
	for (size_t index = 1; index < lines.size() && std::ssize(written) < maxLineCount; index++) {
		const std::string line = CleanupStackTrace(Replaced(ProcessLogLine(lines[index], exceptionCleanOptions), replacements));
		if (!Strings::IsBlank(line) || !ContainsFlag(exceptionCleanOptions, ExceptionCleanOptions::EmptyLines))
			written.push_back("- " + std::string(Strings::Trim(line)));
	}
	return Strings::Join(written, "\n") + "\n";
}
