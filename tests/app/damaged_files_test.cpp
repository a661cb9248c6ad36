/*
 * Plays once to give the account progress worth keeping, quits, and then damages the files of the
 * user folder one after another, starting the game again after each. Every start must reach the
 * main menu with the same account, progress and deck, and without a crash. The parameter picks the
 * kind of damage, so the whole round through the files runs once for each kind.
 */
#include "engine/system/files.h"
#include "menus/framework/menu_names.h"
#include "support/game/game_test.h"
#include "user/zuv_player.h"

#include <filesystem>
#include <sys/stat.h>

namespace fs = std::filesystem;

namespace {

enum class Damage { Emptied, Cut, BitFlipped, Removed, OutOfReach };

void Inflict(Damage damage, const std::string& path)
{
	switch (damage) {
	case Damage::Emptied:
		return fs::resize_file(path, 0);
	case Damage::Cut:
		return fs::resize_file(path, fs::file_size(path) / 2);
	case Damage::BitFlipped: {
		// One bit of the middle byte is toggled, so the length stays right and only the content is
		// wrong. An empty file has no byte to flip and is written back as it was.
		Bytes bytes = Files::Read(path);
		if (!bytes.empty())
			bytes[bytes.size() / 2] ^= 4;
		return Files::Write(path, bytes);
	}
	case Damage::Removed:
		return Files::Delete(path);
	case Damage::OutOfReach:
		// Nobody can open one, not even root.
		Files::Delete(path);
		// A socket keeps the name taken while opening it as a file fails. The old file has to go
		// first, since mknod fails on a path that exists.
		ASSERT_EQ(mknod(path.c_str(), S_IFSOCK | 0600, 0), 0);
	}
}

class DamagedFiles : public GameTest, public testing::WithParamInterface<Damage> {
protected:
	static std::vector<std::string> FilesOfPlayer() { return Files::ListFiles(std::getenv("ZUV_USER_DIR"), true); }

	// As a player would: signs in where that was forgotten, and keeps the account's save where the two disagree.
	void StartAndPlay()
	{
		BootToTitle();
		if (IsShown("logIn"))
			SignIn(account);
		Press("playBtn");
		// Either the menu opens or the choice between two saves comes up first, so waiting for the
		// menu alone could get stuck at that choice.
		WaitUntil([] { return IsOnScreen(MenuNames::MainMenu) || IsShown("remoteDataInfo/selectBtn"); });
		if (!IsOnScreen(MenuNames::MainMenu))
			Press("remoteDataInfo/selectBtn");
		WaitForScreen(MenuNames::MainMenu);
	}
};

} // namespace

TEST_P(DamagedFiles, CostNothingButWhatTheyAloneHeld)
{
	BootToMainMenu();
	Save().gameIndex = 41;
	Player().SaveAndSync();
	QuitGame();
	// The list is taken once, before the first damage, so files that later rounds create are not
	// added to it.
	for (const std::string& file : FilesOfPlayer()) {
		SCOPED_TRACE(file);
		const std::string path = Files::Join(std::getenv("ZUV_USER_DIR"), file);
		Inflict(GetParam(), path);
		const LogCapture log;
		StartAndPlay();
		EXPECT_EQ(Player().ID(), account.id);
		EXPECT_EQ(Save().gameIndex, 41);
		EXPECT_EQ(Player().GetDecks(ZuvPlayer::DeckFilter::Valid).size(), 1);
		EXPECT_EQ(log.Count("GAME CRASHED"), 0);

		// The others can be fetched again, or are a copy that was not needed.
		const std::string name = fs::path(file).filename();
		// A removed file leaves nothing broken to report, so the log has to name these two only
		// for the other kinds of damage.
		if (GetParam() != Damage::Removed && (name == "Profile.save" || name == "identity"))
			EXPECT_GE(log.Count(name), 1);
		QuitGame();
	}
}

INSTANTIATE_TEST_SUITE_P(
	, DamagedFiles, testing::Values(Damage::Emptied, Damage::Cut, Damage::BitFlipped, Damage::Removed, Damage::OutOfReach));
