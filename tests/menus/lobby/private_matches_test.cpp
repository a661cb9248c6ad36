/*
 * Tests private matches from both sides: the player hosts and the rival joins by code, or the
 * rival hosts and the player types or passes that code. Host and RivalHosts each return a code,
 * and PlayWithRival takes a pair that is already seated from the map to the opening hand. Other
 * tests cover lost, wrong, hidden and expired codes, and the last one covers the text field for
 * them.
 */
#include "engine/ui/input_field.h"
#include "menus/lobby/lobby_test.h"
#include "user/zuv_player.h"

namespace {

class PrivateLobby : public LobbyTest {
protected:
	PrivateLobby() { BootToMainMenu(); }

	std::string Host()
	{
		Open<CreatePrivateLobbyMenuData>(GameInfo::PrivateMatch);
		return WaitForCode();
	}

	std::string RivalHosts()
	{
		const Vessa::LobbyModel lobby = WaitFor(RivalApi().matchmaking.Create.Call("PrivateMatch", 2, 10min));
		SeatRival(lobby, GameInfo::PrivateMatch);
		return lobby.id;
	}

	// This is a real join and not a mere question: when it succeeds, the rival's account holds the
	// seat. Ask for the same code again only with that in mind.
	bool CanBeJoined(const std::string& code)
	{
		// Called for its side effect, which is to fill rivalAccount.
		RivalApi();
		return Ask(rivalAccount, "matchmaking/join", {{"matchID", code}}).error.empty();
	}

	void PlayWithRival()
	{
		WaitForOffer();
		EXPECT_EQ(TextAt("opponentSide/playerName"), "Rival");
		EXPECT_FALSE(CanPress("backButton"));
		Press("confirmMap");
		// The rival has not been updated since it sat down, so the player has to wait for it until
		// WithRival lets it answer.
		WaitForText("Waiting for your opponent");
		WithRival("the opening hand", [] { return IsShown("confirmHandBtn"); });
	}
};

} // namespace

TEST_F(PrivateLobby, HostsAFriendAndRetiresTheCodeOnce)
{
	const std::string code = Host();
	SeatRival(WaitFor(RivalApi().matchmaking.Join.Call(code, 2)), GameInfo::PrivateMatch);
	PlayWithRival();
	EXPECT_EQ(wire->CountOf("matchmaking/remove"), 1);
	EXPECT_FALSE(Save().lastPlayedGames.joinMatch);
}

TEST_F(PrivateLobby, JoinsAFriendAfterAFailedFirstTry)
{
	const std::string code = RivalHosts();
	wire->Fail("matchmaking/join");
	Open<JoinPrivateLobbyMenuData>(code, GameInfo::PrivateMatch);
	WaitForWarning("FailedJoiningPrivateMatchRetry");
	// The lobby tries again by itself, so mending the wire is all that the second try needs.
	wire->Mend();
	PlayWithRival();
	EXPECT_TRUE(Save().lastPlayedGames.joinMatch);
}

TEST_F(PrivateLobby, SaysThatTheOtherLeftAtTheMapAndGivesItsHostANewCode)
{
	const std::string code = Host();
	SeatRival(WaitFor(RivalApi().matchmaking.Join.Call(code, 2)), GameInfo::PrivateMatch);
	WaitForOffer();
	rival.bridge->Concede();
	WaitForWarning("VictoryDisconnect");
	EXPECT_NE(WaitForCode(), code);
	rival.bridge->Stop();
	Press("backButton");
	ExpectNothingLeftBehind();

	// The first bridge was stopped above, so the second half seats the rival with a new one.
	rival.bridge = std::make_shared<RemoteClientBridge>();
	Open<JoinPrivateLobbyMenuData>(RivalHosts(), GameInfo::PrivateMatch);
	WaitForOffer();
	rival.bridge->Concede();
	WaitForWarning("VictoryDisconnect");
	Wait(10s);
	// One join is the rival's from the first half and the other is the player's. A third would
	// mean that the guest tried the code again within the 10 s.
	EXPECT_EQ(wire->CountOf("matchmaking/join"), 2);
	rival.bridge->Stop();
	Press("backButton");
	ExpectNothingLeftBehind();
}

TEST_F(PrivateLobby, GivesTheSeatBackWhenTheGuestLeavesBeforeTheReply)
{
	const std::string code = RivalHosts();
	wire->Hold("matchmaking/join");
	Open<JoinPrivateLobbyMenuData>(code, GameInfo::PrivateMatch);
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
	// The reply now grants a seat to a guest who has already left. The lobby has two seats and the
	// rival holds one, so the third account gets in only if the late seat was given back.
	wire->Release();
	Wait(1s);
	EXPECT_EQ(Ask(SignUp("Third"), "matchmaking/join", {{"matchID", code}}).error, "");
}

TEST_F(PrivateLobby, SaysThatACodeIsWrongAndDoesNotTryItAgain)
{
	Open<JoinPrivateLobbyMenuData>("QWERTY", GameInfo::PrivateMatch);
	WaitForWarning("FailedJoiningPrivateMatch");
	Wait(10s);
	EXPECT_EQ(wire->CountOf("matchmaking/join"), 1);
	EXPECT_FALSE(IsShown("searchSign"));
	Press("backButton");
	ExpectNothingLeftBehind();
}

TEST_F(PrivateLobby, CopiesAHiddenCodeKeepsItHiddenAndEndsItOnBack)
{
	const std::string code = Host();
	Press("showHideCodeBtn");
	EXPECT_EQ(TextAt("privateMatchCodeTxt"), "??????");
	Press("copyCodeToClipboardBtn");
	WaitUntil([] { return IsShown("copyCodeToClipboardTick"); }, 1s);
	EXPECT_EQ(Clipboard::Get(), code);

	PressKey(Key::Escape);
	ExpectNothingLeftBehind();
	EXPECT_FALSE(CanBeJoined(code));
	// Host returns the text on the screen, so this shows that the choice to hide codes outlasts
	// the lobby.
	EXPECT_EQ(Host(), "??????");
	EXPECT_FALSE(IsShown("copyCodeToClipboardTick"));
}

TEST_F(PrivateLobby, GivesNoCodeBeforeItsHostIsConnected)
{
	UseOwnServer();
	// Closes the port that UseOwnServer has just put into its answers, so the order of these two
	// lines matters.
	listener = TcpListener();
	Open<CreatePrivateLobbyMenuData>(GameInfo::PrivateMatch);
	// Looks 30 times, once per 100 ms, so that a code which shows up briefly is noticed too.
	for (TimeSpan waited = {}; waited < 3s; waited += 100ms) {
		ASSERT_EQ(TextAt("privateMatchCodeTxt"), "");
		ASSERT_FALSE(ShowsText("Give this code to a friend"));
		Wait(100ms);
	}
	wire->Mend();
	WaitForCode();
	EXPECT_TRUE(ShowsText("Give this code to a friend"));
}

TEST_F(PrivateLobby, ReplacesACodeThatRunsOutOrDiesWithItsServer)
{
	const std::string first = Host();
	const TimeSpan start = Clock::RealTimeSpan();
	WaitForWarning("PrivateMatchLobbyExpired", 10min);
	// Allows 589 to 591 s, which lies inside the limit of 600 s for the wait above.
	EXPECT_NEAR(ToSeconds(Clock::RealTimeSpan() - start), 590, 1);
	EXPECT_EQ(TextAt("privateMatchCodeTxt"), "");
	const std::string second = WaitForCode();
	EXPECT_FALSE(CanBeJoined(first));

	Wait(1s);
	// Set before the restart, so that the first try after the lost connection fails as well and
	// brings the second warning.
	wire->Fail("matchmaking/create");
	RestartServices();
	WaitForWarning("ConnectionLostRetry", 1s);
	WaitForWarning("FailedCreatingMatchRetry", 3s);
	wire->Mend();
	const std::string third = WaitForCode();
	EXPECT_NE(third, second);
	EXPECT_FALSE(IsShown("warningText"));
	EXPECT_TRUE(CanBeJoined(third));
}

TEST_F(PrivateLobby, TidiesTheCodeAsItIsTypedOrPasted)
{
	SceneObject& popup = Templates::Instantiate("lobby/join_popup", &Find("MainMenu"));
	// Closes the popup, fills the clipboard and opens it again, since the clipboard is looked at
	// on opening. Two frames later the field is read.
	const auto reopen = [&](const std::string& copied) {
		popup.SetActive(false);
		Clipboard::Set(copied);
		popup.SetActive(true);
		Step(2);
		return Find<InputField>("matchCodeInput").GetText();
	};
	// Neither is taken over: the first has five letters, and the second has six characters but
	// also digits.
	EXPECT_EQ(reopen("abcde"), "");
	EXPECT_EQ(reopen("abc123"), "");

	player.Type(" abc12xy");
	// Typing drops the space, keeps the digits for the note to point at, raises the case and stops
	// at six characters, so the y is lost.
	EXPECT_EQ(Find<InputField>("matchCodeInput").GetText(), "ABC12X");
	EXPECT_TRUE(IsShown("lettersOnlyNote"));
	Press("submitBtn");
	Wait(1s);
	EXPECT_TRUE(IsOnScreen(MenuNames::MainMenu));

	EXPECT_EQ(reopen(" zyxwvu\n"), "ZYXWVU");
	player.Type("as");
	// Typing replaces the code that was taken from the clipboard, and the paste below replaces the
	// two letters in turn.
	EXPECT_EQ(Find<InputField>("matchCodeInput").GetText(), "AS");
	Clipboard::Set("qwerty\n");
	player.PressKeys({Key::Control, Key::V});
	EXPECT_EQ(Find<InputField>("matchCodeInput").GetText(), "QWERTY");
	PressKey(Key::Backspace);
	EXPECT_EQ(Find<InputField>("matchCodeInput").GetText(), "QWERT");
	EXPECT_FALSE(CanPress("submitBtn"));
}
