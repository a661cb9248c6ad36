// g++ 12 destroys some temporaries twice when their statement also awaits, and gives no warning: see task.h.
// Nothing but reading the sources finds that before a player does.

#include "support/support.h"

#include <filesystem>
#include <fstream>
#include <regex>

namespace {

// Whether code with an await in it has one of the shapes that are miscompiled.
bool IsMiscompiled(const std::string& code)
{
	static const std::regex textOrComment(R"("(\\.|[^"\\])*"|//.*)");
	static const std::regex statementEnd(R"(;|\{\s|\s\}|\)\n(?!\s*[?:]))");
	static const std::regex bracesOrChoice(R"(\{|\s\?\s)");
	static const std::regex captureByValue(R"([(,]\s*\[((this|&\w*), )*(?!this\b)[\w=*])");

	// All that these take is plain numbers, which may be destroyed any number of times.
	static const std::regex plainTween(R"(co_await Tween::(Move|Rotate|Scale|Fade)\()");

	const std::string bare = std::regex_replace(code, textOrComment, "");
	return std::any_of(
		std::sregex_token_iterator(bare.begin(), bare.end(), statementEnd, -1), {}, [](const std::string& statement) {
			return statement.find("co_await ") != statement.npos && !std::regex_search(statement, plainTween) &&
				(std::regex_search(statement, bracesOrChoice) || std::regex_search(statement, captureByValue));
		});
}

// Goes through a file in stretches of lines that end where a statement or a block does.
void ExpectSafeAwaits(const std::filesystem::path& path)
{
	std::ifstream file(path);
	std::string stretch;
	int number = 1;
	for (std::string line; std::getline(file, line); ++number) {
		stretch += line + '\n';
		if (!line.ends_with(';') && !line.ends_with('{') && !line.ends_with('}'))
			continue;
		if (stretch.find("co_await") != stretch.npos && IsMiscompiled(stretch))
			ADD_FAILURE_AT(path.c_str(), number) << "Give the task a name first, and await that:\n" << stretch;
		stretch.clear();
	}
}

TEST(AwaitRules, TellTheMiscompiledShapesFromTheSafeOnes)
{
	for (const char* code :
		{"co_await Send({.url = url});", "co_await WaitUntil([this, name] { return Has(name); });",
			"co_await Run(owner,\n\t[=] {\n", "text = isCached(key)\n\t? cached : co_await Load();", "Row row{co_await Name()};"})
		EXPECT_TRUE(IsMiscompiled(code)) << code;
	for (const char* code : {"co_await WaitUntil([this, &name] { return a ? b : c; });", "const auto [a, b] = co_await pairs[0];",
			 "if (Has({1, 2}))\n\tco_await Say(\"{0} ? \");", "Run([name]() -> Task<> { co_await Say(name); });",
			 "co_await Tween::Move(card, {0, 1}, {.seconds = 2});"})
		EXPECT_FALSE(IsMiscompiled(code)) << code;
}

TEST(AwaitRules, HoldInEverySource)
{
	for (const char* folder : {"../src", "../tests", "../benchmarks"}) {
		for (const auto& entry : std::filesystem::recursive_directory_iterator(TestPath(folder))) {
			if (entry.path().extension() == ".cpp" || entry.path().extension() == ".h")
				ExpectSafeAwaits(entry.path().lexically_normal());
		}
	}
}

} // namespace
