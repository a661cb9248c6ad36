// A new player's first evening, as the scripts of this folder tell it, with the shipped content and the real program.

#include "programs/server/server_process.h"
#include "support/shell.h"

#include <gmock/gmock.h>

#include <chrono>
#include <string_view>

using testing::AllOf;
using testing::HasSubstr;

namespace {

// The boss takes no challengers in the last 15 minutes of its week, and a journey to it needs some more.
bool TheBossIsLeaving()
{
	using namespace std::chrono;
	const auto now = system_clock::now();
	return weekday(floor<days>(now + 20min)) == Monday && weekday(floor<days>(now)) == Sunday;
}

// One user folder, and the program that is started on it again and again.
class Device {
public:
	explicit Device(std::string options = "") : options(std::move(options)) {}

	// Plays the script and quits. Gives what the script read out.
	std::string Play(const std::string& journey) const
	{
		return OutputOf(fmt::format("'{}' --headless --data '{}' {} --script '{}.steps'", ZUV_GAME_PROGRAM, folder.path, options,
			TestPath("journeys/" + journey)));
	}

	const TemporaryFolder folder;

private:
	const std::string options;
};

} // namespace

TEST(Journeys, TellOfAFirstEveningThatIsStillThereAfterARestartAndOnASecondDevice)
{
	const Device first;
	for (const char* journey : {"first_start", "new_deck", "boss", "battleground", "harvest"}) {
		if (journey == std::string_view("boss") && TheBossIsLeaving())
			continue;
		first.Play(journey);
		ASSERT_FALSE(testing::Test::HasFailure()) << journey;
	}
	const std::string belongings = first.Play("belongings");
	EXPECT_THAT(belongings, AllOf(HasSubstr("Annabel"), HasSubstr("Evening Squall"), HasSubstr("Steps done 4/4")));

	// The game's own services and the server keep the same files.
	ServerProcess server({"--port", "0", "--data", first.folder.path + "/data/services"});
	const Device second("--no-splash --server " + server.address);
	second.Play("sign_in");
	EXPECT_EQ(second.Play("belongings"), belongings);
}
