/*
 * Spoils the requests of a normal start one path at a time, in the way the parameter names. An
 * undisturbed start first records the paths. In each round the game must then reach the main menu
 * or explain the wait, without flooding the server, and must arrive once the server is well again.
 */
#include "menus/framework/menu_manager.h"
#include "support/game/game_test.h"
#include "user/zuv_player.h"

#include <set>

namespace {

enum class Trouble { Down, Silent, Closed, Nonsense };

// Each request between the start and the main menu goes wrong in its turn.
class TroubledServer : public GameTest, public testing::WithParamInterface<Trouble> {
protected:
	void Spoil(const std::string& path)
	{
		switch (GetParam()) {
		case Trouble::Down:
			return wire->Fail(path);
		case Trouble::Silent:
			return wire->Hold(path);
		case Trouble::Closed:
			// These paths get a bare 503, the others a refusal with an error code.
			if (path.find("appdocs") != path.npos || path.starts_with("qmapi"))
				return wire->Answer(path, {.status = 503});
			return wire->Refuse(path, "ERR_API_IS_NOT_AVAILABLE");
		case Trouble::Nonsense:
			// The status claims success, so only reading the body can show that the answer is
			// useless.
			return wire->Answer(path, {.status = 200, .body = "<html>Welcome to the inn's network</html>"});
		}
	}

	static bool ExplainsTheWait()
	{
		return MenuPopups::IsPopupActive() || ShowsText("keep trying") || ShowsText("longer than usual");
	}

	// As a player would go on from wherever the game stands.
	void PressOn()
	{
		// A popup comes first, since it may lie over the title and its play button.
		if (MenuPopups::IsPopupActive())
			Press("genericPopup/rightButton");
		else if (IsOnScreen(MenuNames::Title))
			Press("playBtn");
	}

	static bool HasArrived() { return IsOnScreen(MenuNames::MainMenu); }
};

} // namespace

TEST_P(TroubledServer, IsNoSilentHangAndNoFloodAndTheGameGoesOnWhenItIsBack)
{
	BootToMainMenu();
	// A set, so a path that was called several times is still spoiled only once.
	std::set<std::string> paths;
	for (const TestWire::Call& call : wire->calls)
		paths.insert(call.path);

	const LogCapture log;
	int round = 0;
	for (const std::string& path : paths) {
		SCOPED_TRACE(path);
		const std::string name = "Guest" + std::to_string(++round);
		// A new device and account for each round, so nothing kept from an earlier round can spare
		// the game the spoiled request.
		MoveToDevice(name);
		BootToTitle();
		SignIn(SignUp(name));
		QuitGame();

		Spoil(path);
		// Only calls from here on count towards the limit of 40, about one for each second of the
		// wait.
		wire->calls.clear();
		StartGame();
		for (int second = 0; second < 40 && !HasArrived(); ++second) {
			// Popups are left open during the trouble, since pressing them away could hide the
			// explanation that is checked next.
			if (!MenuPopups::IsPopupActive())
				PressOn();
			Wait(1s);
		}
		EXPECT_TRUE(HasArrived() || ExplainsTheWait());
		EXPECT_LE(wire->CountOf(path), 40);

		wire->Mend();
		// Mend ends the failures and Release lets held requests go on, so together they serve
		// every kind of trouble.
		wire->Release();
		for (int second = 0; second < 30 && !HasArrived(); ++second) {
			PressOn();
			Wait(1s);
		}
		ASSERT_TRUE(HasArrived());
		EXPECT_EQ(Player().GetDecks(ZuvPlayer::DeckFilter::Valid).size(), 1);
		ASSERT_EQ(log.Count("GAME CRASHED"), 0);
	}
}

INSTANTIATE_TEST_SUITE_P(, TroubledServer, testing::Values(Trouble::Down, Trouble::Silent, Trouble::Closed, Trouble::Nonsense));
