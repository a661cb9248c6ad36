/*
 * Runs the game program from a shell with scripts that sign up a player, start again as a known
 * one or change the language, and looks for the expected text in its output. The scripts are
 * strings joined from shared pieces. Every start within a test uses the same user folder, so a
 * later one shows what an earlier one has kept.
 */
#include "support/shell.h"
#include "support/support.h"

#include <filesystem>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <regex>

using testing::HasSubstr;

namespace {

// A new player lands in the first lesson, and may leave it.
const std::string kLeaveSchool = R"(await Lobby
await "Today's quests" clicking backButton
await "Annabel"
list
)";

// Begins with a newline, so that another step can be put in front of it.
const std::string kSignUp = R"(
await playBtn
click playBtn
await ageInputField
type "27"
key Enter
await agreeBtn
click agreeBtn
await newAccountToggle
type "ann@example.org"
key Tab
type "rope ladder"
key Tab
type "Annabel"
key Enter
)" + kLeaveSchool;

// With a server the seconds are real ones, of which a busy machine needs more.
std::string Patiently(const std::string& steps)
{
	// Adds a limit after what is awaited: await "Annabel" becomes await "Annabel" 300, and a
	// "clicking" part stays behind the number. The quoted form is tried first, so that a text with
	// spaces is taken whole.
	return std::regex_replace(steps, std::regex(R"(await ("[^"]*"|\S+))"), "$& 300");
}

const std::string kPlay = R"(
await "Welcome aboard"
await playBtn
click playBtn
)" + kLeaveSchool;

// From a new player's main menu, over which the welcome letter lies.
constexpr const char* kChooseSpanish = R"(
await "A Letter from the Harbour Master"
await optionsBtn clicking closeButton
click optionsBtn
await languageBtn
click languageBtn
await Spanish_LATAM
click Spanish_LATAM
click applyBtn
await "Misiones de hoy"
await "Jugar"
)";

class GameProgram : public testing::Test {
protected:
	std::string Game(const std::string& options) const
	{
		return fmt::format("'{}' --headless --data '{}/user' {}", ZUV_GAME_PROGRAM, folder.path, options);
	}

	// Each call writes the same file, so a script must have run before the next one is made.
	std::string Script(const std::string& steps) const { return "--script '" + folder.Write("steps", steps) + "'"; }

	const TemporaryFolder folder;
};

} // namespace

TEST_F(GameProgram, GoesFromAnEmptyFolderToTheMainMenuAndKnowsThePlayerAtTheNextStart)
{
	EXPECT_THAT(OutputOf(Game(Script("await \"Quillmarsh\"" + kSignUp))), HasSubstr("text \"Annabel\""));
	// kPlay types no account, so it gets through only if the first start has kept the player.
	EXPECT_THAT(OutputOf(Game("--no-splash " + Script(kPlay))), HasSubstr("text \"Annabel\""));
}

TEST_F(GameProgram, ChangesItsLanguageAtOnceAndKeepsItAtTheNextStart)
{
	OutputOf(Game("--no-splash " + Script(kSignUp + kChooseSpanish)));
	OutputOf(Game("--no-splash " + Script("await \"tenerte a bordo\"")));
}

TEST_F(GameProgram, GoesFromAnEmptyFolderToTheMainMenuOnAServer)
{
	const std::string game = Game("--no-splash --server $address " + Script(Patiently(kSignUp)));
	// read blocks until the server has written its address to the pipe, so the game cannot start
	// too early. This same shell fills in $address. The game's exit code is kept while the server
	// is stopped, and the command succeeds only if both ended well.
	EXPECT_THAT(OutputOf(fmt::format("cd '{}'; mkfifo pipe; '{}' --port 0 --data server >pipe & read address <pipe; "
									 "{}; played=$?; kill -TERM $!; wait $! && exit $played",
					folder.path, ZUV_SERVER_PROGRAM, game)),
		HasSubstr("text \"Annabel\""));
	// With a server, the player's own folder must get no data of local services.
	EXPECT_FALSE(std::filesystem::exists(folder.path + "/user/data/services"));
}

// The script takes a picture, to say that it is waiting for more.
TEST_F(GameProgram, HasItsFolderToItselfAndEndsInGoodOrderOnSigterm)
{
	const std::string steps = folder.Write("steps", fmt::format("{}screenshot {}/ready.png\n", kSignUp, folder.path));
	// Opening the pipe for reading and writing does not block, and descriptor 3 keeps it open, so
	// the game waits for more after the last step. The loop ends when the picture is there or the
	// game is gone. The second game has to complain about the shared folder before the first gets
	// its signal, and wait passes on the first one's exit code.
	OutputOf(fmt::format("cd '{}'; mkfifo pipe; exec 3<>pipe; cat '{}' >&3; {} <pipe & "
						 "while kill -0 $! && [ ! -e ready.png ]; do sleep 0.05; done; "
						 "{} 2>&1 | grep 'Another program is using' && kill -TERM $!; wait $!",
		folder.path, steps, Game("--no-splash --script -"), Game("--screenshot second.png")));
	EXPECT_THAT(OutputOf(Game("--no-splash " + Script(kPlay))), HasSubstr("text \"Annabel\""));
}

TEST_F(GameProgram, AnswersItsOtherUses)
{
	OutputOf(Game("--match Harrow " + Script("await InGameUI")));
	// A bad address gives exit code 2, apart from the 1 that logged errors give.
	EXPECT_THAT(OutputOf(Game("--server ftp://harbour " + Script("quit")), 2), HasSubstr("is not a server's address"));

	// Nobody listens on that port. The errors in the log make the exit code.
	EXPECT_THAT(OutputOf(Game("--no-splash --server http://127.0.0.1:1 " + Script("await \"cannot be reached\" 300\nlist")), 1),
		HasSubstr("text \"The harbour cannot be reached"));
}
