/*
 * Runs the match program through the shell as a user would and checks its printed text and its
 * exit status. Output does both, so a test names only its arguments and the part of the text it
 * expects. Usage that works ends with status 0, and wrong arguments with 2.
 */
#include "support/shell.h"

#include <gmock/gmock.h>

using testing::AllOf;
using testing::ContainsRegex;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

// What the program prints, errors included. It must end with the status given.
std::string Output(const std::string& arguments, int status = 0)
{
	// The arguments go to the shell as they are, so a name with a space needs quotes of its own.
	return OutputOf("'" ZUV_MATCH_PROGRAM "' " + arguments, status);
}

} // namespace

TEST(MatchProgram, TellsAMatchInWordsAndEndsAlikeOverTcp)
{
	const std::string story = Output("--seed 7 solenne 'harbour watch'");
	EXPECT_THAT(story, AllOf(StartsWith("Solenne against Harrow on "), HasSubstr("\n  Harrow plays "), HasSubstr(" wins")));
	EXPECT_THAT(story, Not(ContainsRegex(R"(#|\.Name|ability [0-9])"))) << "something is told by its id or its key";

	const std::string result = Output("--seed 7 --tcp --quiet solenne harrow");
	EXPECT_THAT(result, ContainsRegex("^winner: seat [12] .*\nturns: [0-9]+\nhash: [0-9a-f]{16}\n$"));
	// The same seed must give the same winner, turns and hash over TCP, so the quiet result is the
	// very end of the longer story.
	EXPECT_THAT(story, EndsWith(result));
}

TEST(MatchProgram, AnswersEachOfItsOtherUses)
{
	const std::pair<const char*, const char*> cases[] = {
		{"--help", "Usage: zuv_match"},
		{"--kinds", "  HealTarget: targetGatherer conditions healVariable!\n"},
		{"--decks", "Harbour Watch"},
		{"--records", "\nStartTurn {\"playerNumber\":"},
		{"--quiet --log", "Both players added..."},
		{"--balance 3", "Cards that they share"},
		{"--balance 2 --worth sneezle TheLongNight", "TheLongNight "},
	};
	for (const auto& [arguments, part] : cases)
		EXPECT_THAT(Output(arguments), HasSubstr(part));
}

TEST(MatchProgram, SaysWhatIsWrongWithItsArguments)
{
	const std::pair<const char*, const char*> cases[] = {
		{"--fast", "The following argument was not expected: --fast"},
		{"--seed", "--seed: 1 required"},
		{"--seed 99999999999", "Could not convert: --seed"},
		{"harrow", "DECK requires OTHER_DECK"},
		{"harrow nobody", "There is no deck 'nobody'"},
		{"--balance 0", "--balance: "},
		{"--balance 5 --worth PaperCrane", "There is no card 'PaperCrane' for decks"},
		{"--balance 5 harrow solenne", "DECK excludes --balance"},
	};
	// The complaint has to come first, with nothing printed before it.
	for (const auto& [arguments, complaint] : cases)
		EXPECT_THAT(Output(arguments, 2), StartsWith(std::string("zuv_match: ") + complaint));
}
