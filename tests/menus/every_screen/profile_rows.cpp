/*
 * Shows the options, the player profile and the inbox, with the popups reached from them. The
 * plain rows boot straight to the main menu. Those that need a certain account sign up first, stop
 * at the title to sign in and then play on to the main menu. The inbox also needs scores placed on
 * the service's leaderboards before that sign-in.
 */
#include "data/ids.h"
#include "local_services/economy/content.h"
#include "local_services/economy/economy.h"
#include "local_services/matches/leaderboards.h"
#include "menus/common/top_bar.h"
#include "menus/every_screen/every_screen.h"

namespace {

void OpenOptions(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Press("optionsBtn");
}

auto OptionsAnd(const char* button)
{
	return [button](EveryScreen& game) {
		OpenOptions(game);
		game.Press(button);
	};
}

void OpenCreatorCode(EveryScreen& game)
{
	game.BootToMainMenu();
	// Opened through the top bar itself, and then confirmed with no code typed in.
	TopBar::Instance()->ToggleNexus();
	game.Press("confirmNexusCode");
}

void OpenProfile(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Press("playerProfileBtn");
}

void OpenSeasonedProfile(EveryScreen& game)
{
	game.BootToTitle();
	game.SignIn(game.SignUp("WilhelminaBellow"));
	game.PlayToMainMenu();
	// Large, uneven numbers give the statistics wide values to fit, up to 1,234,567. The per-hero
	// stat has the hero's id as a number after the colon.
	game.Give({{"Stats",
				   {{"PlayGame", 12'480}, {"WinGame", 7'312}, {"WinDailyChallenge", 96}, {"MaxOverkillHeroDamage", 420},
					   {"WinGameWithHero:" + std::to_string(int(HeroId::Harrow)), 1'204}, {"GainGold", 1'234'567}}},
		{"Heroes", {{"MountainFernwald", 1}}},
		{"Medals",
			{{"RankedSeason01Tier03", 1}, {"RankedSeason02Tier05", 1}, {"BossBattleDreadplimpRank01", 1},
				{"BossBattleDreadplimpRank04", 12}}}});
	game.Press("playerProfileBtn");
}

void HoverOverAMedal(EveryScreen& game)
{
	OpenSeasonedProfile(game);
	game.Wait(1s);
	game.Hover("BossBattleDreadplimpRank01");
}

auto ProfileAnd(std::vector<const char*> buttons)
{
	// The buttons are pressed in order, and a later one may exist only because of an earlier one:
	// changeAvatar comes before the avatar itself. Just the pointers are copied, so they must be
	// literals.
	return [buttons](EveryScreen& game) {
		OpenSeasonedProfile(game);
		for (const char* button : buttons)
			game.Press(button);
	};
}

// With what a boss event before the last has left.
void OpenInbox(EveryScreen& game)
{
	const TestAccount account = game.SignUp();
	const Local::Economy& economy = game.Services().Get<Local::Economy>();
	// Goes back two event lengths. Were an event 7 days long, this would be 14 days ago, past the
	// last event and inside the one before it.
	const DateTime then = Clock::UtcNow() - 2 * std::chrono::days(economy.content.calendar.bosses.days);
	const std::string event = economy.calendar.BossEventAt(then).id;
	auto& boards = game.Services().Get<Local::Leaderboards>();
	// The player's 100 points are matched by 100 in the global sum, so the two boards agree. The
	// account has to exist by now, as the score is filed under its id.
	boards.SetScore(Orvel::BossEventSettings::GetLeaderboardId(event), {.userID = account.id, .score = 100}, then);
	boards.AddToSum(Orvel::BossEventSettings::GetGlobalLeaderboardId(event), 100);

	game.BootToTitle();
	game.SignIn(account);
	game.PlayToMainMenu();
	game.Press("inboxbtn");
}

void OpenWelcomeLetter(EveryScreen& game)
{
	// Set ahead of the boot, since the letter is awaited right after it.
	game.opensLetters = true;
	game.BootToMainMenu();
	game.WaitUntil([&] { return game.IsShown("letterPopup/banner"); });
}

void RedeemNothing(EveryScreen& game)
{
	// Nothing is typed before the claim, which is what brings up the error.
	OpenInbox(game);
	game.Press("claimCodeBtn");
}

} // namespace

SCREEN_ROWS(Options, {"Options", "optionsPage", OpenOptions}, {"ScreenSize", "screenSizePanel", OptionsAnd("screenSizeBtn")},
	{"Language", "languagePanel", OptionsAnd("languageBtn")}, {"CreatorCode", "nexusCreatorPanel", OpenCreatorCode},
	{"QuitFromOptions", "quitPopup", OptionsAnd("quitBtn")});

SCREEN_ROWS(Profile, {"NewProfile", "playerProfilePopup", OpenProfile}, {"Profile", "playerProfilePopup", HoverOverAMedal},
	{"Statistics", "playerProfilePopup", ProfileAnd({"statsToggle"})},
	{"Emotes", "playerProfilePopup", ProfileAnd({"emotesToggle", "EmoteThanks"})},
	{"Avatars", "avatarSelectPopup", ProfileAnd({"changeAvatar", "AvatarHarrowThink"})});

SCREEN_ROWS(Inbox, {"Inbox", "inboxPanel", OpenInbox}, {"Letter", "letterPopup", OpenWelcomeLetter},
	{"CodeError", "errorPopup", RedeemNothing});
