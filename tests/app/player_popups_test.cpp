// The requests of MenuPopups that need a running game.

#include "menus/framework/menu_manager.h"
#include "menus/framework/rate_utils.h"
#include "settings/application.h"
#include "support/game/game_test.h"
#include "user/game.h"
#include "user/player_service.h"

using PlayerPopups = GameTest;

TEST_F(PlayerPopups, ARatingIsAskedOfAWinnerOnAPhoneUntilItIsGiven)
{
	// The request is started but not awaited. Two frames later the text tells whether it led to a
	// popup.
	const auto isAsked = [&] {
		RateUtils::ShowRateGamePopupAsync();
		Step(2);
		return ShowsText("Enjoying Zuv?");
	};
	BootToTitle();
	SignIn(SignUp());
	Save().hasWonLastGame = true;
	// These two checks each lack one condition: first a win without a phone, then a phone without
	// a win.
	EXPECT_FALSE(isAsked());
	QMApplication::Current().SwitchToMobile();
	Save().hasWonLastGame = false;
	EXPECT_FALSE(isAsked());
	Save().hasWonLastGame = true;
	ASSERT_TRUE(isAsked());

	Press("leftButton");
	// The left button only puts the question off. Moving the last prompt back by 72 hours makes it
	// due again.
	EXPECT_FALSE(isAsked());
	Save().lastSeenRateGamePrompt = Save().lastSeenRateGamePrompt - 72h;
	ASSERT_TRUE(isAsked());
	Press("rightButton");
	// With the time cleared nothing but the rating already given can hold the question back.
	Save().lastSeenRateGamePrompt = {};
	EXPECT_FALSE(isAsked());
}

TEST_F(PlayerPopups, AnotherDeviceThatTakesTheSessionOverEndsInARestart)
{
	BootToMainMenu();
	Wait(2s);
	const Json claim = {{"duration", 600'000}, {"gamestate", "test"}, {"makeCurrent", true}};
	// A second sign-in of the same account claims the session, as another device would.
	Get(SignInAgain(account), "user/online/singleSession", claim);
	// The running game has to find out by itself, so it gets up to four minutes.
	WaitUntil([] { return ShowsText("up to 180 seconds"); }, 4min);
	Press("rightButton");
	WaitForScreen(MenuNames::Title);
	EXPECT_TRUE(IsShown("loggedIn"));
}

TEST_F(PlayerPopups, AWaitingRequestGoesWithItsPlayer)
{
	BootToTitle();
	SignIn(SignUp());
	MenuPopups::ShowOkPopup("First", "");
	// Has to wait behind the first popup. Unloading the player service ends it with false, and
	// closing the first must not bring it up.
	const Task<bool> waiting = MenuPopups::CanTryAgainPopup("For the old player", "");
	Game::PlayerService()->Unload();
	Press("rightButton");
	EXPECT_FALSE(WaitFor(waiting));
	EXPECT_FALSE(MenuPopups::IsPopupActive());
}
